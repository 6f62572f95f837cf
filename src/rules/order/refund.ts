import type { AfterSale } from '@/records/afterSale'
import type { Loose } from '@/records/loose'
import type { Order, Shipment, ShipmentItem } from '@/records/order'
import { isOn, readJson } from '../loose'
import { cents, yuan } from '../money'
import { isVoid, requestsOf } from './afterSale'

/** What a refund of an order comes to. Amounts are in whole cents but for those that are sent. */

type Counted = Pick<ShipmentItem, 'shouldQuantity' | 'refundStock'>

/** Pieces that can still be given back. */
export const refundable = ({ shouldQuantity, refundStock }: Counted): number =>
  (Number(shouldQuantity) || 0) - (Number(refundStock) || 0)

/** Whether goods are no longer sold; it makes them grey. */
export const isGone = ({ store, isInvalid }: { store?: Loose; isInvalid?: Loose }): boolean =>
  (store !== undefined && Number(store) <= 0) || isOn(isInvalid)

/** An item with the part of it that the buyer gives back. */
export interface Choice extends ShipmentItem {
  refundQuantity: number
  isActive: boolean
}

/** The shipments and items that a refund can still be asked for. */
export const openToRefund = (shipments: Shipment[] = []): (Shipment & { items: Choice[] })[] =>
  shipments.flatMap((shipment) => {
    const items = (shipment.extendDTOList ?? [])
      .filter((item) => refundable(item) > 0)
      .map((item) => ({ ...item, refundQuantity: 1, isActive: false }))
    return items.length && isOn(shipment.isRefundStock) ? { ...shipment, items } : []
  })

type Requested = Pick<Order, 'orderRefundList' | 'deliverList'>
type Refunded = Requested &
  Pick<Order, 'money' | 'difference' | 'params' | 'payPointMoney' | 'integral'>

/** What of something has gone back already, or is about to. */
const goneBack = (order: Requested, amount: (request: AfterSale) => number): number =>
  requestsOf(order)
    .filter((request) => !isVoid(request))
    .reduce((sum, request) => sum + amount(request), 0)

/** What is left for refunds of the money that was paid for goods. */
export const remainder = (order: Refunded): number =>
  cents(order.money) -
  cents(order.difference) -
  goneBack(order, (request) => cents(request.refundMoney) - cents(request.refundExpressFee))

/** What the pieces cost that nobody has asked money back for. */
const worthOfRest = ({ money, deliverList = [] }: Refunded): number =>
  deliverList
    .flatMap(({ extendDTOList }) => extendDTOList ?? [])
    .reduce(
      (rest, item) => rest - cents(item.money) * (Number(item.refundStock) || 0),
      cents(money),
    )

/** All points that an order has cost. */
export const pointsSpent = ({ params, integral }: Pick<Order, 'params' | 'integral'>): number =>
  Number(readJson<{ payPoint?: Loose }>(params, {}).payPoint) || Number(integral) || 0

/** Points that have paid a part of the money come back for so much of it, as far as there are any left. */
function pointsBack(order: Refunded, money: number): number {
  const paid = cents(order.payPointMoney)
  if (!paid) return 0
  const spent = pointsSpent(order)
  const left = spent - goneBack(order, ({ integral }) => Number(integral) || 0)
  return Math.min(Math.max(0, left), Math.round((money * spent) / paid))
}

/**
 * What the chosen pieces come to. Coupon and points were taken off the whole order: they are held back
 * once, as soon as the pieces cost more than what is left. Pieces that cost less than that get all that
 * is left. Of what their price is short of then, points bring back what they have paid.
 */
export function refundAmount(
  order: Refunded,
  chosen: { money: Loose; integral?: Loose; refundQuantity: number }[],
): { money: number; integral: number } {
  const sum = (amount: (item: (typeof chosen)[number]) => number) =>
    chosen.reduce((total, item) => total + amount(item) * item.refundQuantity, 0)
  const price = sum(({ money }) => cents(money))
  const left = Math.max(0, remainder(order))
  const isOver = cents(order.difference) > 0 && price > left
  // The pieces that stay need their price when they come back later.
  const spare = left - (worthOfRest(order) - price)
  const money = isOver ? (spare > 0 ? spare : left) : price
  return {
    money,
    integral: sum(({ integral }) => Number(integral) || 0) + pointsBack(order, price - money),
  }
}

type Paid = Pick<Order, 'payMoney' | 'balancePayMoney'>
export const wholePayment = ({ payMoney, balancePayMoney }: Paid): number =>
  cents(payMoney) + cents(balancePayMoney)

/** All that was paid in money, with the balance at the store. */
export const moneyPaid = (order: Paid & Pick<Order, 'offlinePaymentMoney'>): number =>
  wholePayment(order) + cents(order.offlinePaymentMoney)

/** All that is left of the payment, where the tenant takes no refunds of single lines. */
export const wholeRefund = (order: Paid & Requested): number =>
  Math.max(0, wholePayment(order) - goneBack(order, ({ refundMoney }) => cents(refundMoney)))

/** The chosen pieces as a request names them, shipment by shipment. */
export function refundGroups(chosen: Choice[]) {
  const price = (items: Choice[]) =>
    items.reduce((sum, { money, refundQuantity }) => sum + cents(money) * refundQuantity, 0)
  return [...new Set(chosen.map(({ deliverId }) => deliverId))].map((deliverId) => {
    const items = chosen.filter((item) => item.deliverId === deliverId)
    return { deliverId, refundMoney: yuan(price(items)), refundProductList: items.map(sent) }
  })
}

const sent = (item: Choice) => ({
  id: item.productId,
  deliveryInformation: item.deliverId,
  quantity: item.shouldQuantity,
  skuId: item.skuId,
  isOtc: item.isOtc,
  pic: item.pic,
  refundQuantity: item.refundQuantity,
  actualPrice: item.money,
  salePrice: item.salePrice,
  orderProductId: item.orderProductId,
  isAdd: true,
})
