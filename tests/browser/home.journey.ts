import { expect, test } from 'vitest'
import { openApp, picture } from './support'

test('the app opens on its home tab', async () => {
  const page = await openApp()
  await page.getByText('首页').first().waitFor()
  await picture(page, 'home')
  expect(page.url()).toMatch(/#\/pages\/index\/index$/)
})
