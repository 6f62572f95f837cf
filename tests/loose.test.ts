/*
 * Pins down how values of uncertain type from the server are compared, read as switches and parsed
 * as JSON.
 */
import { expect, test } from 'vitest'
import { isOn, readJson, same } from '@/rules/loose'

// Booleans count as 1 and 0, numbers by their written form, so '01' is not 1. Empty values equal
// nothing, not even undefined itself.
test.each([
  [1, '1', true],
  [true, 1, true],
  ['0', false, true],
  ['', 0, false],
  [null, 0, false],
  [undefined, '', false],
  [undefined, undefined, false],
  ['01', 1, false],
  [[1] as never, 1, false],
])('same(%j, %j) is %s', (a, b, expected) => {
  expect(same(a, b)).toBe(expected)
})

test('a switch is on at 1, in whatever type it comes', () => {
  expect([1, '1', true, 0, '0', false, 2, '', null, undefined].filter(isOn)).toEqual([1, '1', true])
})

test('JSON in server texts is read, and never breaks a page', () => {
  expect(readJson('[{"id":1}]', [])).toEqual([{ id: 1 }])
  const record = { a: 1 }
  expect(readJson(record, {})).toBe(record)
  // '{}' and '-1' do parse, yet the fallback is an array and the result has to be of its kind.
  for (const text of ['', '{broken', 'null', undefined, null, '-1', -1, 'DEFAULT_SKU', '{}'])
    expect(readJson(text, ['fallback'])).toEqual(['fallback'])
  expect(readJson('"text"', null)).toBe('text')
})

test('an amount has no zeros that nobody writes; what is no money stays as it came', () => {
  // Two decimals stay at least: '399.000000' becomes '399.00' and '0.0350' becomes '0.035', while
  // lat, no amount, keeps its last zero.
  const sent = { salePrice: '399.000000', money: '0.0350', payMoney: '59.9', lat: '30.2700' }
  expect(readJson(JSON.stringify(sent), {})).toEqual({
    ...sent,
    salePrice: '399.00',
    money: '0.035',
  })
})
