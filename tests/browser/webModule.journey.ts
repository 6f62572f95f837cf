import { expect, test } from 'vitest'
import { expectRoute, openApp, picture } from './support'

test('a web module knows its user, opens pages of the app and is there again afterwards', async () => {
  const page = await openApp({ signedInAs: 1001 })
  await page.getByText('首页').first().waitFor()
  const { port } = new URL(page.url())
  // The address is encoded here and again in the goto, so it is still encoded after the query has
  // been decoded once. The other test encodes it once; both forms have to open.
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
  // The address page has to be gone before the route is read, otherwise the check could run during
  // the change of pages.
  await page.getByText('林建国').waitFor({ state: 'detached' })
  await expectRoute(page, 'pages/webView/webView')

  await frame.getByText('分享这篇文章').click()
  await page.getByText('微信好友').waitFor()
})

test('what was opened within a web page does not stand in the way back to the app', async () => {
  const page = await openApp({ signedInAs: 1001 })
  await page.getByText('首页').first().waitFor()
  const { port } = new URL(page.url())
  const module = `http://127.0.0.1:${port}/outside/module/tea?title=`
  const webView = (title: string) =>
    `/pages/webView/webView?url=${encodeURIComponent(module + title)}`
  const frames = page.locator('iframe')
  await page.goto(`http://localhost:${port}/#${webView('first')}`)
  await page.getByRole('heading', { name: 'first' }).waitFor()

  const jump = { type: 'function', eventName: 'jumpUrl', data: { url: webView('second') } }
  const first = frames.first().contentFrame().locator('body')
  // The function runs inside the frame, so parent is the window of the app.
  await first.evaluate((_, message) => parent.postMessage(message, '*'), jump)
  await page.getByRole('heading', { name: 'second' }).waitFor()
  const second = frames.last().contentFrame().locator('body')
  // This navigates the frame itself and adds an entry to the browser history. One tap on 返回 must
  // still lead from third to first, without stopping at second.
  await second.evaluate(() => (location.search = '?title=third'))
  await page.getByRole('heading', { name: 'third' }).waitFor()

  await page.getByLabel('返回').last().click()
  await page.getByRole('heading', { name: 'first' }).waitFor()
  await page.goBack()
  await expectRoute(page, 'pages/index/index')
  expect(await page.getByText('品牌商入驻').isVisible()).toBe(true)
})
