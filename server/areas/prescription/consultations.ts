/*
 * Runs the doctor's consultation that an order for prescription drugs goes through. Each order has
 * one consultation row, which gathers the patient's answers, the talk and its texts, while the
 * order's prescription field tells how far it has come. handOver starts the talk and sets
 * S.consulting; from then on the chore carries it on, or the doctor's steps decide. The
 * pharmacist's steps then release the order by clearing the field, or refuse it.
 */
import { needsGuardian, NEEDS_GUARDIAN } from '@/rules/account/identity'
import { readJson, same } from '@/rules/loose'
import { orderStates as S } from '@/rules/order/order'
import { area, type Call } from '../../platform'
import { drugsOf } from '../../steps/prescription/drugs'
import { refuse } from '../../table'
import { relatives } from '../../tables/account/relatives'
import { CHAT_APPLICATION, signChatUser } from '../../tables/chat'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { stateOf } from '../../tables/order/orderState'
import {
  canPrescribe,
  carryOn,
  consultations,
  decide,
  doctorSays,
  patientName,
  placeInQueue,
  takeOver,
  type KeptConsultation,
} from '../../tables/prescription/consultations'
import { doctors, partnerDiseases } from '../../tables/prescription/doctors'

const ownOrder = (call: Call, id: unknown = call.data.orderId): KeptOrder =>
  call.own(orders).find((order) => same(order.id, id as number)) ?? refuse('订单不存在')

/**
 * The row is made on first need and shared from then on, so changes to the returned object are
 * changes to the stored consultation.
 */
function consultationOf(call: Call, { id, uid }: KeptOrder): KeptConsultation {
  const all = call.rows(consultations)
  const known = all.find(({ orderId }) => orderId === id)
  if (known) return known
  const made: KeptConsultation = { orderId: id, uid, state: 0, said: {}, texts: [], line: 0 }
  all.push(made)
  return made
}

/** What is said of an order that is with the doctor, or past him, changes nothing. */
function keep(call: Call, order: KeptOrder, sent: Record<string, unknown>): void {
  // Ends quietly where handOver refuses, so a late update from a page that is still open does no
  // harm and shows no error.
  if (!canPrescribe(order, call)) return
  const consultation = consultationOf(call, order)
  // state and orderId are taken out, so that said holds only answers.
  const { state, orderId: _, ...said } = sent
  // Every answer is kept as text: a string as it is, a list such as [1,2] as "[1,2]".
  const texts = Object.entries(said).map(([name, value]) => [
    name,
    typeof value === 'string' ? value : JSON.stringify(value),
  ])
  // Answers are merged by name: one sent again replaces the former, the others stay.
  Object.assign(consultation.said, Object.fromEntries(texts))
  consultation.state = Number(state)
}

/** The doctor has it, or has written the prescription that is checked now. */
const isWithDoctor = ({ prescription }: KeptOrder) =>
  [S.consulting, S.prescriptionChecked, S.prescriptionPending].some((each) => each === prescription)

/** The doctor takes the order over. Whoever asks again, since no answer came, gets into the same talk. */
function handOver(call: Call, order: KeptOrder, sent: Record<string, unknown>) {
  const { platform, now, newId } = call
  const consultation = consultationOf(call, order)
  // Skipped only if the order is with the doctor and a talk exists; the caller then gets the id of
  // that talk and none of the checks below run again.
  if (!isWithDoctor(order) || !consultation.talk) {
    if (!canPrescribe(order, call)) refuse('该订单当前无需开方')
    const person = call.own(relatives).find(({ id }) => same(id, sent.peopleId as number))
    if (!person) refuse('请添加用药人')
    if (needsGuardian(person)) refuse(NEEDS_GUARDIAN)
    const doctor = call.rows(doctors).find(({ id }) => same(id, sent.doctorId as number))
    if (!doctor) refuse('当前医师不在线，请稍后再试')
    // Must come before the order changes to S.consulting, as keep ignores an order that is already
    // with the doctor. Coming after the checks, it stores nothing of a refused call.
    keep(call, order, sent)
    const talk = { id: String(newId()), doctorId: Number(doctor.id), since: now }
    Object.assign(consultation, { talk, texts: [], line: 0, isPlayed: false })
    order.prescription = S.consulting
    order.orderDrugUser = {}
  }
  const uuid = patientName(order.uid)
  return {
    comunicationid: consultation.talk!.id,
    sdkAppID: CHAT_APPLICATION,
    userSig: signChatUser(platform, uuid),
    healthInfo: JSON.stringify({ uuid }),
  }
}

export default area(({ get, post, once, platform }) => {
  post('/api/userDrugPeople/getPartnerAndDoctor', ({ rows }) => ({
    doctor: { code: 0, data: JSON.stringify(rows(doctors)[0]) },
    partner: { code: 0, data: JSON.stringify(partnerDiseases) },
  }))
  post('/api/orderdurg/drugorder', (call) => ({ drugs: drugsOf(ownOrder(call)) }))
  post('/api/userDrugPeople/updateODU', (call) => keep(call, ownOrder(call), call.data))

  post('/api/userDrugPeople/simple', (call) => {
    const sent = readJson<Record<string, unknown>>(call.data.from, {})
    const order = ownOrder(call, sent.orderId)
    // State 4 hands the order to the doctor and answers with the data for the chat; any other
    // state only stores what was sent.
    return same(sent.state as number, 4) ? handOver(call, order, sent) : keep(call, order, sent)
  })

  get('/api/userDrugPeople/getNumber', (call) => {
    const talks = call.own(consultations).flatMap(({ talk }) => talk ?? [])
    const latest = talks.findLast(({ doctorId }) => same(doctorId, call.data.doctorId))
    // Somebody without a talk with this doctor is told place 1.
    return latest ? placeInQueue(call.now, latest.since) : 1
  })

  once('/api/userDrugPeople/setCommunication', (call) => {
    const { talk, texts } = consultationOf(call, ownOrder(call))
    // Texts are taken only for the current talk: after a new one has begun, a page that still
    // sends the old id is refused.
    if (!same(talk?.id, call.text('communicationId'))) refuse('问诊已结束')
    texts.push(call.text('content'))
  })

  // Both tests are needed: the prescription field may still say consulting when the order as a
  // whole has moved on, and stateOf then takes it off the list. An order without the field counts
  // as 0.
  const inState = (...states: number[]) =>
    platform
      .rows(orders)
      .filter(({ prescription = 0 }) => states.includes(prescription))
      .filter((order) => states.includes(stateOf(order, platform)))

  platform.chores.push(() => {
    for (const order of inState(S.consulting)) carryOn(platform, order)
  })

  platform.roles.push(
    {
      title: '互联网医院：医生',
      // The list is worked out on each call, so an order disappears from it as soon as its state
      // changes.
      rows: () =>
        inState(S.consulting).map((order) => ({
          text: `订单${order.id} ${order.name}`,
          steps: {
            回复: () => {
              takeOver(platform, order)
              doctorSays(platform, order, { text: '请稍等，我在看您的资料。' })
            },
            开方: () => decide(platform, order),
            // The same step as above, but with a reason, which makes it a refusal.
            拒绝开方: () => decide(platform, order, '症状与所购药品不符'),
          },
        })),
    },
    {
      title: '药师：审核处方',
      rows: () =>
        inState(S.prescriptionChecked, S.prescriptionPending).map((order) => ({
          text: `订单${order.id} ${order.name}`,
          steps: {
            // Clearing the field lets the order go on without a prescription state; void keeps the
            // step from returning the assigned value.
            放行: () => void (order.prescription = undefined),
            审核不通过: () => void (order.prescription = S.prescriptionRefused),
          },
        })),
    },
  )
})
