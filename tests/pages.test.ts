import { expect, test } from 'vitest'
import { openApp, seen } from './support/app'

test('the home tab opens', async () => {
  await openApp()
  expect(seen()).toContain('首页')
})
