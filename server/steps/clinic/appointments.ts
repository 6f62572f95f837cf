import type { Appointment, AppointmentInfo } from '@/records/appointment'
import { same } from '@/rules/loose'
import type { Role } from '../../backstage'
import type { Platform } from '../../platform'
import { type KeptAppointment, appointments, isOver } from '../../tables/clinic/appointments'
import type { CardUse } from '../../tables/loyalty/serviceCards'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { lineOf, orders } from '../../tables/order/orders'
import { isUnpaid, partStates, refundsOf, whyHeld } from '../../tables/order/orderState'
import { products } from '../../tables/product/products'
import { stores } from '../../tables/store/stores'
import { stateOfUse, usesOf } from '../loyalty/serviceCards'
import { redeemUse, useUp } from '../order/deliveries'
import { cancelOrder } from '../order/refunds'

type Rows = Pick<Platform, 'rows' | 'daysAgo'>

const orderOf = ({ rows }: Rows, { orderId }: KeptAppointment): KeptOrder | undefined =>
  orderId ? rows(orders).find(({ id }) => id === orderId) : undefined

/** Somebody's part of what he has bought: visits that he has given away are his friend's. */
type Service = Pick<KeptAppointment, 'uid' | 'orderProductId'>

const isCard = (platform: Rows, { orderProductId }: Service): boolean =>
  usesOf(platform, orderProductId).length > 0
const visitsOf = (platform: Rows, { orderProductId, uid }: Service): CardUse[] =>
  usesOf(platform, orderProductId).filter((use) => use.uid === uid)
const openVisits = (platform: Rows, service: Service): CardUse[] =>
  visitsOf(platform, service).filter((use) => stateOfUse(platform, use) === 1)

/** Whether the money for a service is back, or was never paid. */
function isGivenBack(platform: Rows, order: KeptOrder, { orderProductId }: Service): boolean {
  const { paid } = refundsOf(order, platform)
  return !!order.ending || paid({ orderProductId }) >= lineOf(order, orderProductId).quantity
}

/** The part of an order that holds a service, whether it waits to be used or was used. */
const partOf = ({ deliverList }: KeptOrder, { orderProductId }: Service) =>
  deliverList?.find(({ extendDTOList }) =>
    extendDTOList.some(
      (item) => item.orderProductId === orderProductId && item.deliverQuantity > 0,
    ),
  )

/** Why nobody can be served now for what he has bought. */
function whyClosed(platform: Rows, order: KeptOrder, service: Service): string | undefined {
  if (isCard(platform, service))
    return openVisits(platform, service).length ? undefined : '次卡已用完、已转赠，或正在退款'
  const part = partOf(order, service)
  if (!part || isGivenBack(platform, order, service)) return '该服务已退款'
  return whyHeld(order, part, platform, service.orderProductId)
}

/** Whether the service that somebody has booked was used otherwise: of several visits, one on that day. */
function isUsed(platform: Rows, order: KeptOrder, kept: KeptAppointment): boolean {
  if (!isCard(platform, kept)) return partOf(order, kept)?.state === partStates.done
  const isIts = ({ useTime = '' }: CardUse) =>
    useTime >= kept.createDate && useTime.startsWith(kept.date)
  return visitsOf(platform, kept).some(isIts)
}

/** Where an appointment stands, with what has become of the service that it draws on. */
export function standing(platform: Rows, kept: KeptAppointment) {
  const order = orderOf(platform, kept)
  const isAwaited = !kept.isCancelled && kept.isConfirm !== 0
  const isServed = !!kept.isServed || (isAwaited && !!order && isUsed(platform, order, kept))
  const isOff = !!kept.isCancelled || (!!order && isGivenBack(platform, order, kept))
  return {
    /** Nobody reads of it until its order is paid. */
    isMade: !order || !!order.payTime,
    isOff: isOff && !isServed,
    isServed,
  }
}

export function holdsPlace(platform: Rows, kept: KeptAppointment): boolean {
  return kept.isConfirm !== 0 && !standing(platform, kept).isOff
}

export function appointmentRecord(platform: Rows, kept: KeptAppointment): Appointment {
  const { rows } = platform
  const { isOff, isServed } = standing(platform, kept)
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
    scCount: openVisits(platform, kept).length,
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
  const order = orderOf(platform, kept)
  const [visit] = openVisits(platform, kept)
  if (visit) {
    const writeMerchant = platform.rows(stores).find(({ id }) => id === kept.merchantId)!.title
    redeemUse(platform, visit, { writeMerchant, useUser: '周启明' })
  } else if (order) useUp(platform, order, kept.orderProductId)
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
        const order = orderOf(platform, kept)
        const reason = order && whyClosed(platform, order, kept)
        const answers: Record<string, () => void> = {
          确认预约: () => (kept.isConfirm = 1),
          拒绝预约: () =>
            Object.assign(kept, { isConfirm: 0, reason: '该时段医技师临时请假，请改约' }),
        }
        const done: Record<string, () => void> = reason
          ? {}
          : { 服务完成: () => serve(platform, kept) }
        const names = kept.people.map(({ name }) => name).join('、')
        const text = `预约${kept.id} ${names} ${kept.date} ${kept.startTime}`
        return {
          text: reason ? `${text}（${reason}）` : text,
          steps: kept.isConfirm === 1 ? done : answers,
        }
      }),
}

/** Nobody pays for an hour that is over: what its order held is free again. */
export function callOffMissed(platform: Platform): void {
  for (const kept of platform.rows(appointments)) {
    const order = isOver(kept, platform.now()) && orderOf(platform, kept)
    if (order && isUnpaid(order)) cancelOrder(platform, order)
  }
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
          !whyClosed(platform, order, { uid, orderProductId: lineId })
        return isOpen ? [{ order, line, lineId, skuId }] : []
      }),
    )
}
