/*
 * Runs the countdown on fake timers inside an effect scope, which stands for the component that
 * owns it.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { useCountdown } from '@/composables/countdown'
import { secondsUntil } from '@/rules/dates'

test('a countdown runs from the server time to zero and ends with its owner', () => {
  vi.useFakeTimers()
  const ended = vi.fn<() => void>()
  const scope = effectScope()
  const countdown = scope.run(() => useCountdown(ended))!
  countdown.start(secondsUntil('2024-03-02 00:00:02', '2024-03-01 00:00:00'))
  expect(countdown.times.value).toEqual(['01', '00', '00', '02'])
  // Moving the device clock to 1970 must not matter: of 86402 seconds, three pass and 86399
  // remain, which reads 23:59:59.
  vi.setSystemTime(0)
  vi.advanceTimersByTime(3000)
  expect(countdown.times.value).toEqual(['00', '23', '59', '59'])
  vi.advanceTimersByTime(86400_000)
  expect([countdown.left.value, ended.mock.calls.length]).toEqual([0, 1])

  // Started again so that a timer is pending when the scope stops.
  countdown.start(5)
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})
