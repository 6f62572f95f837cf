import { chartDays, daysOf, isWithin, type Days, type Period } from '@/rules/periods'
import { departments, salespeople, type Salesperson } from '../../demo/promotion/salespeople'
import type { Platform } from '../../platform'
import { adviserOf } from '../../tables/member/members'
import { staff } from '../../tables/member/staff'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { inviterOf } from '../../tables/promotion/earners'
import { choiceOf } from '../../lines'
import { keptPieces, soldFor } from './books'

type Records = Pick<Platform, 'rows'>

/** What a salesperson gets of what he sells, and his team on top. */
export const BONUS = 0.02
export const TEAM_BONUS = 0.005

export const salePeriods: Record<string, Period> = {
  1: 'today',
  2: 'week',
  3: 'month',
  4: 'quarter',
  5: 'year',
}

/** Those of the demo, and everybody else who works for the company. */
export const sellersOf = ({ rows }: Records): Salesperson[] => [
  ...salespeople,
  ...rows(staff)
    .filter(({ id }) => !salespeople.some(({ uid }) => uid === id))
    .map(({ id: uid, realName = '', deptName }) => {
      const { id: deptId } = departments.find(({ name }) => name === deptName) ?? departments[0]!
      return { uid, realName, deptId }
    }),
]

/** An order belongs to its buyer's adviser, or else to the colleague who has brought him; the demo's own have sold the rest. */
export function sellerOf(records: Records, { id, uid }: KeptOrder): Salesperson {
  const all = sellersOf(records)
  const colleague = (of?: number) => (of ? all.find((seller) => seller.uid === of) : undefined)
  return (
    colleague(adviserOf(records, uid)) ??
    colleague(inviterOf(records, uid)) ??
    salespeople[id % salespeople.length]!
  )
}

/** What was sold within a period and paid for, unless all of it came back. */
export const soldIn = (records: Records, first = '', last = ''): KeptOrder[] =>
  records
    .rows(orders)
    .filter(
      (order) =>
        order.payTime && isWithin(order.payTime, first, last) && keptPieces(records, order),
    )

export const turnover = (records: Records, sold: KeptOrder[]): number =>
  sold.reduce((sum, order) => sum + soldFor(records, order), 0)

/** The labels of a chart over a period, each with its days. */
export function stretches(dayType: unknown, now: number): { label: string; days: Days }[] {
  const period = choiceOf(salePeriods, dayType) ?? 'month'
  const [first, last] = daysOf(period, now)
  const isLong = period === 'quarter' || period === 'year'
  return chartDays(first, last, isLong ? 0 : undefined).map((point) =>
    isLong
      ? { label: `${Number(point.slice(5))}月`, days: [`${point}-01`, `${point}-31`] }
      : { label: point.slice(5), days: [point, point] },
  )
}
