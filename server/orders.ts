import type { Config } from '@/records/config'
import { isGoods } from '@/rules/delivery'
import { isOn, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { pointsFor, worthOf } from '@/rules/orderAmounts'
import { orderTypes } from '@/rules/orderTypes'
import { payable } from './payments'
import { dateText, type Call, type Platform } from './platform'
import { refuse } from './table'
import { offers } from './tables/activities'
import { configuration } from './tables/config'
import { takenCoupons } from './tables/coupons'
import { orders, shipmentsOf, type KeptOrder } from './tables/orders'
import { changePoints, pointsOf } from './tables/points'
import { products } from './tables/products'
import { purchases } from './tables/purchases'
import { balanceOf, changeOfflineBalance, offlineBalanceOf } from './tables/wallet'

/** The life of an order between its placing and its payment, whatever page it came from. */

export const settingsOf = ({ rows }: Pick<Call, 'rows'>): Config => rows(configuration)[0] ?? {}

/** Takes the order's pieces off the shelves, or puts them back. */
function moveStock({ rows }: Platform, order: KeptOrder, direction: 1 | -1): void {
  for (const { productId, skuId, offerId, quantity } of order.purchases) {
    const sku = rows(products)
      .find(({ id }) => id === productId)
      ?.skus.find((sku) => sku.skuId === skuId)
    if (sku) sku.stock = Number(sku.stock) - direction * quantity
    const offer = rows(offers).find(({ id }) => id === offerId)
    if (offer) offer.payQuantity += direction * quantity
  }
}

function useCoupon({ rows }: Platform, { couponId }: KeptOrder, orderId?: number): void {
  const coupon = rows(takenCoupons).find(({ id }) => id === couponId)
  if (coupon) coupon.orderId = orderId
}

/** Keeps an order: its pieces and its coupon are held for it, and its rows leave the cart. */
export function keepOrder(platform: Platform, order: KeptOrder): void {
  moveStock(platform, order, 1)
  useCoupon(platform, order, order.id)
  const inCart = platform.rows(purchases)
  const gone = new Set(order.purchases.map(({ id }) => id))
  inCart.splice(0, inCart.length, ...inCart.filter(({ id }) => !gone.has(id)))
  platform.rows(orders).push(order)
}

/** Nobody pays this order any more: what it held is free again. Its record stays with whoever calls. */
export function releaseOrder(platform: Platform, order: KeptOrder): void {
  moveStock(platform, order, -1)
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
    points: Math.min(points, worthOf(held, settingsOf(platform).Deduction_Ratio)),
    wallet: Math.min(wallet, cents(balanceOf(platform, uid))),
    offline: Math.min(offline, cents(offlineBalanceOf(platform, uid))),
  }
  const total = points + wallet + offline + online
  return { ...now, online: total - now.points - now.wallet - now.offline }
}

/** What is still missing of an order that is paid bit by bit. */
const restOf = ({ money, expressFee, actualMoney }: KeptOrder) =>
  cents(money) + cents(expressFee) - cents(actualMoney)

const isBegun = (order: KeptOrder) => cents(order.actualMoney) > 0

payable<KeptOrder>('order', 'goods', {
  find: ({ rows }, id) => rows(orders).find((order) => order.id === id),
  mayPay: ({ uid }, user) => uid === user.id,
  title: ({ products: lines }) =>
    lines.length > 1 ? `${lines[0]!.title} 等${lines.length}种商品` : (lines[0]?.title ?? '订单'),
  due(order, asked, platform) {
    if (order.state !== 1) return 0
    if (isBegun(order)) {
      const stage = cents(order.configure?.prepayment)
      return isOn(asked.isFullPayment) ? restOf(order) : Math.min(stage, restOf(order))
    }
    const { online, wallet } = billOf(platform, order)
    return online + wallet
  },
  wallet: (order, platform) => (isBegun(order) ? 0 : billOf(platform, order).wallet),
  paid(platform, order, { amount, wallet }) {
    if (isBegun(order)) order.actualMoney = yuan(cents(order.actualMoney) + amount)
    else settle(platform, order, amount, wallet)
    order.payTime = dateText(platform.now())
    const isPartly = same(order.orderType, orderTypes.instalments) && restOf(order) > 0
    if (!isPartly) dispatch(platform, order)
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
  const isInstalments = same(order.orderType, orderTypes.instalments)
  Object.assign(order, {
    payPointMoney: points ? yuan(points) : undefined,
    params: JSON.stringify({ payPoint }),
    balancePayMoney: wallet ? yuan(wallet) : undefined,
    offlinePaymentMoney: offline ? yuan(offline) : undefined,
    payMoney: yuan(online),
    // What coupon and points have covered is no more to be paid by later instalments.
    actualMoney: yuan(isInstalments ? paid + points + cents(order.discountMoney) : paid),
  })
}

/** A paid order goes to the store, or first to a doctor. */
function dispatch(platform: Platform, order: KeptOrder): void {
  const { products: lines, isOtc } = order
  const isService = !lines.some(isGoods)
  order.state = isOn(isOtc) ? 20 : isService ? 4 : 3
  order.isReminder = order.state === 3 ? 1 : 0
  order.isRefundStock = 1
  order.deliverList = shipmentsOf(order, platform.newId)
  for (const { id, quantity } of lines) {
    const product = platform.rows(products).find((each) => each.id === id)
    if (product) product.sellStock = Number(product.sellStock) + quantity
  }
}
