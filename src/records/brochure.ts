import type { HeldCoupon } from './coupon'
import type { Loose } from './loose'

/** A piece of a brochure: what kind it is, and what stands in it. */
export interface BrochureBlock {
  /** "banner", "text", "images", "product", "applicationForm", "customerService", "coupon" … */
  key: string
  value: any
}

export interface BrochureProduct {
  id: Loose
  pic?: string
  title?: string
  brief?: string
  minSalePrice?: Loose
  originalPrice?: Loose
  /** Stands at the bottom of the screen, not among the others. */
  isFixedNode?: Loose | boolean
}

export interface ProductBlock {
  /** 1 below one another, 2 in two columns, 3 in a row to be pushed sideways. */
  layoutNum?: Loose
  /** Shows a plan for a trade, to be looked at. */
  simpleBuy?: Loose | boolean
  showOriginalPrice?: Loose | boolean
  productList?: BrochureProduct[] | null
}

export interface BrochureCoupon extends HeldCoupon {
  isFixedNode?: Loose | boolean
}

export interface CouponBlock {
  couponTitle?: string
  couponList?: BrochureCoupon[] | null
  buttonName?: string
  /** One colour of the button, or two that run into each other. */
  btnBackground?: string[] | null
}

export interface RechargeBlock {
  rechargeTitle?: string
  /** "￥" stands before the amount. */
  showSymbol?: Loose | boolean
  placeholderText?: string
  /** Amounts to be chosen by one tap. */
  fastRechargeList?: Loose[] | null
  buttonName?: string
  mainColor?: string
}

/** A bar at the bottom of the screen that leads to a block, or stands for some of its entries. */
export interface PinnedBlock {
  type: string
  contentObj?: BrochureBlock | null
}
