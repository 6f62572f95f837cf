import type { Company } from '@/records/company'
import { table } from '../../table'

export interface KeptCompany extends Partial<Company> {
  id: number
  uid: number
  title: string
  status: number
  /** How it introduces itself: line breaks and blanks as markup. */
  brief?: string
  /** Kinds of the special certificates that the platform has yet to look at. */
  unreviewed?: string[]
}

const hangzhou = JSON.stringify([
  { name: '浙江省', id: '330000' },
  { name: '杭州市', id: '330100' },
  { name: '西湖区', id: '330106' },
])

/** Companies that people have had certified: 1 under review, 2 certified, 3 refused. */
export const companies = table<KeptCompany>(
  'companies',
  () => [
    {
      id: 801,
      uid: 1003,
      title: '晴川文化有限公司',
      status: 2,
      licenseNumber: '91330106MA2B0QC14X',
      enterpriseType: 1,
      areaCode: hangzhou,
      address: '天目山路 18 号 3 楼',
      nickName: '苏雨晴',
      phone: '13800000003',
    },
    {
      id: 802,
      uid: 1004,
      title: '陈立商贸工作室',
      status: 1,
      licenseNumber: '92330106MA2C8L0R3T',
      enterpriseType: 3,
      areaCode: hangzhou,
      address: '文一西路 75 号',
      nickName: '陈立',
      phone: '13800000004',
    },
    {
      id: 803,
      uid: 1005,
      title: 'Morvane云平台',
      status: 2,
      licenseNumber: '91330100MA27XE0R8K',
      enterpriseType: 1,
      areaCode: hangzhou,
      address: '江南大道 588 号',
      nickName: '沈知行',
      phone: '13800000005',
      storageList: [],
    },
  ],
  { ownerOf: ({ uid }) => uid, onceBy: ({ uid }) => [uid] },
)

export const enterpriseTypes = table('enterpriseTypes', () => [
  { id: 1, dictName: '有限责任公司' },
  { id: 2, dictName: '股份有限公司' },
  { id: 3, dictName: '个体工商户' },
  { id: 4, dictName: '合伙企业' },
])
