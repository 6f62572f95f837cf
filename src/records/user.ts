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
  isTmpAccount?: number | string
  level?: number | string
  isDistriUser?: number | string
  companyName?: string
  district?: string
  areaAdd?: string
  /** The stores that he manages. */
  listMerchant?: { id: number; title: string }[]
  /** His own small shops, each with its parent store. */
  listShopBase?: { id: number; merchant_id: number }[]
}
