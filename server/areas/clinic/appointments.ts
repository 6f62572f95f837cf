/*
 * Lets customers find a free shift, book it and call the booking off. The calendar routes narrow
 * the roster by placesFor; booking first finds what it draws on, a bought service or a product
 * paid at the store, and then lets readBooking check the rest. Customers reach only their own
 * rows, through call.own, and standing decides how a booking counts at the moment. A cancelled
 * booking keeps its row with a mark, so the list and the desk can still refer to it.
 */
import { appointmentTypes as T } from '@/rules/clinic/appointment'
import { same } from '@/rules/loose'
import { area, dateText, type Call } from '../../platform'
import {
  appointmentRecord,
  bookingDesk,
  boughtServices,
  callOffMissed,
  standing,
} from '../../steps/clinic/appointments'
import { readBooking } from '../../steps/clinic/bookings'
import { daysOf, shiftsOf } from '../../steps/clinic/numbers'
import { refuse } from '../../table'
import { appointments, type KeptAppointment } from '../../tables/clinic/appointments'
import { roster } from '../../tables/clinic/roster'
import { ruleOf } from '../../tables/clinic/rules'
import { products, sells } from '../../tables/product/products'
import { stores } from '../../tables/store/stores'

/** Stores where customers say who serves them. */
const choosesTherapist = (merchantId: unknown) =>
  [15, 22].some((id) => same(id, String(merchantId)))

const placesFor = ({ rows, data }: Call) => {
  const product = rows(products).find(({ id }) => same(id, data.serviceId))
  const store = rows(stores).find(({ id }) => same(id, data.merchantId))
  const isSold = !!product && !!store && sells(store, product)
  // Nothing is offered unless the store exists and sells the product; isSold stands first because
  // store.id can't be read without a store. Shifts of an expert are left out, and without a
  // dutyDate all dates count.
  return rows(roster).filter(
    (slot) =>
      isSold &&
      !slot.expertId &&
      slot.merchantId === store.id &&
      (!data.dutyDate || slot.date === data.dutyDate),
  )
}

/**
 * Somebody else's appointment is refused just like one that doesn't exist.
 */
const find = (call: Call): KeptAppointment =>
  call.own(appointments).find(({ id }) => id === call.number('id')) ?? refuse('预约不存在')

/** The line that is used, or the product that is paid at the store. */
function drawnOn(call: Call) {
  const { number, rows } = call
  if (number('type') === T.bought) {
    // relationId means an order line here, but a product further down. boughtServices lists what
    // can still be booked, so a line that is missing from it is refused.
    const bought = boughtServices(call, call.user.id).find(
      ({ lineId }) => lineId === number('relationId'),
    )
    if (!bought) return refuse('该服务已使用或已预约')
    const { order, line, lineId, skuId } = bought
    return {
      productId: line.id,
      skuId,
      orderId: order.id,
      orderProductId: lineId,
      quantity: line.quantity,
    }
  }
  if (number('type') !== T.atStore) return refuse('预约方式不正确')
  // A store whose rule has payType 1 takes online payment only, so paying there can't be chosen.
  if (same(ruleOf(call, call.data.merchantId, 2)?.payType, 1)) refuse('该门店仅支持在线支付')
  const product = rows(products).find(({ id }) => id === number('relationId'))
  // An unknown skuId falls back to the product's first one, and to 0 if there is none.
  const sku = product?.skus.find(({ skuId }) => skuId === number('skuId')) ?? product?.skus[0]
  return { productId: number('relationId'), skuId: sku?.skuId ?? 0, quantity: 1 }
}

export default area(({ get, once, platform }) => {
  platform.roles.push(bookingDesk)
  platform.chores.push(callOffMissed)

  get('/api/rostering/v3/canChooseTherapist', ({ data }) => choosesTherapist(data.merchantId))
  get('/api/rostering/v3/getRosteringServiceDays', (call) =>
    daysOf(platform, placesFor(call), call.text('startDate')),
  )
  get('/api/rostering/v3/getServiceShiftData', (call) => shiftsOf(platform, placesFor(call)))

  /** Whoever asks again, since the answer never reached him, gets the appointment that he has made. */
  once('/api/rostering/v3/appointment', (call) => {
    const { rows, data, newId, user, now } = call
    const type = call.number('type')
    // The same booking is one of the same type that is still unconfirmed and not cancelled, for
    // the same shift, the same service and the same people in the same order. For a bought service
    // relationId is compared with the order line, otherwise with the product.
    const twin = call
      .own(appointments)
      .find(
        (kept) =>
          kept.type === type &&
          kept.isConfirm === -1 &&
          !kept.isCancelled &&
          same(kept.slotId, data.shiftId) &&
          same(type === T.bought ? kept.orderProductId : kept.productId, data.relationId) &&
          kept.people.map(({ id }) => id).join() === String(data.patientIds),
      )
    // Must come before drawnOn: the first booking has already taken the bought service, so a
    // repeat would be refused there instead of getting its id.
    if (twin) return twin.id
    const service = drawnOn(call)
    const booking = readBooking(call, data, service.productId)
    const id = newId()
    const made = { uid: user.id, type, isConfirm: -1, createDate: dateText(now) } as const
    // What is fixed here is spread last and wins over fields of the same name from the booking or
    // the service.
    rows(appointments).push({ ...booking, ...service, ...made, id })
    return id
  })

  const shown = (call: Call) =>
    call.own(appointments).filter((kept) => standing(platform, kept).isMade)

  get('/api/rostering/v3/getAppointment', (call) => {
    const made = shown(call).find(({ orderId }) => orderId === call.number('relationId'))
    return made && { id: made.id }
  })
  get('/api/rostering/v3/getAppointmentById', (call) => appointmentRecord(platform, find(call)))
  get('/api/rostering/v3/appointment/list', (call) => {
    // Newest first; bookings of the same createDate are put in order by id, so that pages don't
    // shift between calls.
    const all = shown(call).toSorted(
      (a, b) => b.createDate.localeCompare(a.createDate) || b.id - a.id,
    )
    return {
      list: call.page(all).map((kept) => appointmentRecord(platform, kept)),
      total: all.length,
    }
  })

  once('/api/rostering/v3/cancel/appointment', (call) => {
    const kept = find(call)
    const { isOff, isServed } = standing(platform, kept)
    // A booking that is off, served or has isConfirm 0 can't be called off any more.
    if (isOff || isServed || kept.isConfirm === 0) refuse('预约状态已变化，请刷新后再试')
    if (!call.text('resaon').trim()) refuse('请填写原因')
    // The twin search skips cancelled rows, so the same shift can be asked for again as a new
    // booking.
    kept.isCancelled = true
  })
})
