/*
 * Tables of cases for opening hours and for distances as text.
 */
import { expect, test } from 'vitest'
import { distanceText, roundedDistance } from '@/rules/distance'
import { isOpenAt } from '@/rules/store/opening'

test.each([
  ['09:00-21:00', '09:00', true],
  ['09:00-21:00', '21:00', false],
  ['22:00-02:00', '23:00', true],
  ['22:00-02:00', '01:00', true],
  ['22:00-02:00', '02:00', false],
  ['22:00-02:00', '12:00', false],
  ['9-21', '12:00', false],
  [undefined, '12:00', false],
])('hours %s at %s: open is %s', (hours, time, open) => {
  // Every time gets 30 seconds: 21:00 is tried as 21:00:30, already closed, and 09:00 as 09:00:30.
  expect(isOpenAt(hours, new Date(`2023-05-06T${time}:30`))).toBe(open)
})

// Lists round differently: 1.004 km reads 1004m there but 1.004km elsewhere, and 50000 km gives no
// text at all.
test.each([
  [{ range: 0.8, mDistance: 800 }, '800m', '800m'],
  [{ range: '1.5', mDistance: '1500' }, '1.5km', '1.50km'],
  [{ range: 1.004, mDistance: 1004 }, '1.004km', '1004m'],
  [{ range: 50000, mDistance: 50000000 }, '', ''],
  [{ range: 0 }, '', ''],
])('a store %o is %s away, %s in lists', (store, text, rounded) => {
  expect([distanceText(store), roundedDistance(store)]).toEqual([text, rounded])
})
