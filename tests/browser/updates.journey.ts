import {
  cpSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, inject, onTestFinished, test } from 'vitest'
import { createPlatform } from '@server/index'
import { joinBrowser, serveApp, takePhone } from './phone'

/** A host with files of its own, and a phone that has kept the app. */
async function keepApp(platform = createPlatform()) {
  const folder = mkdtempSync(join(tmpdir(), 'morvane-update-'))
  cpSync(inject('app'), folder, { recursive: true })
  const served = await serveApp(folder, platform)
  const browser = await joinBrowser(inject('browser'))
  onTestFinished(async () => {
    await browser.close()
    served.close()
    rmSync(folder, { recursive: true })
  })
  const phone = await takePhone(browser, served.origin, { stored: { note: 'kept' } })
  const page = await phone.newPage()
  await page.goto(served.origin)
  await page.waitForFunction(() => navigator.serviceWorker.controller)
  return { folder, phone, page, origin: served.origin }
}

test('the app opens without a network, and a new version starts afresh when it is wanted', async () => {
  const { folder, phone, page } = await keepApp()

  await phone.setOffline(true)
  await page.reload()
  await page.getByText('我的').first().waitFor()
  await phone.setOffline(false)

  const worker = join(folder, 'worker.js')
  writeFileSync(worker, readFileSync(worker, 'utf8').replace(/VERSION = "\w+"/, 'VERSION = "next"'))
  await page.reload()
  const question = page.getByText('新版本已经准备好，是否重启应用？')
  await question.waitFor()
  await page.getByText('取消').click()
  await question.waitFor({ state: 'detached' })
  // The release has removed the page that is opened next.
  const assets = join(folder, 'assets')
  for (const file of readdirSync(assets))
    if (file.startsWith('feedback')) rmSync(join(assets, file))
  await page.evaluate(() => (location.hash = '#/mine/feedback/feedback'))
  await page.getByText('页面没有打开').waitFor()
  await question.waitFor()
  const note = () => page.evaluate(() => localStorage.getItem('note'))
  expect(await note()).toBe('"kept"')
  await Promise.all([page.waitForEvent('load'), page.getByText('确定').click()])
  expect(await note()).toBeNull()
  expect(await page.evaluate(() => caches.keys())).toContain('next')
})

test('neither a page of the host in place of a file nor a full phone leaves a page dead', async () => {
  const platform = createPlatform()
  const { fetch } = platform
  const hostPage = new Response('<p>维护中', { headers: { 'content-type': 'text/html' } })
  platform.fetch = async (request) =>
    request.url.includes('/assets/') ? hostPage.clone() : fetch.call(platform, request)
  const { folder, phone, page, origin } = await keepApp(platform)
  const assets = join(folder, 'assets')
  const file = join(
    assets,
    readdirSync(assets).find((name) => name.startsWith('feedback'))!,
  )
  renameSync(file, `${file}.away`)
  await page.evaluate(() => (location.hash = '#/mine/feedback/feedback'))
  await page.getByText('页面没有打开').waitFor()
  renameSync(`${file}.away`, file)
  await page.getByText('立即反馈').waitFor()

  const tools = await phone.newCDPSession(page)
  await tools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
  await page.evaluate(() => (location.hash = '#/mine/about/about'))
  await page.locator('[data-route="mine/about/about"] .rich-text p').first().waitFor()
  expect(await page.evaluate(() => caches.keys())).toContain('files')
})

test.each([
  ['breaks off', '**/assets/**'],
  ['loses only its styles', '**/assets/*.css'],
])('a first visit that %s says so, and goes on when it is tried again', async (_, lost) => {
  const served = await serveApp(inject('app'), createPlatform())
  const browser = await joinBrowser(inject('browser'))
  onTestFinished(async () => {
    await browser.close()
    served.close()
  })
  const page = await (await takePhone(browser, served.origin)).newPage()
  await page.route(lost, (route) => route.abort())
  await page.goto(served.origin)
  await page.getByText('没有加载完，请检查网络').waitFor()
  await page.waitForLoadState('networkidle')
  await page.unroute(lost)
  await page.getByRole('button').click()
  await page.getByText('我的').first().waitFor()
  expect(await page.getByText('没有加载完').isVisible()).toBe(false)
})
