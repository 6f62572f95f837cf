import { computed, getCurrentScope, onScopeDispose, ref } from 'vue'
import { passedTime } from '@/kit/passedTime'
import { twoDigits } from '@/rules/dates'

// All countdowns share one ticker.
const ticks = new Set<() => void>()
let ticker: ReturnType<typeof setInterval> | undefined

function everySecond(tick: () => void): () => void {
  ticks.add(tick)
  ticker ??= setInterval(() => ticks.forEach((tick) => tick()), 1000)
  return () => {
    ticks.delete(tick)
    if (ticks.size) return
    clearInterval(ticker)
    ticker = undefined
  }
}

/**
 * Counts seconds down to zero by a clock that nobody can set; it ends with its component. From the
 * server's time: `start(secondsUntil(row.endTime, row.nowTime))`.
 */
export function useCountdown(onEnd?: () => void) {
  const left = ref(0)
  let stop = () => {}
  const scope = getCurrentScope()!

  function start(seconds: number): void {
    stop()
    left.value = Math.max(0, seconds)
    // An answer may come after its page has closed.
    if (!left.value || !scope.active) return
    const end = passedTime() + seconds * 1000
    stop = everySecond(() => {
      left.value = Math.max(0, Math.ceil((end - passedTime()) / 1000))
      if (left.value) return
      stop()
      onEnd?.()
    })
  }
  onScopeDispose(() => stop())

  /** Days, hours, minutes and seconds as texts of two digits. */
  const times = computed(() => [
    twoDigits(left.value / 86400),
    twoDigits((left.value / 3600) % 24),
    twoDigits((left.value / 60) % 60),
    twoDigits(left.value % 60),
  ])
  return { left, times, start, stop: () => stop() }
}
