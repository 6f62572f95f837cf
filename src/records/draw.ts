import type { Loose } from './loose'

export interface Draw {
  title: string
  /** 1 its result comes with the join, 2 it is drawn at `luckTime`. */
  luckType: Loose
  luckTime?: string
  startTime: string
  endTime: string
  /** How often one customer may join; -1 for any number. */
  frequency: Loose
}

export interface Prize {
  id: Loose
  pic?: string
  title?: string
  prizeName?: string
  /** 1 a coupon, 3 no prize. */
  type: Loose
}

/** Somebody who has joined, or won. */
export interface DrawGuest {
  uid: Loose
  avatar?: string
  nickName?: string
  prizeName?: string
}

/** A join of the customer's own. */
export interface OwnDraw {
  id: Loose
  /** 0 still to be drawn, 1 drawn, 2 redeemed. */
  isDraw: Loose
  type?: Loose
  prizeName?: string
  /** The prize is sent to an address. */
  isSend?: Loose
  addressId?: Loose
  userAddress?: { address: string; house?: string }
  createDate: string
}
