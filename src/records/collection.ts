import type { Loose } from './loose'

/** Money received by a printed code, as the store's people read it. */
export interface Collected {
  id: number
  money: Loose
  /** Who paid, who received it, and to whom it is credited. */
  paymentName: string
  payeeName: string
  payTime: string
  pName?: string
  remarks?: string
}

/** The same as its payer reads it. */
export interface CodePayment {
  id: number
  payTime: string
  payMoney: Loose
}

/** A balance that a store can take from by a pay code. */
export interface BalanceAccount {
  code: Loose
  name: string
  balance: Loose
}
