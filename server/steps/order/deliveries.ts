import { COURIER, PICKUP, wayName } from '@/rules/delivery'
import { same } from '@/rules/loose'
import { orderStates as S } from '@/rules/order/order'
import { isWithStore } from '@/rules/order/storeOrder'
import type { Role } from '../../backstage'
import { dateText, type Platform } from '../../platform'
import { refuse } from '../../table'
import type { CardUse } from '../../tables/loyalty/serviceCards'
import type { KeptOrder, KeptShipment } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { stateOfUse, usesOf } from '../loyalty/serviceCards'
import { isBeingRefunded, isParcel, orderRecord, waitsForGroup } from './orderRecord'

/** From the paid order to the goods in their buyer's hands. A part waits, travels, has arrived, is done. */
const WAITS = 1
const TRAVELS = 2
const ARRIVED = 3
const DONE = 4

const note = (platform: Platform, part: KeptShipment, context: string) =>
  (part.messages = [{ context, ftime: dateText(platform.now()) }, ...(part.messages ?? [])])

/** An order is as far as the part that is the furthest behind. */
export function follow(order: KeptOrder): void {
  const parts = order.deliverList ?? []
  const parcels = parts.filter(isParcel)
  const isAny = (state: number) => parcels.some((parcel) => parcel.state === state)
  if (parts.every(({ state }) => state === DONE)) order.state = S.completed
  else if (isAny(WAITS)) order.state = S.paid
  else if (isAny(TRAVELS)) order.state = S.shipped
  else order.state = isAny(ARRIVED) ? S.arrived : S.ready
  order.isReminder = order.state === S.paid ? order.isReminder : 0
}

/** How a parcel goes: with an express company, or with the store's own courier. */
export type Carriage =
  { express: string; expressNo: string } | { deliveryUserName: string; deliveryUserPhone: string }

/**
 * Nothing leaves the store before a doctor has prescribed it, while its group is not complete, once its
 * order is called off, or while its buyer wants his money back.
 */
function refuseHeld(platform: Platform, order: KeptOrder, part: KeptShipment): void {
  if (!isWithStore(order)) refuse('该订单的处方尚未通过，或订单已结束，不能发货')
  if (waitsForGroup(order, platform)) refuse('该订单还没有成团，暂不能发货')
  if (isBeingRefunded(order, part, platform)) refuse('商品正在售后处理中，请先处理售后')
}

export function ship(
  platform: Platform,
  order: KeptOrder,
  part: KeptShipment,
  how: Carriage,
): void {
  if (part.state !== WAITS || !isParcel(part)) refuse('该发货单已发货')
  refuseHeld(platform, order, part)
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
  part.state = TRAVELS
  order.deliverTime = dateText(platform.now())
  follow(order)
}

/** Lets so many pieces of each line travel on their own, and the others later. */
export function splitOff(
  platform: Platform,
  order: KeptOrder,
  part: KeptShipment,
  taken: number[],
): KeptShipment {
  if (part.state !== WAITS) refuse('该发货单已发货')
  const items = part.extendDTOList
  const isPossible = items.every(
    ({ deliverQuantity }, line) =>
      Number.isInteger(taken[line]) && taken[line]! >= 0 && taken[line]! <= deliverQuantity,
  )
  if (!isPossible) refuse('拆出数量不能超过可拆单数')
  const id = platform.newId()
  const share = (quantityOf: (line: number) => number, deliverId: number) =>
    items.flatMap((item, line) => {
      const quantity = quantityOf(line)
      return quantity
        ? [{ ...item, deliverId, deliverQuantity: quantity, shouldQuantity: quantity }]
        : []
    })
  const leaving = share((line) => taken[line]!, id)
  const staying = share((line) => items[line]!.deliverQuantity - taken[line]!, part.id)
  if (!leaving.length || !staying.length) refuse('拆单数量与当前发货表数量一致')
  const parcel = { ...part, id, extendDTOList: leaving }
  part.extendDTOList = staying
  order.deliverList!.splice(order.deliverList!.indexOf(part), 0, parcel)
  return parcel
}

export function arrive(platform: Platform, order: KeptOrder, part: KeptShipment): void {
  part.state = ARRIVED
  note(platform, part, '快件已签收，感谢使用')
  follow(order)
}

/** The buyer has it: a parcel received, goods picked up, a service used. */
export function finish(order: KeptOrder, parts: KeptShipment[]): void {
  for (const part of parts) part.state = DONE
  follow(order)
}

/** One line of an order is used at the store, and nothing else of it. */
export function useUp(platform: Platform, order: KeptOrder, lineId: unknown): void {
  const isOurs = ({ orderProductId }: { orderProductId?: unknown }) => orderProductId === lineId
  const part = order.deliverList?.find(({ extendDTOList }) => extendDTOList.some(isOurs))
  if (!part || !isWaiting(part)) return
  const taken = part.extendDTOList.map((item) => (isOurs(item) ? item.deliverQuantity : 0))
  const isAlone = part.extendDTOList.length === 1
  order.deliverTime = dateText(platform.now())
  finish(order, [isAlone ? part : splitOff(platform, order, part, taken)])
}

/** A store serves one visit. The first one is the end of the order: nobody takes the card back any more. */
export function redeemUse(
  platform: Platform,
  use: CardUse,
  by: { writeMerchant: string; useUser: string },
): void {
  if (stateOfUse(platform, use) !== 1) refuse('该次卡已使用、已失效，或正在转赠、退款')
  Object.assign(use, by, { useTime: platform.daysAgo(0) })
  const isOurs = ({ id }: { id: number }) => id === use.orderProductId
  const order = platform.rows(orders).find(({ purchases }) => purchases.some(isOurs))
  if (order) useUp(platform, order, use.orderProductId)
}

const hasCodes = (platform: Platform, part: KeptShipment) =>
  part.extendDTOList.some(({ orderProductId }) => usesOf(platform, orderProductId).length)

/** The store gives goods over the counter, or serves what was bought: once, and to nobody who wants his money back. */
export function handOver(platform: Platform, order: KeptOrder, parts: KeptShipment[]): void {
  if (!parts.length || !isWithStore(order) || !parts.every(isWaiting))
    refuse('该订单已核销或不能核销')
  for (const part of parts) {
    if (!same(part.mode, PICKUP)) refuse('该商品由快递配送，不能核销')
    if (hasCodes(platform, part)) refuse('请核销次卡的核销码')
    refuseHeld(platform, order, part)
  }
  order.deliverTime = dateText(platform.now())
  finish(order, parts)
}

const isWaiting = ({ state }: KeptShipment) => state === WAITS

/** What the store can do about an order. */
function storeSteps(platform: Platform, order: KeptOrder): Record<string, () => void> {
  if (waitsForGroup(order, platform)) return {}
  const parts = order.deliverList ?? []
  const open = parts.filter((part) => isWaiting(part) && !isBeingRefunded(order, part, platform))
  const toShip = open.filter(isParcel)
  const toHandOver = open.filter((part) => part.mode === PICKUP && !hasCodes(platform, part))
  const number = () => `YQ${platform.newId()}`
  const steps: Record<string, () => void> = {}
  const send = (part: KeptShipment) =>
    ship(platform, order, part, { express: '云雀速运', expressNo: number() })
  if (toShip.length) {
    steps['发货'] = () => toShip.forEach(send)
    const large = toShip.find(({ extendDTOList }) => extendDTOList.length > 1)
    if (large)
      steps['拆出一件先发'] = () => {
        const taken = large.extendDTOList.map((item, line) => (line ? 0 : item.deliverQuantity))
        send(splitOff(platform, order, large, taken))
      }
    const courier = { deliveryUserName: '小马', deliveryUserPhone: '13600000006' }
    steps['自主配送'] = () => toShip.forEach((part) => ship(platform, order, part, courier))
  }
  const onTheWay = parts.filter(({ state }) => state === TRAVELS)
  if (onTheWay.length)
    steps['送达'] = () => onTheWay.forEach((part) => arrive(platform, order, part))
  if (toHandOver.length) {
    if (order.state === S.paid && !toShip.length) steps['备好货'] = () => (order.state = S.ready)
    steps['核销'] = () => handOver(platform, order, toHandOver)
  }
  return steps
}

/** Plays the store for whoever tries its customers' side alone. */
export const deliveryRole: Role = {
  title: '门店：发货与核销',
  rows: (platform) =>
    platform
      .rows(orders)
      .filter((order) => {
        const { state } = orderRecord(order, platform)
        return state >= S.paid && state < S.completed
      })
      .toReversed()
      .map((order) => ({
        text: `订单${order.id} ${order.name} ${wayName(order.mode)} ${order.products.map(({ title }) => title).join('、')}`,
        steps: storeSteps(platform, order),
      })),
}
