import { expect, test } from 'vitest'
import { openApp, picture } from './support'

test('a web module knows its user, opens pages of the app and is there again afterwards', async () => {
  const page = await openApp({ signedInAs: 1001 })
  await page.getByText('首页').first().waitFor()
  const { port } = new URL(page.url())
  const module = encodeURIComponent(`http://127.0.0.1:${port}/outside/module/tea?title=茶讯`)
  await page.goto(
    `http://localhost:${port}/#/pages/webView/webView?url=${encodeURIComponent(module)}`,
  )
  const frame = page.frameLocator('iframe')
  await frame.getByText('林小满').waitFor()
  await page.getByRole('heading', { name: '茶讯' }).waitFor()
  await picture(page, 'web module')

  await frame.getByText('打开收货地址').click()
  await page.getByText('林建国').waitFor()
  await page.goBack()
  await page.getByText('在浏览器中打开').waitFor()
  expect(page.url()).toContain('#/pages/webView/webView')

  await frame.getByText('分享这篇文章').click()
  await page.getByText('微信好友').waitFor()
})
