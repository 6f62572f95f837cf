import type { Loose } from '@/records/loose'
import type { Order, Shipment } from '@/records/order'
import { MAIL, PICKUP } from '../delivery'
import { same } from '../loose'
import { orderTypes } from '../orderTypes'
import { orderStates as S, type Step } from './order'

/** What the people of a store can do about its orders. */

/** To ship, to hand over at the counter, to verify a service or online goods. */
export type StoreStep = 'fh' | 'zt' | 'hx'

type Part = Pick<Shipment, 'productForm' | 'mode' | 'state' | 'isTimely' | 'merchantId'>
type Row = Pick<Order, 'orderType'> & { deliverList?: Part[] }

const WAITS = 1

const waitsFor: Record<StoreStep, (part: Part) => boolean> = {
  fh: ({ productForm, mode }) => same(productForm, 1) && [2, 3, 4].includes(Number(mode)),
  zt: ({ productForm, mode }) => same(productForm, 1) && same(mode, PICKUP),
  hx: ({ productForm, mode }) => [2, 3].includes(Number(productForm)) && same(mode, PICKUP),
}
const isWaiting = (step: StoreStep, part: Part) =>
  !!waitsFor[step]?.(part) && same(part.state, WAITS)

/** Online goods and services are used at the store; nobody picks them up. */
export const isUsedThere = ({ orderType }: Pick<Order, 'orderType'>): boolean =>
  same(orderType, orderTypes.online) || same(orderType, orderTypes.service)

/** Whether a part of an order offers this step. */
export const getShowOrderItemBtn = (step: StoreStep, part: Part): boolean =>
  isWaiting(step, part) && (step === 'hx' || (part.isTimely ?? '') !== '')

/** Who asks: what he may ship follows from it. */
export interface ShippingRights {
  /** "" stands for all stores. */
  actingStore: Loose
  managedStores: Loose[]
  isHeadOffice: boolean
  isSuperAdmin: boolean
}

function mayHandle({ isTimely, merchantId }: Part, rights: ShippingRights): boolean {
  const { actingStore, managedStores, isHeadOffice, isSuperAdmin } = rights
  if (isSuperAdmin) return true
  const isManaged = managedStores.some((id) => same(id, merchantId))
  const isActing = same(merchantId, actingStore)
  if ((isTimely ?? '') === '') return false
  if (same(isTimely, 0)) return actingStore ? isActing : isHeadOffice || isManaged
  if (same(isTimely, 1)) return isManaged && (!actingStore || isActing)
  return same(isTimely, 3) && isHeadOffice
}

/** Whether an order offers this step; with rights, to the one who has them. */
export function getShowOrderBtn(step: StoreStep, row: Row, rights?: ShippingRights): boolean {
  if (step === 'zt' && isUsedThere(row)) return false
  return (row.deliverList ?? []).some((part) =>
    rights && step !== 'hx'
      ? isWaiting(step, part) && mayHandle(part, rights)
      : getShowOrderItemBtn(step, part),
  )
}

/** Paid and not over: it neither waits for a doctor nor was it called off. */
export const isWithStore = ({ state }: Pick<Order, 'state'>): boolean =>
  state >= S.paid && state < S.completed

/** Goods are handed over, and codes verified, while the order is paid and not yet on its way. */
export const isAtCounter = ({ state }: Pick<Order, 'state'>): boolean =>
  state === S.paid || state === S.ready

/** The steps that a row of a list offers. */
export const offeredSteps = (
  row: Row & Pick<Order, 'state'>,
  rights?: ShippingRights,
): Record<StoreStep, boolean> => ({
  fh: isWithStore(row) && getShowOrderBtn('fh', row, rights),
  zt: isAtCounter(row) && getShowOrderBtn('zt', row, rights),
  hx: isAtCounter(row) && getShowOrderBtn('hx', row, rights),
})

/** The state as the store reads it, and the colour that marks it. */
export function storeStateText(order: Pick<Order, 'state' | 'stateName' | 'orderType'>): string {
  return order.state === S.ready && isUsedThere(order) ? '待核销' : order.stateName
}
export const orderColours: Record<number, string> = {
  [S.ready]: '#009AFF',
  [S.completed]: '#06B252',
  [S.cancelled]: '#FF0101',
}

/** How far an order has come. */
export function storeSteps(order: Pick<Order, 'state' | 'stateName' | 'orderType' | 'mode'>) {
  const { state, stateName, orderType, mode } = order
  if (state < S.unpaid || state > S.completed) return []
  const hasWay = !isUsedThere(order) && !same(orderType, orderTypes.deduction)
  // Its own name says more only while the order stands there.
  const next = state === S.paid ? stateName : '待发货'
  const steps: [text: string, isShown: boolean, isReached: boolean][] = [
    ['待付款', true, true],
    [mode === PICKUP ? '待自提' : next, hasWay, state > S.unpaid],
    ['待收货', mode === MAIL && state !== S.ready, state >= S.shipped],
    ['已完成', true, state === S.completed],
  ]
  return steps.flatMap(([text, isShown, isReached]): Step[] =>
    isShown ? [{ text, isReached }] : [],
  )
}

const partStates = ['', '未发货', '待收货', '已签收', '已完成']
export const partState = ({ state }: Pick<Shipment, 'state'>): string => partStates[state] ?? ''

/** Whether somebody serves as headquarters in the app of the stores. */
export const isHeadquarters = (grants: { groupValue: string; clients?: Loose[] }[] | null) =>
  !!grants?.some(
    ({ groupValue, clients }) =>
      groupValue === 'headquarters_role' && !!clients?.some((client) => same(client, 99)),
  )

/** How many pieces of a line leave for a parcel of their own. */
export interface SplitLine {
  deliverQuantity: Loose
  currentQuantity: Loose
}

/** What is wrong with a split; nothing when it can be made. */
export function splitProblem(lines: SplitLine[]): string | undefined {
  const sum = (amount: (line: SplitLine) => Loose) =>
    lines.reduce((total, line) => total + Number(amount(line)), 0)
  const taken = sum(({ currentQuantity }) => currentQuantity)
  const isWhole = ({ currentQuantity }: SplitLine) => /^\d+$/.test(String(currentQuantity || 0))
  if (!taken || !lines.every(isWhole)) return '请输入要拆分的数量'
  if (lines.some((line) => Number(line.currentQuantity) > Number(line.deliverQuantity)))
    return '拆出数量不能超过可拆单数'
  if (taken === sum(({ deliverQuantity }) => deliverQuantity)) return '拆单数量与当前发货表数量一致'
  return undefined
}
