import type { Loose } from './loose'
import type { Campaign, Party } from './party'

/** A product offered at a special price, in a limited quantity, for a limited time. */
export interface Activity {
  /** The offer itself: cart, orders and reminders name this id. */
  id: number
  /** The campaign that it belongs to. */
  actId?: number
  /** 1 community group-buy, 2 seckill, 3 group-buy, 4 new customers, 5 bargain. */
  type: Loose
  productId: number
  productName: string
  /** Its name in a small shop's lists. */
  title?: string
  pic: string
  brief?: string
  money: Loose
  marketPrice?: Loose
  orPrice?: Loose
  quantity: Loose
  payQuantity?: Loose
  sellStock?: Loose
  stock?: Loose
  maxBuy?: Loose
  /** People taking part. */
  person?: Loose
  /** People who asked for a reminder. */
  makePerson?: Loose
  /** Percentage sold. */
  num?: Loose
  /** The server's time of the answer; countdowns run from it. */
  nowTime: string
  startTime: string
  endTime: string
  /** The start as lists show it: "3月8日" and "10:00". */
  date?: string
  hour?: string
  /** 1 once it has begun. */
  start?: Loose
  /** 0 while it has not ended. */
  end?: Loose | boolean
  /** This customer's reminder, empty without one. */
  remindId?: Loose | null
  commission?: Loose
  isOtc?: Loose
  deliverWay?: string | null
  estimatedDeliveryTimeStr?: string
  /** Rich text; of group-buys and bargains it stands in the campaign. */
  rule?: string
  /** Some of those who have bought it. */
  dtoList?: { avatar: string }[]
  /** What the customer's own small shop earns with a sold piece, and whether it offers it. */
  serviceShopRate?: Loose
  isJoinShop?: Loose | boolean

  /** The SKU that groups and bargains are about. */
  skuId?: Loose
  activityMainEntity?: Campaign
  /** Groups that still have places, or bargains that are going on. */
  activityPurchaseRecordListDTO?: Party[]

  /** Added by the app: what is left until the start or the end, "01天01:01:01". */
  times?: string
  /** Added by the app: the customer is reminded of the start. */
  isRemind?: boolean
}
