import type { Loose } from './loose'

/** The visits of one purchase that stand in the same state. */
export interface CardGroup {
  orderProductId: Loose
  productPic: string
  proudctName: string
  expireTime?: string
  quantity: Loose
}

/** One visit in a list. */
export interface CardVisit {
  id: Loose
  proudctName: string
  expireTime?: string
}

/** One visit in full. */
export interface CardItem {
  id: Loose
  /** 1 to be used, 2 used, 3 expired, 4 on offer. */
  state: Loose
  /** What staff scan; its holder alone has it. */
  code?: string
  expireTime?: string
  exspireTime?: string
  useTime?: string
  writeMerchant?: string
  useUser?: string
  /** Who gave it, and who holds it. */
  giveUser?: Loose
  uid?: Loose
  showProduct: {
    merchantName?: string
    pic: string
    title: string
    specs?: string
    money: Loose
    quantity: Loose
  }
}
