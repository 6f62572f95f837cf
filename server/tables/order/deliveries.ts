/*
 * Moves the parts of a paid order from the store to the buyer and keeps the order's state in step
 * with them. ship, arrive and finish first set the state of the parts and then call follow, which
 * derives the order's state from them; the other way round it would lag one step behind.
 * storeSteps picks the moves that fit the order as it stands, and deliveryRole offers them for
 * each open order.
 */
import { COURIER, PICKUP, wayName } from '@/rules/delivery'
import { orderStates as S } from '@/rules/order/order'
import type { Role } from '../../backstage'
import { dateText, type Platform } from '../../platform'
import { refuse } from '../../table'
import { isParcel, orderRecord, waitsForGroup } from './orderRecord'
import { orders, type KeptOrder, type KeptShipment } from './orders'

/** From the paid order to the goods in their buyer's hands. A part waits, travels, has arrived, is done. */
const WAITS = 1
const TRAVELS = 2
const ARRIVED = 3
const DONE = 4

/**
 * Builds a new array and doesn't push: splitOff copies a part with its messages still shared, and
 * a push would write into both histories.
 */
const note = (platform: Platform, part: KeptShipment, context: string) =>
  (part.messages = [{ context, ftime: dateText(platform.now()) }, ...(part.messages ?? [])])

/** An order is as far as the part that is the furthest behind. */
export function follow(order: KeptOrder): void {
  const parts = order.deliverList ?? []
  const parcels = parts.filter(isParcel)
  const isAny = (state: number) => parcels.some((parcel) => parcel.state === state)
  // Parts to be picked up aren't among the parcels: one parcel done and a pickup still waiting
  // make the order ready, while one parcel waiting and one travelling leave it paid.
  if (parts.every(({ state }) => state === DONE)) order.state = S.completed
  else if (isAny(WAITS)) order.state = S.paid
  else if (isAny(TRAVELS)) order.state = S.shipped
  else order.state = isAny(ARRIVED) ? S.arrived : S.ready
  order.isReminder = order.state === S.paid ? order.isReminder : 0
}

/** How a parcel goes: with an express company, or with the store's own courier. */
export type Carriage =
  { express: string; expressNo: string } | { deliveryUserName: string; deliveryUserPhone: string }

export function ship(
  platform: Platform,
  order: KeptOrder,
  part: KeptShipment,
  how: Carriage,
): void {
  if (part.state !== WAITS || !isParcel(part)) refuse('该发货单已发货')
  if (waitsForGroup(order, platform)) refuse('该订单还没有成团，暂不能发货')
  // An express parcel carries its company and number itself, whereas the courier's name and phone
  // go to the order, whose mode changes too.
  if ('express' in how) Object.assign(part, how, { mobile: '400-000-0066' })
  else Object.assign(order, how, { mode: COURIER })
  part.state = TRAVELS
  note(platform, part, '商家已发货，等待快递揽收')
  order.deliverTime = dateText(platform.now())
  follow(order)
}

/** Lets the first line of a part travel on its own. */
export function splitOff(platform: Platform, order: KeptOrder, part: KeptShipment): KeptShipment {
  const id = platform.newId()
  const [first, ...rest] = part.extendDTOList
  part.extendDTOList = rest
  // The item takes the new parcel's id as its deliverId, or it would still point at the part it
  // left. Of three lines the first travels in the new parcel, with its full quantity, and two stay
  // in the part.
  const parcel = { ...part, id, extendDTOList: [{ ...first!, deliverId: id }] }
  // The part has to be the very object in the list, since indexOf compares by identity.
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

const isWaiting = ({ state }: KeptShipment) => state === WAITS

/** What the store can do about an order. */
function storeSteps(platform: Platform, order: KeptOrder): Record<string, () => void> {
  if (waitsForGroup(order, platform)) return {}
  const parts = order.deliverList ?? []
  const toShip = parts.filter((part) => isParcel(part) && isWaiting(part))
  const toHandOver = parts.filter((part) => part.mode === PICKUP && isWaiting(part))
  // A function, so that each parcel sent gets a number of its own.
  const number = () => `YQ${platform.newId()}`
  const steps: Record<string, () => void> = {}
  const send = (part: KeptShipment) =>
    ship(platform, order, part, { express: '云雀速运', expressNo: number() })
  if (toShip.length) {
    steps['发货'] = () => toShip.forEach(send)
    // A part with a single line is passed over, as splitting it would leave an empty part behind.
    const large = toShip.find(({ extendDTOList }) => extendDTOList.length > 1)
    if (large) steps['拆出一件先发'] = () => send(splitOff(platform, order, large))
    const courier = { deliveryUserName: '小马', deliveryUserPhone: '13600000006' }
    steps['自主配送'] = () => toShip.forEach((part) => ship(platform, order, part, courier))
  }
  const onTheWay = parts.filter(({ state }) => state === TRAVELS)
  if (onTheWay.length)
    steps['送达'] = () => onTheWay.forEach((part) => arrive(platform, order, part))
  if (toHandOver.length) {
    // Sets the order's state directly, because no state of a part says that its goods are
    // prepared. While a parcel is still to be shipped the step isn't offered.
    if (order.state === S.paid && !toShip.length) steps['备好货'] = () => (order.state = S.ready)
    steps['核销'] = () => {
      order.deliverTime = dateText(platform.now())
      finish(order, toHandOver)
    }
  }
  return steps
}

/** Plays the store until its own pages do. */
export const deliveryRole: Role = {
  title: '门店：发货与核销',
  rows: (platform) =>
    platform
      .rows(orders)
      .filter((order) => {
        const { state } = orderRecord(order, platform)
        // The upper bound is open: a completed order drops out of the list, and its steps with it.
        return state >= S.paid && state < S.completed
      })
      .toReversed()
      .map((order) => ({
        text: `订单${order.id} ${order.name} ${wayName(order.mode)} ${order.products.map(({ title }) => title).join('、')}`,
        steps: storeSteps(platform, order),
      })),
}
