/*
 * Checks that amounts in yuan turn into whole cents and back without binary rounding errors
 * showing.
 */
import { expect, test } from 'vitest'
import { cents, plainAmount, yuan } from '@/rules/money'

// 1.005 * 100 gives 100.49999999999999 in floating point, so plain rounding would lose a cent; 101
// is expected. Text that is no number counts as 0.
test.each([
  [1.005, 101],
  ['1.005', 101],
  [0.125, 13],
  [1.115, 112],
  [8.345, 835],
  [10.075, 1008],
  [0.145 * 3, 44],
  [1.0049, 100],
  [33.3, 3330],
  ['33.30', 3330],
  [99999999.995, 10000000000],
  [-1.1, -110],
  [0.0000001, 0],
  ['', 0],
  ['暂无', 0],
  [null, 0],
  [undefined, 0],
])('%s yuan are %i cents', (amount, expected) => {
  expect(cents(amount)).toBe(expected)
})

test('cents read as yuan with two decimals', () => {
  expect([0, 5, 100, 3330, -250, 123456789].map(yuan)).toEqual([
    '0.00',
    '0.05',
    '1.00',
    '33.30',
    '-2.50',
    '1234567.89',
  ])
})

test('an amount stays as it is written, but for more than two decimals', () => {
  // Only what has more than two decimals is rewritten: '59.9' is not padded, and 92 stays a
  // number.
  const written = ['399.000000', 0.1 + 0.2, '1.005', 92, '59.9', '0.50', undefined]
  expect(written.map(plainAmount)).toEqual(['399.00', '0.30', '1.01', 92, '59.9', '0.50', 0])
})
