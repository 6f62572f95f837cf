import type { Loose } from './loose'

export interface Coupon {
  id: number
  /** A name of its own; else the type names it. */
  title?: string
  /** 1 full reduction, 3 general, 5 new customers, 6 brand, 7 supplier. */
  couponType: Loose
  couponTitle: string
  couponAmount: Loose
  /** The order amount it needs. */
  couponFull?: Loose
  couponBrief?: string
  couponEnd?: string
  couponIcon?: string
  /** How many one customer may take; -1 for any number. */
  userReceive: Loose
  /** How many this customer has taken. */
  userCount: Loose
  /** Whether it fits the order that it is offered for. */
  isUse?: Loose | boolean
}
