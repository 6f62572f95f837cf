import type { AfterSale } from './afterSale'
import type { Loose } from './loose'
import type { Order, Shipment, ShipmentItem } from './order'

type Values = { value: string }[]

/** Whose order or request it is, as his store knows him. */
export interface Customer {
  uid: number
  avatar?: string
  nickName?: string
  /** The store's own name for him. */
  manageMarkName?: string
}

/** An order in the lists of its store. */
export interface StoreOrder extends Order, Customer {
  orderTypeName?: string
}

/** A request for money or goods back in the list of its store. */
export interface StoreRefund extends Customer {
  id: number
  productList: RefundLine[]
  note?: string
  merchant?: { title: string }
  quantity: Loose
  refundMoney: Loose
  refundState: Loose
  refundStateName: string
}

export interface RefundLine {
  image: string
  title: string
  money: Loose
  specsList?: Values
  quantity: Loose
}

/** The same request as its store looks into it. */
export interface RefundReview extends Pick<
  AfterSale,
  'id' | 'refundState' | 'refundType' | 'refundMethod' | 'refundMoney' | 'refundFalseRes'
> {
  orderId: number
  refundStateName: string
  refundReasonName?: string
  remarks?: string
  /** Addresses of proofs joined by ",". */
  imgUrl?: string
  createdDate?: string
  /** The parcel that brings the goods back. */
  express?: { express?: string; expressNo?: string }
  productList: RefundLine[]
}

/** What has become of the latest request about an order. */
export interface RefundReport extends Omit<
  RefundReview,
  'id' | 'orderId' | 'refundStateName' | 'express' | 'productList' | 'createdDate'
> {
  refundTypeName: string
  express?: string
  expressNo?: string
  dto: { remarks: string; userName: string; updateNowValue: string; createDate: string }[]
}

/** A part of an order as its store ships it. */
export interface StoreParcel extends Omit<Shipment, 'extendDTOList'> {
  supplierName?: string
  /** Why it has to stay in the store for now. */
  held?: string
  extendDTOList: (ShipmentItem & {
    quantity?: Loose
    productNumber?: string
    /** JSON text of the product as it was ordered. */
    history?: string
  })[]
}

/** A role of the caller, and the apps that it holds in. */
export interface RoleGrant {
  groupValue: string
  clients: Loose[]
}

/** Orders and turnover of a store. */
export interface StoreFigures {
  /** To be shipped, picked up, used, and looked into. */
  t3?: Loose
  t4?: Loose
  toBeWrittenOff?: Loose
  t12?: Loose
  /** Today, yesterday, this week, this month. */
  dTotal?: Loose
  yTotal?: Loose
  wTotal?: Loose
  mTotal?: Loose
  dMoney?: Loose
  yMoney?: Loose
  wMoney?: Loose
  mMoney?: Loose
}

/** Who stands at the counter with his pay code. */
export interface Payer {
  userId: number
  nickName?: string
  avatar?: string
  phone?: string
  balance?: Loose
  /** The accounts that he pays from, by their codes. */
  payAccountTypes?: Loose[]
}

/** One visit of a service, as the store verifies it. */
export interface CardCode {
  /** 1 to be used, 2 used, 3 expired, 4 on offer to a friend. */
  state: Loose
  code: string
  exspireTime?: string
  showProduct?: {
    merchantName?: string
    pic: string
    title: string
    specs?: Values
    money: Loose
    quantity: Loose
  }
  nickName?: string
  phone?: string
  useTime?: string
  useUser?: string
  writeMerchant?: string
}

export interface UsedCode {
  id: number
  useTime: string
  code: string
  productPic: string
  proudctName: string
  quantity: Loose
}
