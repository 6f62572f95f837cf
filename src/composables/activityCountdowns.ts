import { reactive } from 'vue'
import { onHide, onShow, thisPage } from '@/kit/page'
import type { Activity } from '@/records/activity'
import { readDate } from '@/rules/dates'
import { isOn } from '@/rules/loose'
import { formatDayTimes } from '@/utils/util'

interface Countdown {
  rows: Activity[]
  since: number
  halt?: () => void
}

/**
 * Counts the rows of activity lists down, once a second: to their start, then to their end. The time
 * is the server's, as each row brought it, and goes on by a clock that nobody can set. Nothing ticks
 * on a hidden page; once it shows again the rows have caught up.
 */
export function useActivityCountdowns() {
  const page = thisPage()
  const countdowns = new Map<number, Countdown>()
  let isHidden = !page.isTop

  function tick({ rows, since, halt }: Countdown): void {
    const seconds = Math.round((performance.now() - since) / 1000)
    for (const row of rows) countDown(row, seconds)
    if (rows.every(({ end }) => isOn(end))) halt?.()
  }

  function run(countdown: Countdown): void {
    if (!isHidden) countdown.halt = page.every(1000, () => tick(countdown))
  }

  /** The list of this code ticks no more. */
  function clearAllTimer(code: number): void {
    countdowns.get(code)?.halt?.()
    countdowns.delete(code)
  }

  /** Starts the list of this code, in place of the one that ran under it. */
  function initGroupTimer(code: number, rows: Activity[]): void {
    clearAllTimer(code)
    if (!rows.length || page.isClosed) return
    const countdown = { rows: reactive(rows), since: performance.now() }
    countdowns.set(code, countdown)
    run(countdown)
  }

  onHide(() => {
    isHidden = true
    for (const { halt } of countdowns.values()) halt?.()
  })
  onShow(() => {
    isHidden = false
    for (const countdown of countdowns.values()) {
      tick(countdown)
      run(countdown)
    }
  })
  return { initGroupTimer, clearAllTimer }
}

/** Writes what is left after so many seconds; a start that is reached turns into the count to the end. */
function countDown(row: Activity, seconds: number): void {
  const untilThen = (moment: string) =>
    Math.trunc((readDate(moment).getTime() - readDate(row.nowTime).getTime()) / 1000) - seconds
  if (!isOn(row.start) && untilThen(row.startTime) <= 0) row.start = 1
  const left = untilThen(isOn(row.start) ? row.endTime : row.startTime)
  if (left > 0) row.times = formatDayTimes(left)
  else if (left <= 0) row.end = 1
}
