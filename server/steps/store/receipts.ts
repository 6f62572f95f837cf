import { twoDigits } from '@/rules/dates'
import { readJson, same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { isVoid, refundStates } from '@/rules/order/afterSale'
import { paidFor } from '@/rules/order/order'
import { orderTypes } from '@/rules/orderTypes'
import type { Platform } from '../../platform'
import { collections } from '../../tables/loyalty/collections'
import { afterSales } from '../../tables/order/afterSales'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { isCancelled, isOver, stateOf } from '../../tables/order/orderState'

/** The money that stores receive. Every figure, chart and settlement of a store is worked out from here. */

export const BY_CODE = 93

/** One payment of a customer to a store; amounts are in cents. */
export interface Receipt {
  id: number
  uid: number
  storeId: number
  orderType: number
  createDate: string
  payTime: string
  money: number
  /** Of it from the customer's wallet, and from what he had paid in at the store. */
  wallet: number
  offline: number
  refunds: { time: string; money: number }[]
  /** Of the refunds together. */
  refunded: number
  /** When the deal was done; missing while goods or a refund are on their way. */
  doneTime?: string
  note?: string
  /** Who has received it at the counter. */
  payee?: number
  order?: KeptOrder
}

type Records = Pick<Platform, 'rows'>

function ofOrder(records: Records, order: KeptOrder): Receipt {
  const money = paidFor(order)
  const requests = records
    .rows(afterSales)
    .filter((request) => request.orderId === order.id && !isVoid(request))
  const isPaid = ({ refundState }: (typeof requests)[number]) =>
    same(refundState, refundStates.paid)
  const refunds = requests.filter(isPaid).map((request) => ({
    time: request.refundOverTime ?? request.createDate ?? order.createDate,
    money: cents(request.refundMoney),
  }))
  const known = refunds.reduce((sum, refund) => sum + refund.money, 0)
  // Of an order that is called off, or given back whole, everything goes back, balances too.
  const isBack = isCancelled(order) || stateOf(order, records) === refundStates.paid
  const backTime = refunds.at(-1)?.time ?? order.overTime ?? order.createDate
  if (isBack && known < money) refunds.push({ time: backTime, money: money - known })
  const times = [order.overTime ?? '', ...refunds.map(({ time }) => time)]
  return {
    id: order.id,
    uid: order.uid,
    storeId: order.merchantId,
    orderType: Number(order.orderType),
    createDate: order.createDate,
    payTime: order.payTime!,
    money,
    wallet: cents(order.balancePayMoney),
    offline: cents(order.offlinePaymentMoney),
    refunds,
    refunded: Math.min(
      money,
      refunds.reduce((sum, refund) => sum + refund.money, 0),
    ),
    doneTime:
      isOver(order, records) && requests.every(isPaid) ? times.toSorted().at(-1) : undefined,
    note: order.note,
    order,
  }
}

/** What these stores have received, by orders, off balances and by their codes, the newest first. */
export function receiptsOf(records: Records, storeIds: number[]): Receipt[] {
  const paid = records
    .rows(orders)
    .filter((order) => order.payTime && storeIds.includes(order.merchantId) && paidFor(order) > 0)
    .map((order) => ofOrder(records, order))
  const byCode = records
    .rows(collections)
    .filter(({ storeId }) => storeIds.includes(storeId ?? 0))
    .map(({ id, payer, payee, storeId, amount, note, payTime }) => ({
      id,
      uid: payer,
      storeId: storeId!,
      orderType: BY_CODE,
      createDate: payTime,
      payTime,
      money: amount,
      wallet: 0,
      offline: 0,
      refunds: [],
      refunded: 0,
      doneTime: payTime,
      note,
      payee,
    }))
  return [...paid, ...byCode].toSorted((a, b) => (a.payTime < b.payTime ? 1 : -1))
}

/** How a customer has paid. */
export function payModeOf({ money, wallet, offline, orderType }: Receipt): string {
  if (orderType === BY_CODE) return '扫码支付'
  const parts = [
    money > wallet + offline && '在线支付',
    wallet > 0 && '余额支付',
    offline > 0 && '线下支付',
  ]
  return parts.filter(Boolean).join('+')
}

/** What was bought, with its specification as pages of a store read it. */
export const goodsOf = ({ order }: Receipt) =>
  (order?.products ?? []).map(({ pic, title, quantity, propertiesList, properties }) => ({
    pic,
    title,
    quantity,
    specs: propertiesList?.length
      ? JSON.stringify(propertiesList)
      : JSON.stringify(readJson(properties, [])).replace(/^\[\]$/, 'DEFAULT_SKU'),
  }))

/** Two days and all between them. */
export interface Period {
  from: string
  to: string
}
const within = ({ from, to }: Period, time: string) =>
  time.slice(0, 10) >= from && time.slice(0, 10) <= to

export const receivedIn = (receipts: Receipt[], period: Period): Receipt[] =>
  receipts.filter(({ payTime }) => within(period, payTime))

const isDeduction = ({ orderType }: Receipt) => orderType === orderTypes.deduction
const sum = <T>(list: T[], amount: (one: T) => number) =>
  list.reduce((total, one) => total + amount(one), 0)

/** What came in and went back, in cents: the turnover is what its three parts come to. */
export function figuresOf(receipts: Receipt[], period: Period) {
  const came = receivedIn(receipts, period)
  const turnover = sum(came, ({ money }) => money)
  const balanceDeduction = sum(came.filter(isDeduction), ({ money }) => money)
  const ordered = came.filter((receipt) => !isDeduction(receipt))
  const balancePayMoney = sum(ordered, ({ wallet }) => wallet)
  const offlineMoney = sum(ordered, ({ offline }) => offline)
  const actualCollection = turnover - balanceDeduction - balancePayMoney
  const refunds = receipts.map(({ refunds }) => refunds.filter(({ time }) => within(period, time)))
  return {
    turnover,
    actualCollection,
    balancePayMoney,
    balanceDeduction,
    offlineMoney,
    orderPayment: actualCollection - offlineMoney,
    validOrder: came.filter(({ money, refunded }) => refunded < money).length,
    receipts: came.length,
    refund: sum(refunds.flat(), ({ money }) => money),
    refundOrder: refunds.filter((list) => list.length).length,
  }
}

const DAY = 86_400_000

/** The points of a chart over a period: hours of one day, days up to a quarter, months of more. */
export function pointsOf({
  from,
  to,
}: Period): { dateTime: string; holds: (t: string) => boolean }[] {
  if (from === to)
    return Array.from({ length: 24 }, (_, hour) => ({
      dateTime: `${twoDigits(hour)}:00`,
      holds: (time) => time.slice(0, 10) === from && time.slice(11, 13) === twoDigits(hour),
    }))
  const first = Date.parse(from)
  const days = Math.min(3660, Math.round((Date.parse(to) - first) / DAY) + 1)
  const all = Array.from({ length: Math.max(0, days) }, (_, day) =>
    new Date(first + day * DAY).toISOString().slice(0, 10),
  )
  const names = days > 92 ? [...new Set(all.map((day) => day.slice(0, 7)))] : all
  return names.map((dateTime) => ({
    dateTime,
    holds: (time) => within({ from, to }, time) && time.startsWith(dateTime),
  }))
}
