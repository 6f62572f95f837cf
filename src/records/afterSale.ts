import type { Loose } from './loose'

/** A request for money or goods back, as orders list it. */
export interface AfterSale {
  id: number
  /** 1 and 3 money only, 2 goods and money. */
  refundType: Loose
  /** See `rules/order/afterSale`. */
  refundState: Loose
  /** 1 by mail, 2 to the store, 3 not accepted at the door; empty until the buyer has chosen. */
  refundMethod?: Loose | null
  refundMoney?: Loose
  /** What of the amount is for the postage. */
  refundExpressFee?: Loose
  /** Points that come back. */
  integral?: Loose
  /** Why it was refused, or has failed. */
  refundFalseRes?: string
  createDat?: string
  refundReviewTime?: string
  refundGoodReviewTime?: string
  refundOverTime?: string
  expressTime?: string
  receiveTime?: string
}

/** The request on its own page. */
export interface AfterSaleDetail extends Omit<AfterSale, 'createDat'> {
  orderId: number
  createDate?: string
  /** What of the amount is for the goods. */
  refundPayMoney?: Loose
  /** A code of `RefundReasons`. */
  refundReason?: Loose
  remarks?: string
  /** Addresses of proofs joined by ",". */
  imgUrl?: string
  /** The products in words, where they are not listed one by one. */
  proInfo?: string
  number?: Loose
  listRefundProduct?: RefundedProduct[]
  /** The parcel that brings the goods back. */
  deliverId?: Loose
  express?: string
  expressNo?: string
}

export interface RefundedProduct {
  productId: number
  productName: string
  pic: string
  isJs?: Loose
  store?: Loose
  isInvalid?: Loose
  /** JSON text of the specification, or "DEFAULT_SKU". */
  specs?: string
  payMoney: Loose
  integral?: Loose
  /** How many pieces are given back. */
  refundStock: Loose
}

export interface RefundOption {
  label: string
  value: Loose
}

/** What the platform offers to choose from in a request. */
export interface RefundReasons {
  /** For goods that go back. */
  reason?: RefundOption[]
  /** For money only. */
  refund?: RefundOption[]
  express?: RefundOption[]
}
