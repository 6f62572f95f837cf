import type { Loose } from '@/records/loose'
import type { Order, ShipmentItem } from '@/records/order'
import { isOn, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { GOODS, isVoid, refundStates as S, returnWays } from '@/rules/order/afterSale'
import { orderStates } from '@/rules/order/order'
import { moneyPaid, pointsSpent, refundable, refundAmount, wholeRefund } from '@/rules/order/refund'
import { orderTypes } from '@/rules/orderTypes'
import type { Role } from '../../backstage'
import { dateText, type Platform } from '../../platform'
import { refuse } from '../../table'
import { changePoints, POINTS_BACK } from '../../tables/loyalty/points'
import { changeOfflineBalance, changeWallet } from '../../tables/loyalty/wallet'
import { afterSales, isWhole, refunded, type KeptAfterSale } from '../../tables/order/afterSales'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import {
  hasGoodsToReturn,
  isParcel,
  isWaiting,
  partStates,
  piecesIn,
  piecesSent,
  refundsOf,
  stateOf,
} from '../../tables/order/orderState'
import { takeRewardBack } from '../loyalty/orderPoints'
import { moveBundles, moveStock, releaseOrder } from './heldOrder'
import { orderRecord } from './orderRecord'

/** A line of an order with the pieces of it that come back, and the part of the order that holds them. */
export interface Piece {
  orderProductId?: Loose
  deliverId?: Loose
  refundQuantity: number
}

/** What can still be given back, first what lies in the store. */
const openItems = ({ deliverList = [] }: Order): ShipmentItem[] =>
  deliverList
    .filter(({ isRefundStock }) => isOn(isRefundStock))
    .toSorted((a, b) => a.state - b.state)
    .flatMap(({ extendDTOList }) => extendDTOList)

/** The pieces that a request names, each taken once. */
function choose(order: Order, pieces: Piece[]) {
  const items = openItems(order).map((item) => ({ ...item, refundQuantity: 0 }))
  for (const { orderProductId, deliverId, refundQuantity } of pieces) {
    let left = Number.isInteger(refundQuantity) && refundQuantity > 0 ? refundQuantity : Infinity
    for (const item of items) {
      if (!same(item.orderProductId, orderProductId)) continue
      if (deliverId && !same(item.deliverId, deliverId)) continue
      const taken = Math.min(left, refundable(item) - item.refundQuantity)
      item.refundQuantity += taken
      left -= taken
    }
    if (left) refuse('非常的抱歉，不能超过可退数量')
  }
  return items.filter(({ refundQuantity }) => refundQuantity)
}

/** An amount as a request names it, by what it is for. */
const amounts = (goods: number, freight = 0) => ({
  refundPayMoney: yuan(goods),
  refundExpressFee: freight ? yuan(freight) : undefined,
  refundMoney: yuan(goods + freight),
})

/** What a request for these pieces, or for the whole order, comes to. */
export function priceRefund(platform: Platform, kept: KeptOrder, pieces?: Piece[]) {
  const order = orderRecord(kept, platform)
  if (!pieces) {
    const money = wholeRefund(order)
    const freight = Math.min(unusedFreight(platform, kept), money)
    const integral = same(order.orderType, orderTypes.points) ? Number(order.integral) : 0
    return { ...amounts(money - freight, freight), integral, listRefundProduct: [] }
  }
  const chosen = choose(order, pieces)
  const { money, integral } = refundAmount(order, chosen)
  const listRefundProduct = chosen.map((item) => refunded(kept, item, item.refundQuantity))
  return { ...amounts(money), integral, listRefundProduct }
}

const requestsFor = ({ rows }: Pick<Platform, 'rows'>, { id }: KeptOrder) =>
  rows(afterSales).filter((request) => request.orderId === id && !isVoid(request))
const moneyOf = (requests: KeptAfterSale[]) =>
  requests.reduce((sum, { refundMoney }) => sum + cents(refundMoney), 0)

/** Nobody pays for the way of goods that never left; it is given back once. */
function unusedFreight(platform: Platform, order: KeptOrder): number {
  const isReturned = requestsFor(platform, order).some((request) => request.refundExpressFee)
  const isAtStore = order
    .deliverList!.filter(isParcel)
    .every(({ state }) => state === partStates.waits)
  return !isReturned && isAtStore ? cents(order.expressFee) : 0
}

const orderOf = ({ rows }: Platform, { orderId }: KeptAfterSale) =>
  rows(orders).find(({ id }) => id === orderId)!

/** The store agrees: money is paid next, goods come back first. Those that are back already wait for their money. */
export function approve(platform: Platform, request: KeptAfterSale): void {
  const now = dateText(platform.now())
  if (!same(request.refundType, GOODS) || same(request.refundState, S.received)) {
    Object.assign(request, { refundState: S.toPay, refundReviewTime: now })
    return
  }
  request.refundGoodReviewTime = now
  request.refundState = S.approved
  if (request.refundMethod) chooseWay(request, request.refundMethod)
}

/** Mailed goods need the number of their parcel; the others are on their way at once. */
export function chooseWay(request: KeptAfterSale, way: Loose): void {
  request.refundMethod = way
  request.refundState = same(way, returnWays.mail) ? S.approved : S.returning
}

/** The request ends without money: refused by the store, or withdrawn. */
export function end(platform: Platform, request: KeptAfterSale, state: number, why = ''): void {
  const refundOverTime = dateText(platform.now())
  Object.assign(request, { refundState: state, refundOverTime, refundFalseRes: why })
}

export function receiveGoods(platform: Platform, request: KeptAfterSale): void {
  Object.assign(request, { refundState: S.received, receiveTime: dateText(platform.now()) })
}

/** Pays what was asked for, and books what comes back. */
export function payRefund(platform: Platform, request: KeptAfterSale): void {
  const order = orderOf(platform, request)
  takeBack(platform, order, request)
  if (isWhole(request)) {
    giveRestBack(platform, order)
    end(platform, request, S.paid)
  } else payForPieces(platform, order, request)
  if (stateOf(order, platform) !== S.paid) return
  takeRewardBack(platform, order)
  const hasLeft = piecesSent(order).some(Boolean)
  if (!hasLeft) moveBundles(platform, order, -1)
}

/**
 * The freight belongs to the refund after which nothing is left to be sent, whichever was asked for
 * first; the last refund brings all points that are left.
 */
function payForPieces(platform: Platform, order: KeptOrder, request: KeptAfterSale): void {
  if (!order.deliverList!.filter(isParcel).some(isWaiting)) {
    // With the freight never more goes back than is left of the payment.
    const left = moneyPaid(order) - moneyOf(requestsFor(platform, order))
    const freight = Math.min(unusedFreight(platform, order), left)
    if (freight > 0) Object.assign(request, amounts(cents(request.refundMoney), freight))
  }
  payBack(platform, order, cents(request.refundMoney))
  const points = pointsLeft(platform, order)
  end(platform, request, S.paid)
  if (stateOf(order, platform) === S.paid) request.integral = points
  pointsBack(platform, order, Number(request.integral) || 0)
}

/**
 * What never left the store stays there, and is in no parcel any more. Of what has left only goods that
 * come back can be sold again; a service that is given back was never used.
 */
function takeBack(platform: Platform, order: KeptOrder, request: KeptAfterSale): void {
  const { ofLines } = refundsOf(order, platform)
  for (const part of order.deliverList!)
    for (const item of part.extendDTOList) {
      const isUnused = part.state === partStates.waits || same(part.productForm, 2)
      const isBack = isUnused || same(request.refundType, GOODS)
      const quantity = isWhole(request)
        ? Number(item.shouldQuantity) - ofLines(item)
        : piecesIn([request], item)
      if (isUnused) item.deliverQuantity -= quantity
      const purchase = order.purchases.find(({ id }) => id === item.orderProductId)
      if (isBack && purchase) moveStock(platform, [{ ...purchase, quantity }], -1)
    }
}

const paidRefunds = (platform: Platform, order: KeptOrder) =>
  requestsFor(platform, order).filter(({ refundState }) => same(refundState, S.paid))

/** Money goes back the way it came, to each account what it gave: the wallet, the online payment, the balance at the store. */
function payBack(platform: Platform, order: KeptOrder, amount: number): void {
  const { id, uid } = order
  const former = moneyOf(paidRefunds(platform, order))
  const wallet = cents(order.balancePayMoney)
  const within = (from: number, to: number) =>
    Math.max(0, Math.min(former + amount, to) - Math.max(former, from))
  const toWallet = within(0, wallet)
  if (toWallet) changeWallet(platform, uid, toWallet, { logType: 6, note: '退款', orderId: id })
  changeOfflineBalance(platform, uid, within(wallet + cents(order.payMoney), moneyPaid(order)))
  takeRewardBack(platform, order, amount)
}

const pointsLeft = (platform: Platform, order: KeptOrder): number =>
  paidRefunds(platform, order).reduce(
    (left, { integral }) => left - (Number(integral) || 0),
    pointsSpent(order),
  )

const pointsBack = (platform: Platform, { id, uid }: KeptOrder, points: number) =>
  points &&
  changePoints(platform, uid, points, { source: 2, sourceStr: POINTS_BACK, note: `订单${id}` })

/** All that an order has cost and that is not back yet. */
function giveRestBack(platform: Platform, order: KeptOrder): void {
  payBack(platform, order, moneyPaid(order) - moneyOf(paidRefunds(platform, order)))
  pointsBack(platform, order, pointsLeft(platform, order))
}

/** An order that nobody wants any more; what was paid of it already goes back. */
export function cancelOrder(platform: Platform, order: KeptOrder): void {
  releaseOrder(platform, order)
  if (cents(order.actualMoney)) {
    giveRestBack(platform, order)
    takeRewardBack(platform, order)
  }
  order.ending = orderStates.cancelled
}

function reviewSteps(platform: Platform, request: KeptAfterSale): Record<string, () => void> {
  const state = Number(request.refundState)
  const isReturn = same(request.refundType, GOODS)
  const pay = {
    付款: () => payRefund(platform, request),
    付款失败: () => end(platform, request, S.failed, '付款账户已注销'),
  }
  const refuseIt = (why: string) => () => end(platform, request, S.refused, why)
  if (state === S.asked) {
    const steps: Record<string, () => void> = {
      同意: () => approve(platform, request),
      拒绝: refuseIt('商品不符合退款条件'),
    }
    if (!isReturn && hasGoodsToReturn(orderOf(platform, request), request))
      steps['改为退货退款'] = () => {
        request.refundType = GOODS
        approve(platform, request)
      }
    return steps
  }
  if (state === S.returning)
    return {
      收到退货: () => receiveGoods(platform, request),
      拒收退货: refuseIt('退回的商品影响二次销售'),
    }
  if (state === S.toPay || (isReturn && state === S.received))
    return { 开始付款: () => (request.refundState = S.paying), ...pay }
  // A part can be asked for anew; an order that failed as a whole waits for its money.
  return state === S.paying || (state === S.failed && isWhole(request)) ? pay : {}
}

/** Plays the store that looks into requests for refunds, until its own pages do. */
export const refundRole: Role = {
  title: '门店：售后',
  rows: (platform) =>
    platform
      .rows(afterSales)
      .toReversed()
      .map((request) => ({
        text: `售后${request.id} 订单${request.orderId} ${same(request.refundType, GOODS) ? '退货退款' : '仅退款'} ￥${request.refundMoney}`,
        steps: reviewSteps(platform, request),
      }))
      .filter(({ steps }) => Object.keys(steps).length),
}
