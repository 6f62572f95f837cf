/*
 * Keeps the numbers given out for doctors and leads them through their states. `newRegistration`
 * makes one from a slot of the roster, unpaid or, when free, already ahead; the hooks given to
 * `payable` move an unpaid one ahead; `refundOf` reckons what comes back while it is ahead; the
 * front desk ends it as seen or returned. The stored state is not the whole answer: `stateOf`
 * reads an unpaid number as cancelled once its hour is over, without writing that down, and
 * `registrationRecord` shows this derived state.
 */
import type { RegistrationDetail } from '@/records/clinic'
import type { Loose } from '@/records/loose'
import { registrationStates as S } from '@/rules/clinic/registration'
import { readDate } from '@/rules/dates'
import { cents, yuan } from '@/rules/money'
import type { Role } from '../../backstage'
import { dateText, type Platform } from '../../platform'
import { refuse, table } from '../../table'
import { payable } from '../order/payments'
import { stores } from '../store/stores'
import { departments } from './departments'
import { experts } from './experts'
import { endOf, startOf, type KeptSlot } from './roster'
import { returnableUntil, ruleOf } from './rules'

export interface KeptRegistration {
  id: number
  uid: number
  slotId: number
  state: number
  /**
   * 2 marks a patient who did not come; the state is "seen" all the same.
   */
  appointmentState?: number
  /** In yuan. */
  money: Loose
  merchantId: number
  departmentId: number
  expertId: number
  patient: { name: string; phone: string; sex?: Loose }
  diagnosisNo: number
  /**
   * Day first, then time, as in "2024-01-05 14:00:00". The first 10 characters are cut out as the
   * day for refunds, the first 16 for the front desk's list.
   */
  startTime: string
  endTime: string
  createDate: string
  /** What comes back, in yuan. */
  refundMoney?: string
  refundTime?: string
}

export const registrations = table<KeptRegistration>(
  'registrations',
  (platform) => {
    const past = (daysAgo: number, time: string) =>
      `${platform.daysAgo(daysAgo).slice(0, 10)} ${time}`
    // `more` is spread last and so overrides the defaults. The number is taken two days before the
    // visit: one of 40 days ago was created 42 days ago.
    const of = (
      id: number,
      daysAgo: number,
      more: Partial<KeptRegistration>,
    ): KeptRegistration => ({
      id,
      uid: 1001,
      slotId: 0,
      state: S.seen,
      money: '50.00',
      merchantId: 15,
      departmentId: 3011,
      expertId: 2601,
      patient: { name: '林小满', phone: '13800000001', sex: 0 },
      diagnosisNo: 8,
      startTime: past(daysAgo, '15:00:00'),
      endTime: past(daysAgo, '16:00:00'),
      createDate: platform.daysAgo(daysAgo + 2),
      ...more,
    })
    // Covers a plain visit, one where the patient stayed away, a cancelled one and one of another
    // customer.
    return [
      of(3801, 40, {}),
      of(3802, 25, { appointmentState: 2, diagnosisNo: 3, expertId: 2602, departmentId: 302 }),
      of(3803, 9, { state: S.cancelled, money: 0, expertId: 2604, departmentId: 303 }),
      of(3804, 6, { uid: 1003, patient: { name: '苏雨晴', phone: '13800000003', sex: 0 } }),
    ]
  },
  { stays: true },
)

const stateNames: Record<number, string> = {
  [S.unpaid]: '待付款',
  [S.ahead]: '待就诊',
  [S.seen]: '已就诊',
  [S.cancelled]: '已取消',
  [S.returning]: '售后待审核',
  [S.returned]: '已退款',
}

/** Where a number stands; nobody waits for its payment once the hour is over. */
export function stateOf(order: KeptRegistration, { now }: Pick<Platform, 'now'>): number {
  // The end of the hour counts, not its start: a number for 15:00 to 16:00 can still be paid at
  // 15:30.
  const isOver = readDate(order.endTime).getTime() <= now()
  return order.state === S.unpaid && isOver ? S.cancelled : order.state
}

/** Whether its number is taken. */
export const holdsNumber = ({ state }: KeptRegistration): boolean =>
  state !== S.cancelled && state !== S.returned

export function registrationRecord(
  kept: KeptRegistration,
  platform: Pick<Platform, 'rows' | 'now'>,
): RegistrationDetail {
  const { rows } = platform
  const state = stateOf(kept, platform)
  const { id, appointmentState, money, merchantId, patient, startTime, endTime } = kept
  // The store must exist, as its title and address are read below. Expert and department may be
  // gone; their fields are then left undefined.
  const store = rows(stores).find((each) => each.id === merchantId)!
  const expert = rows(experts).find((each) => each.id === kept.expertId)
  const department = rows(departments).find((each) => each.id === kept.departmentId)
  // Travels as a JSON string inside the one product, as the patient does in `params`, so a reader
  // has to parse both.
  const history = {
    diagnosisNo: kept.diagnosisNo,
    doctorName: expert?.name,
    sysUidName: expert?.name,
    doctorTitle: expert?.label?.split(',')[0],
    headUrl: expert?.headUrl,
    departmentName: department?.name,
    startTime,
    endTime,
  }
  return {
    id,
    state,
    stateName: stateNames[state]!,
    appointmentState,
    money,
    merchantName: store.title,
    products: [{ history: JSON.stringify(history) }],
    params: JSON.stringify(patient),
    merchantId,
    address: store.address,
    merchantPhone: store.phone,
    lat: store.lat,
    lng: store.lng,
  }
}

/** A number of a slot for a patient; one that costs nothing is his at once. */
export function newRegistration(
  platform: Platform,
  slot: KeptSlot,
  of: Pick<KeptRegistration, 'uid' | 'patient' | 'diagnosisNo'>,
): KeptRegistration {
  // Only builds the row; putting it into the table is left to the caller. The slot must be one
  // with a doctor, since slots for services have neither department nor expert. A fee of 50 starts
  // as unpaid, a fee of 0 as ahead with `money` 0.
  return {
    ...of,
    id: platform.newId(),
    slotId: slot.id,
    state: slot.money ? S.unpaid : S.ahead,
    money: slot.money ? yuan(cents(slot.money)) : 0,
    merchantId: slot.merchantId,
    departmentId: slot.departmentId!,
    expertId: slot.expertId!,
    startTime: startOf(slot),
    endTime: endOf(slot),
    createDate: dateText(platform.now()),
  }
}

/** What comes back of a paid number, by the terms of its store. */
export function refundOf(platform: Platform, order: KeptRegistration) {
  // Asks the stored state, so an unpaid number is refused here too: nothing was paid that could
  // come back.
  if (order.state !== S.ahead) refuse('挂号状态已变化')
  const rule = ruleOf(platform, order.merchantId)
  // For a visit on 5 January, store 15 (0 days, 12:00) takes numbers back until noon of that day,
  // store 11 (1 day, 18:00) until 18:00 on the 4th. The limit itself is already too late.
  const until = returnableUntil(rule, order.startTime.slice(0, 10))
  if (until === undefined) refuse('当前不允许退号')
  if (platform.now() >= until!) refuse('已超过退号时间，不能退号')
  // Without a percentage in the store's terms the whole fee comes back.
  const refundRadio = rule?.refundRadio ?? 100
  // Reckoned in cents and rounded down, so no fraction of a cent is left: 50 yuan at 50 percent
  // are 5000 cents, of which 2500 come back.
  return { refundRadio, refundMoney: yuan(Math.floor((cents(order.money) * refundRadio) / 100)) }
}

payable<KeptRegistration>('order', 'registration', {
  find: ({ rows }, id) => rows(registrations).find((order) => order.id === id),
  mayPay: ({ uid }, { id }) => uid === id,
  // Sees only a cancellation written into the row; an hour that has passed is told by `lapsed`.
  isOff: ({ state }) => state === S.cancelled,
  title: () => '门诊挂号',
  // Anything but an unpaid number owes 0, so one already paid is not charged again.
  due: ({ state, money }) => (state === S.unpaid ? cents(money) : 0),
  lapsed: (order, platform) =>
    stateOf(order, platform) === S.cancelled ? '就诊时间已过，请重新挂号' : undefined,
  // From here on the front desk lists the number and `refundOf` accepts it.
  paid(_platform, order) {
    order.state = S.ahead
  },
})

/** Plays the clinic's front desk. */
export const frontDesk: Role = {
  title: '诊所：挂号',
  rows: ({ rows, now }) =>
    rows(registrations)
      .filter(({ state }) => state === S.ahead || state === S.returning)
      .toReversed()
      .map((order) => {
        // Writes into the order itself. `appointmentState` is cleared first and `more` comes after
        // it, so that staying away can set it to 2.
        const becomes = (state: number, more?: Partial<KeptRegistration>) => () =>
          void Object.assign(order, { state, appointmentState: undefined, ...more })
        // A number being returned can only be agreed to; one that is ahead ends as seen either
        // way.
        const steps: Record<string, () => void> =
          order.state === S.returning
            ? { 同意退号: becomes(S.returned, { refundTime: dateText(now()) }) }
            : { 已就诊: becomes(S.seen), 未赴诊: becomes(S.seen, { appointmentState: 2 }) }
        return {
          text: `挂号${order.id} ${order.patient.name} ${order.startTime.slice(0, 16)}`,
          steps,
        }
      }),
}
