import { same } from '@/rules/loose'
import { cents } from '@/rules/money'
import type { Platform } from '../../platform'
import { referrals } from '../../tables/account/accounts'
import type { KeptOrder, Earner } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { isCancelled, isOver, piecesBack } from '../../tables/order/orderState'

type Records = Pick<Platform, 'rows'>

/** What one order earns one promoter; what was refunded earns nothing. */
export interface Earning extends Earner {
  order: KeptOrder
  /** 1 to be settled, 2 settled, 3 gone with the refund. */
  state: 1 | 2 | 3
  /** What of it is still in the account, where somebody asks for that. */
  part?: number
}

/** How many pieces of each line stay sold; nothing of an order that was called off, or came back whole. */
export function keptPieces(records: Records, order: KeptOrder): number[] | undefined {
  const kept = order.products.map(
    ({ quantity }, place) =>
      Number(quantity) - piecesBack(order, order.purchases[place]!.id, records),
  )
  const isGone = kept.length > 0 && !kept.some(Boolean)
  return isGone || isCancelled(order) ? undefined : kept
}

/** What an order has sold for, in cents, without what came back. */
export function soldFor(records: Records, order: KeptOrder): number {
  const kept = keptPieces(records, order)
  if (!kept) return 0
  const back = order.products.map(
    ({ salePrice, quantity }, place) => cents(salePrice) * (Number(quantity) - kept[place]!),
  )
  return cents(order.money) - back.reduce((sum, money) => sum + money, 0)
}

/**
 * How much of an order stays sold, however a coupon or points have paid a part of it. What comes back
 * takes along what its own page had promised; where its lines have promised nothing, its price counts.
 * Nothing where all is back.
 */
function keptShare(records: Records, order: KeptOrder): number | undefined {
  const { products, promises = [] } = order
  const pieces = keptPieces(records, order)
  if (!pieces) return undefined
  const lines = products.map(({ salePrice, quantity }, place) => ({
    price: cents(salePrice) * Number(quantity),
    promise: promises[place] ?? 0,
    kept: pieces[place]! / Number(quantity),
  }))
  const by = lines.some(({ promise }) => promise) ? 'promise' : 'price'
  const worth = lines.reduce((sum, line) => sum + line[by], 0)
  return lines.reduce((sum, line) => sum + line[by] * line.kept, 0) / (worth || 1)
}

function earnedWith(records: Records, order: KeptOrder): Earning[] {
  const { earners = [] } = order
  if (!earners.length) return []
  const share = keptShare(records, order)
  const isSettled = isOver(order, records)
  return earners.map(({ money, ...earner }) => ({
    ...earner,
    order,
    money: Math.round(money * (share ?? 0)),
    state: share === undefined ? 3 : isSettled ? 2 : 1,
  }))
}

/** What somebody has earned by the orders of others and his own, the newest first. */
export const earningsOf = (records: Records, uid: number): Earning[] =>
  records
    .rows(orders)
    .filter(({ earners }) => earners?.some((earner) => earner.uid === uid))
    .flatMap((order) => earnedWith(records, order).filter((earning) => earning.uid === uid))
    .toSorted((a, b) => (b.order.createDate > a.order.createDate ? 1 : -1))

/** What an order costs its store for all who earn on it, in cents. */
export const commissionOn = (records: Records, order: KeptOrder): number =>
  sumOf(earnedWith(records, order))

/** What the orders have sold for that somebody earns on. */
export const salesOf = (records: Records, earnings: Earning[]): number =>
  earnings.reduce((sum, { order }) => sum + soldFor(records, order), 0)

export const sumOf = (earnings: Earning[]): number =>
  earnings.reduce((sum, { money }) => sum + money, 0)
export const settled = (earnings: Earning[]) => earnings.filter(({ state }) => state === 2)
export const pending = (earnings: Earning[]) => earnings.filter(({ state }) => state === 1)

/** The customers whom somebody has brought. */
export const customersOf = ({ rows }: Records, uid: number): number[] =>
  rows(referrals)
    .filter(({ pid }) => same(pid, uid))
    .map((row) => row.uid)
