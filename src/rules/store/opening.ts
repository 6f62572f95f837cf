import type { Store } from '@/records/store'
import { same } from '../loose'

type Hours = Store['businessTime']

/** The opening and the closing minute of the day; nothing when the text names no hours. */
function minutesOf(hours: Hours): [from: number, to: number] | undefined {
  const times = /^\s*(\d{1,2})[:：](\d{1,2})\s*-\s*(\d{1,2})[:：](\d{1,2})\s*$/.exec(hours ?? '')
  if (!times) return undefined
  const [fromHour = 0, fromMinute = 0, toHour = 0, toMinute = 0] = times.slice(1).map(Number)
  return [fromHour * 60 + fromMinute, toHour * 60 + toMinute]
}

const minuteOf = (moment: Date) => moment.getHours() * 60 + moment.getMinutes()

/**
 * Whether a store is open at a moment, from its opening minute up to its closing minute. Hours that
 * end before they begin ("22:00-02:00") pass midnight. Without readable hours a store counts as closed.
 */
export function isOpenAt(hours: Hours, moment = new Date()): boolean {
  const minutes = minutesOf(hours)
  if (!minutes) return false
  const [from, to] = minutes
  const now = minuteOf(moment)
  return from <= to ? from <= now && now < to : from <= now || now < to
}

/** Whether a store is open now: its people can close it, whatever its hours say. */
export const isOpenNow = ({ isBusiness, businessTime }: Partial<Store>): boolean =>
  !same(isBusiness, 0) && isOpenAt(businessTime)

/**
 * What whoever would pick his order up now is told: that the store is not open yet, or no more. In its
 * closing minute it still hands goods out; a store without readable hours always does.
 */
export function closedNotice(hours: Hours, moment = new Date()): string | undefined {
  const [from, to] = minutesOf(hours) ?? [0, Infinity]
  const now = minuteOf(moment)
  const isNight = to < from
  if (now < from && !(isNight && now <= to)) return `本店暂末营业，请于${hours}期间提货！`
  return now > to && !isNight ? `本店已歇业，请于次日${hours}期间提货！` : undefined
}
