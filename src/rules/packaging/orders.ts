import type { Loose } from '@/records/loose'
import type { Order } from '@/records/order'
import { isOn, readJson, same } from '../loose'
import { orderStates as S } from '../order/order'

/** Orders of packaging and chips, as their buyer and their seller follow them. */

export const orderTabs = [
  { label: '全部', state: undefined },
  { label: '待付款', state: S.unpaid },
  { label: '待发货', state: S.paid },
  { label: '待收货', state: S.shipped },
  { label: '已完成', state: S.completed },
]

interface PackagingParams {
  /** 1: it needs a contract about its chips. */
  isContract?: Loose
  formCode?: string
}
const paramsOf = ({ params }: Order) => readJson<PackagingParams>(params, {})

export const isOfForm = (order: Order, code?: string): boolean =>
  !!code && paramsOf(order).formCode === code

export type Side = 'buyer' | 'seller'
const notes: Record<Side, [unsigned: string, half: string]> = {
  buyer: ['请等待商家制定合同', '请尽快签订合同'],
  seller: ['请尽快签订合同', '请等待客户签订合同'],
}

/** Cancelled before both had signed: its contract is nobody's task any more. */
export const isContractDropped = ({ state }: Pick<Order, 'state'>, signatures?: Loose): boolean =>
  state === S.cancelled && !same(signatures, 2)

/** How the contract about its chips stands for one of its sides; nothing where none is needed. */
export function chipContract(order: Order, side: Side) {
  if (!isOn(paramsOf(order).isContract)) return undefined
  const { contract } = order
  const signatures = Number(contract?.toType ?? 0)
  if (isContractDropped(order, signatures)) return undefined
  const turn = side === 'buyer' ? 1 : 0
  return {
    note: signatures === 2 ? '已签订合同' : notes[side][signatures === 1 ? 1 : 0],
    signs: !contract || signatures === turn,
    reads: !!contract && signatures > turn,
  }
}

/** Nothing of it was paid yet, and the server says so. */
export const isUntouched = ({ state, actualMoney }: Order): boolean =>
  state === S.unpaid && same(Number(actualMoney ?? NaN), 0)
