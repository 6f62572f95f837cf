import type { Signer } from '@/records/contract'
import type { Loose } from '@/records/loose'
import { table } from '../../table'

export interface Signature {
  by: string
  /** When, as the document shows it. */
  date: string
  /** The drawn name: an upload's id. The platform signs by its seal. */
  uploadId?: Loose
  /** Who signed in the other's name. */
  donor?: Signer
}

export interface KeptContract {
  code: string
  /** Its document's address ends in this, so that nobody can guess it. */
  key: string
  template: ContractTemplate['id']
  /** The store that it binds to the platform, or the order that it is about. */
  merchantId?: number
  orderId?: number
  /** The request for packaging that it settles, and the terms that its maker has worded. */
  requestId?: number
  terms?: Record<string, unknown>
  first?: Signature
  second?: Signature
}

export const PLATFORM = 'Morvane云平台'

/** One waits for its merchant, one is signed; the others are drawn up when they are asked for. */
export const contracts = table<KeptContract>('contracts', () => {
  const first = { by: PLATFORM, date: '2023-03-01 10:00:00' }
  const key = () => crypto.randomUUID()
  return [
    { code: 'HT230012', key: key(), template: 1, merchantId: 12, first },
    {
      code: 'HT230013',
      key: key(),
      template: 2,
      merchantId: 13,
      first,
      second: { by: '沈知行', date: '2023-03-02 15:20:00' },
    },
  ]
})

export interface ContractTemplate {
  id: number
  /** How the codes of this template begin; a number follows. */
  code: string
  title: string
  /** What its sides are called; 甲方 and 乙方 when missing. */
  sides?: [first: string, second: string]
  clauses: string[]
}

export const contractTemplates: ContractTemplate[] = [
  {
    id: 1,
    code: 'shrz',
    title: '云平台企业用户入驻约定条例',
    clauses: [
      '商家保证所提交的营业执照、品牌授权与联系信息真实有效，发生变更时于七日内更新。',
      '商家在平台展示和销售的商品应为正品，并对其质量、发货与售后负责。',
      '平台为商家提供店铺、订单、收款与结算服务，货款在买家确认收货后进入商家账户。',
      '任何一方可提前三十日通知对方终止合作；终止前已成交的订单仍按本条例履行。',
    ],
  },
  {
    id: 2,
    code: 'sjcr',
    title: '印刷三级厂智能包装联盟协议',
    clauses: [
      '包装厂加入智能包装联盟，按平台的规格承接定制订单，并在约定工期内交付。',
      '感应标签由联盟统一供应，包装厂不得将其用于联盟以外的产品。',
      '报价含材料、印刷与写码，不含运费；成交后不得单方调整。',
      '因质量问题造成的退换与损失由包装厂承担。',
    ],
  },
  {
    id: 3,
    code: 'xsht',
    title: '商品上线销售条例',
    clauses: [
      '上线商品的标题、图片与参数应与实物一致，不得使用绝对化用语。',
      '库存以商家填写的为准；售出后无法发货的，由商家承担赔付。',
      '平台有权下架被投诉且查实的商品，并通知商家整改。',
    ],
  },
  {
    id: 4,
    code: 'xpcg',
    title: '芯片采购合同',
    sides: ['供方', '需方'],
    clauses: [
      '供方按订单所列的型号与数量供应感应芯片，并保证每枚编码唯一、可读写。',
      '需方按订单约定付款；供方在收到首期货款后安排生产。',
      '货物送达后七日内未提出异议的，视为验收合格。',
    ],
  },
  {
    id: 5,
    code: 'dzht',
    title: '定制包装销售合同',
    sides: ['供方', '需方'],
    clauses: [
      '供方按需方确认的报价单生产，规格、数量与工艺以报价单为准。',
      '需方按约定的期次付款；供方在收到首期货款后安排生产。',
      '因供方原因逾期交付的，每日按合同总价的千分之一赔付。',
    ],
  },
]
