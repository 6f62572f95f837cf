import type { Loose } from '@/records/loose'
import type { Order, Shipment } from '@/records/order'
import type { SkuProperty } from '@/records/product'
import { activities } from '../activity/activities'
import { isGoods, MAIL, PICKUP } from '../delivery'
import { isOn, readJson, same } from '../loose'
import { cents } from '../money'
import { orderTypes } from '../orderTypes'

/** The states of an order. Those of a running refund are its own: see `rules/order/afterSale`. */
export const orderStates = {
  unpaid: 1,
  /** Paid, to be shipped or prepared. */
  paid: 3,
  /** To be picked up, or used at a store. */
  ready: 4,
  shipped: 5,
  arrived: 6,
  completed: 7,
  cancelled: 8,
  refunded: 9,
  closed: 10,
  /** A prescription is asked for, talked over with a doctor, refused, checked, confirmed, not passed. */
  toPrescribe: 20,
  consulting: 21,
  notPrescribed: 22,
  prescriptionChecked: 25,
  prescriptionPending: 26,
  prescriptionRefused: 27,
} as const
const S = orderStates

const isOneOf = (code: Loose | undefined, ...codes: number[]) => codes.includes(Number(code))

// What an order consists of

const entities: Record<string, string> = {
  amp: '&',
  lt: '<',
  gt: '>',
  quot: '"',
  apos: "'",
  nbsp: '\u00a0',
  ensp: '\u2002',
  emsp: '\u2003',
}
/** Stores type values into a page that keeps some signs by their names: "&lt;" is "<". */
const readEntities = (text: Loose) =>
  String(text).replace(/&(\w+);/g, (whole, name: string) => entities[name] ?? whole)

/** A specification as its values, whichever of its spellings a record has. */
export function specsOf(row: {
  propertiesList?: Partial<SkuProperty>[]
  specsList?: Partial<SkuProperty>[]
  specs?: string
  properties?: string
}): string[] {
  const text = row.specs ?? row.properties ?? ''
  const known = row.propertiesList ?? row.specsList ?? []
  const isPlain = !known.length && !text.includes('[') && text !== 'DEFAULT_SKU'
  if (isPlain) return text ? [text] : []
  const values = known.length ? known : readJson<Partial<SkuProperty>[]>(text, [])
  return values.flatMap((entry) => (entry?.value ? readEntities(entry.value) : []))
}

const holds = (form: number) => (order: Pick<Order, 'products'>) =>
  !!order.products?.some(({ productForm }) => same(productForm, form))
export const holdsServices = holds(2)
export const holdsOnlineGoods = holds(3)

/** Whether the buyer gets an account opened, in the states in which he can be shown it. */
export function isOpenProduct({ state, orderType, products = [] }: Order): boolean {
  if (!isOneOf(state, S.ready, S.completed)) return false
  const isOpened = same(products[0]?.fictitiousRule?.openMode, 2)
  return (
    same(orderType, orderTypes.open) ||
    (same(orderType, orderTypes.online) && isOpened) ||
    products.some(({ isOtc }) => isOneOf(isOtc, 6, 8))
  )
}

/** What the buyer got by himself from a completed order: 1 coupons, 2 a membership. */
export function grantOf({ state, orderType, products = [] }: Order): number {
  const rule = products[0]?.fictitiousRule
  const isGranted =
    state === S.completed && same(orderType, orderTypes.online) && same(rule?.openMode, 3)
  return isGranted ? Number(readJson<{ openType?: Loose }>(rule?.params, {}).openType) || 0 : 0
}

/** Names the picture that marks the goods of such an order. */
export const badgeOf = (orderType: Loose | undefined): string | undefined =>
  same(orderType, orderTypes.city)
    ? 'jishida'
    : Object.values(activities).find((kind) => same(kind.orderType, orderType))?.badge

export const isRefunding = ({ state }: Pick<Order, 'state'>): boolean => state >= 30 && state <= 43

const isPickedUp = ({ mode }: Pick<Order, 'mode'>) => mode === PICKUP
const isUnderWay = ({ state }: Pick<Order, 'state'>) => state >= S.paid && state <= S.completed

/** Before its payment and after its end an order shows what was ordered, else how it is delivered. */
export const showsLines = ({ state, orderType }: Pick<Order, 'state' | 'orderType'>): boolean =>
  isOneOf(state, S.unpaid, S.cancelled) || same(orderType, orderTypes.packaging)

/** What a picked-up order shows of its pick-up: the store with its code, or a code to be used there. */
export function pickupOf(order: Order): 'store' | 'code' | undefined {
  const { orderType, products = [] } = order
  if (!isPickedUp(order) || isOneOf(orderType, orderTypes.bundle, orderTypes.deduction)) return
  // Goods are fetched, whatever was bought beside them.
  const isFetched = products.some(isGoods)
  const isOnline = same(orderType, orderTypes.online) || (!isFetched && holdsOnlineGoods(order))
  const isService = same(orderType, orderTypes.service) || (!isFetched && holdsServices(order))
  if (!isOnline && !isService) return 'store'
  const { fictitiousRule, cardRule } = products[0] ?? {}
  const hasCode =
    (isOnline && same(fictitiousRule?.openMode, 1)) || (isService && isOneOf(cardRule, 1, 3))
  return hasCode ? 'code' : undefined
}

/** Whether the code can be shown at the store now. */
export const hasValidCode = (order: Order): boolean => isPickedUp(order) && isUnderWay(order)

/** Nothing but visits, each with a code of its own on a service card: the store takes no other. */
const isOnCards = ({ products = [] }: Order): boolean =>
  products.length > 0 && products.every(({ cardRule }) => same(cardRule, 2))

/** In the list the code stays until the end, but for what is used up by then. */
export function listsCode(order: Order): boolean {
  const { state, orderType } = order
  const isUsedUp =
    state === S.completed &&
    (isOneOf(orderType, orderTypes.deduction, orderTypes.online, orderTypes.service) ||
      holdsServices(order) ||
      holdsOnlineGoods(order))
  return (
    isPickedUp(order) && state > S.unpaid && state < S.cancelled && !isUsedUp && !isOnCards(order)
  )
}

/** The state as the list names it. */
export function stateText({ state, stateName, orderType, mode }: Order): string {
  if (mode === PICKUP && state === S.paid) return '待配货'
  if (state === S.completed && same(orderType, orderTypes.online)) return '订单完成'
  const isUsed = isOneOf(orderType, orderTypes.online, orderTypes.service)
  return isUsed ? stateName.replace('提货', '核销') : stateName
}

// How far it has come

export interface Step {
  text: string
  isReached: boolean
}

/** From the payment to the goods in hand; empty for orders that take another way. */
export function progressOf(order: Order): Step[] {
  const { state, orderType, stateName } = order
  const isPlain = !isOneOf(orderType, orderTypes.bundle, orderTypes.deduction, orderTypes.online)
  const isRunning = (state >= 1 && state <= 7) || (state >= 20 && state <= 29)
  if (!isPlain || !isRunning || holdsServices(order) || holdsOnlineGoods(order)) return []
  const isUsed = same(orderType, orderTypes.service)
  const isPickup = isPickedUp(order)
  const isDrug = isOn(order.isOtc)
  const isNotPrescribed = state === S.notPrescribed
  // Only while the order stands there does its own name say more.
  const toShip = state === S.paid ? stateName : '待发货'
  const byMode = isPickup ? '待自提' : toShip
  const done = isPickup ? '已自提' : '已完成'
  const steps: [text: string, isShown: boolean, isReached: boolean][] = [
    ['待付款', true, true],
    ['开处方', isDrug, state > 1],
    ['开方失败', isNotPrescribed, true],
    [isNotPrescribed ? '重新开方' : '处方审核', isDrug, state > 1 && !isNotPrescribed],
    ['审方失败', state === S.prescriptionRefused, true],
    [isUsed ? '待核销' : byMode, true, state > 1 && state < 20],
    ['待收货', !isPickup, state > 3 && state < 20],
    [isUsed ? '已完成' : done, true, isOneOf(state, S.arrived, S.completed)],
  ]
  return steps.flatMap(([text, isShown, isReached]) => (isShown ? { text, isReached } : []))
}

const mailStates = ['', '未发货', '待收货', '已签收', '已完成']

/** The state of a shipment in words; services have none. */
export function shipmentText(
  { state, mode, productForm }: Pick<Shipment, 'state' | 'mode' | 'productForm'>,
  order: Pick<Order, 'mode'>,
): string {
  const isDone = state === 4
  if (same(productForm, 2)) return ''
  if (same(productForm, 1) && mode === MAIL) return mailStates[state] ?? ''
  if (isPickedUp(order)) return ''
  if (same(productForm, 3)) return isDone ? '已激活' : '待激活'
  if (mode === PICKUP) return isDone ? '已完成' : '待自提'
  return productForm === undefined ? (mailStates[state] ?? '') : ''
}

/** Whether somebody is bringing the shipment, so that its way can be followed. */
export const isTravelling = ({ state, mode }: Pick<Shipment, 'state' | 'mode'>): boolean =>
  mode !== PICKUP && isOneOf(state, 2, 3)

/** A part of a bundle by the way in which it reaches its buyer. */
export function partName({ productForm, mode }: Pick<Shipment, 'productForm' | 'mode'>): string {
  if (productForm === undefined) return '套餐内容'
  if (same(productForm, 2)) return '线下服务'
  if (same(productForm, 3)) return '在线激活'
  return mode === PICKUP ? '自提' : '邮寄'
}

// What its buyer can do

/** What the buyer can do with his order now. `isCardUsed`: its service card was used already. */
export function allowedSteps(order: Order, isCardUsed = false) {
  const { state, orderType } = order
  const isService = same(orderType, orderTypes.service)
  const hasCard = isService || same(orderType, orderTypes.instalments)
  const isBound = isOneOf(orderType, orderTypes.group, orderTypes.packaging) // no refund by itself
  const isEnded = isOneOf(state, S.unpaid, S.cancelled, S.refunded, S.closed) || isRefunding(order)
  return {
    cancel: state === S.unpaid,
    pay: state === S.unpaid,
    remind: state === S.paid && isOn(order.isReminder),
    receive: isOneOf(state, S.shipped, S.arrived),
    rate: state === S.completed && same(order.isEvaluate, 0),
    delete: state === S.cancelled,
    showCards: isService && (state === S.completed || (state === S.ready && isOnCards(order))),
    showGroup:
      same(orderType, orderTypes.group) && state > 1 && state !== S.cancelled && !!order.groupId,
    consult: state === S.consulting,
    prescribe: isOneOf(state, S.toPrescribe, S.notPrescribed, S.prescriptionRefused),
    askRefund: !isBound && !isEnded && !(hasCard && isCardUsed),
    askService: isOneOf(state, S.paid, S.prescriptionChecked, S.prescriptionPending),
    shopOn:
      state > S.shipped && !isOneOf(state, S.toPrescribe, S.notPrescribed, S.prescriptionRefused),
  }
}

// What is paid, and what is left to pay

/** In cents: all that an order's buyer has paid, from whatever account. */
export function paidFor(
  order: Pick<Order, 'orderType' | 'actualMoney' | 'discountMoney' | 'payPointMoney'>,
): number {
  const isBitByBit = same(order.orderType, orderTypes.instalments)
  // There the first payment counts what coupon and points have covered, too.
  const covered = isBitByBit ? cents(order.discountMoney) + cents(order.payPointMoney) : 0
  return Math.max(0, cents(order.actualMoney) - covered)
}

/** Called off after a payment, as when a group stays too small: that money went back. */
export const isPaidBack = (order: Pick<Order, 'state'> & Parameters<typeof paidFor>[0]): boolean =>
  order.state === S.cancelled && paidFor(order) > 0

/** In cents: what an order paid bit by bit still lacks. */
export const restOf = ({
  money,
  expressFee,
  actualMoney,
}: Pick<Order, 'money' | 'expressFee' | 'actualMoney'>): number =>
  cents(money) + cents(expressFee) - cents(actualMoney)

/** Whether further instalments can still be paid: neither cancelled nor being refunded. */
export const takesInstalments = ({ state }: Pick<Order, 'state'>): boolean =>
  !isOneOf(state, S.cancelled, S.refunded, S.closed) && state < 30

/** Paid in part, by a deposit or instalments. */
export const isPartlyPaid = (order: Order): boolean =>
  same(order.orderType, orderTypes.instalments) &&
  cents(order.actualMoney) > 0 &&
  restOf(order) > 0 &&
  takesInstalments(order)
