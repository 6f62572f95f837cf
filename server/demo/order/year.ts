import { CITY, MAIL, PICKUP } from '@/rules/delivery'
import { customers } from '../member/customers'
import type { OrderRow } from './orders'

/** What the stores sell most of; services are used at the store. */
const shelves: [merchantId: number, products: number[]][] = [
  [11, [2301, 2303, 2201, 2404, 2302, 2206, 2304, 2403, 2105]],
  [12, [2001, 2004, 2002, 2008, 2005, 2007]],
  [15, [2109, 2110]],
]

const PAID = 3
const SHIPPED = 5
const COMPLETED = 7
const CANCELLED = 8

function stateOf(daysAgo: number, turn: number): number {
  if (turn % 17 === 16) return CANCELLED
  if (daysAgo < 3) return PAID
  return daysAgo < 9 ? SHIPPED : COMPLETED
}

/** A year in which forty customers ordered, the more the nearer to today. */
export const yearOfOrders: OrderRow[] = Array.from({ length: 160 }, (_, turn) => {
  const daysAgo = Math.round((360 * (turn / 160) ** 1.7 + 0.2) * 10) / 10
  const customer = customers[(turn * 7) % customers.length]!
  const [merchantId, products] = shelves[turn % 5 === 4 ? 2 : turn % 2]!
  const bought = products[(turn * 5) % products.length]!
  const mode = merchantId === 15 ? PICKUP : turn % 6 === 5 ? CITY : MAIL
  return [
    customer.id,
    merchantId,
    stateOf(daysAgo, turn),
    mode,
    daysAgo,
    [[bought, 1 + (turn % 3)]],
  ]
})
