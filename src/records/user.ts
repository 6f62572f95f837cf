import type { Loose } from './loose'

/** The signed-in customer, as the server answers a sign-in and as the app keeps it. */
export interface User {
  id: number
  token?: string
  mobile?: string
  avatar?: string
  nickName?: string
  realName?: string
  /** Handed on as it comes: the referrer at one door, the store of the user at another. */
  pid?: number | string
  merchantId?: number | string
  /** Made by a first sign-in through the messaging platform; it still has to bind a phone. */
  isTmpAccount?: number | string
  registerTime?: string
  /** The member code. */
  userCode?: string
  /** Sees to the tenant as a whole. */
  superAdmin?: number | string
  /** Serves in a store. */
  isStaff?: boolean | number
  /** Id of his company. */
  projectId?: number | string
  level?: number | string
  isDistriUser?: number | string
  companyName?: string
  cardNo?: string
  /** 1 male, 2 female. */
  gender?: number | string
  birthday?: string
  district?: string
  areaAdd?: string
  address?: string
  /** The stores that he manages. */
  listMerchant?: { id: number; title: string }[]
  /** His own small shops, each with its parent store. */
  listShopBase?: { id: number; merchant_id: number }[]
}

/** The user's own record with what he holds, in numbers. */
export interface Profile extends User {
  coupon?: Loose
  integral?: Loose
  collect?: Loose
  footprint?: Loose
  balance?: Loose
}

/** Somebody to try the app as; only a platform for demonstrations names any. */
export interface DemoPerson {
  name: string
  role: string
  mobile: string
}
