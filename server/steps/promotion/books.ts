import { same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { isVoid } from '@/rules/order/afterSale'
import { orderStates } from '@/rules/order/order'
import type { Platform } from '../../platform'
import { referrals } from '../../tables/account/accounts'
import { afterSales, isWhole } from '../../tables/order/afterSales'
import type { KeptOrder, Earner } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'

type Records = Pick<Platform, 'rows'>

/** What one order earns one promoter; what was refunded earns nothing. */
export interface Earning extends Earner {
  order: KeptOrder
  /** 1 to be settled, 2 settled, 3 gone with the refund. */
  state: 1 | 2 | 3
  /** What of it is still in the account, where somebody asks for that. */
  part?: number
}

/**
 * How much of an order stays sold, by the prices of its pieces: what a coupon or points have paid of
 * them is never refunded, and yet earns nothing once they are back.
 */
function keptShare({ rows }: Records, { id, state, products }: KeptOrder): number {
  const requests = rows(afterSales).filter((each) => each.orderId === id && !isVoid(each))
  if (state === orderStates.cancelled || requests.some(isWhole)) return 0
  const back = requests
    .flatMap(({ listRefundProduct }) => listRefundProduct)
    .reduce((sum, { payMoney, refundStock }) => sum + cents(payMoney) * Number(refundStock), 0)
  const worth = products.reduce(
    (sum, { salePrice, quantity }) => sum + cents(salePrice) * Number(quantity),
    0,
  )
  return back ? Math.max(0, 1 - back / worth) : 1
}

function earnedWith(records: Records, order: KeptOrder): Earning[] {
  const { earners = [], state } = order
  if (!earners.length) return []
  const share = keptShare(records, order)
  const isOver = state >= orderStates.completed && state < orderStates.toPrescribe
  return earners.map(({ money, ...earner }) => ({
    ...earner,
    order,
    money: Math.round(money * share),
    state: !share ? 3 : isOver ? 2 : 1,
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

export const sumOf = (earnings: Earning[]): number =>
  earnings.reduce((sum, { money }) => sum + money, 0)
export const settled = (earnings: Earning[]) => earnings.filter(({ state }) => state === 2)
export const pending = (earnings: Earning[]) => earnings.filter(({ state }) => state === 1)

/** The customers whom somebody has brought. */
export const customersOf = ({ rows }: Records, uid: number): number[] =>
  rows(referrals)
    .filter(({ pid }) => same(pid, uid))
    .map((row) => row.uid)
