import type { Appointment, AppointmentInfo } from '@/records/appointment'
import { same } from '@/rules/loose'
import { isVoid, refundStates } from '@/rules/order/afterSale'
import { refundable } from '@/rules/order/refund'
import type { Role } from '../../backstage'
import type { Platform } from '../../platform'
import { type KeptAppointment, appointments } from '../../tables/clinic/appointments'
import { afterSales, isWhole } from '../../tables/order/afterSales'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { isCancelled, isUnpaid } from '../../tables/order/orderState'
import { products } from '../../tables/product/products'
import { stores } from '../../tables/store/stores'
import { stateOfUse, usesOf } from '../loyalty/serviceCards'
import { redeemUse, useUp } from '../order/deliveries'
import { orderRecord } from '../order/orderRecord'

type Rows = Pick<Platform, 'rows' | 'daysAgo'>

const orderOf = ({ rows }: Rows, { orderId }: KeptAppointment): KeptOrder | undefined =>
  orderId ? rows(orders).find(({ id }) => id === orderId) : undefined

/** How a bought service stands: the store may have taken it back or used it up meanwhile. */
function lineState(
  platform: Rows,
  order: KeptOrder,
  lineId: number | undefined,
): 'unpaid' | 'open' | 'used' | 'returned' {
  if (isUnpaid(order)) return 'unpaid'
  const part = orderRecord(order, platform).deliverList?.find(({ extendDTOList }) =>
    extendDTOList.some(({ orderProductId }) => same(orderProductId, lineId)),
  )
  const item = part?.extendDTOList.find(({ orderProductId }) => same(orderProductId, lineId))
  if (!part || !item) return 'returned'
  const requests = platform
    .rows(afterSales)
    .filter(
      (request) =>
        request.orderId === order.id &&
        !isVoid(request) &&
        (isWhole(request) ||
          request.listRefundProduct.some(({ orderProductId }) => same(orderProductId, lineId))),
    )
  const isAgreed = requests.some(({ refundState }) => !same(refundState, refundStates.asked))
  if (refundable(item) === 0 && isAgreed) return 'returned'
  const uses = usesOf(platform, lineId)
  const isUsed = uses.length
    ? !uses.some((use) => stateOfUse(platform, use) === 1)
    : part.state === 4
  return isUsed ? 'used' : 'open'
}

/** Where an appointment stands, with what has become of the service that it draws on. */
export function standing(platform: Rows, kept: KeptAppointment) {
  const order = orderOf(platform, kept)
  const line = order && lineState(platform, order, kept.orderProductId)
  const isOff = !!kept.isCancelled || line === 'returned'
  const uses = order ? usesOf(platform, kept.orderProductId) : []
  const isUsed = uses.length
    ? uses.some(({ useTime }) => useTime && useTime >= kept.createDate)
    : line === 'used'
  return {
    /** Nobody reads of it until its order is paid. */
    isMade: line !== 'unpaid' && !(order && isCancelled(order) && !order.payTime),
    isOff,
    isServed: !isOff && (!!kept.isServed || (isUsed && kept.isConfirm !== 0)),
  }
}

export function holdsPlace(platform: Rows, kept: KeptAppointment): boolean {
  return kept.isConfirm !== 0 && !standing(platform, kept).isOff
}

export function appointmentRecord(platform: Rows, kept: KeptAppointment): Appointment {
  const { rows } = platform
  const { isOff, isServed } = standing(platform, kept)
  const uses = kept.orderProductId ? usesOf(platform, kept.orderProductId) : []
  const store = rows(stores).find(({ id }) => id === kept.merchantId)!
  const product = rows(products).find(({ id }) => id === kept.productId)
  const sku = product?.skus.find(({ skuId }) => skuId === kept.skuId)
  const info: AppointmentInfo = {
    merchant: {
      title: store.title,
      address: store.address,
      contactTel: store.phone,
      lat: store.lat,
      lng: store.lng,
    },
    date: kept.date,
    startTime: kept.startTime,
    endTime: kept.endTime,
    doctorName: kept.therapist?.name,
    currentQuantity: kept.quantity,
    peopleDTOS: kept.people,
  }
  return {
    id: kept.id,
    serviceName: product?.title ?? '',
    productPic: product?.pic,
    properties: String(sku?.properties ?? 'DEFAULT_SKU'),
    productId: kept.productId,
    skuId: kept.skuId,
    orderProductId: kept.orderProductId,
    scCount: uses.filter((use) => stateOfUse(platform, use) === 1).length,
    status: isOff ? 0 : 1,
    isConfirm: kept.isConfirm,
    state: isServed ? 1 : 0,
    reason: kept.reason,
    type: kept.type,
    appointmentInfo: JSON.stringify(info),
  }
}

/** The visit is over: one of several is used, or the whole service, and nothing else of its order. */
function serve(platform: Platform, kept: KeptAppointment): void {
  const [use] = usesOf(platform, kept.orderProductId).filter(
    (each) => stateOfUse(platform, each) === 1,
  )
  if (use) {
    const writeMerchant = platform.rows(stores).find(({ id }) => id === kept.merchantId)!.title
    redeemUse(platform, use, { writeMerchant, useUser: '周启明' })
  } else {
    const order = orderOf(platform, kept)
    if (order) useUp(platform, order, kept.orderProductId)
  }
  kept.isServed = true
}

/** Plays the store that answers appointments. */
export const bookingDesk: Role = {
  title: '门店：服务预约',
  rows: (platform) =>
    platform
      .rows(appointments)
      .filter((kept) => {
        const { isMade, isOff, isServed } = standing(platform, kept)
        return isMade && !isOff && !isServed && kept.isConfirm !== 0
      })
      .toReversed()
      .map((kept) => {
        const steps: Record<string, () => void> =
          kept.isConfirm === 1
            ? { 服务完成: () => serve(platform, kept) }
            : {
                确认预约: () => (kept.isConfirm = 1),
                拒绝预约: () =>
                  Object.assign(kept, { isConfirm: 0, reason: '该时段医技师临时请假，请改约' }),
              }
        const names = kept.people.map(({ name }) => name).join('、')
        return { text: `预约${kept.id} ${names} ${kept.date} ${kept.startTime}`, steps }
      }),
}

/** Paid services that are neither used nor booked. */
export function boughtServices(platform: Rows, uid: number) {
  const { rows } = platform
  const booked = rows(appointments).filter(
    (kept) => holdsPlace(platform, kept) && !standing(platform, kept).isServed,
  )
  return rows(orders)
    .filter((order) => order.uid === uid && !order.isDeleted)
    .flatMap((order) =>
      order.products.flatMap((line, place) => {
        const { id: lineId, skuId } = order.purchases[place]!
        const isBooked = booked.some(({ orderProductId }) => orderProductId === lineId)
        const isOpen =
          same(line.productForm, 2) &&
          !!order.payTime &&
          !isBooked &&
          lineState(platform, order, lineId) === 'open'
        return isOpen ? [{ order, line, lineId, skuId }] : []
      }),
    )
}
