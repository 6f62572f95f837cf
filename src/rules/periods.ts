import { dateText } from './dates'

/** The stretches of time that lists and reports offer. */
export type Period =
  'today' | 'yesterday' | 'last7' | 'last30' | 'week' | 'month' | 'lastMonth' | 'quarter' | 'year'

/** The first and the last day, "2024-01-05", of a period around a moment; weeks begin on Monday. */
export function daysOf(period: Period, moment: number): [first: string, last: string] {
  const now = new Date(moment)
  const [year, month, day] = [now.getFullYear(), now.getMonth(), now.getDate()]
  const text = (date: Date) => dateText(date.getTime()).slice(0, 10)
  const from = (first: Date, last = new Date(year, month, day)): [string, string] => [
    text(first),
    text(last),
  ]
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
