import type { Store } from '@/records/store'

/**
 * Whether a store is open at a moment, from its opening minute up to its closing minute. Hours that
 * end before they begin ("22:00-02:00") pass midnight. Without readable hours a store counts as closed.
 */
export function isOpenAt(hours: Store['businessTime'], moment = new Date()): boolean {
  const times = /^\s*(\d{1,2}):(\d{1,2})\s*-\s*(\d{1,2}):(\d{1,2})\s*$/.exec(hours ?? '')
  if (!times) return false
  const [from, to] = [
    Number(times[1]) * 60 + Number(times[2]),
    Number(times[3]) * 60 + Number(times[4]),
  ]
  const now = moment.getHours() * 60 + moment.getMinutes()
  return from <= to ? from <= now && now < to : from <= now || now < to
}
