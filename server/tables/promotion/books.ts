import { same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { orderStates } from '@/rules/order/order'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { referrals } from '../account/accounts'
import { refundedSoFar } from '../order/refunds'
import { orders, type KeptOrder } from '../order/orders'
import { products } from '../product/products'

type Records = Pick<Platform, 'rows'>

/** What one order earns one promoter. */
export interface Earning {
  order: KeptOrder
  /** 4 he bought himself, 1 his customer did, 2 a customer of a promoter under him, 3 a customer's customer. */
  type: 1 | 2 | 3 | 4
  /** In cents; what was refunded earns nothing. */
  money: number
  /** 1 to be settled, 2 settled, 3 gone with the refund. */
  state: 1 | 2 | 3
}

/** Of what a product promises, whoever stands further off gets a fifth. */
const shares = { 4: 1, 1: 1, 2: 0.2, 3: 0.2 }

export const isPromoter = ({ rows }: Records, uid?: number): boolean =>
  same(rows(people).find(({ id }) => id === uid)?.isDistriUser, 2)

export const inviterOf = ({ rows }: Records, uid?: number): number | undefined =>
  Number(rows(referrals).find((row) => row.uid === uid)?.pid) || undefined

/** Who earns on what somebody buys. */
function earners(records: Records, buyer: number): [uid: number, type: Earning['type']][] {
  const own: [number, Earning['type']][] = isPromoter(records, buyer) ? [[buyer, 4]] : []
  const inviter = inviterOf(records, buyer)
  if (!inviter) return own
  if (isPromoter(records, inviter)) own.push([inviter, 1])
  const above = inviterOf(records, inviter)
  if (above && isPromoter(records, above)) own.push([above, isPromoter(records, inviter) ? 2 : 3])
  return own
}

/** What the product pages promised for an order, in cents. */
function promised({ rows }: Records, { products: lines }: KeptOrder): number {
  return lines.reduce((sum, { id, quantity }) => {
    const product = rows(products).find((each) => each.id === id)
    return sum + cents(product?.commission) * Number(quantity)
  }, 0)
}

/** What somebody has earned by the orders of others and his own, the newest first. */
export function earningsOf(records: Records, uid: number): Earning[] {
  return records
    .rows(orders)
    .filter(({ payTime }) => payTime)
    .flatMap((order): Earning | [] => {
      const type = earners(records, order.uid).find(([earner]) => earner === uid)?.[1]
      if (!type) return []
      const paid = cents(order.money)
      const left = paid && Math.max(0, 1 - refundedSoFar(records, order) / paid)
      const money = Math.round(promised(records, order) * shares[type] * left)
      if (order.state === orderStates.cancelled || !left) return { order, type, money: 0, state: 3 }
      const isOver = order.state >= orderStates.completed && order.state < 20
      return { order, type, money, state: isOver ? 2 : 1 }
    })
    .toSorted((a, b) => (b.order.createDate > a.order.createDate ? 1 : -1))
}

/** What an order costs its store for all who earn on it, in cents. */
export function commissionOn(records: Records, order: KeptOrder): number {
  const money = promised(records, order)
  return earners(records, order.uid).reduce(
    (sum, [, type]) => sum + Math.round(money * shares[type]),
    0,
  )
}

export const sumOf = (earnings: Earning[]): number =>
  earnings.reduce((sum, { money }) => sum + money, 0)
export const settled = (earnings: Earning[]) => earnings.filter(({ state }) => state === 2)
export const pending = (earnings: Earning[]) => earnings.filter(({ state }) => state === 1)

/** The customers whom somebody has brought. */
export const customersOf = ({ rows }: Records, uid: number): number[] =>
  rows(referrals)
    .filter(({ pid }) => same(pid, uid))
    .map((row) => row.uid)
