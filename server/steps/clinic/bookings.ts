/*
 * Checks a booking sent by a customer and stores it as an appointment tied to an order.
 * readBooking turns the loose input into a Booking or refuses it, without writing anything.
 * bookedWith runs that check before the order exists and returns a function, which the caller runs
 * with the finished order so that keepBooking can store the appointment under its id.
 */
import { appointmentTypes as T } from '@/rules/clinic/appointment'
import { readJson, same } from '@/rules/loose'
import { dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { relatives } from '../../tables/account/relatives'
import {
  appointments,
  isTherapist,
  type Booking,
  type KeptAppointment,
} from '../../tables/clinic/appointments'
import { experts } from '../../tables/clinic/experts'
import { roster } from '../../tables/clinic/roster'
import { ruleOf } from '../../tables/clinic/rules'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { isUnpaid } from '../../tables/order/orderState'
import { products, sells } from '../../tables/product/products'
import { stores } from '../../tables/store/stores'
import { holdsPlace } from './appointments'
import { checkFree } from './numbers'

/** Refuses what a store can't do; the place of the order's own former booking counts as free. */
export function readBooking(
  call: Call,
  sent: Record<string, unknown>,
  productId: number,
  formerOrder?: number,
): Booking {
  const { rows, platform } = call
  // Slots with an expertId are passed over, so an expert's hours can't be booked this way.
  const slot =
    rows(roster).find(({ id, expertId }) => !expertId && same(id, String(sent.shiftId))) ??
    refuse('请选择到店时间')
  const store = rows(stores).find(({ id }) => id === slot.merchantId)!
  const product = rows(products).find(({ id }) => id === productId) ?? refuse('项目不存在')
  // The slot alone fixes store and date; comparing them with what was sent catches a form whose
  // choice of slot no longer fits the rest.
  if (!same(slot.merchantId, String(sent.merchantId)) || slot.date !== sent.date)
    refuse('该时段不在所选门店和日期，请重新选择')
  if (!sells(store, product)) refuse('该门店不售此项目')

  const own = call.own(relatives)
  // The ids may come as a JSON list or as text with commas.
  const ids = readJson<unknown[]>(sent.patientIds, String(sent.patientIds ?? '').split(','))
  // Repeated and empty ids fall away: '3,,3,5' leaves '3' and '5'. A missing value splits into one
  // empty string, leaves nobody and is refused below.
  const asked = [...new Set(ids.map(String).filter(Boolean))]
  const people = asked.map(
    (asked) => own.find(({ id }) => same(id, asked)) ?? refuse('预约人不存在，请重新选择'),
  )
  if (!people.length) refuse('请选择预约人')

  // Without formerOrder no booking is exempt. With it, the order's own appointment is skipped, or
  // its people would clash with themselves when the booking is changed.
  const others = rows(appointments).filter(
    (kept) =>
      kept.slotId === slot.id &&
      !(formerOrder && kept.orderId === formerOrder) &&
      holdsPlace(platform, kept),
  )
  const busy = people.find(({ id }) => others.some((kept) => kept.people.some((p) => p.id === id)))
  if (busy) refuse(`${busy.name}已预约该时段`)
  // An order that already sits in this slot skips checkFree, because its own appointment counts as
  // taken. With 3 numbers released and 3 held, one of them its own, 0 are left and it would be
  // refused its own place.
  const isHeld = rows(appointments).some(
    (kept) => formerOrder && kept.orderId === formerOrder && kept.slotId === slot.id,
  )
  if (!isHeld) checkFree(platform, slot)

  const therapist = sent.professionalId
    ? (rows(experts).find(
        (expert) =>
          same(expert.id, String(sent.professionalId)) &&
          isTherapist(expert) &&
          expert.merchantId === store.id,
      ) ?? refuse('该医技师不在所选门店'))
    : undefined
  const { id: slotId, merchantId, date, startTime, endTime } = slot
  // The people are copied field by field, so later changes to a relative don't alter the booking.
  // A quantity of 'abc' or '-2' becomes 1, and '3' stays 3.
  return {
    slotId,
    merchantId,
    date,
    startTime,
    endTime,
    therapist: therapist && { id: therapist.id, name: therapist.name },
    people: people.map(({ id, name, sex, birthday, tel }) => ({ id, name, sex, birthday, tel })),
    quantity: Math.max(1, Number(sent.currentQuantity) || 1),
  }
}

/**
 * The booking that comes with an order of a service: checked before the order is made, then kept with
 * it. Its customer reads of it as soon as the order is paid.
 */
export function bookedWith(
  call: Call,
  order: Pick<KeptOrder, 'purchases'> & Partial<KeptOrder>,
): ((order: KeptOrder) => void) | undefined {
  const sent = readJson<Record<string, unknown> | null>(call.data.serviceAppointmentDTO, null)
  const { id, purchases } = order
  const [bought] = purchases
  if (!sent || !bought || !isUnpaid(order)) return undefined
  if (!same(call.data.merchantId, String(sent.merchantId))) refuse('请在预约的门店下单')
  if (same(ruleOf(call, sent.merchantId, 2)?.payType, 2)) refuse('该门店仅支持到店支付')
  // An order that exists already passes its id, which frees its former place in the check; a new
  // one has none.
  const booking = readBooking(call, sent, bought.productId, id)
  return (order) => keepBooking(call, order, booking)
}

function keepBooking(call: Call, order: KeptOrder, booking: Booking): void {
  const { rows, newId, now, user } = call
  const [bought] = order.purchases
  order.name ||= user.realName || user.nickName
  order.phone ||= user.mobile
  const all = rows(appointments)
  const former = all.find(({ orderId, type }) => orderId === order.id && type === T.ordered)
  // The fields after the spread win, so the quantity bought replaces the one sent. An isConfirm of
  // -1 puts the appointment back before the store for an answer. The fresh createDate matters for
  // service cards: visits used before it don't count as this booking's.
  const kept: KeptAppointment = {
    ...booking,
    id: former?.id ?? newId(),
    uid: user.id,
    type: T.ordered,
    productId: bought!.productId,
    skuId: bought!.skuId,
    orderId: order.id,
    orderProductId: bought!.id,
    quantity: bought!.quantity,
    isConfirm: -1,
    createDate: dateText(now),
  }
  // Overwriting the former row under its old id keeps the order at one appointment when it is
  // booked again.
  if (former) Object.assign(former, kept)
  else all.push(kept)
}
