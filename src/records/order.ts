import type { AfterSale } from './afterSale'
import type { Contract } from './contract'
import type { Loose } from './loose'
import type { Bundle } from './product'

type Values = { value: string }[]

/** An order as its customer reads it. Amounts are in yuan; what is missing or 0 counts as absent. */
export interface Order {
  id: number
  /** Shown when goods are picked up or a service is used. */
  code?: string
  /**
   * 1 to be paid, 3 to be shipped or prepared, 4 to be picked up or used, 5 on its way, 6 arrived,
   * 7 completed, 8 cancelled; 20 to 27 stages of a prescription, 30 to 43 of a refund.
   */
  state: number
  stateName: string
  /** See `rules/orderTypes`. */
  orderType: Loose
  /** 1 picked up at the store, 2 by mail, 3 within the city, 4 by the store's own courier. */
  mode: number
  /** 1: it holds prescription drugs. */
  isOtc?: Loose
  createDate: string
  payTime?: string
  /** When it was picked up or shipped. */
  deliverTime?: string
  note?: string

  /** The goods amount. */
  money: Loose
  expressFee?: Loose
  /** The coupon's discount; in a points-shop order the points that it costs. */
  discountMoney?: Loose
  balancePayMoney?: Loose
  offlinePaymentMoney?: Loose
  /** What points cover; `params` says how many. */
  payPointMoney?: Loose
  /** JSON text: { payPoint }, of packaging also { isContract, formCode }. */
  params?: string
  /** Of packaging: the contract about its chips; missing until the seller has drawn it up. */
  contract?: Pick<Contract, 'toType'>
  /** Of packaging: the receipt of a bank transfer, 1 while it is looked at, 2 once it was refused. */
  receipt?: { state: Loose; failedMsg?: string }
  /** Of packaging: so many pieces in all. */
  count?: Loose
  /** Paid so far. */
  actualMoney: Loose
  /** To be paid online, or paid. */
  payMoney: Loose
  /** Kept back when it is refunded. */
  difference?: Loose
  integral?: Loose
  /** 1: its prices read in points. */
  integralshop?: Loose

  /** Who receives it, and where; a picked-up order names the store's address. */
  name?: string
  phone?: string
  address?: string
  merchantId: Loose
  merchantName?: string
  merchantPhone?: string
  /** The small shop that serves it. */
  shopId?: Loose
  shopName?: string
  shopAddress?: string
  /** The parcel of an order that went out as one. */
  deliverId?: Loose
  /** Its progress in words; "完成" once it was received. */
  deliverState?: string
  /** The delivery way by name; "自主配送" is the store's own courier. */
  deliverMode?: string
  deliveryUserName?: string
  deliveryUserPhone?: string

  /** 1 while the store can be reminded to ship. */
  isReminder?: Loose
  /** 1 while something of it is open to a refund. */
  isRefundStock?: Loose
  /** 0 until it is rated. */
  isEvaluate?: Loose
  /** The group of a group-buy. */
  groupId?: Loose
  orderDrugUser?: { reasons?: string }
  /** "fq": equal instalments of `prepayment`; "yf_wk": a deposit, then the balance. */
  configure?: { payMethod: string; prepayment?: Loose }
  /** What is due now of a deposit and its balance. */
  batchPay?: { payMoney: Loose } & Record<string, unknown>
  /** A bundle; its first price is the one that it was bought at. */
  productMergeDTO?: Pick<Bundle, 'title' | 'pic' | 'priceList'>
  refundFalseRes?: string

  products?: OrderLine[]
  deliverList?: Shipment[]
  orderRefundList?: AfterSale[]
}

export interface OrderLine {
  /** The product's. */
  id: number
  title: string
  pic: string
  quantity: number
  salePrice: Loose
  integral?: Loose
  /** The chosen specification, as text or as JSON text of a list. */
  properties?: string
  propertiesList?: Values
  /** How many of it refunds were asked for. */
  refundStock?: Loose
  productForm?: Loose
  /** 6 and 8: opened for the buyer as an account. */
  isOtc?: Loose
  /** Of a service: 1 no card, 2 a card by itself, 3 a card by hand. */
  cardRule?: Loose
  /** How online goods are activated: 1 by a code, 2 as an account, 3 by themselves. */
  fictitiousRule?: { openMode: Loose; params?: string }
  /** Where a service can be used; everywhere when empty. */
  merchantIds?: Loose[]
  estimatedDeliveryTime?: string
  estimatedDeliveryTimeStr?: string
}

/** A part of an order that travels, waits or is used on its own. */
export interface Shipment {
  id: number
  orderId: number
  /** 1 not shipped, 2 on its way, 3 signed for, 4 completed. */
  state: number
  mode: number
  productForm?: Loose
  merchantId?: Loose
  merchantName?: string
  isRefundStock?: Loose
  /** 0 for the store that ships it; missing while nobody may, since its group is not complete. */
  isTimely?: Loose
  extendDTOList: ShipmentItem[]
}

export interface ShipmentItem {
  productId: number
  productName: string
  pic: string
  specsList?: Values
  /** Of one piece. */
  money: Loose
  salePrice?: Loose
  integral?: Loose
  deliverQuantity: number
  /** JSON text of the specification, or "DEFAULT_SKU". */
  specs?: string
  /** 1: delivered within the city. */
  isJs?: Loose
  /** Pieces that could still be bought, and whether it is off the shelves. */
  store?: Loose
  isInvalid?: Loose
  shouldQuantity?: Loose
  refundStock?: Loose
  deliverId?: Loose
  orderProductId?: Loose
  skuId?: Loose
  isOtc?: Loose
  merchantCount?: number
  refundOrderList?: AfterSale[]
}

/** A parcel of an order, with the latest of its way as JSON text: { context, time }. */
export interface Parcel {
  id: number
  orderId: number
  state: number
  express?: string
  expressNo?: string
  logistics?: string
  extendDTOList?: (Pick<ShipmentItem, 'productName' | 'money'> & { quantity: number })[]
}

/** The way of a parcel, newest event first. */
export interface Track {
  express?: string
  expressNo?: string
  mobile?: string
  messages?: { context: string; ftime: string }[]
}

/** How a packaging order is paid: in all, so far, now. */
export interface Stages {
  amount?: Loose
  paid?: Loose
  money?: Loose
  /** 1 to be paid, 2 paid. */
  stagesList?: { state: Loose; payAmount: Loose }[]
}

/** The account that was opened for the buyer of an open product. */
export interface OpenAccount {
  id: Loose
  title: string
  phone?: string
  uri: string
  account: string
}
