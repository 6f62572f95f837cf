import { COURIER, isGoods, PICKUP, wayName } from '@/rules/delivery'
import { same } from '@/rules/loose'
import type { Role } from '../../backstage'
import { dateText, type Platform } from '../../platform'
import { refuse } from '../../table'
import type { CardUse } from '../../tables/loyalty/serviceCards'
import type { KeptOrder, KeptShipment } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import {
  isParcel,
  isWaiting,
  partStates as P,
  refundsOf,
  whyHeld,
} from '../../tables/order/orderState'
import { orderOf, stateOfUse, usesOf } from '../loyalty/serviceCards'

/** From the paid order to the goods in their buyer's hands. */

const note = (platform: Platform, part: KeptShipment, context: string) =>
  (part.messages = [{ context, ftime: dateText(platform.now()) }, ...(part.messages ?? [])])

/** The parcels of an order, with what is in them: nobody sends what was given back. */
export const parcelsOf = ({ deliverList = [] }: KeptOrder): KeptShipment[] =>
  deliverList.filter(isParcel).flatMap((parcel) => {
    const extendDTOList = parcel.extendDTOList.filter(({ deliverQuantity }) => deliverQuantity > 0)
    return extendDTOList.length ? [{ ...parcel, extendDTOList }] : []
  })

/** How a parcel goes: with an express company, or with the store's own courier. */
export type Carriage =
  { express: string; expressNo: string } | { deliveryUserName: string; deliveryUserPhone: string }

export function refuseHeld(...which: Parameters<typeof whyHeld>): void {
  const reason = whyHeld(...which)
  if (reason) refuse(reason)
}

export function ship(
  platform: Platform,
  order: KeptOrder,
  part: KeptShipment,
  how: Carriage,
): void {
  refuseHeld(order, part, platform)
  if (!isParcel(part)) refuse('该商品到店自提或使用，不能发货')
  if ('express' in how) {
    Object.assign(part, how, { mobile: '400-000-0066' })
    note(platform, part, '商家已发货，等待快递揽收')
  } else {
    const { deliveryUserName, deliveryUserPhone } = how
    Object.assign(part, { express: wayName(COURIER), mobile: deliveryUserPhone })
    Object.assign(order, how)
    const isBrought = ({ express }: KeptShipment) => express === wayName(COURIER)
    if (order.deliverList!.filter(isParcel).every(isBrought)) order.mode = COURIER
    note(platform, part, `配送员${deliveryUserName}正在为您配送`)
  }
  part.state = P.travels
  order.deliverTime = dateText(platform.now())
}

/**
 * Lets so many pieces of each line travel on their own, and the others later. What its buyer has given
 * back, or wants to, stays where it was.
 */
export function splitOff(
  platform: Platform,
  order: KeptOrder,
  part: KeptShipment,
  taken: number[],
): KeptShipment {
  if (!isWaiting(part)) refuse('该发货单已发货')
  const items = part.extendDTOList
  const { running } = refundsOf(order, platform)
  const isPossible = items.every((item, line) => {
    const quantity = taken[line]!
    const most = item.deliverQuantity - running(item)
    return Number.isInteger(quantity) && quantity >= 0 && quantity <= most
  })
  if (!isPossible) refuse('拆出数量不能超过可拆单数')
  const id = platform.newId()
  const leaving = items.flatMap((item, line) => {
    const quantity = taken[line]!
    const pieces = { deliverQuantity: quantity, shouldQuantity: quantity }
    return quantity ? [{ ...item, ...pieces, deliverId: id }] : []
  })
  const staying = items.flatMap((item, line) => {
    const deliverQuantity = item.deliverQuantity - taken[line]!
    const shouldQuantity = Number(item.shouldQuantity) - taken[line]!
    return shouldQuantity ? [{ ...item, deliverQuantity, shouldQuantity }] : []
  })
  const isAny = staying.some(({ deliverQuantity }) => deliverQuantity > 0)
  if (!leaving.length || !isAny) refuse('拆单数量与当前发货表数量一致')
  const parcel = { ...part, id, extendDTOList: leaving }
  part.extendDTOList = staying
  order.deliverList!.splice(order.deliverList!.indexOf(part), 0, parcel)
  return parcel
}

export function arrive(platform: Platform, part: KeptShipment): void {
  part.state = P.arrived
  note(platform, part, '快件已签收，感谢使用')
}

export const isUnderWay = ({ state }: KeptShipment): boolean =>
  state === P.travels || state === P.arrived

/** The buyer has received what was brought. */
export function receive(parts: KeptShipment[]): void {
  for (const part of parts.filter(isUnderWay)) part.state = P.done
}

/** Goods are picked up at the store, or services used there. The order's time is that of its parcels, else of its goods. */
function complete(platform: Platform, order: KeptOrder, parts: KeptShipment[]): void {
  for (const part of parts) part.state = P.done
  const isLast = !order.deliverList!.some(isGoods) || parts.some(isGoods)
  if (isLast && !order.deliverList!.some(isParcel)) order.deliverTime = dateText(platform.now())
}

/** The part that a line still waits in. */
const waitingPart = ({ deliverList = [] }: KeptOrder, lineId: unknown) =>
  deliverList
    .filter(isWaiting)
    .find(({ extendDTOList }) => extendDTOList.some((item) => item.orderProductId === lineId))

/** One line of an order is used at the store, and nothing else of it. */
export function useUp(platform: Platform, order: KeptOrder, lineId: unknown): void {
  const part = waitingPart(order, lineId)
  if (!part) return
  refuseHeld(order, part, platform, lineId)
  const items = part.extendDTOList
  const taken = items.map((item) => (item.orderProductId === lineId ? item.deliverQuantity : 0))
  const isAll = items.every(({ deliverQuantity }, index) => deliverQuantity === taken[index])
  complete(platform, order, [isAll ? part : splitOff(platform, order, part, taken)])
}

/** A store serves one visit. The first one is the end of the order: nobody takes the card back any more. */
export function redeemUse(
  platform: Platform,
  use: CardUse,
  by: { writeMerchant: string; useUser: string },
): void {
  if (stateOfUse(platform, use) !== 1) refuse('该次卡已使用、已失效，或正在转赠、退款')
  Object.assign(use, by, { useTime: platform.daysAgo(0) })
  const order = orderOf(platform, use)
  const card = order && waitingPart(order, use.orderProductId)
  if (card) complete(platform, order, [card])
}

const hasCodes = (platform: Platform, part: KeptShipment) =>
  part.extendDTOList.some(({ orderProductId }) => usesOf(platform, orderProductId).length)

/** The store gives goods over the counter, or serves what was bought: once, and to nobody who wants his money back. */
export function handOver(platform: Platform, order: KeptOrder, parts: KeptShipment[]): void {
  if (!parts.length) refuse('该订单已核销或不能核销')
  for (const part of parts) {
    if (!same(part.mode, PICKUP)) refuse('该商品由快递配送，不能核销')
    if (hasCodes(platform, part)) refuse('请核销次卡的核销码')
    refuseHeld(order, part, platform)
  }
  complete(platform, order, parts)
}

/** What the store can do about an order. */
function storeSteps(platform: Platform, order: KeptOrder): Record<string, () => void> {
  const parts = order.deliverList ?? []
  const open = parts.filter((part) => !whyHeld(order, part, platform))
  const toShip = open.filter(isParcel)
  const toHandOver = open.filter((part) => part.mode === PICKUP && !hasCodes(platform, part))
  const toPrepare = toHandOver.filter((part) => isGoods(part) && !part.isPrepared)
  const number = () => `YQ${platform.newId()}`
  const steps: Record<string, () => void> = {}
  const send = (part: KeptShipment) =>
    ship(platform, order, part, { express: '云雀速运', expressNo: number() })
  if (toShip.length) {
    steps['发货'] = () => toShip.forEach(send)
    const isSplittable = ({ extendDTOList }: KeptShipment) =>
      extendDTOList.filter(({ deliverQuantity }) => deliverQuantity > 0).length > 1
    const large = toShip.find(isSplittable)
    if (large)
      steps['拆出一件先发'] = () => {
        const first = large.extendDTOList.find(({ deliverQuantity }) => deliverQuantity > 0)
        const taken = large.extendDTOList.map((item) => (item === first ? item.deliverQuantity : 0))
        send(splitOff(platform, order, large, taken))
      }
    const courier = { deliveryUserName: '小马', deliveryUserPhone: '13600000006' }
    steps['自主配送'] = () => toShip.forEach((part) => ship(platform, order, part, courier))
  }
  const onTheWay = parts.filter(({ state }) => state === P.travels)
  if (onTheWay.length) steps['送达'] = () => onTheWay.forEach((part) => arrive(platform, part))
  if (toPrepare.length)
    steps['备好货'] = () => toPrepare.forEach((part) => (part.isPrepared = true))
  if (toHandOver.length) steps['核销'] = () => handOver(platform, order, toHandOver)
  return steps
}

/** Plays the store for whoever tries its customers' side alone. */
export const deliveryRole: Role = {
  title: '门店：发货与核销',
  rows: (platform) =>
    platform
      .rows(orders)
      .toReversed()
      .map((order) => ({
        text: `订单${order.id} ${order.name} ${wayName(order.mode)} ${order.products.map(({ title }) => title).join('、')}`,
        steps: storeSteps(platform, order),
      }))
      .filter(({ steps }) => Object.keys(steps).length),
}
