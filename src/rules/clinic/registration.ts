import type { Registration, Visit } from '@/records/clinic'
import type { Loose } from '@/records/loose'
import { readJson, same } from '../loose'
import { weekdayOf } from './roster'

/** A number with a doctor: from its payment to the visit. */
export const registrationStates = {
  unpaid: 1,
  ahead: 4,
  seen: 7,
  cancelled: 8,
  /** To be given back, as soon as the store agrees. */
  returning: 30,
  returned: 43,
} as const
const S = registrationStates

export const visitsOf = ({ products }: Pick<Registration, 'products'>): Visit[] =>
  (products ?? []).map(({ history }) => readJson<Visit>(history, { startTime: '', endTime: '' }))

export const patientOf = ({ params }: Pick<Registration, 'params'>) =>
  readJson<{ name?: string; phone?: string; sex?: Loose }>(params, {})

export const isUnpaid = ({ state }: Pick<Registration, 'state'>): boolean => same(state, S.unpaid)
export const isAhead = ({ state }: Pick<Registration, 'state'>): boolean => same(state, S.ahead)

const names: Record<string, string> = {
  [S.ahead]: '待就诊',
  [S.seen]: '已就诊',
  [S.cancelled]: '已取消',
}
const isMissed = (appointmentState?: Loose) => same(appointmentState, 2)

export const registrationState = ({ state, stateName }: Registration): string =>
  names[String(state)] ?? stateName

export const listedState = (order: Registration): string =>
  isMissed(order.appointmentState) ? '未赴诊' : registrationState(order)

export function detailedState(order: Registration): string {
  if (isUnpaid(order)) return '待支付'
  return same(order.state, S.seen) ? listedState(order) : registrationState(order)
}

const part = (text: string, pattern: RegExp) => pattern.exec(text)?.[0] ?? ''

/** When the patient is expected: the day with its weekday, and from when to when. */
export function visitTime({ startTime, endTime }: Pick<Visit, 'startTime' | 'endTime'>) {
  const clock = /\d+:\d+/
  return {
    day: part(endTime ?? '', /\d+-\d+-\d+/),
    weekday: weekdayOf(startTime, '星期'),
    hours: `${part(startTime ?? '', clock)}~${part(endTime ?? '', clock)}`,
  }
}

/** The same in short, for lists: "2024-01-05 09:30~10:30". */
export function visitLine(visit: Pick<Visit, 'startTime' | 'endTime'>): string {
  const { day, hours } = visitTime(visit)
  return `${day} ${hours}`
}
