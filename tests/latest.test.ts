/*
 * Questions that overlap all end with the answer to the last one asked, here 10, though 20 takes
 * longer.
 */
import { expect, test } from 'vitest'
import { useLatest } from '@/composables/latest'

test('an overtaken question ends with the answer to the latest one', async () => {
  const after = (ms: number) => new Promise<number>((resolve) => setTimeout(() => resolve(ms), ms))
  const ask = useLatest(after)
  expect(await Promise.all([ask(1), ask(20), ask(10)])).toEqual([10, 10, 10])
  expect(await ask(0)).toBe(0)
})
