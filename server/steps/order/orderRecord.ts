import type { AfterSale } from '@/records/afterSale'
import type { Order, OrderLine, Shipment, ShipmentItem, Stages } from '@/records/order'
import { readDate } from '@/rules/dates'
import { isGoods, PICKUP, wayName } from '@/rules/delivery'
import { isOn, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { isVoid, refundStates } from '@/rules/order/afterSale'
import { isPartlyPaid, orderStates as S, restOf } from '@/rules/order/order'
import { refundable, wholePayment } from '@/rules/order/refund'
import { isWithStore } from '@/rules/order/storeOrder'
import { dateText, type Platform } from '../../platform'
import { groupOf } from '../../tables/activity/groups'
import { configuration } from '../../tables/config'
import { afterSales, isWhole, type KeptAfterSale } from '../../tables/order/afterSales'
import type { KeptOrder, KeptShipment } from '../../tables/order/keptOrder'
import { receiptOf } from '../../tables/packaging/transfers'
import { products, type ShopProduct } from '../../tables/product/products'
import { contracts } from '../../tables/store/contracts'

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

/** What was bought in a group stays where it is until the group is complete. */
export const waitsForGroup = ({ groupId }: KeptOrder, platform: Pick<Platform, 'rows'>): boolean =>
  same(groupOf(platform, groupId)?.state, 0)

/** Parts of an order that somebody brings. */
export const isParcel = (part: Shipment): boolean => part.mode !== PICKUP && isGoods(part)
/** A service that was used; one that was given back unused is over, too, but has nothing left. */
const isUsedService = ({ productForm, state, extendDTOList }: Shipment): boolean =>
  same(productForm, 2) && state === 4 && extendDTOList.some((item) => refundable(item) > 0)
/** Whether a service of the order was used already. */
export const isCardUsed = ({ deliverList = [] }: Pick<Order, 'deliverList'>): boolean =>
  deliverList.some(isUsedService)
const isSent = ({ state }: Shipment) => state > 1

/** A request that is still to end in money; one about a whole order is so even after the money failed to arrive. */
const isRunning = (request: KeptAfterSale): boolean =>
  isWhole(request) && same(request.refundState, refundStates.failed)
    ? true
    : !isVoid(request) && !same(request.refundState, refundStates.paid)

/** Whether the buyer wants his money back for something of this part. */
export function isBeingRefunded(
  { id }: KeptOrder,
  part: Shipment,
  { rows }: Pick<Platform, 'rows'>,
): boolean {
  const isOfPart = (piece: { orderProductId: number }) =>
    part.extendDTOList.some(({ orderProductId }) => same(orderProductId, piece.orderProductId))
  return rows(afterSales).some(
    (request) =>
      request.orderId === id &&
      isRunning(request) &&
      (isWhole(request) || request.listRefundProduct.some(isOfPart)),
  )
}

/** How many pieces of a line its buyer has given back, or wants to. */
export function piecesBack(
  { id, purchases, products: lines }: KeptOrder,
  orderProductId: number,
  { rows }: Pick<Platform, 'rows'>,
): number {
  const { quantity } = lines[purchases.findIndex((row) => row.id === orderProductId)]!
  const requests = rows(afterSales).filter(({ orderId }) => orderId === id)
  const isAll = requests.some((request) => isWhole(request) && isRunning(request))
  return isAll ? quantity : taken(requests, orderProductId, quantity)
}

/** An order as its customer and the store read it, with what its shipments and refunds make of it. */
export function orderRecord(kept: KeptOrder, { rows }: Pick<Platform, 'rows'>): Order {
  const { uid, purchases, couponId, deliveryTime, isDeleted, overTime, reward, ...order } = kept
  const {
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
  const requests = rows(afterSales).filter(({ orderId }) => orderId === kept.id)
  const whole = requests.filter(isWhole)
  // An order that is refunded as a whole goes the way of its refund.
  const leading = whole.findLast(
    (request) => !isVoid(request) || same(request.refundState, refundStates.failed),
  )
  const state = leading ? Number(leading.refundState) : kept.state
  const deliverList = kept.deliverList?.map((part) => ({
    ...shipmentRecord(part, kept, requests),
    isTimely:
      isWithStore(kept) && !waitsForGroup(kept, { rows }) && !isBeingRefunded(kept, part, { rows })
        ? 0
        : undefined,
  }))
  const isByLine = isOn(rows(configuration)[0]?.is_open_multiple_refund)
  const isOpen =
    deliverList?.some(({ isRefundStock }) => isRefundStock) &&
    (isByLine || !isCardUsed({ deliverList }))
  return {
    ...fields,
    state,
    stateName: nameOf(kept, state),
    ...parcelOf(kept),
    contract: chipContract === undefined ? undefined : { toType: signaturesOf(kept, rows) },
    receipt: receiptOf(rows, kept),
    deliverList,
    products: kept.products.map((line, place) => ({
      ...line,
      ...promised(line, kept, rows(products)),
      refundStock: taken(requests, purchases[place]!.id, line.quantity),
    })),
    count: kept.products.reduce((sum, { quantity }) => sum + Number(quantity), 0),
    isRefundStock: isOpen && state < 30 ? 1 : 0,
    difference: deliverList && yuan(heldBack(kept)),
    ...(isPartlyPaid({ ...fields, stateName: '' }) && {
      payMoney: nextPart(kept),
      batchPay: { payMoney: nextPart(kept) },
    }),
    orderRefundList: whole.map(entry).reverse(),
    refundFalseRes: whole.at(-1)?.refundFalseRes,
  }
}

/** How many have signed the contract about its chips. */
function signaturesOf({ id, chipContract }: KeptOrder, rows: Platform['rows']) {
  const contract = rows(contracts).find(({ orderId }) => orderId === id)
  return contract ? [contract.first, contract.second].filter(Boolean).length : chipContract!
}

const DAY = 86_400_000

/** Goods that are sold ahead say when they ship at the latest. */
function promised({ id }: OrderLine, order: KeptOrder, shelf: ShopProduct[]): Partial<OrderLine> {
  const days = shelf.find((product) => product.id === id)?.presaleDays
  if (days === undefined || order.state > S.paid) return {}
  const date = new Date(readDate(order.createDate).getTime() + days * DAY)
  return {
    estimatedDeliveryTime: dateText(date.getTime()),
    estimatedDeliveryTimeStr: `${date.getMonth() + 1}月${date.getDate()}日`,
  }
}

function nameOf({ mode, deliverList = [] }: KeptOrder, state: number): string {
  if (state === S.paid && mode === PICKUP) return '待配货'
  if (state === S.paid && deliverList.filter(isParcel).some(isSent)) return '部分发货'
  return stateNames[state] ?? '售后中'
}

/** The one parcel of an order that was not split. */
function parcelOf({ deliverList = [], mode }: KeptOrder): Partial<Order> {
  const [parcel] = deliverList.filter(isParcel).filter(isSent)
  if (!parcel) return {}
  const progress = ['', '', '运输中', '已签收', '完成'][parcel.state]
  return { deliverId: parcel.id, deliverMode: wayName(mode), deliverState: progress }
}

/** Pieces of a line that requests have taken; those that came to nothing give them back. */
const taken = (requests: KeptAfterSale[], orderProductId: unknown, quantity: number): number => {
  const running = requests.filter((request) => !isVoid(request))
  if (running.some(isWhole)) return quantity
  return running
    .flatMap(({ listRefundProduct }) => listRefundProduct)
    .filter((piece) => piece.orderProductId === orderProductId)
    .reduce((sum, { refundStock }) => sum + Number(refundStock), 0)
}

const entry = ({ createDate, ...request }: KeptAfterSale): AfterSale => ({
  id: request.id,
  refundType: request.refundType,
  refundState: request.refundState,
  refundMethod: request.refundMethod,
  refundMoney: request.refundMoney,
  refundFalseRes: request.refundFalseRes,
  createDat: createDate,
  refundReviewTime: request.refundReviewTime,
  refundGoodReviewTime: request.refundGoodReviewTime,
  refundOverTime: request.refundOverTime,
  expressTime: request.expressTime,
  receiveTime: request.receiveTime,
})

/** Pieces of a line that earlier parcels hold, where it was split. */
function before(part: KeptShipment, { deliverList = [] }: KeptOrder, line: unknown): number {
  return deliverList
    .slice(0, deliverList.indexOf(part))
    .flatMap(({ extendDTOList }) => extendDTOList)
    .filter(({ orderProductId }) => orderProductId === line)
    .reduce((sum, { shouldQuantity }) => sum + Number(shouldQuantity), 0)
}

function shipmentRecord(part: KeptShipment, order: KeptOrder, requests: KeptAfterSale[]): Shipment {
  const { express, expressNo, mobile, messages, ...shipment } = part
  const extendDTOList = part.extendDTOList.map((item): ShipmentItem => {
    const { orderProductId, shouldQuantity } = item
    const given = taken(requests, orderProductId, Infinity) - before(part, order, orderProductId)
    const about = requests.filter(({ listRefundProduct }) =>
      listRefundProduct.some((piece) => piece.orderProductId === orderProductId),
    )
    return {
      ...item,
      refundStock: Math.min(Number(shouldQuantity), Math.max(0, given)),
      refundOrderList: about.map(entry).reverse(),
    }
  })
  const record = { ...shipment, extendDTOList }
  const isOpen = extendDTOList.some((item) => refundable(item) > 0) && !isUsedService(record)
  return { ...record, isRefundStock: isOpen ? 1 : 0 }
}

/** What coupon, points and offline balance have covered is no money to be given back. */
const heldBack = (order: KeptOrder): number =>
  Math.max(0, cents(order.money) + cents(order.expressFee) - wholePayment(order))

/** What is due next of an order that is paid by instalments, or by a deposit and the balance. */
export function nextPart(order: KeptOrder): string {
  const { payMethod, prepayment } = order.configure ?? {}
  const rest = restOf(order)
  return yuan(payMethod === 'fq' ? Math.min(cents(prepayment), rest) : rest)
}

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
