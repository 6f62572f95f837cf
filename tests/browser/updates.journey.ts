/*
 * Puts the app on a host whose files can be renamed, removed or replaced by an error page, and
 * checks that phones get over it. Each test has its own copy of the built app, its own browser and
 * its own platform. release plays a new version, takeAway a gap that is closed again, and
 * answerMissing a host that answers with a page where a file is lacking. The tests cover phones
 * with a service worker in charge, phones that keep nothing, and first visits that fail halfway.
 */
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
import type { Page } from 'playwright-core'
import { expect, inject, onTestFinished, test } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { posts } from '@server/tables/community/posts'
import { ordersNow } from '../support/orders'
import { joinBrowser, lose, serveApp, signIn, takePhone } from './phone'
import { press, submitOrder, topPage } from './support'

/** A host with files of its own, which the next release replaces. */
async function openHost(platform = createPlatform()) {
  // A copy, because the tests rename and rewrite files, and the built app itself is shared with
  // other tests.
  const folder = mkdtempSync(join(tmpdir(), 'morvane-update-'))
  cpSync(inject('app'), folder, { recursive: true })
  const served = await serveApp(folder, platform)
  const browser = await joinBrowser(inject('browser'))
  // Runs after a failed test as well. The browser goes first, then the server, and the folder
  // last, when nobody reads from it any more.
  onTestFinished(async () => {
    await browser.close()
    served.close()
    rmSync(folder, { recursive: true })
  })
  return { folder, browser, platform, origin: served.origin }
}

/** A phone that has kept the app. */
async function keepApp(platform?: Platform) {
  // A caller may pass a platform that he has already prepared, so that even the first visit meets
  // its answers.
  const host = await openHost(platform)
  const phone = await takePhone(host.browser, host.origin, {
    stored: { ...signIn(host.platform, host.origin, 1001), note: 'kept' },
  })
  const page = await phone.newPage()
  await page.goto(host.origin)
  await isKept(page)
  return { ...host, phone, page }
}
/**
 * True once a service worker controls the page; before that, a reload without a network would find
 * nothing.
 */
const isKept = (page: Page) => page.waitForFunction(() => navigator.serviceWorker.controller)

/** The next version has other names for all files; those of the former one are gone. */
function release(folder: string): void {
  const assets = join(folder, 'assets')
  // Read anew at each release, so that a second one builds on the first: a.js becomes a_.js, then
  // a__.js.
  const names = new Set(readdirSync(assets))
  // Changes a name only where a file of that name and ending lies in the folder. With a.js there,
  // "a.js" in a text becomes "a_.js", while the name of a script that isn't there stays.
  const next = (text: string) =>
    text.replace(/[\w-]+(?=\.(js|css|woff2)\b)/g, (name, kind) =>
      names.has(`${name}.${kind}`) ? `${name}_` : name,
    )
  for (const name of names) {
    const file = join(assets, name)
    // Scripts and styles name one another, so their text changes too. Fonts are binary and are
    // merely renamed, since reading them as text would spoil them.
    if (/\.(js|css)$/.test(name)) writeFileSync(file, next(readFileSync(file, 'utf8')))
    // For a file of another kind next gives back the same name, and the rename changes nothing.
    renameSync(file, join(assets, next(name)))
  }
  // These two keep their names, as they are asked for by a fixed address. The prefix turns VERSION
  // = "x" into "next-x", and into "next-next-x" after a second release; a worker with changed text
  // is what a browser takes for a new one.
  for (const name of ['index.html', 'worker.js']) {
    const file = join(folder, name)
    writeFileSync(file, next(readFileSync(file, 'utf8')).replace(/VERSION = "/, '$&next-'))
  }
}

const question = (page: Page) => page.getByText('新版本已经准备好，是否重启应用？')

test('the app opens without a network, and a new version starts afresh when it is wanted', async () => {
  const { folder, phone, page } = await keepApp()

  // With no network, the reload can be served by the worker alone.
  await phone.setOffline(true)
  await page.reload()
  await page.getByText('我的').first().waitFor()
  await phone.setOffline(false)

  const note = () => page.evaluate(() => localStorage.getItem('note'))
  release(folder)
  await page.reload()
  await question(page).waitFor()
  await page.getByText('取消').click()
  await page.reload()
  await question(page).waitFor()
  // Declining the restart must leave the storage alone. The inner quotes are there because the
  // value is stored as JSON.
  expect(await note()).toBe('"kept"')
  // Meanwhile it is overtaken by a further one.
  release(folder)
  // The wait for load begins together with the tap; started after it, it could miss the reload.
  await Promise.all([page.waitForEvent('load'), page.getByText('确定').click()])
  // The restart clears what was stored, and the name of the cache shows that the phone went to the
  // latest release, not to the one it was first asked about.
  expect(await note()).toBeNull()
  expect(await page.evaluate(() => caches.keys())).toContainEqual(
    expect.stringMatching(/^next-next-/),
  )
})

test.each([
  ['keeps the app', false],
  ['keeps nothing', true],
])(
  'a release without the old files goes out; on a phone that %s a post and an order go on',
  async (_, keepsNothing) => {
    const { folder, browser, platform, origin } = await openHost()
    const stored = signIn(platform, origin, 1001)
    const phone = await takePhone(browser, origin, { stored, still: true, keepsNothing })
    // Then nothing is fetched ahead.
    await phone.addInitScript(() =>
      Object.defineProperty(navigator, 'connection', { value: { saveData: true } }),
    )
    // Both pages belong to one phone and so share its storage and its worker.
    const open = async (path: string) => {
      const page = await phone.newPage()
      // He has no time for a restart now.
      await page.addLocatorHandler(question(page), () => page.getByText('取消').tap())
      await page.goto(`${origin}/#/${path}`)
      return page
    }
    const post = await open('office/news/news')
    const text = post.getByRole('textbox', { name: '请输入内容' })
    await text.pressSequentially('阳台的番茄')
    const order = await open('product/detail/detail?id=2303')
    await press(order, '立即购买')
    await order.getByRole('dialog').getByRole('button', { name: '立即购买' }).tap()
    // Here the worker has to be in charge before the release; the phone that keeps nothing skips
    // the wait.
    if (!keepsNothing) await isKept(post)

    // Holds the next save back for a second, so that the old files are gone by the time the order
    // page goes on after the answer.
    platform.faults.push({ path: '/api/order/save', kind: 'slow', ms: 1000, times: 1 })
    // This host's platform has to be named: by default callsRest would watch the one of support,
    // which hears none of these calls.
    await submitOrder(order, platform)
    release(folder)
    await press(order, '重试')
    await order.getByRole('heading', { name: '支付成功' }).waitFor()

    await post.getByText('话题').tap()
    await press(post, '重试')
    await post.getByText('不参与任何话题').tap()
    // Puts the caret behind what was typed before the release, so that both pieces join to
    // 阳台的番茄红了.
    await text.press('End')
    await text.pressSequentially('红了')
    await post.getByText('发布帖子').tap()
    await post.locator('.messaging-sheet').getByText('允许').tap()
    // The list must match in length, too: a post that was sent twice would fail here.
    await expect
      .poll(() => platform.rows(posts).filter(({ content }) => content.includes('阳台的番茄红了')))
      .toMatchObject([{ uid: 1001 }])
    expect(ordersNow(platform).at(-1)).toMatchObject({ uid: 1001, state: 3 })
  },
)

test('a part of an open page that is gone with a release comes once the app is opened anew for it', async () => {
  const { folder, browser, platform, origin } = await openHost()
  const stored = signIn(platform, origin, 1001)
  const page = await (await takePhone(browser, origin, { stored, keepsNothing: true })).newPage()
  await page.goto(`${origin}/#/mine/company/company`)
  const name = page.getByPlaceholder('请输入营业执照上的全称')
  await name.fill('青屿茶事')
  release(folder)
  // The chooser for places is a part of its own, loaded at this tap, and its old file has just
  // gone.
  await page.getByText('定位').tap()
  const offer = page.getByRole('dialog', { name: '更新提示' })
  await offer.getByText('应用已经更新').waitFor()
  await Promise.all([page.waitForEvent('load'), offer.getByText('确定').tap()])
  // What was typed before the restart has to be back in the field; the second tap then finds the
  // chooser under its new name.
  await expect.poll(() => name.inputValue()).toBe('青屿茶事')
  await page.getByText('定位').tap()
  await page.getByPlaceholder('搜索地点').waitFor()
})

/** The host has a page of its own in place of a file, and lets browsers keep it as long as the file. */
function answerMissing(platform: Platform, status: number): void {
  // Kept before it is replaced, and called with the platform as this, so that other requests go on
  // as before.
  const { fetch } = platform
  // 31536000 seconds are 365 days: a browser that kept this page as the file wouldn't ask again,
  // even after the file is back. With status 200 it also looks like a success.
  const headers = { 'content-type': 'text/html', 'cache-control': 'max-age=31536000, immutable' }
  platform.fetch = async (request) =>
    request.url.includes('/assets/')
      ? new Response('<p>维护中', { status, headers })
      : fetch.call(platform, request)
}

/** The host lacks these files until they are put back. */
function takeAway(folder: string, names: RegExp): () => void {
  const assets = join(folder, 'assets')
  const files = readdirSync(assets).filter((name) => names.test(name))
  // Moved out of assets, so that a request for the file finds nothing there.
  const away = (name: string) => join(folder, `${name}.away`)
  for (const name of files) renameSync(join(assets, name), away(name))
  // Meant to be called once: the files are then back in place, and a second call would find none
  // to move.
  return () => files.forEach((name) => renameSync(away(name), join(assets, name)))
}

test('neither a page of the host in place of files nor a full phone leaves anything dead', async () => {
  const platform = createPlatform()
  // Set before the first visit, so that the app is already kept under these conditions.
  answerMissing(platform, 200)
  const { folder, phone, page, origin } = await keepApp(platform)
  const goTo = (route: string) =>
    page.evaluate((address) => (location.hash = address), `#/${route}`)

  // In each round a part is missing when its page is opened, the page shows how it stands, and
  // after putBack it must recover without a further tap.
  let putBack = takeAway(folder, /^feedback/)
  await goTo('mine/feedback/feedback')
  await page.getByText('页面没有打开').waitFor()
  putBack()
  await page.getByText('立即反馈').waitFor()

  putBack = takeAway(folder, /^clean/)
  await goTo('mine/about/about')
  const about = page.locator('[data-route="mine/about/about"]')
  await about.getByText('关于').first().waitFor()
  // The page opens without its formatted text as long as the part is missing. The heading is
  // awaited first, because count() doesn't wait.
  expect(await about.locator('.rich-text p').count()).toBe(0)
  putBack()
  await about.locator('.rich-text p').first().waitFor()

  putBack = takeAway(folder, /^squire/)
  await goTo('office/news/news')
  await page.getByText('加载中').waitFor()
  putBack()
  await page.getByRole('textbox', { name: '请输入内容' }).waitFor()

  putBack = takeAway(folder, /^place-chooser/)
  await goTo('mine/company/company')
  await page.getByText('定位').tap()
  await page.getByText('加载中').waitFor()
  putBack()
  await page.getByPlaceholder('搜索地点').waitFor()

  const tools = await phone.newCDPSession(page)
  // Leaves the origin one byte of storage, so that nothing more can be kept; a page not visited
  // before must open all the same.
  await tools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 })
  await goTo('mine/address/address')
  await topPage(page).getByText('新增收货地址').waitFor()
  expect(await page.evaluate(() => caches.keys())).toContain('files')
})

test.each([
  ['breaks off', '**/assets/**', 0],
  ['loses only its styles', '**/assets/*.css', 0],
  ['loses them once the app stands', '**/assets/*.css', 1000],
])('a first visit that %s says so, and goes on when it is tried again', async (...visit) => {
  const [, lost, after] = visit
  const { browser, origin } = await openHost()
  const page = await (await takePhone(browser, origin)).newPage()
  // The loss is arranged before the visit, and lasts until mend is called.
  const mend = await lose(page, lost, after)
  await page.goto(origin)
  await page.getByText('没有加载完，请检查网络').waitFor()
  // Lets the failed attempt run out first, so that the recovery is owed to the button and not to a
  // request still under way.
  await page.waitForLoadState('networkidle')
  mend()
  await page.getByRole('button').click()
  await page.getByText('我的').first().waitFor()
  // isVisible() answers at once, hence the wait for the tab before it.
  expect(await page.getByText('没有加载完').isVisible()).toBe(false)
})

// The host's page comes once as an honest 404 and once with status 200, where the styles seem to
// have arrived.
test.each([
  ['a script', /^first.*js/, 404],
  ['the styles', /^index.*css/, 200],
])(
  'a release without %s locks out nobody who came while it was copied',
  async (_, names, status) => {
    const { folder, browser, platform, origin } = await openHost()
    answerMissing(platform, status)
    const putBack = takeAway(folder, names)
    const page = await (await takePhone(browser, origin)).newPage()
    await page.goto(origin)
    await page.getByText('没有加载完，请检查网络').waitFor()
    putBack()
    // Names no button, so the tap also requires that the notice offers just one.
    await page.getByRole('button').click()
    await page.getByText('我的').first().waitFor()
    expect(await page.getByText('没有加载完').isVisible()).toBe(false)
  },
)
