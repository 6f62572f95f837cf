import type { Loose } from './loose'

/** What came in and went back over a period, point by point. */
export interface MoneyChart {
  payment?: MoneyPoint[] | null
  refund?: MoneyPoint[] | null
}
export interface MoneyPoint {
  /** "08:00", "2024-03-15" or "2024-03". */
  dateTime: string
  money: Loose
  /** How many. */
  total: Loose
}

/** Money on its way to a store's card. */
export interface Payout {
  cardNo: string
  settleStat: string
  settleAmt: Loose
  settleDate: string
}

/** Money that a store has received from a customer. */
export interface Receipt {
  id: number
  orderType: Loose
  user?: { id: number; nickName?: string; avatar?: string }
  payTime?: string
  /** The note left with it. */
  levaing?: string
  payMoney?: Loose
  balancePayMoney?: Loose
  offlinePaymentMoney?: Loose
  orderTypeName?: string
  merchant?: { title?: string }
  collectionUser?: { realName?: string; nickName?: string }
  payMode?: string
}
