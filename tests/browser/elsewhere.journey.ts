/*
 * Builds the app for a subfolder, serves it from one server and runs the platform on another, then
 * buys tea, saves a poster and opens an outside page in a frame. The content security policy
 * quoted in the README is put on the app's responses, so the documented policy itself is under
 * test. Errors and warnings of the browser are gathered all along and must be none at the end.
 */
import { readFileSync } from 'node:fs'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { expect, inject, onTestFinished, test } from 'vitest'
import { createPlatform } from '@server/index'
import { ordersNow } from '../support/orders'
import { buildApp, joinBrowser, listen, takePhone } from './phone'
import { picture, pressInside, submitOrder, topPage } from './support'

/** The one that README names. */
function policyFor(platform: string): string {
  // The policy has to stand on a line of its own in the README; without a match the destructuring
  // throws and the test fails.
  const [, policy] = /^Content-Security-Policy: (.+)$/m.exec(readFileSync('README.md', 'utf8'))!
  // The README's example hosts are all replaced by the platform's address, leaving the other
  // sources as they are.
  return policy!.replaceAll(/https:\/\/\w+\.example\.com/g, platform)
}

test('from a subfolder of a file server, with the platform elsewhere, 林小满 buys tea and saves a poster', async () => {
  const platform = createPlatform()
  const { origin, close } = await listen(platform)
  // Both names reach the same machine, but to a browser they are different hosts, so calls from
  // the app become cross-origin.
  const elsewhere = origin.replace('localhost', '127.0.0.1')
  const app = buildApp({ VITE_API_URL: elsewhere, VITE_OUTSIDE_URL: elsewhere }, '/shop/')
  const host = new Hono()
  // Registered ahead of the static files, which answer without passing on; added after them, the
  // header would not be set.
  host.use(async ({ header }, next) => {
    header('content-security-policy', policyFor(elsewhere))
    await next()
  })
  // The build folder has no "shop" inside: /shop/index.html is read as /index.html.
  const rewriteRequestPath = (path: string) => path.replace('/shop/', '/')
  host.use('/shop/*', serveStatic({ root: app.folder, rewriteRequestPath }))
  const files = await listen(host)
  const browser = await joinBrowser(inject('browser'))
  onTestFinished(async () => {
    await browser.close()
    close()
    files.close()
    app.remove()
  })

  const phone = await takePhone(browser, files.origin, { still: true })
  const said: string[] = []
  // Listeners sit on the phone before its first page exists, so nothing said while loading is
  // lost.
  phone.on('weberror', (event) => said.push(String(event.error())))
  phone.on('console', (message) => {
    if (['error', 'warning'].includes(message.type())) said.push(message.text())
  })
  const page = await phone.newPage()
  const press = (name: string | RegExp) => topPage(page).getByRole('button', { name }).last().tap()
  const tea = `${files.origin}/shop/#/product/detail/detail?id=2001`
  await page.goto(tea)
  await press('立即购买')
  const buy = page.getByRole('dialog').getByRole('button', { name: '立即购买' })
  await buy.tap()
  await page.getByPlaceholder('请输入手机号码').fill('13800000001')
  await page.getByPlaceholder('请输入短信验证码').fill('1234')
  await page.getByText('已阅读并同意').tap({ position: { x: 4, y: 4 } })
  await page.getByRole('button', { name: '登录', exact: true }).tap()
  // The first tap led to signing in; the dialog is still there afterwards and takes the same tap
  // again.
  await buy.tap()
  await submitOrder(page, platform)
  await pressInside(page, '确认支付')
  await page.frameLocator('iframe').getByText('支付成功').waitFor()
  await page.goBack()
  await page.getByRole('heading', { name: '支付成功' }).waitFor()
  expect(ordersNow(platform).at(-1)).toMatchObject({ uid: 1001, state: 3 })

  await page.goto(tea)
  await press('分享')
  await page.getByText('生成海报').tap()
  await page.getByAltText('海报').waitFor()
  await picture(page, 'elsewhere')
  const saved = page.waitForEvent('download')
  await page.getByText('保存图片').tap()
  expect((await saved).suggestedFilename()).toContain('.png')

  // A poster's code can lead to anybody's web page.
  const url = encodeURIComponent(`${origin}/outside/h5/pages/pdfView/index?code=sc2851`)
  await page.goto(`${files.origin}/shop/#/martial/web/index?url=${url}`)
  await page.frameLocator('iframe').getByText('下载文档').waitFor()
  // Browsers report blocked resources on the console, so an empty list also means that the policy
  // stopped nothing.
  expect(said).toEqual([])
})
