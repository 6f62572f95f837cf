/*
 * Tests loading that is repeated after a lost connection, then searches the sources for dynamic
 * imports that go round it.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test, vi } from 'vitest'
import { late, lateForTap } from '@/kit/late'
import { toasts } from './support/app'

/**
 * The first call fails as a lost connection does; later calls give the file.
 */
const lostOnce = () =>
  vi
    .fn<() => Promise<string>>()
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockResolvedValue('file')

test('a lost file is asked for again at the next tap, also one that a tap has asked for', async () => {
  const file = late(lostOnce())
  const ofTap = lostOnce()
  expect(await lateForTap(ofTap)).toBeUndefined()
  expect(toasts).toEqual(['网络不给力，请稍后重试'])
  // One click anywhere repeats both: the file that `late` waits for, and the one an earlier tap
  // gave up on.
  document.body.click()
  expect(await file).toBe('file')
  expect(ofTap).toHaveBeenCalledTimes(2)
})

/** A table that goes through `lateComponent`, what nobody waits for, and the loader itself. */
const OTHERS = [
  'app/components.ts',
  'first.ts',
  'kit/lateFiles.ts',
  'utils/belongings/prescription.ts',
]

test('whatever is fetched after its page comes through `late`', () => {
  const files = readdirSync('src', { recursive: true, encoding: 'utf8' })
  // Windows separates folders with backslashes; without this the names would not match `OTHERS`.
  const around = files
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => {
      if (!/\.(vue|ts)$/.test(file) || OTHERS.includes(file)) return false
      const code = readFileSync(`src/${file}`, 'utf8')
      // Imports wrapped in a `late…` call are cut out first, so an `import(` that remains is
      // unwrapped.
      return /\bimport\(/.test(code.replace(/\blate\w*\(\s*\(\) => import\(/g, ''))
    })
  expect(around).toEqual([])
})
