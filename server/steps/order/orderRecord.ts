/*
 * Turns a kept order into the record that is sent out, working out state, names, quantities and
 * refund openings afresh on each call instead of storing them. The order's state is settled first,
 * then each shipment is rebuilt with its refunds, and the order's own refund flag is drawn from
 * those finished shipments. Nothing here writes to the kept rows. The helpers for the next part
 * and for stages also feed the payment steps, so what is shown and what is charged come from the
 * same sums.
 */
import type { AfterSale } from '@/records/afterSale'
import type { Order, OrderLine, Shipment, ShipmentItem, Stages } from '@/records/order'
import { readDate } from '@/rules/dates'
import { isGoods, wayName } from '@/rules/delivery'
import { isOn, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { refundStates } from '@/rules/order/afterSale'
import { isPartlyPaid, orderStates as S, restOf } from '@/rules/order/order'
import { moneyPaid, refundable } from '@/rules/order/refund'
import { dateText, type Platform } from '../../platform'
import { configuration } from '../../tables/config'
import { afterSales, isWhole, type KeptAfterSale } from '../../tables/order/afterSales'
import type { KeptOrder, KeptShipment } from '../../tables/order/keptOrder'
import {
  isGivenBack,
  isParcel,
  isWaiting,
  partStates,
  piecesBack,
  piecesSent,
  refundsOf,
  stateOf,
  waitsForGroup,
  whyHeld,
} from '../../tables/order/orderState'
import { receiptOf } from '../../tables/packaging/transfers'
import { products, type ShopProduct } from '../../tables/product/products'
import { contracts } from '../../tables/store/contracts'

/**
 * Order states and refund states share this one table, so one lookup serves both; a number that is
 * missing here is named '售后中' by nameOf.
 */
const stateNames: Record<number, string> = {
  [S.unpaid]: '待付款',
  [S.paid]: '待发货',
  [S.ready]: '待提货',
  [S.shipped]: '待收货',
  [S.arrived]: '已签收',
  [S.completed]: '已完成',
  [S.cancelled]: '已取消',
  [S.refunded]: '已退款',
  [S.closed]: '已关闭',
  [S.toPrescribe]: '待开方',
  [S.consulting]: '问诊中',
  [S.notPrescribed]: '开方失败',
  [S.prescriptionChecked]: '处方审核',
  [S.prescriptionPending]: '处方待确认',
  [S.prescriptionRefused]: '审方失败',
  [refundStates.toPay]: '退款中',
  [refundStates.paying]: '退款中',
  [refundStates.failed]: '退款失败',
  [refundStates.paid]: '已退款',
}

/** A service that was used; one that was given back unused is over, too, but has nothing left. */
const isUsedService = ({ productForm, state, extendDTOList }: Shipment): boolean =>
  same(productForm, 2) && state === 4 && extendDTOList.some((item) => refundable(item) > 0)
/** Whether a service of the order was used already. */
export const isCardUsed = ({ deliverList = [] }: Pick<Order, 'deliverList'>): boolean =>
  deliverList.some(isUsedService)

/** An order as its customer and the store read it, with what its shipments and refunds make of it. */
export function orderRecord(kept: KeptOrder, records: Pick<Platform, 'rows'>): Order {
  const { rows } = records
  // The names taken out here and just below stay out of the answer. Whatever else a kept order
  // holds passes through in fields, so a new internal field must be named here to be kept back.
  const { uid, purchases, couponId, deliveryTime, isDeleted, overTime, reward, ...order } = kept
  const {
    ending,
    prescription,
    stages,
    requestId,
    chipContract,
    chipsFor,
    bundle,
    ways,
    orderKey,
    earners,
    promises,
    ...fields
  } = order
  const whole = rows(afterSales)
    .filter(({ orderId }) => orderId === kept.id)
    .filter(isWhole)
  const state = stateOf(kept, records)
  // A group that is still forming leaves the state at paid; only the name changes, and the
  // reminder flag is held at 0 further down.
  const isForming = state === S.paid && waitsForGroup(kept, records)
  const stateName = isForming ? '待成团' : nameOf(kept, state)
  const deliverList = kept.deliverList?.map((part) => shipmentRecord(part, kept, records))
  // With refunds by line switched off, one used service closes refunds for the whole order, even
  // if other shipments could still be given back.
  const isByLine = isOn(rows(configuration)[0]?.is_open_multiple_refund)
  const isOpen =
    deliverList?.some(({ isRefundStock }) => isRefundStock) &&
    (isByLine || !isCardUsed({ deliverList }))
  // What was given back whole stays on the order's pages as it was bought.
  const sent = piecesSent(kept)
  // Lines, purchases and the sent counts are matched by position, so the three lists must keep the
  // same order. A line with 0 sent pieces falls back to the quantity bought.
  const lines = kept.products.map((line, place) => ({
    ...line,
    quantity: sent[place] || line.quantity,
    ...promised(line, kept, state, rows(products)),
    refundStock: piecesBack(kept, purchases[place]!.id, records),
  }))
  // The stored fields are spread first so that the values worked out here replace them. For a
  // partly paid order that includes payMoney, which then tells the next amount due and not what
  // was last booked.
  return {
    ...fields,
    state,
    stateName,
    ...parcelOf(kept),
    contract: chipContract === undefined ? undefined : { toType: signaturesOf(kept, rows) },
    receipt: receiptOf(rows, kept),
    deliverList,
    products: lines,
    count: piecesIn(sent) || piecesIn(kept.products.map(({ quantity }) => quantity)),
    isReminder: state === S.paid && !isForming ? kept.isReminder : 0,
    isRefundStock: isOpen && state < 30 ? 1 : 0,
    difference: deliverList && yuan(heldBack(kept)),
    ...(isPartlyPaid({ ...fields, state, stateName }) && {
      payMoney: nextPart(kept),
      batchPay: { payMoney: nextPart(kept) },
    }),
    orderRefundList: whole.map(entry).reverse(),
    refundFalseRes: whole.at(-1)?.refundFalseRes,
  }
}

const piecesIn = (list: number[]): number => list.reduce((sum, pieces) => sum + pieces, 0)

/** How many have signed the contract about its chips. */
function signaturesOf({ id, chipContract }: KeptOrder, rows: Platform['rows']) {
  // Counts the two signature fields that are filled, giving 0 to 2. Without a contract row the
  // number kept on the order stands; the caller asks only when that number is defined.
  const contract = rows(contracts).find(({ orderId }) => orderId === id)
  return contract ? [contract.first, contract.second].filter(Boolean).length : chipContract!
}

const DAY = 86_400_000

/** Goods that are sold ahead say when they ship at the latest. */
function promised(
  { id }: OrderLine,
  order: KeptOrder,
  state: number,
  shelf: ShopProduct[],
): Partial<OrderLine> {
  // The days come from the product as it is on the shelf now, so a product that is gone promises
  // nothing. Only undefined means no presale: 0 days still gives a date, the order's own. With 3
  // days, 259,200,000 ms are added to the creation time. Once the order is past paid, the promise
  // is dropped.
  const days = shelf.find((product) => product.id === id)?.presaleDays
  if (days === undefined || state > S.paid) return {}
  const ships = readDate(order.createDate).getTime() + days * DAY
  return {
    estimatedDeliveryTime: dateText(ships),
    estimatedDeliveryTimeStr: dateText(ships, 'n月d日'),
  }
}

/**
 * The order of the checks carries meaning. '部分发货' is reached only when some parcel still waits,
 * because a paid order with no waiting parcel, or with no parcels at all, has already been named
 * '待配货'. A ready order whose waiting parts include no goods is named for redeeming, not for
 * pick-up.
 */
function nameOf({ deliverList = [], actualMoney }: KeptOrder, state: number): string {
  if (state === S.cancelled && cents(actualMoney)) return '已取消，已退款'
  const parcels = deliverList.filter(isParcel)
  if (state === S.paid && !parcels.some(isWaiting)) return '待配货'
  if (state === S.paid && parcels.some(isSent)) return '部分发货'
  if (state === S.ready && !deliverList.filter(isWaiting).some(isGoods)) return '待核销'
  return stateNames[state] ?? '售后中'
}

/**
 * Any state beyond waiting counts, so parcels that have arrived or are finished are sent, too.
 */
const isSent = ({ state }: Shipment) => state > partStates.waits

/** The one parcel of an order that was not split. */
function parcelOf({ deliverList = [], mode }: KeptOrder): Partial<Order> {
  // Takes the first sent parcel in list order; before anything is sent, the empty result adds no
  // fields. The state serves as index into the names: 2 gives '运输中', 3 '已签收', 4 '完成'.
  const [parcel] = deliverList.filter(isParcel).filter(isSent)
  if (!parcel) return {}
  const progress = ['', '', '运输中', '已签收', '完成'][parcel.state]
  return { deliverId: parcel.id, deliverMode: wayName(mode), deliverState: progress }
}

/**
 * Fields are picked one by one, so a new field of a request stays inside until it is added here.
 * The creation date goes out under the name createDat.
 */
const entry = ({ createDate, ...request }: KeptAfterSale): AfterSale => ({
  id: request.id,
  refundType: request.refundType,
  refundState: request.refundState,
  refundMethod: request.refundMethod,
  refundMoney: request.refundMoney,
  refundExpressFee: request.refundExpressFee,
  integral: request.integral,
  refundFalseRes: request.refundFalseRes,
  createDat: createDate,
  refundReviewTime: request.refundReviewTime,
  refundGoodReviewTime: request.refundGoodReviewTime,
  refundOverTime: request.refundOverTime,
  expressTime: request.expressTime,
  receiveTime: request.receiveTime,
})

function shipmentRecord(
  part: KeptShipment,
  order: KeptOrder,
  records: Pick<Platform, 'rows'>,
): Shipment {
  // The names taken out here do not go out with the shipment. Its stored state does, but is
  // replaced below by the standing.
  const { express, expressNo, mobile, messages, isPrepared, ...shipment } = part
  const { taken } = refundsOf(order, records)
  const requests = records.rows(afterSales).filter(({ orderId }) => orderId === order.id)
  const extendDTOList = part.extendDTOList.map((item): ShipmentItem => {
    // Both ids must match, since pieces of one order line may lie in several shipments and a
    // request belongs to the one it names.
    const isAbout = ({ listRefundProduct }: KeptAfterSale) =>
      listRefundProduct.some(
        ({ orderProductId, deliverId }) =>
          orderProductId === item.orderProductId && deliverId === part.id,
      )
    // Where no delivered quantity is set, or it is 0, the planned one is shown. Pieces given back
    // are capped by the planned quantity: with 2 planned and 3 taken, 2 are shown.
    return {
      ...item,
      deliverQuantity: item.deliverQuantity || Number(item.shouldQuantity),
      refundStock: Math.min(Number(item.shouldQuantity), taken(item)),
      refundOrderList: requests.filter(isAbout).map(entry).reverse(),
    }
  })
  // The standing has to be merged before the refund check, because isUsedService reads the state,
  // and a part that was given back counts as done whatever its row says. The check also gets the
  // finished items, with their given-back pieces filled in.
  const standing = partStanding(part, order, records)
  const record = { ...shipment, ...standing, extendDTOList }
  const isOpen = extendDTOList.some((item) => refundable(item) > 0) && !isUsedService(record)
  return { ...record, isRefundStock: isOpen ? 1 : 0 }
}

/** Where a part stands, and whether it may leave the store now. */
const partStanding = (part: KeptShipment, order: KeptOrder, records: Pick<Platform, 'rows'>) => ({
  state: isGivenBack(order, part, records) ? partStates.done : part.state,
  isTimely: whyHeld(order, part, records) ? undefined : 0,
})

/** What of an order says which steps it offers: a list finds its rows by it before it makes them. */
export const standingOf = (order: KeptOrder, records: Pick<Platform, 'rows'>) => ({
  orderType: order.orderType,
  state: stateOf(order, records),
  deliverList: order.deliverList?.map((part) => ({
    ...part,
    ...partStanding(part, order, records),
  })),
})

/** What coupon and points have covered is no money to be given back. */
const heldBack = (order: KeptOrder): number =>
  Math.max(0, cents(order.money) + cents(order.expressFee) - moneyPaid(order))

/** What is due next of an order that is paid by instalments, or by a deposit and the balance. */
export function nextPart(order: KeptOrder): string {
  // A deposit never asks for more than is left: with a prepayment of 100 and 250 left, 100 is due;
  // with 60 left, 60. Without 'fq', or without any configure, the whole rest is due at once.
  const { payMethod, prepayment } = order.configure ?? {}
  const rest = restOf(order)
  return yuan(payMethod === 'fq' ? Math.min(cents(prepayment), rest) : rest)
}

/**
 * Null tells callers that the order has no stages. Sums are made in cents and turned back to yuan
 * at the end. Stages of 100, 200 and 300 with the first in state 2 give amount 600, paid 100 and
 * money 200, the first unpaid stage in list order; once all are paid, money is 0. The list handed
 * out is the order's own array, not a copy, so changing a stage in it changes the order.
 */
export function stagesOf({ stages }: KeptOrder): Stages | null {
  if (!stages) return null
  const sum = (list: typeof stages) =>
    yuan(list.reduce((total, { payAmount }) => total + cents(payAmount), 0))
  const isPaid = ({ state }: (typeof stages)[number]) => same(state, 2)
  return {
    amount: sum(stages),
    paid: sum(stages.filter(isPaid)),
    money: stages.find((stage) => !isPaid(stage))?.payAmount ?? 0,
    stagesList: stages,
  }
}
