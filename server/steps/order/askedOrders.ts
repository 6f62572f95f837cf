import type { Order } from '@/records/order'
import { same } from '@/rules/loose'
import { orderStates as S } from '@/rules/order/order'
import type { Call } from '../../platform'
import { refuse } from '../../table'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { stateOf } from '../../tables/order/orderState'
import { isBuyer } from '../store/signing'
import { orderRecord } from './orderRecord'
import { choiceOf } from '../../lines'

export const ownOrders = (call: Call) => call.own(orders).filter(({ isDeleted }) => !isDeleted)

/** An order of the customer's, or packaging that a store of his has ordered. */
export const boughtOrder = (call: Call, id: number): KeptOrder =>
  call
    .rows(orders)
    .find((order) => order.id === id && !order.isDeleted && isBuyer(call, call.user, order)) ??
  refuse('订单不存在')

/** The one that a field of the call names. */
export const ownOrder = (call: Call, field = 'id'): KeptOrder =>
  boughtOrder(call, call.number(field))

/** What the tabs of a list ask for, where it is more than one state. */
const tabs: Record<string, number[]> = {
  '-1': [S.ready],
  [S.shipped]: [S.shipped, S.arrived],
}

/** The page of a list that a call asks for by state, kind and words, the latest first. */
export function askedOrders(call: Call, list: KeptOrder[]): Order[] {
  const { data, text } = call
  const state = Number(data.state) || 0
  const search = text('search').trim()
  const states = choiceOf(tabs, state) ?? [state]
  const found = list.filter((order) => {
    const isKind = !data.orderType || same(order.orderType, data.orderType)
    const words = [order.id, order.code, ...order.products.map(({ title }) => title)]
    return (
      isKind &&
      !same(order.orderType, data.neOrderType) &&
      words.join(' ').includes(search) &&
      (!state || states.includes(stateOf(order, call)))
    )
  })
  return latestPage(call, found).map((order) => orderRecord(order, call))
}

/** Only the rows of this page are worth being made. */
export const latestPage = (call: Call, found: KeptOrder[]): KeptOrder[] =>
  call.page(found.toSorted((a, b) => b.createDate.localeCompare(a.createDate)))
