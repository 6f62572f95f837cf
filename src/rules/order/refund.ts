import type { Loose } from '@/records/loose'
import type { Order, Shipment, ShipmentItem } from '@/records/order'
import { isOn } from '../loose'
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

type Refunded = Pick<Order, 'money' | 'difference' | 'orderRefundList' | 'deliverList'>

/** What has gone back already, or is about to. */
const goneBack = (order: Pick<Order, 'orderRefundList' | 'deliverList'>): number =>
  requestsOf(order)
    .filter((request) => !isVoid(request))
    .reduce((sum, { refundMoney }) => sum + cents(refundMoney), 0)

/** What is left of an order's money for refunds. */
export const remainder = (order: Refunded): number =>
  cents(order.money) - cents(order.difference) - goneBack(order)

/**
 * What the chosen pieces come to. A coupon was taken off the whole order: it is held back as soon as
 * the pieces cost more than what is left. Pieces that cost less than the coupon get all that is left.
 */
export function refundAmount(
  order: Refunded,
  chosen: { money: Loose; integral?: Loose; refundQuantity: number }[],
): { money: number; integral: number } {
  const sum = (amount: (item: (typeof chosen)[number]) => number) =>
    chosen.reduce((total, item) => total + amount(item) * item.refundQuantity, 0)
  const price = sum(({ money }) => cents(money))
  const heldBack = cents(order.difference)
  const left = Math.max(0, remainder(order))
  const isOver = heldBack > 0 && price > left
  const money = price < heldBack ? left : price - heldBack
  return {
    money: isOver ? money : price,
    integral: sum(({ integral }) => Number(integral) || 0),
  }
}

type Paid = Pick<Order, 'payMoney' | 'balancePayMoney'>
export const wholePayment = ({ payMoney, balancePayMoney }: Paid): number =>
  cents(payMoney) + cents(balancePayMoney)

/** All that is left of the payment, where the tenant takes no refunds of single lines. */
export const wholeRefund = (order: Paid & Parameters<typeof goneBack>[0]): number =>
  wholePayment(order) - goneBack(order)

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
