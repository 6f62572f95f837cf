import type { Address } from '@/records/address'
import type { Coupon } from '@/records/coupon'
import type { OrderLine } from '@/records/order'
import type { Purchase } from '@/records/purchase'
import type { User } from '@/records/user'
import { CITY, deliveryOf } from '@/rules/delivery'
import { isOn, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { hasWallet, takesPoints } from '@/rules/order/checkout'
import { orderAmounts, type OrderAmounts } from '@/rules/order/orderAmounts'
import { orderTypes } from '@/rules/orderTypes'
import { dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { receiverAt, addresses } from '../../tables/account/addresses'
import { coupons, stateOfTaken, suits, takenCoupons } from '../../tables/loyalty/coupons'
import { pointsOf } from '../../tables/loyalty/points'
import { balanceOf, offlineBalanceOf } from '../../tables/loyalty/wallet'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { newOrderCode, orders } from '../../tables/order/orders'
import { isCancelled, isUnpaid } from '../../tables/order/orderState'
import type { KeptPurchase } from '../../tables/order/purchases'
import { products } from '../../tables/product/products'
import type { KeptStore } from '../../tables/store/stores'
import { refer } from '../promotion/referrals'
import { keepOrder, releaseOrder, settingsOf } from './heldOrder'

/** What every new order has in common, whatever it is made of. */

/** What is charged: purchase rows, or a bundle as one. */
type Charged = Pick<Purchase, 'price' | 'quantity'> & Partial<Purchase>

/**
 * What the customer has taken and not spent; `id` is that of his own piece. Where no goods are named,
 * a coupon suits that is for all of them.
 */
export function ownCoupons(call: Call, bought: KeptPurchase[]): Coupon[] {
  const { rows, user } = call
  const goods = bought.map(({ productId }) => rows(products).find(({ id }) => id === productId)!)
  return rows(takenCoupons)
    .filter((taken) => taken.uid === user.id && stateOfTaken(call, taken) === 1)
    .flatMap(({ id, couponId }) => {
      const coupon = rows(coupons).find((each) => each.id === couponId)
      if (!coupon) return []
      const isUse = goods.length
        ? goods.every((product) => suits(coupon, product, call))
        : !coupon.productIds && !coupon.categoryId && !coupon.merchantId && !coupon.supplierId
      return [{ ...coupon, id, userCount: 1, isUse }]
    })
}

/** Paid in points and money. */
export const isPointsShop = (bought: KeptPurchase[]): boolean =>
  bought.some(({ purchaseType }) => purchaseType === 2)

/** Services and online goods alone make orders of their own kinds; beside other goods they are a part as any. */
export function byForm(rows: Charged[], kind: number): number {
  const forms = new Set(rows.map(({ productForm }) => Number(productForm ?? 1)))
  if (kind !== orderTypes.ordinary || forms.size > 1 || forms.has(1)) return kind
  return forms.has(2) ? orderTypes.service : orderTypes.online
}

/** What it comes to by the platform's own prices; refused where the buyer was shown something else. */
export function priceOrder(
  call: Call,
  bought: KeptPurchase[],
  rows: Charged[],
  { kind, freight, buyer }: { kind: number; freight: number; buyer: User },
): OrderAmounts {
  const { user, data } = call
  const { couponId, payIntegral, balancePayMoney, offlinePaymentMoney } = data
  if (buyer !== user && (couponId || payIntegral || balancePayMoney || offlinePaymentMoney))
    refuse('为顾客下单不能使用优惠券、积分和余额')
  const config = settingsOf(call)
  const held = pointsOf(call, buyer.id)
  // What can come within the city is both until its buyer has chosen.
  const plain: number[] = deliveryOf(rows).isJs ? [orderTypes.ordinary, orderTypes.city] : []
  const kinds = [kind, byForm(rows, kind), ...(plain.includes(kind) ? plain : [])]
  const isPoints = isPointsShop(bought)
  const usesPoints = isOn(payIntegral)
  if (usesPoints && !kinds.some((type) => takesPoints(config, type))) refuse('该订单不能使用积分')
  const coupon = ownCoupons(call, bought).find(({ id, isUse }) => isUse && same(id, couponId))
  const amounts = orderAmounts({
    rows,
    isPoints,
    freight: yuan(freight),
    coupon,
    points: usesPoints ? { held, ratio: config.Deduction_Ratio } : undefined,
    wallet: hasWallet(config) && balancePayMoney ? balanceOf(call, user.id) : undefined,
    offline:
      isOn(config.is_open_OfflinePayment) && offlinePaymentMoney
        ? offlineBalanceOf(call, user.id)
        : undefined,
  })
  const isActivity = rows.some(({ activityType }) => activityType)
  const minimum = cents(config.Min_Order_Money)
  if (!isActivity && amounts.goods && amounts.goods < minimum)
    refuse(`最小下单金额为${yuan(minimum)}元`)
  if (isPoints && amounts.integral > held)
    refuse(`${buyer === user ? '您' : '顾客'}的积分余额为${held}，不足以购买该产品`)
  if (couponId && amounts.coupon === undefined) refuse('所选优惠券不能用于该订单，请重新选择')
  const isChanged =
    cents(balancePayMoney) !== (amounts.wallet ?? 0) ||
    cents(offlinePaymentMoney) !== (amounts.offline ?? 0)
  if (isChanged) refuse('订单金额有变动，请返回后重新下单')
  return amounts
}

interface Draft {
  buyer: User
  store: KeptStore
  shop?: KeptStore
  /** Where it is brought; missing when its buyer comes for it. */
  address?: Address
  mode: number
  orderType: number
  amounts: OrderAmounts
  /** What it is made of, each with its line. */
  purchases: KeptPurchase[]
  products: OrderLine[]
}

/** The record of an order that waits for its payment. */
export function newOrder(call: Call, draft: Draft): KeptOrder {
  const { text, number, now, newId } = call
  const { buyer, store, shop, address, amounts, ...rest } = draft
  const isPoints = isPointsShop(draft.purchases)
  const optional = (amount: number | undefined) => (amount ? yuan(amount) : undefined)
  return {
    ...rest,
    id: newId(),
    uid: buyer.id,
    code: newOrderCode(call.platform),
    isOtc: draft.products.some(({ isOtc }) => isOn(isOtc)) ? 1 : 0,
    createDate: dateText(now),
    note: text('node'),
    deliveryTime: draft.mode === CITY ? text('jsonDate') : undefined,
    money: yuan(amounts.goods),
    expressFee: optional(amounts.freight),
    discountMoney: isPoints ? amounts.integral : optional(amounts.coupon),
    balancePayMoney: optional(amounts.wallet),
    offlinePaymentMoney: optional(amounts.offline),
    payPointMoney: optional(amounts.points),
    actualMoney: 0,
    payMoney: yuan(amounts.due),
    integral: isPoints ? amounts.integral : undefined,
    integralshop: isPoints ? 1 : undefined,
    ...(address
      ? receiverAt(address)
      : { name: text('userName'), phone: text('phone'), address: (shop ?? store).address }),
    merchantId: store.id,
    merchantName: store.title,
    merchantPhone: (shop ?? store).phone,
    shopId: shop?.id,
    shopName: shop?.title,
    shopAddress: shop?.address,
    isReminder: 0,
    isRefundStock: 0,
    isEvaluate: 0,
    configure: amounts.deposit ? { payMethod: 'fq', prepayment: yuan(amounts.deposit) } : undefined,
    couponId: amounts.coupon === undefined ? undefined : number('couponId'),
  }
}

/**
 * Keeps the order that a call describes, and answers its id. Whoever asks again, since the answer
 * never reached him, gets his former order, as he describes it now.
 */
export function place(call: Call, former: KeptOrder | undefined, drawUp: () => KeptOrder): number {
  const { platform, rows } = call
  refer(call, call.user)
  if (!former) {
    const order = drawUp()
    keepOrder(platform, order)
    return order.id
  }
  if (isCancelled(former)) refuse('订单已取消，请重新下单')
  // Of instalments the first may be paid.
  if (former.payTime || !isUnpaid(former)) return former.id
  const all = rows(orders)
  all.splice(all.indexOf(former), 1)
  releaseOrder(platform, former)
  let order = former
  try {
    order = { ...drawUp(), id: former.id }
  } finally {
    keepOrder(platform, order)
  }
  return order.id
}

/** One of the caller's own addresses; staff may name one of their customer's. */
export function addressOf(call: Call, buyer = call.user): Address | undefined {
  const owners = [call.user.id, buyer.id]
  return call
    .rows(addresses)
    .find(({ id, uid }) => same(id, call.data.addressId) && owners.includes(uid))
}
