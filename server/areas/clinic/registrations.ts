/*
 * Books, shows, refunds and completes numbers with doctors. A booking starts from a slot of the
 * roster, settles who the patient is, looks for an earlier registration of the same person, and
 * only then checks for room and takes a number. The later steps work on the customer's own
 * registration and move its state in place. The steps rely on refuse ending the call, since
 * nothing returns after it.
 */
import { registrationStates as S } from '@/rules/clinic/registration'
import { same } from '@/rules/loose'
import { mobile, readFields, text } from '../../fields'
import { area, type Call } from '../../platform'
import { checkFree } from '../../steps/clinic/numbers'
import { ownRegistration } from '../../steps/clinic/registrations'
import { refuse } from '../../table'
import { relatives } from '../../tables/account/relatives'
import { departments } from '../../tables/clinic/departments'
import { experts } from '../../tables/clinic/experts'
import {
  frontDesk,
  holdsNumber,
  newRegistration,
  refundOf,
  registrationRecord,
  registrations,
  type KeptRegistration,
} from '../../tables/clinic/registrations'
import { endOf, roster, startOf, type KeptSlot } from '../../tables/clinic/roster'

/**
 * Slots without an expert count as missing here, so callers can rely on expertId being set.
 */
const findSlot = ({ rows, number }: Call, field = 'id'): KeptSlot =>
  rows(roster).find(({ id, expertId }) => expertId && id === number(field)) ??
  refuse('该时段已不存在，请重新选择')

/** The number of his visit: the first that nobody has of the doctor's slot. */
function nextNumber({ rows }: Call, slot: KeptSlot): number {
  // The slot must be the very row of the roster, as findSlot gives it: indexOf compares by
  // identity and a copy would give -1.
  const ofDay = rows(roster).filter(
    ({ date, expertId }) => date === slot.date && expertId === slot.expertId,
  )
  // Earlier slots of the doctor's day each set aside as many numbers as this one releases. The
  // second slot of a day (index 1) with 10 released and 3 taken gives 13, so the search starts at
  // 14, and goes on to 15 if 14 is held.
  const before = ofDay.indexOf(slot) * slot.released + slot.taken
  const taken = rows(registrations)
    .filter((order) => order.slotId === slot.id && holdsNumber(order))
    .map(({ diagnosisNo }) => diagnosisNo)
  let next = before + 1
  while (taken.includes(next)) next++
  return next
}

/** One of the customer's people, or whom he has typed. */
function patientOf(call: Call): KeptRegistration['patient'] {
  // The mere presence of patientId decides, not its value: sent empty, it still goes to the
  // relatives and isn't read as a typed name.
  if (!('patientId' in call.data)) {
    const { name, phone } = readFields(call, {
      name: text('请填写预约人姓名', 20),
      phone: mobile('请填写正确的电话号码'),
    })
    return { name, phone }
  }
  // Only the customer's own relatives are searched. One without a number gets an empty phone,
  // which the search for a twin then compares.
  const { name, tel, sex } =
    call.own(relatives).find(({ id }) => id === call.number('patientId')) ??
    refuse('请选择预约患者')
  return { name, phone: tel ?? '', sex }
}

/** Numbers with a doctor, by both roads. */
export default area(({ get, post, once, platform }) => {
  platform.roles.push(frontDesk)

  get('/api/rostering/v3/isReservation', (call) =>
    call
      .own(registrations)
      .some((order) => holdsNumber(order) && order.slotId === call.number('rosteringId')),
  )

  // A preview that reserves nothing: the create call works out the number anew, so it can differ
  // if somebody books in between.
  post('/api/rostering/v3/register/msg', (call) => {
    const { rows } = call
    const slot = findSlot(call)
    const expert = rows(experts).find(({ id }) => id === slot.expertId)!
    return {
      departmentName: rows(departments).find(({ id }) => id === slot.departmentId)?.name,
      sysUidName: expert.name,
      doctorTitle: expert.label?.split(',')[0],
      startTime: startOf(slot),
      endTime: endOf(slot),
      money: slot.money,
      diagnosisNo: nextNumber(call, slot),
    }
  })

  /** Whoever asks again, since the answer never reached him, gets the registration that he has made. */
  once('/api/rostering/v3/create', (call) => {
    const { rows, data, user } = call
    const slot = findSlot(call)
    const patient = patientOf(call)
    // The store must match, while the department is compared only when the call names one.
    const isElsewhere =
      !same(slot.merchantId, data.merchantId) ||
      (data.departmentId && !same(slot.departmentId, data.departmentId))
    if (isElsewhere) refuse('该时段不在所选院区，请重新选择')
    // The twin is sought among all customers' registrations, so a patient can't hold two numbers
    // of one slot through two accounts.
    const twin = rows(registrations).find(
      (order) =>
        order.slotId === slot.id &&
        holdsNumber(order) &&
        order.patient.name === patient.name &&
        order.patient.phone === patient.phone,
    )
    // This comes before checkFree, so that a repeated request still gets its registration when
    // that one took the last number.
    if (twin?.uid === user.id && twin.state === S.unpaid) return twin.id
    if (twin) refuse(`${patient.name}已预约该时段`)
    checkFree(platform, slot)
    // Taken before the push, so the new order can't count itself.
    const diagnosisNo = nextNumber(call, slot)
    const order = newRegistration(platform, slot, { uid: user.id, patient, diagnosisNo })
    rows(registrations).push(order)
    return order.id
  })

  get('/api/rostering/v3/register/info', (call) =>
    registrationRecord(ownRegistration(call), platform),
  )

  get('/api/rostering/v3/getRefundMsg', (call) =>
    refundOf(platform, ownRegistration(call, 'orderId')),
  )
  once('/api/orderRefund/whole', (call) => {
    const order = ownRegistration(call, 'orderId')
    // The amount is worked out while the order still has its old state.
    const { refundMoney } = refundOf(platform, order)
    Object.assign(order, { refundMoney, state: S.returning })
  })

  once('/api/order/selfConfirmRegisterOrder', (call) => {
    const order = ownRegistration(call)
    // Only a visit that lies ahead can be confirmed, so a second confirmation is refused.
    if (order.state !== S.ahead) refuse('挂号状态已变化')
    order.state = S.seen
  })
})
