import type { Loose } from '@/records/loose'
import { isGoods } from '@/rules/delivery'
import { isOn, readJson, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { GOODS, isVoid, refundStates as S, returnWays } from '@/rules/order/afterSale'
import { orderStates } from '@/rules/order/order'
import { refundable, refundAmount, wholePayment } from '@/rules/order/refund'
import { orderTypes } from '@/rules/orderTypes'
import type { Role } from '../../backstage'
import { summed } from '../../lines'
import { dateText, type Platform } from '../../platform'
import { refuse } from '../../table'
import { changePoints, POINTS_BACK } from '../../tables/loyalty/points'
import { changeOfflineBalance, changeWallet } from '../../tables/loyalty/wallet'
import { afterSales, isWhole, refunded, type KeptAfterSale } from '../../tables/order/afterSales'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { takeRewardBack } from '../loyalty/orderPoints'
import { follow } from './deliveries'
import { moveStock, releaseOrder } from './heldOrder'
import { orderRecord } from './orderRecord'

/** A line of an order with the pieces of it that come back. */
export interface Piece {
  orderProductId?: Loose
  refundQuantity: number
}

/** What a request for these pieces, or for the whole order, comes to. */
export function workOut(platform: Platform, kept: KeptOrder, pieces?: Piece[]) {
  const order = orderRecord(kept, platform)
  const items = order
    .deliverList!.filter(({ isRefundStock }) => isOn(isRefundStock))
    .flatMap(({ extendDTOList }) => extendDTOList)
  const once = pieces && summed(pieces, 'orderProductId', 'refundQuantity')
  const chosen = once?.map(({ orderProductId, refundQuantity }) => {
    const parts = items.filter((each) => same(each.orderProductId, orderProductId))
    const [item] = parts
    const left = parts.reduce((sum, part) => sum + refundable(part), 0)
    const isCounted = Number.isInteger(refundQuantity) && refundQuantity > 0
    if (!item || !isCounted || refundQuantity > left) return refuse('非常的抱歉，不能超过可退数量')
    return { ...item, refundQuantity }
  })
  const amount = chosen && refundAmount(order, chosen)
  const left = items.reduce((sum, item) => sum + refundable(item), 0)
  const asked = chosen?.reduce((sum, { refundQuantity }) => sum + refundQuantity, 0) ?? left
  const paid = wholePayment(order) - refundedSoFar(platform, kept)
  // With the freight never more goes back than is left of the payment.
  const unused = asked === left ? unusedFreight(platform, kept) : 0
  const freight = Math.max(0, Math.min(unused, paid - (amount?.money ?? 0)))
  const goods = amount?.money ?? paid - freight
  const points = same(order.orderType, orderTypes.points) ? Number(order.integral) : 0
  return {
    refundPayMoney: yuan(goods),
    refundExpressFee: freight ? yuan(freight) : undefined,
    refundMoney: yuan(goods + freight),
    integral: points && (amount?.integral ?? points),
    listRefundProduct: (chosen ?? []).map(({ orderProductId, refundQuantity }) =>
      refunded(kept, orderProductId, refundQuantity),
    ),
  }
}

export const refundedSoFar = ({ rows }: Pick<Platform, 'rows'>, { id }: KeptOrder): number =>
  rows(afterSales)
    .filter((request) => request.orderId === id && !isVoid(request))
    .reduce((sum, { refundMoney }) => sum + cents(refundMoney), 0)

/** Nobody pays for the way of goods that never left; it is given back once. */
function unusedFreight({ rows }: Platform, { id, deliverList, expressFee }: KeptOrder): number {
  const isReturned = rows(afterSales).some(
    (request) => request.orderId === id && request.refundExpressFee && !isVoid(request),
  )
  return !isReturned && deliverList!.every(({ state }) => state === 1) ? cents(expressFee) : 0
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
  payBack(platform, order, cents(request.refundMoney))
  pointsBack(platform, order, Number(request.integral) || 0)
  end(platform, request, S.paid)
  const pieces = isWhole(request)
    ? order.purchases
    : request.listRefundProduct.map(({ orderProductId, refundStock }) => ({
        ...order.purchases.find(({ id }) => id === orderProductId)!,
        quantity: Number(refundStock),
      }))
  moveStock(platform, pieces, -1)
  closeEmptied(platform, order)
}

/** Parts of which everything came back are done; an order of such parts is over. */
function closeEmptied(platform: Platform, order: KeptOrder): void {
  const { deliverList = [] } = orderRecord(order, platform)
  const isPaid = (request: Pick<KeptAfterSale, 'refundState'>) =>
    isVoid(request) || same(request.refundState, S.paid)
  const isEmpty = (part: (typeof deliverList)[number]) =>
    part.extendDTOList.every(
      (item) => refundable(item) === 0 && (item.refundOrderList ?? []).every(isPaid),
    )
  for (const [place, part] of deliverList.entries())
    if (isEmpty(part)) order.deliverList![place]!.state = 4
  if (deliverList.every(isEmpty)) {
    order.state = S.paid
    returnCover(platform, order)
  } else if (order.state < 7) follow(order)
}

/** Money goes back the way it came: first to the wallet what the wallet gave, the rest online. */
function payBack(platform: Platform, order: KeptOrder, amount: number): void {
  const { id, uid } = order
  const former = platform
    .rows(afterSales)
    .filter(({ orderId, refundState }) => orderId === id && same(refundState, S.paid))
    .reduce((sum, { refundMoney }) => sum + cents(refundMoney), 0)
  const toWallet = Math.min(amount, Math.max(0, cents(order.balancePayMoney) - former))
  if (toWallet) changeWallet(platform, uid, toWallet, { logType: 6, note: '退款', orderId: id })
  takeRewardBack(platform, order, amount)
}

const pointsBack = (platform: Platform, { id, uid }: KeptOrder, points: number) =>
  points &&
  changePoints(platform, uid, points, { source: 2, sourceStr: POINTS_BACK, note: `订单${id}` })

/** Points and offline balance that covered a part of the order come back with the last of it. */
function returnCover(platform: Platform, order: KeptOrder): void {
  const { payPoint } = readJson<{ payPoint?: Loose }>(order.params, {})
  pointsBack(platform, order, (Number(payPoint) || 0) - (Number(order.integral) || 0))
  changeOfflineBalance(platform, order.uid, cents(order.offlinePaymentMoney))
  takeRewardBack(platform, order)
}

/** An order that nobody wants any more; what was paid of it already goes back. */
export function cancelOrder(platform: Platform, order: KeptOrder): void {
  releaseOrder(platform, order)
  if (cents(order.actualMoney)) {
    payBack(platform, order, wholePayment(order))
    returnCover(platform, order)
  }
  order.state = orderStates.cancelled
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
    const isSent = orderOf(platform, request).products.some(isGoods)
    if (!isReturn && isSent)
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
