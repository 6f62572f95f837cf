import type { Certification } from '@/records/contract'
import type { Loose } from '@/records/loose'
import { OUTSIDE, table } from '../../table'

/** Whose proof it is: `bindType` 1000 is a user, 1001 a store. */
export interface KeptCertification extends Certification {
  bindType: number
  bindId: Loose
}

export const certifications = table<KeptCertification>('certifications', () => {
  const store = (
    bindId: number,
    title: string,
    creditCode: string,
    name: string,
    card: string,
  ) => ({
    bindType: 1001,
    bindId,
    state: 2,
    company: { title, creditCode, license: `${OUTSIDE}/static/licence/${title}.png` },
    user: { name, idNumber: card },
  })
  const person = (bindId: number, state: number, title?: string) => ({
    bindType: 1000,
    bindId,
    state,
    type: title ? 2 : 1,
    company: title
      ? {
          title,
          address: { address: '浙江省杭州市西湖区文三路 90 号 6 幢' },
          contacts: '苏雨晴',
          contactNumber: '13800000003',
        }
      : undefined,
  })
  return [
    store(11, 'Morvane云平台科技有限公司', '91330108MA2H0011X1', '沈知行', '330106198505120014'),
    store(12, '杭州青屿茶业有限公司', '91330106MA2H0012X2', '周启明', '33010619790316021X'),
    store(13, '东莞禾木包装制造有限公司', '91441900MA2H0013X3', '沈知行', '330106198505120014'),
    person(1002, 3),
    person(1003, 2, '晴川文化有限公司'),
    person(1004, 1),
    person(1005, 2),
  ]
})
