import type { Shipment } from '@/records/order'
import { isGoods, PICKUP } from '@/rules/delivery'
import { isOn, same } from '@/rules/loose'
import { isVoid, refundStates } from '@/rules/order/afterSale'
import { orderStates as S } from '@/rules/order/order'
import type { Platform } from '../../platform'
import { groupOf } from '../activity/groups'
import { afterSales, isWhole, type KeptAfterSale } from './afterSales'
import type { KeptOrder, KeptShipment } from './keptOrder'
import { lineOf } from './orders'

/**
 * Where orders stand. No order keeps its state: it follows from what the order consists of, and every
 * step asks here whether it may happen.
 */

type Records = Pick<Platform, 'rows'>

/** How far a part has come: it lies in the store, is on its way, is there, is with its buyer or used. */
export const partStates = { waits: 1, travels: 2, arrived: 3, done: 4 } as const
const P = partStates

/** Parts of an order that somebody brings. */
export const isParcel = (part: Shipment): boolean => part.mode !== PICKUP && isGoods(part)

type Ended = Pick<KeptOrder, 'ending' | 'deliverList'>
export const isUnpaid = ({ ending, deliverList }: Ended): boolean => !ending && !deliverList
export const isCancelled = ({ ending }: Ended): boolean => ending === S.cancelled

/** The state as the app reads it. */
export function stateOf(order: KeptOrder, records: Records): number {
  const { ending, deliverList: parts, prescription } = order
  if (ending) return ending
  if (!parts) return S.unpaid
  const { whole } = refundsOf(order, records)
  if (whole) return Number(whole.refundState)
  const kept = parts.filter((part) => !isGivenBack(order, part, records))
  if (parts.length && !kept.length) return refundStates.paid
  if (prescription && kept.some(holdsDrugs)) return prescription

  const isAny = (state: number) => kept.some((part) => part.state === state)
  const isReady = (part: KeptShipment) =>
    part.state === P.done || !isGoods(part) || !!part.isPrepared
  if (kept.every(({ state }) => state === P.done)) return S.completed
  if (kept.some((part) => part.state === P.waits && isParcel(part))) return S.paid
  if (isAny(P.travels)) return S.shipped
  if (isAny(P.arrived)) return S.arrived
  return kept.every(isReady) ? S.ready : S.paid
}

/** Whether the deal is done, however it has ended; not while money is still to go back. */
export function isOver(order: KeptOrder, records: Records): boolean {
  const state = stateOf(order, records)
  return state >= S.completed && state < S.toPrescribe
}

/** What was bought in a group stays where it is until the group is complete. */
export const waitsForGroup = ({ groupId }: KeptOrder, records: Records): boolean =>
  same(groupOf(records, groupId)?.state, 0)

const holdsDrugs = (part: KeptShipment): boolean =>
  part.state === P.waits &&
  part.extendDTOList.some(({ isOtc, deliverQuantity }) => isOn(isOtc) && deliverQuantity > 0)

/** Whether something in a part is still to reach its buyer, or to be used by him. */
export const isWaiting = ({ state, extendDTOList }: Shipment): boolean =>
  state === P.waits && extendDTOList.some(({ deliverQuantity }) => deliverQuantity > 0)

/** How many pieces of each line its buyer gets: all but those that he gave back before they left. */
export const piecesSent = ({ products, purchases, deliverList }: KeptOrder): number[] =>
  products.map(({ quantity }, place) =>
    deliverList
      ? deliverList
          .flatMap(({ extendDTOList }) => extendDTOList)
          .filter(({ orderProductId }) => orderProductId === purchases[place]!.id)
          .reduce((sum, item) => sum + item.deliverQuantity, 0)
      : quantity,
  )

/** Why a part can't leave the store, or be used there, now; or a single line of it. */
export function whyHeld(
  order: KeptOrder,
  part: KeptShipment,
  records: Records,
  line?: unknown,
): string | undefined {
  if (order.ending || !isWaiting(part)) return '该商品已发货、已核销，或订单已结束'
  if (order.prescription && holdsDrugs(part)) return '处方尚未通过，药品暂不能交付'
  if (waitsForGroup(order, records)) return '该订单还没有成团，暂不能发货'
  if (refundsOf(order, records).running({ deliverId: part.id, orderProductId: line }))
    return '商品正在售后处理中，请先处理售后'
  return undefined
}

// What its buyer gives back

/** Pieces of one line of an order, of one part, or of that line in that part. */
interface Place {
  orderProductId?: unknown
  deliverId?: unknown
}

const isPaid = ({ refundState }: KeptAfterSale) => same(refundState, refundStates.paid)

/** Whether a request has come to nothing. One about a whole order waits on when its money has not arrived. */
const isOff = (request: KeptAfterSale) =>
  isVoid(request) && !(isWhole(request) && same(request.refundState, refundStates.failed))

/** How many pieces these requests are about. */
export function piecesIn(requests: KeptAfterSale[], { orderProductId, deliverId }: Place): number {
  if (requests.some(isWhole)) return Infinity
  return requests
    .flatMap(({ listRefundProduct }) => listRefundProduct)
    .filter((piece) => !orderProductId || piece.orderProductId === orderProductId)
    .filter((piece) => !deliverId || piece.deliverId === deliverId)
    .reduce((sum, { refundStock }) => sum + Number(refundStock), 0)
}

/** The requests about an order that came to something, and how many pieces they are about. */
export function refundsOf({ id }: KeptOrder, { rows }: Records) {
  const requests = rows(afterSales).filter((each) => each.orderId === id && !isOff(each))
  const paid = requests.filter(isPaid)
  const running = requests.filter((each) => !isPaid(each))
  return {
    /** An order that is refunded as a whole goes the way of its refund. */
    whole: requests.findLast(isWhole),
    ofLines: (place: Place) =>
      piecesIn(
        requests.filter((each) => !isWhole(each)),
        place,
      ),
    taken: (place: Place) => piecesIn(requests, place),
    paid: (place: Place) => piecesIn(paid, place),
    running: (place: Place) => piecesIn(running, place),
  }
}

/** Whether any of the goods that a request is about have left the store: only these can come back to it. */
export const hasGoodsToReturn = (
  { deliverList = [] }: KeptOrder,
  request: KeptAfterSale,
): boolean =>
  deliverList
    .filter((part) => isGoods(part) && part.state > P.waits)
    .some(({ extendDTOList }) => extendDTOList.some((item) => piecesIn([request], item) > 0))

/** How many pieces of a line its buyer has given back, or wants to. */
export function piecesBack(order: KeptOrder, orderProductId: number, records: Records): number {
  const { quantity } = lineOf(order, orderProductId)
  return Math.min(quantity, refundsOf(order, records).taken({ orderProductId }))
}

/** Whether the money for all of a part is back. */
export function isGivenBack(order: KeptOrder, part: KeptShipment, records: Records): boolean {
  const { paid } = refundsOf(order, records)
  return part.extendDTOList.every((item) => paid(item) >= Number(item.shouldQuantity))
}
