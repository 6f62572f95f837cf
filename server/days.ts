import { same } from '@/rules/loose'
import { daysOf, type Period } from '@/rules/periods'
import type { Call } from './call'
import { choiceOf } from './lines'

/** Stretches of time by the codes of `timeType`. */
const periods: Record<string, Period> = {
  1: 'today',
  2: 'yesterday',
  3: 'week',
  4: 'last7',
  5: 'last30',
  7: 'year',
}

/** The first and the last day that a list is narrowed down to; "" where it is open. */
export function listedDays(call: Call, missing = ''): [first: string, last: string] {
  const { startTime, endTime, timeType = missing } = call.data
  if (startTime && endTime) return [startTime.slice(0, 10), endTime.slice(0, 10)]
  if (same(timeType, 6)) return [call.daysAgo(90).slice(0, 10), call.platform.today()]
  const period = choiceOf(periods, timeType)
  return period ? daysOf(period, call.now) : ['', '']
}

const AGES: [minutes: number, unit: string][] = [
  [1440, '天前'],
  [60, '小时前'],
  [1, '分钟前'],
]

/** How long something is past, as people say it. */
export function ago(time: number, now: number): string {
  const minutes = (now - time) / 60_000
  const step = AGES.find(([least]) => minutes >= least)
  return step ? Math.floor(minutes / step[0]) + step[1] : '刚刚'
}
