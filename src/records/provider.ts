import type { Loose } from './loose'

/** What recruited merchants sell, in numbers. */
export interface ProviderFigures {
  /** Orders. */
  num?: Loose
  /** Sales. */
  money?: Loose
  /** The recruiter's share of them. */
  payMoney?: Loose
}

export interface RecruitedMerchant extends ProviderFigures {
  id: number
  logo?: string
  title: string
  /** 0 under review, 1 in business, 2 refused. */
  state: Loose
  erpCode?: string
}

/** An order of a recruited merchant, as his recruiter reads it. */
export interface ProviderOrder {
  orderId: number
  profit: Loose
  products: {
    pic?: string
    title: string
    money: Loose
    quantity: Loose
    /** Units under after-sale. */
    refundStock?: Loose
  }[]
  user?: { avatar?: string; nickName?: string }
  createDate: string
}
