/*
 * Keeps the people a customer books for, each row tied by uid to the account that entered it and
 * removed with that account.
 */
import type { Relative } from '@/records/relative'
import { table } from '../../table'

/**
 * In these rows sex and isDefault are numbers in some places and strings in others. Compare them
 * loosely or convert them first: a strict comparison with 0 misses '0', and '0' counts as true in
 * a plain condition.
 */
export interface KeptRelative extends Relative {
  uid: number
}

/** The people for whom customers book: family, patients, those who take a medicine. */
export const relatives = table<KeptRelative>(
  'relatives',
  () => [
    {
      id: 2801,
      uid: 1001,
      name: '林小满',
      tel: '13800000001',
      idCard: '330106199205180027',
      sex: 0,
      birthday: '1992-05-18',
      label: '本人',
      isDefault: 1,
    },
    {
      id: 2802,
      uid: 1001,
      name: '王秀兰',
      tel: '13900000008',
      idCard: '330106196503220046',
      sex: '0',
      birthday: '1965-03-22',
      label: '父母',
      isDefault: 0,
    },
    {
      id: 2803,
      uid: 1001,
      name: '林建国',
      tel: '13900000009',
      idCard: '320502196211030018',
      sex: '1',
      birthday: '1962-11-03',
      label: '家庭成员',
      isDefault: '0',
    },
    {
      id: 2804,
      uid: 1003,
      name: '苏雨晴',
      tel: '13800000003',
      idCard: '310106199408260023',
      sex: 0,
      birthday: '1994-08-26',
      label: '本人',
      isDefault: 1,
    },
  ],
  { ownerOf: ({ uid }) => uid },
)
