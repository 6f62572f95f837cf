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
  state: 'open' | 'sent' | 'booked' | 'refused'
  title?: string
  phone?: string
  receipt?: string
}

export const transfers = table<Transfer>('bankTransfers')

/** Until the platform has looked at a receipt, nothing else is paid of its order. */
export const isUnderReview = (rows: Platform['rows'], id: number): boolean =>
  rows(transfers).some(({ orderId, state }) => orderId === id && state === 'sent')
