import type { Order } from '@/records/order'
import { cents } from '@/rules/money'
import type { Platform } from '../../platform'
import { table } from '../../table'

/** Money that is sent by bank: offered, receipt sent, arrived or not. */
export interface Transfer {
  id: number
  orderId: number
  uid: number
  /** In cents. */
  amount: number
  isFull: boolean
  /** What had been paid of the order by then, in cents. */
  paidBefore: number
  state: 'open' | 'sent' | 'booked' | 'refused'
  title?: string
  phone?: string
  receipt?: string
  /** Why it was refused. */
  failedMsg?: string
}

export const transfers = table<Transfer>('bankTransfers', () => [], { stays: true })

type Paid = Pick<Order, 'id' | 'actualMoney'>

/** What it was to pay has been paid another way since. */
export const isOutdated = ({ actualMoney }: Paid, { paidBefore }: Transfer): boolean =>
  cents(actualMoney) !== paidBefore

/** What the buyer reads of the receipt that he has sent last. */
export function receiptOf(rows: Platform['rows'], order: Paid): Order['receipt'] {
  const last = rows(transfers).findLast(
    ({ orderId, state }) => orderId === order.id && state !== 'open',
  )
  if (!last || last.state === 'booked' || isOutdated(order, last)) return undefined
  return last.state === 'sent' ? { state: 1 } : { state: 2, failedMsg: last.failedMsg }
}

/** Until the platform has looked at a receipt, nothing else is paid of its order. */
export const isUnderReview = (rows: Platform['rows'], id: number): boolean =>
  rows(transfers).some(({ orderId, state }) => orderId === id && state === 'sent')
