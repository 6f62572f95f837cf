import type { Config } from '@/records/config'
import { isGoods, PICKUP } from '@/rules/delivery'
import { isOn, readJson, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { orderStates, restOf, takesInstalments } from '@/rules/order/order'
import { pointsFor, worthOf } from '@/rules/order/orderAmounts'
import { orderTypes } from '@/rules/orderTypes'
import { personOf } from '../../people'
import { dateText, type Call, type Platform } from '../../platform'
import { refuse } from '../../table'
import { offers } from '../../tables/activity/offers'
import { groupOf, join } from '../../tables/activity/groups'
import { configuration } from '../../tables/config'
import { takenCoupons } from '../../tables/loyalty/coupons'
import { changePoints, pointsOf } from '../../tables/loyalty/points'
import { balanceOf, changeOfflineBalance, offlineBalanceOf } from '../../tables/loyalty/wallet'
import { tellStore } from '../../tables/member/messages'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders, shipmentsOf } from '../../tables/order/orders'
import { isCancelled, isUnpaid, stateOf } from '../../tables/order/orderState'
import { payable } from '../../tables/order/payments'
import { purchases, type KeptPurchase } from '../../tables/order/purchases'
import { isUnderReview } from '../../tables/packaging/transfers'
import { bundles } from '../../tables/product/bundles'
import { products } from '../../tables/product/products'
import { earnersOf } from '../../tables/promotion/earners'
import { rewardPayment } from '../loyalty/orderPoints'
import { issueCards } from '../loyalty/serviceCards'
import { isBuyer } from '../store/signing'
import { nextPart, stagesOf } from './orderRecord'

/** The life of an order between its placing and its payment, whatever page it came from. */

export const settingsOf = ({ rows }: Pick<Call, 'rows'>): Config => rows(configuration)[0] ?? {}

type Pieces = Pick<KeptPurchase, 'productId' | 'skuId' | 'offerId' | 'quantity'>[]

/** Takes pieces off the shelves, or puts them back. */
export function moveStock({ rows }: Platform, pieces: Pieces, direction: 1 | -1): void {
  for (const { productId, skuId, offerId, quantity } of pieces) {
    const sku = rows(products)
      .find(({ id }) => id === productId)
      ?.skus.find((sku) => sku.skuId === skuId)
    if (sku) sku.stock = Number(sku.stock) - direction * quantity
    const offer = rows(offers).find(({ id }) => id === offerId)
    if (offer) offer.payQuantity += direction * quantity
  }
}

/** The same for bundles, which are sold in a number of their own. */
export function moveBundles(
  { rows }: Platform,
  { bundle: held }: KeptOrder,
  direction: 1 | -1,
): void {
  const bundle = rows(bundles).find(({ id }) => id === held?.id)
  if (bundle) bundle.quantity -= direction * held!.quantity
}

function useCoupon({ rows }: Platform, { couponId }: KeptOrder, orderId?: number): void {
  const coupon = rows(takenCoupons).find(({ id }) => id === couponId)
  if (coupon) coupon.orderId = orderId
}

/** Keeps an order: its pieces and its coupon are held for it, and its rows leave the cart. */
export function keepOrder(platform: Platform, order: KeptOrder): void {
  moveStock(platform, order.purchases, 1)
  moveBundles(platform, order, 1)
  useCoupon(platform, order, order.id)
  const inCart = platform.rows(purchases)
  const gone = new Set(order.purchases.map(({ id }) => id))
  inCart.splice(0, inCart.length, ...inCart.filter(({ id }) => !gone.has(id)))
  platform.rows(orders).push(order)
}

/** Nobody pays this order any more: what it held is free again. Its record stays with whoever calls. */
export function releaseOrder(platform: Platform, order: KeptOrder): void {
  moveStock(platform, order.purchases, -1)
  moveBundles(platform, order, -1)
  useCoupon(platform, order)
}

const planned = (order: KeptOrder) => ({
  points: cents(order.payPointMoney),
  wallet: cents(order.balancePayMoney),
  offline: cents(order.offlinePaymentMoney),
  online: cents(order.payMoney),
})

/**
 * How an unpaid order would be paid now. A balance that has shrunk since the order was placed covers
 * less of it; the rest is paid online.
 */
export function billOf(platform: Platform, order: KeptOrder): ReturnType<typeof planned> {
  const { points, wallet, offline, online } = planned(order)
  const { uid, integral } = order
  const held = pointsOf(platform, uid)
  if (Number(integral) > held) refuse(`您的积分余额为${held}，不足以购买该产品`)
  const now = {
    points: Math.min(
      points,
      worthOf(held - Number(integral ?? 0), settingsOf(platform).Deduction_Ratio),
    ),
    wallet: Math.min(wallet, cents(balanceOf(platform, uid))),
    offline: Math.min(offline, cents(offlineBalanceOf(platform, uid))),
  }
  const total = points + wallet + offline + online
  return { ...now, online: total - now.points - now.wallet - now.offline }
}

const isBegun = ({ actualMoney }: KeptOrder) => cents(actualMoney) > 0
const isInstalments = ({ orderType }: KeptOrder) => same(orderType, orderTypes.instalments)

/** Paid bit by bit: packaging by its stages, other goods once the first payment has been made. */
const isByParts = (order: KeptOrder) => !!order.stages || (isInstalments(order) && isBegun(order))

/** The next part, or all that is left; nothing once the order is called off. */
function partDue(platform: Platform, order: KeptOrder, isFull: boolean): number {
  if (!takesInstalments({ state: stateOf(order, platform) })) return 0
  const { amount, paid, money } = stagesOf(order) ?? {}
  if (order.stages) return isFull ? cents(amount) - cents(paid) : cents(money)
  return isFull ? restOf(order) : cents(nextPart(order))
}

function bookPart(order: KeptOrder, amount: number): void {
  order.payMoney = yuan((isBegun(order) ? cents(order.payMoney) : 0) + amount)
  order.actualMoney = yuan(cents(order.actualMoney) + amount)
  let left = amount
  for (const stage of order.stages ?? []) {
    if (same(stage.state, 2) || left < cents(stage.payAmount)) continue
    left -= cents(stage.payAmount)
    stage.state = 2
  }
}

payable<KeptOrder>('order', 'goods', {
  find: ({ rows }, id) => rows(orders).find((order) => order.id === id),
  mayPay: (order, user, platform) => isBuyer(platform, user, order),
  isOff: isCancelled,
  isOpen: (order) => isUnpaid(order) && !isByParts(order),
  waitsFor: ({ id }, { rows }) =>
    isUnderReview(rows, id) ? '转账回执正在审核中，请勿重复付款' : undefined,
  title: ({ products: lines }) =>
    lines.length > 1 ? `${lines[0]!.title} 等${lines.length}种商品` : (lines[0]?.title ?? '订单'),
  due(order, asked, platform) {
    if (isByParts(order)) return partDue(platform, order, isOn(asked.isFullPayment))
    if (!isUnpaid(order)) return 0
    const { online, wallet } = billOf(platform, order)
    return online + wallet
  },
  wallet: (order, platform) => (isByParts(order) ? 0 : billOf(platform, order).wallet),
  paid(platform, order, { amount, wallet }) {
    if (isByParts(order)) bookPart(order, amount)
    else settle(platform, order, amount, wallet)
    rewardPayment(platform, order, amount + wallet)
    // However many payments follow, it is sold once.
    order.payTime ??= dateText(platform.now())
    if (!order.earners) Object.assign(order, earnersOf(platform, order))
    const isPartly = isInstalments(order) && restOf(order) > 0
    if (isUnpaid(order) && !isPartly) dispatch(platform, order)
  },
})

/** The first payment has arrived: points and offline balance are booked with it. */
function settle(platform: Platform, order: KeptOrder, online: number, wallet: number): void {
  const { points, offline } = billOf(platform, order)
  const { uid, id, integral } = order
  const what = { source: 2, sourceStr: '订单抵扣', note: `订单${id}` }
  const payPoint = pointsFor(points, settingsOf(platform).Deduction_Ratio) + Number(integral ?? 0)
  if (payPoint) changePoints(platform, uid, -payPoint, what)
  if (offline) changeOfflineBalance(platform, uid, -offline)
  const paid = online + wallet + offline
  Object.assign(order, {
    payPointMoney: points ? yuan(points) : undefined,
    params: JSON.stringify({ ...readJson(order.params, {}), payPoint }),
    balancePayMoney: wallet ? yuan(wallet) : undefined,
    offlinePaymentMoney: offline ? yuan(offline) : undefined,
    payMoney: yuan(online),
    // What coupon and points have covered is no more to be paid by later instalments.
    actualMoney: yuan(isInstalments(order) ? paid + points + cents(order.discountMoney) : paid),
  })
}

/** A paid order goes to the store, or first to a doctor. */
export function dispatch(platform: Platform, order: KeptOrder): void {
  const { products: lines, isOtc } = order
  const isService = !lines.some(isGoods)
  if (isOn(isOtc)) order.prescription = orderStates.toPrescribe
  if (isService) order.mode = PICKUP
  order.isReminder = 1
  order.deliverList = shipmentsOf(order, platform.newId)
  issueCards(platform, order)
  const group = groupOf(platform, order.groupId)
  if (group) join(platform, group, order.uid, order.id)
  for (const { id, quantity } of lines) {
    const product = platform.rows(products).find((each) => each.id === id)
    if (product) product.sellStock = Number(product.sellStock) + quantity
  }
  const pieces = lines.reduce((sum, { quantity }) => sum + quantity, 0)
  const brief = `${personOf(platform, order.uid).nickName} 支付了订单，${lines[0]?.title}等 ${pieces} 件`
  tellStore(platform, order.merchantId, { businessType: 6, templateType: 1, brief }, order)
}
