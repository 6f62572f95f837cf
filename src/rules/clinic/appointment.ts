import type { Appointment, AppointmentInfo, BoughtService } from '@/records/appointment'
import type { Relative } from '@/records/relative'
import { isOn, readJson, same } from '../loose'
import { specsOf } from '../order/order'
import { ageOn, ageText } from '../person'
import { sexName } from './roster'

/** How an appointment came about. */
export const appointmentTypes = { card: 1, ordered: 2, bought: 3, atStore: 4 } as const

/** How a store wants booked services paid, or their customers prefer. */
export const payWays = { online: 1, atStore: 2, either: 3 } as const

type States = Pick<Appointment, 'status' | 'isConfirm' | 'state'>

const isValid = ({ status }: States) => !same(status, 0)
const isRefused = ({ isConfirm }: States) => same(isConfirm, 0)
const isServed = ({ state }: States) => isOn(state)

/** Its state with the colour that it is written in. */
export function appointmentState(appointment: States): { text: string; colour: string } {
  if (!isValid(appointment)) return { text: '已取消', colour: 'text-muted' }
  if (same(appointment.isConfirm, -1)) return { text: '预约待确认', colour: 'text-due' }
  if (isRefused(appointment)) return { text: '预约失败', colour: 'text-sale' }
  return { text: isServed(appointment) ? '已完成' : '待到店', colour: 'text-good' }
}

/** What its customer can do about it. */
export const allowedSteps = (appointment: Appointment) => ({
  cancel: isValid(appointment) && !isServed(appointment) && !isRefused(appointment),
  bookAgain: isRefused(appointment),
  showVoucher:
    isValid(appointment) &&
    isOn(appointment.isConfirm) &&
    !isServed(appointment) &&
    !!appointment.orderProductId &&
    Number(appointment.scCount) > 0,
})

export const isPaidOnline = ({ type }: Pick<Appointment, 'type'>): boolean =>
  same(type, appointmentTypes.ordered) || same(type, appointmentTypes.bought)

/** Why the store refused; a cancellation takes the word from it. */
export const refusalOf = (appointment: Appointment): string | undefined =>
  isValid(appointment) && isRefused(appointment) ? appointment.reason : undefined

export const mayAskRefund = (appointment: Appointment): boolean =>
  isPaidOnline(appointment) && (isRefused(appointment) || !isValid(appointment))

export const infoOf = ({ appointmentInfo }: Pick<Appointment, 'appointmentInfo'>) =>
  readJson<AppointmentInfo>(appointmentInfo, {})

/** "规格：60分钟 单人"; nothing for a service without choices. */
export function specsLine(row: { properties?: string }): string {
  const specs = specsOf(row)
  return specs.length ? `规格：${specs.join(' ')}` : ''
}

/** Sex, age on that day, phone: what is known of somebody. */
export function aboutPerson(
  { sex, birthday, tel }: Partial<Pick<Relative, 'sex' | 'birthday' | 'tel'>>,
  day?: Date,
): string {
  return [sexName(sex), ageText(ageOn(birthday, day)), tel].filter(Boolean).join('\u2002\u2002')
}

export const unitsOf = ({ quantity, opQuantity }: BoughtService) =>
  Number(quantity) || Number(opQuantity) || 1
