import type { OrderLine } from '@/records/order'
import { registrationStates as S } from '@/rules/clinic/registration'
import { twoDigits } from '@/rules/dates'
import { readJson, same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { isVoid, refundStates } from '@/rules/order/afterSale'
import { paidFor } from '@/rules/order/order'
import { orderTypes } from '@/rules/orderTypes'
import { chartDays, isWithin, type Days } from '@/rules/periods'
import type { Platform } from '../../platform'
import { type KeptRegistration, registrations } from '../../tables/clinic/registrations'
import { collections } from '../../tables/loyalty/collections'
import { afterSales, isWhole } from '../../tables/order/afterSales'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { isCancelled, isOver, stateOf } from '../../tables/order/orderState'
import { payments } from '../../tables/order/payments'

/** The money that stores receive. Every figure, chart and settlement of a store is worked out from here. */

export const BY_CODE = 93

/** Money that came in, or went back. */
export interface Came {
  time: string
  money: number
}

/** What a customer has paid a store for one thing, at once or in stages; amounts are in cents. */
export interface Receipt {
  id: number
  uid: number
  storeId: number
  orderType: number
  createDate: string
  /** Of the first payment: the sale counts then, and once. */
  payTime: string
  /** Together `money`, each on its own day. */
  payments: Came[]
  money: number
  /** Of it from the customer's wallet, and from what he had paid in at the store. */
  wallet: number
  offline: number
  refunds: Came[]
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

/** The payments for an order; balances and all that has no record of its own came with the first. */
function paymentsFor({ rows }: Records, id: number, payTime: string, money: number): Came[] {
  const later = rows(payments)
    .filter((each) => each.door === 'order' && each.target === id && each.state === 'paid')
    .map(({ amount, wallet, payTime: time = '' }) => ({ time, money: amount + wallet }))
    .filter(({ time }) => time > payTime)
  return [{ time: payTime, money: money - sum(later, (each) => each.money) }, ...later]
}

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
  // Of an order that is called off, or refunded as a whole, everything goes back, balances too. Where its
  // goods came back one by one, the store keeps the freight of what it had sent.
  const isBack = isCancelled(order) || requests.some((each) => isPaid(each) && isWhole(each))
  const backTime = refunds.at(-1)?.time ?? order.overTime ?? order.createDate
  if (isBack && known < money) refunds.push({ time: backTime, money: money - known })
  const isDone = isOver(order, records) || stateOf(order, records) === refundStates.paid
  const times = [order.overTime ?? '', ...refunds.map(({ time }) => time)]
  return {
    id: order.id,
    uid: order.uid,
    storeId: order.merchantId,
    orderType: Number(order.orderType),
    createDate: order.createDate,
    payTime: order.payTime!,
    payments: paymentsFor(records, order.id, order.payTime!, money),
    money,
    wallet: cents(order.balancePayMoney),
    offline: cents(order.offlinePaymentMoney),
    refunds,
    refunded: Math.min(
      money,
      refunds.reduce((sum, refund) => sum + refund.money, 0),
    ),
    doneTime: isDone && requests.every(isPaid) ? times.toSorted().at(-1) : undefined,
    note: order.note,
    order,
  }
}

const NUMBER_PAID: number[] = [S.ahead, S.seen, S.returning, S.returned]

/** A patient's number with a doctor. */
function ofNumber({ rows }: Records, kept: KeptRegistration): Receipt {
  const { id, uid, merchantId, createDate, state, endTime } = kept
  const payment = rows(payments).find(
    (each) => each.kind === 'registration' && each.target === id && each.state === 'paid',
  )
  const payTime = payment?.payTime ?? createDate
  const money = cents(kept.money)
  const refunded = state === S.returned ? cents(kept.refundMoney) : 0
  const refundTime = kept.refundTime ?? createDate
  return {
    id,
    uid,
    storeId: merchantId,
    orderType: orderTypes.registration,
    createDate,
    payTime,
    payments: [{ time: payTime, money }],
    money,
    wallet: payment?.wallet ?? 0,
    offline: 0,
    refunds: refunded ? [{ time: refundTime, money: refunded }] : [],
    refunded,
    doneTime: state === S.returned ? refundTime : state === S.seen ? endTime : undefined,
  }
}

/** What these stores have received, by orders, off balances, for numbers and by their codes, the newest first. */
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
      payments: [{ time: payTime, money: amount }],
      money: amount,
      wallet: 0,
      offline: 0,
      refunds: [],
      refunded: 0,
      doneTime: payTime,
      note,
      payee,
    }))
  const forNumbers = records
    .rows(registrations)
    .filter(({ merchantId }) => storeIds.includes(merchantId))
    .filter(({ state, money }) => NUMBER_PAID.includes(state) && cents(money) > 0)
    .map((kept) => ofNumber(records, kept))
  return [...paid, ...byCode, ...forNumbers].toSorted((a, b) => (a.payTime < b.payTime ? 1 : -1))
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

const NUMBER: (Pick<OrderLine, 'title' | 'quantity'> & Partial<OrderLine>)[] = [
  { title: '门诊挂号', quantity: 1 },
]
/** What was bought, with its specification as pages of a store read it. */
export const goodsOf = ({ order, orderType }: Receipt) =>
  (order?.products ?? (orderType === orderTypes.registration ? NUMBER : [])).map(
    ({ pic, title, quantity, propertiesList, properties }) => ({
      pic,
      title,
      quantity,
      specs: propertiesList?.length
        ? JSON.stringify(propertiesList)
        : JSON.stringify(readJson(properties, [])).replace(/^\[\]$/, 'DEFAULT_SKU'),
    }),
  )

/** What came in at that time: of what is paid in stages, those that were paid then. */
export const receivedIn = (receipts: Receipt[], holds: (time: string) => boolean): Receipt[] =>
  receipts.flatMap((receipt) => {
    const payments = receipt.payments.filter(({ time }) => holds(time))
    const [first] = payments
    if (!first) return []
    const isBegun = holds(receipt.payTime)
    return {
      ...receipt,
      payments,
      payTime: first.time,
      money: sum(payments, ({ money }) => money),
      wallet: isBegun ? receipt.wallet : 0,
      offline: isBegun ? receipt.offline : 0,
    }
  })

const isDeduction = ({ orderType }: Receipt) => orderType === orderTypes.deduction
const sum = <T>(list: T[], amount: (one: T) => number) =>
  list.reduce((total, one) => total + amount(one), 0)

/** What came in and went back, in cents: the turnover is what its three parts come to. */
export function figuresOf(receipts: Receipt[], holds: (time: string) => boolean) {
  const came = receivedIn(receipts, holds)
  const sold = receipts.filter(({ payTime }) => holds(payTime))
  const turnover = sum(came, ({ money }) => money)
  const balanceDeduction = sum(came.filter(isDeduction), ({ money }) => money)
  const ordered = came.filter((receipt) => !isDeduction(receipt))
  const balancePayMoney = sum(ordered, ({ wallet }) => wallet)
  const offlineMoney = sum(ordered, ({ offline }) => offline)
  const actualCollection = turnover - balanceDeduction - balancePayMoney
  const refunds = receipts.map(({ refunds }) => refunds.filter(({ time }) => holds(time)))
  return {
    turnover,
    actualCollection,
    balancePayMoney,
    balanceDeduction,
    offlineMoney,
    orderPayment: actualCollection - offlineMoney,
    validOrder: sold.filter(({ money, refunded }) => refunded < money).length,
    receipts: sold.length,
    refund: sum(refunds.flat(), ({ money }) => money),
    refundOrder: refunds.filter((list) => list.length).length,
  }
}

/** The points of a chart over two days and all between them: hours of one day, days up to a quarter, months of more. */
export function pointsOf([first, last]: Days): {
  dateTime: string
  holds: (t: string) => boolean
}[] {
  if (first === last)
    return Array.from({ length: 24 }, (_, hour) => ({
      dateTime: `${twoDigits(hour)}:00`,
      holds: (time) => time.startsWith(`${first} ${twoDigits(hour)}`),
    }))
  return chartDays(first, last, 92).map((dateTime) => ({
    dateTime,
    holds: (time) => isWithin(time, first, last) && time.startsWith(dateTime),
  }))
}
