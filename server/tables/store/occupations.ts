/*
 * Holds the applications of brands, three written out in full and the others generated from the
 * list of recruits. A recruit's position decides its state: in each run of five the fourth gets 0,
 * the fifth '2' and the others 1. States are numbers in some rows and text in others, so convert
 * them before comparing. The recruits' parentCode equals the erpCode of store 13, and the
 * providers' orders are built from those that are approved.
 */
import type { EntryApplication } from '@/records/entry'
import { OUTSIDE, table } from '../../table'

export interface KeptApplication extends EntryApplication {
  id: number
  /**
   * The generated rows all have 0 here, so it cannot tell one of them from another.
   */
  uid: number
  /** The store that its approval has opened. */
  merchantId?: number
}

/**
 * Given a store's number, this is the same path that the store's own logo has.
 */
const logo = (name: string | number) => `${OUTSIDE}/static/logo/${name}.png`

/** Came by the invitation of a packaging factory. */
const recruits = [
  '山野茶集',
  '云溪蜂蜜',
  '半糖烘焙',
  '拾光手作',
  '北纬三十度果园',
  '青瓦小院',
  '木棉花坊',
  '谷雨粮仓',
  '一叶香舍',
  '松间陶社',
  '河畔咖啡',
  '鹿鸣文创',
]

/** Applications of merchants to join the mall as a brand. */
export const occupations = table<KeptApplication>(
  'occupations',
  () => [
    {
      id: 901,
      uid: 1002,
      merchantId: 12,
      state: 1,
      logo: logo(12),
      title: '青屿茶事',
      fullName: '杭州青屿茶业有限公司',
      industryId: 9101,
      name: '周启明',
      phone: '13800000002',
      address: { areaDetail: '浙江省-杭州市-西湖区', address: '文二西路 700 号' },
    },
    {
      id: 902,
      uid: 1003,
      state: 2,
      errMsg: '品牌名称与机构全称不一致，请补充品牌授权后重新提交',
      logo: logo('晴川'),
      title: '晴川手作',
      fullName: '晴川文化有限公司',
      industryId: 9401,
      name: '苏雨晴',
      phone: '13800000003',
      address: {
        areaDetail: '上海市-上海市-静安区',
        province: '310000',
        city: '310100',
        district: '310106',
        address: '南京西路 1266 号',
      },
    },
    {
      id: 903,
      uid: 1004,
      state: '0',
      logo: logo('陈立'),
      title: '陈立严选',
      industryId: 9102,
      name: '陈立',
      phone: '13800000004',
    },
    ...recruits.map((title, index) => ({
      id: 911 + index,
      uid: 0,
      state: index % 5 === 3 ? 0 : index % 5 === 4 ? '2' : 1,
      logo: logo(title),
      title,
      parentCode: 'HM0013',
    })),
  ],
  { stays: true },
)
