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

/** A coupon in somebody's hands, or one of a member level. */
export interface HeldCoupon extends Coupon {
  couponStart?: string
  /** 1 unused, 2 used, 3 expired, 4 on offer to a friend. */
  couponState?: Loose
  /** The code that staff scan; its holder alone has it. */
  qrCodeUri?: string
  /** The products that it is limited to. */
  useActionsList?: { id: Loose; name: string }[] | null
}

/** How coupons can be given away. */
export interface GivingRules {
  isOpenGive?: Loose
  /** Days that a friend has to take one. */
  giveExpire?: Loose
}
