import { onScopeDispose, toRaw, watch } from 'vue'
import { onHide, onShow, thisPage } from '@/kit/page'
import { passedTime } from '@/kit/passedTime'
import type { Activity } from '@/records/activity'
import { readDate } from '@/rules/dates'
import { isOn } from '@/rules/loose'
import { formatDayTimes } from '@/utils/util'

/**
 * Counts the activities of a list down, once a second: to their start, then to their end. The time is
 * the server's, as each of them brought it, and goes on by a clock that nobody can set. Nothing ticks
 * on a hidden page; once it shows again the list has caught up.
 */
export function useActivityCountdowns(list: () => Activity[] | undefined): void {
  const page = thisPage()
  const arrivals = new WeakMap<Activity, number>()
  let isHidden = !page.isTop
  let halt = () => {}

  function tick(): void {
    const running = (list() ?? []).filter(({ end }) => !isOn(end))
    for (const activity of running) {
      const passed = passedTime() - arrivals.get(toRaw(activity))!
      countDown(activity, Math.round(passed / 1000))
    }
    if (!running.length) halt()
  }

  function run(): void {
    halt()
    if (!isHidden && !page.isClosed) halt = page.every(1000, tick)
  }

  watch(
    list,
    (activities = []) => {
      for (const activity of activities) {
        if (arrivals.has(toRaw(activity))) continue
        arrivals.set(toRaw(activity), passedTime())
        countDown(activity, 0)
      }
      run()
    },
    { immediate: true },
  )
  onShow(() => {
    isHidden = false
    tick()
    run()
  })
  onHide(() => {
    isHidden = true
    halt()
  })
  onScopeDispose(() => halt())
}

function countDown(activity: Activity, seconds: number): void {
  const left = secondsLeft(activity, seconds)
  if (left > 0) activity.times = formatDayTimes(left)
}

/**
 * What is left so many seconds after the record has come. A start that is reached turns into the count
 * to the end, and that one ends the activity.
 */
function secondsLeft(activity: Activity, seconds: number): number {
  const now = readDate(activity.nowTime).getTime() + seconds * 1000
  const secondsUntil = (moment: string) => Math.trunc((readDate(moment).getTime() - now) / 1000)
  if (!isOn(activity.start) && secondsUntil(activity.startTime) <= 0) activity.start = 1
  const left = secondsUntil(isOn(activity.start) ? activity.endTime : activity.startTime)
  if (left <= 0) activity.end = 1
  return left
}
