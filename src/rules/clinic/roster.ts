import type { BookingRule, Department, RosterDay, RosterDoctor } from '@/records/clinic'
import type { Loose } from '@/records/loose'
import { readDate } from '../dates'
import { isOn, same } from '../loose'

/** Numbers with a doctor and places at a store, by day and hour. */

const weekdays = '日一二三四五六'

/** "周一"; 1 is Monday, 7 Sunday. */
export const weekName = (dayOfWeek: Loose | undefined): string =>
  dayOfWeek === undefined ? '' : `周${weekdays[Number(dayOfWeek) % 7] ?? ''}`

/** The weekday of a day's text: "周一", or with its long name "星期一". */
export function weekdayOf(day: string | null | undefined, name: '周' | '星期' = '周'): string {
  const weekday = weekdays[readDate(day).getDay()]
  return weekday ? name + weekday : ''
}

export type Stock = 'open' | 'full' | 'unreleased'

export function stockOf(remainder: Loose | undefined): Stock {
  const left = Number(remainder)
  if (left > 0) return 'open'
  return left < 0 ? 'unreleased' : 'full'
}

/** How the badges of days and slots read; each page has its own word for what is open. */
export const stockName = (remainder: Loose | undefined, open: string): string =>
  ({ open, full: '约满', unreleased: '未放号' })[stockOf(remainder)]

/** The numbers that a doctor has left on a day; nothing where more are taken than there are. */
export function doctorBadge(
  { receivedNum, surplusNum }: Pick<RosterDoctor, 'receivedNum' | 'surplusNum'>,
  open = (left: number) => `余${left}`,
): string {
  const left = Number(receivedNum) - Number(surplusNum)
  if (!Number(receivedNum)) return '未放号'
  return left > 0 ? open(left) : left === 0 ? '约满' : ''
}

export const hasNumbers = ({ receivedNum, surplusNum }: RosterDoctor): boolean =>
  Number(receivedNum) > Number(surplusNum)

/** Titles as one line. */
export const titlesOf = (label: string | null | undefined): string =>
  (label ?? '').replaceAll(',', ' ')

export const dayOf = (days: RosterDay[], day: string): RosterDay | undefined =>
  days.find(({ dateTime }) => dateTime === day)

/** What a store says about giving a number back. */
export function cancelNotice({ isAllowCancel, cancelDays, cancelTimes }: BookingRule): string {
  if (same(isAllowCancel, 0)) return '当前不允许退号'
  return `如需退号，请在医生开诊前${cancelDays ?? 0}天${cancelTimes ?? ''}前操作。超出时间不予退费退号换号，请合理安排自己的就诊时间。`
}

/** Every first-level department with something to choose below it, after the one for all. */
export function choosable(departments: Department[]): (Department & { children: Department[] })[] {
  const all: Department = { label: '全部科室', value: '' }
  return [all, ...departments].map((department) => ({
    ...department,
    children: department.children?.length ? department.children : [department],
  }))
}

export const sexName = (sex: Loose | null | undefined): string =>
  sex == null || sex === '' ? '' : isOn(sex) ? '男' : '女'

/** The same day six months later, or the last one of a shorter month. */
export function sixMonthsOn(day: Date): Date {
  const last = new Date(day.getFullYear(), day.getMonth() + 7, 0)
  return new Date(last.getFullYear(), last.getMonth(), Math.min(day.getDate(), last.getDate()))
}
