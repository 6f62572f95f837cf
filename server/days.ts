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
