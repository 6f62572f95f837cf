import type { Loose } from '@/records/loose'
import { table } from '../table'

/** What the counts on the tabs need to know of an order. */
export interface KeptOrder {
  id: number
  uid: number
  /** The store that ships it. */
  merchantId: number
  /** 1 ordinary, 28 custom packaging … */
  orderType: Loose
  /** 1 to be paid, 3 to be shipped, 4 to be picked up, 5 on its way, 7 completed, 8 cancelled. */
  state: number
  /** 1 picked up at the store, 2 by mail, 3 within the city. */
  deliverWay: number
  /** 30: a refund was asked for and waits for the store. */
  refundState?: number
}

type Row = [uid: number, merchantId: number, state: number, deliverWay: number, more?: object]

export const orders = table<KeptOrder>('orders', () => {
  const rows: Row[] = [
    [1001, 11, 1, 2],
    [1001, 11, 3, 2],
    [1001, 12, 3, 1],
    [1001, 12, 5, 2],
    [1001, 11, 7, 2],
    [1001, 11, 7, 3],
    [1001, 13, 3, 2, { orderType: 28 }],
    [1003, 11, 3, 2],
    [1003, 11, 3, 3],
    [1003, 11, 4, 1],
    [1003, 12, 5, 2],
    [1003, 12, 5, 2],
    [1003, 11, 7, 2, { refundState: 30 }],
    [1003, 12, 7, 1],
    [1004, 11, 1, 2],
    [1004, 11, 5, 2, { refundState: 30 }],
    [1004, 12, 4, 1],
    [1002, 14, 3, 2],
    [1002, 14, 7, 2],
    [1005, 11, 7, 3],
  ]
  return rows.map(([uid, merchantId, state, deliverWay, more], index) => ({
    id: 5001 + index,
    uid,
    merchantId,
    orderType: 1,
    state,
    deliverWay,
    ...more,
  }))
})
