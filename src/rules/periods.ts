import { dateText, readDate } from './dates'

/** The stretches of time that lists and reports offer. */
export type Period =
  'today' | 'yesterday' | 'last7' | 'last30' | 'week' | 'month' | 'lastMonth' | 'quarter' | 'year'

/** "2024-01-05" and the like. */
export type Days = [first: string, last: string]

/** The first and the last day of a period around a moment; weeks begin on Monday. */
export function daysOf(period: Period, moment: number): Days {
  const now = new Date(moment)
  const [year, month, day] = [now.getFullYear(), now.getMonth(), now.getDate()]
  const text = (date: Date) => dateText(date, 'Y-M-D')
  const from = (first: Date, last = new Date(year, month, day)): Days => [text(first), text(last)]
  switch (period) {
    case 'today':
      return from(new Date(year, month, day))
    case 'yesterday':
      return from(new Date(year, month, day - 1), new Date(year, month, day - 1))
    case 'last7':
      return from(new Date(year, month, day - 6))
    case 'last30':
      return from(new Date(year, month, day - 29))
    case 'week':
      return from(new Date(year, month, day - ((now.getDay() + 6) % 7)))
    case 'month':
      return from(new Date(year, month, 1))
    case 'lastMonth':
      return from(new Date(year, month - 1, 1), new Date(year, month, 0))
    case 'quarter':
      return from(new Date(year, month - (month % 3), 1))
    case 'year':
      return from(new Date(year, 0, 1))
  }
}

/** Whether a server moment lies within two days, either of which may be open. */
export const isWithin = (moment: string | undefined, first?: string, last?: string): boolean => {
  const day = (moment ?? '').slice(0, 10)
  return (!first || day >= first) && (!last || day <= last)
}

/** The same for whoever asks about many moments. */
export const during =
  (...days: Days) =>
  (moment: string): boolean =>
    isWithin(moment, ...days)

const DAY = 86_400_000
const TEN_YEARS = 3660

/** What a chart is drawn over: each day, or each month ("2024-01") of more than `longest` days. */
export function chartDays(first: string, last: string, longest = Infinity): string[] {
  const from = readDate(first)
  const count = Math.round((readDate(last).getTime() - from.getTime()) / DAY) + 1
  const length = Math.max(0, Math.min(TEN_YEARS, count)) || 0
  const days = Array.from({ length }, (_, ahead) =>
    dateText(new Date(from.getFullYear(), from.getMonth(), from.getDate() + ahead), 'Y-M-D'),
  )
  return count > longest ? [...new Set(days.map((day) => day.slice(0, 7)))] : days
}
