/*
 * Pins down how merged joins three states of a record: base, from which the user started, own,
 * which he has made of it, and now, which the server holds. Changes made by one side are taken
 * over, a field changed by both comes back as a clash, and options settle special cases.
 */
import { expect, test } from 'vitest'
import { merged } from '@/rules/merged'

/**
 * The ids follow the position, tea 1 to pot 4, and are what makes rows comparable.
 */
const [tea, jar, cup, pot] = ['茶', '罐', '杯', '壶'].map((name, id) => ({ id: id + 1, name }))
/**
 * The id stays 1, so this is tea renamed and not another row.
 */
const green = { ...tea, name: '绿茶' }
const clay = { ...jar, name: '陶罐' }

test.each([
  ['what others changed is theirs', [1, 'a'], [1, 'b'], [2, 'a'], [2, 'b']],
  ['what others added stays', [tea, jar], [tea, jar, cup], [tea, jar, pot], [tea, jar, cup, pot]],
  ['what others took out goes', [tea, jar], [tea, jar, cup], [jar], [jar, cup]],
  ['what the user took out goes', [tea, jar], [jar], [tea, jar, pot], [jar, pot]],
  ['rows are merged field by field', [tea, jar], [green, jar], [tea, clay], [green, clay]],
])('%s', (what, base, own, now, expected) => {
  const isFields = what.startsWith('what others changed')
  // Spreading [1, 'a'] gives { 0: 1, 1: 'a' }, two separate fields. Others turn field 0 into 2,
  // the user turns field 1 into 'b', and the result has both.
  const record = (values: unknown[]) => (isFields ? { ...values } : { rows: values })
  const { value, clashes } = merged<object>(record(base), record(own), record(now))
  expect([value, clashes]).toEqual([record(expected), []])
})

test('where both have changed a field, the user decides', () => {
  const states = [{ price: '1' }, { price: '2' }, { price: '3' }] as const
  // Until the user has decided, value keeps his '2', and the clash carries both sides to choose
  // from.
  const clash = { path: ['price'], own: '2', now: '3', rows: [] }
  expect(merged<object>(...states)).toMatchObject({ value: { price: '2' }, clashes: [clash] })
  // A field listed in givenWay goes to the others without a clash, hence '3'.
  const others = merged<object>(...states, { givenWay: new Set(['price']) })
  expect(others).toMatchObject({ value: { price: '3' }, clashes: [] })
  // A path named in whole is one value: the user's pair stays together and is not mixed into
  // something like 苏 and 杭州.
  expect(
    merged(['沪', '静安'], ['苏', '南京'], ['浙', '杭州'], { whole: ['area'] }, ['area']).value,
  ).toEqual(['苏', '南京'])
})

test.each([
  ['a value that was sent and typed back', { price: '1' }, { price: '1' }, { price: '2.00' }],
  ['another one after it', { price: '1' }, { price: '3' }, { price: '2.00' }],
  [
    'a row that was added and taken out again',
    { rows: [tea] },
    { rows: [tea] },
    { rows: [tea, jar] },
  ],
  [
    'a row that was taken out and is back',
    { rows: [tea, jar] },
    { rows: [tea, jar] },
    { rows: [tea] },
  ],
])('%s is the user’s, though he never heard that it had arrived', (_, base, own, now) => {
  // The price was sent as '2' and is held as '2.00', so equal amounts in different spelling have
  // to match. Without sent, the first case would take '2.00' for somebody else's change.
  const sent = 'price' in now ? { price: '2' } : now
  expect(merged<object>(base, own, now, { sent })).toEqual({ value: own, clashes: [], gone: [] })
})
