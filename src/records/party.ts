import type { Activity } from './activity'
import type { Loose } from './loose'

/** Customers who buy together, or who bring a price down together. */

/** What holds for every group or bargain of a campaign. */
export interface Campaign {
  /** So many make a group. */
  numberPeople: Loose
  /** Rich text. */
  rule?: string
}

export interface Member {
  userId: Loose
  uavatar?: string
  unickName?: string
  /** When he opened it or joined. */
  careatDate?: string
  /** What he has cut off the price; of whoever started the bargain what is left to cut. */
  bargainingAmount?: Loose | null
}

export interface Leader extends Member {
  id?: Loose
  /** Of a group: 0 forming, 1 complete, 3 failed and paid back. */
  state?: Loose
  endDate?: string
  /** The offer that it is about. */
  acpId?: Loose
  productId?: Loose
}

/** A group, with its leader among its members, or a bargain with those who helped. */
export interface Party {
  id: Loose
  endDate: string
  groupMainP?: Leader
  groupList?: Member[]
}

type Offered = Pick<
  Activity,
  'id' | 'productId' | 'skuId' | 'productName' | 'pic' | 'money' | 'marketPrice' | 'nowTime'
>

export interface GroupDetail {
  acProduc: Offered
  aprList: Party
  activityMain: Campaign
  /** Members as the server counts them. */
  count: Loose
  /** 2: this viewer can't open a group of his own. */
  whether?: Loose
  /** The viewer's order in this group. */
  orderId?: Loose | null
}

export interface BargainDetail {
  acProduc: Offered & Pick<Activity, 'actId' | 'orPrice'>
  aprList: Party
  activityMain: Pick<Campaign, 'rule'>
  /** Cut so far, and what is left to the floor. */
  bargainingMoney: Loose
  surplusMoney: Loose
  participateCount: Loose
  /** 2: it is the viewer's own. */
  whether: Loose
}
