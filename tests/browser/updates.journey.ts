import { cpSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, inject, onTestFinished, test } from 'vitest'
import { createPlatform } from '@server/index'
import { serveApp, startBrowser, takePhone } from './phone'

test('the app opens without a network, and a new version starts afresh when it is wanted', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'morvane-update-'))
  cpSync(inject('app'), folder, { recursive: true })
  const served = await serveApp(folder, createPlatform())
  const browser = await startBrowser(inject('browser'))
  onTestFinished(async () => {
    await browser.close()
    served.close()
    rmSync(folder, { recursive: true })
  })
  const phone = await takePhone(browser, served.origin, { stored: { note: 'kept' } })
  const page = await phone.newPage()
  await page.goto(served.origin)
  await page.waitForFunction(() => navigator.serviceWorker.controller)

  await phone.setOffline(true)
  await page.reload()
  await page.getByText('我的').first().waitFor()
  await phone.setOffline(false)

  const worker = join(folder, 'worker.js')
  writeFileSync(worker, readFileSync(worker, 'utf8').replace(/VERSION = "\w+"/, 'VERSION = "next"'))
  await page.reload()
  await page.getByText('新版本已经准备好，是否重启应用？').waitFor()
  const note = () => page.evaluate(() => localStorage.getItem('note'))
  expect(await note()).toBe('"kept"')
  await Promise.all([page.waitForEvent('load'), page.getByText('确定').click()])
  expect(await note()).toBeNull()
  expect(await page.evaluate(() => caches.keys())).toContain('next')
})
