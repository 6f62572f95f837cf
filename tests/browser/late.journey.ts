/*
 * Checks how the app recovers when pages, late pieces of a page, dialogs or pictures cannot be
 * loaded. Each test opens the app first, then cuts the network or makes chosen requests fail,
 * looks at what is shown meanwhile, and at last lets the requests through again. Where no button
 * is tapped after that, the missing part has to arrive by itself.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { lose } from './phone'
import { expectRoute, openApp } from './support'

/** The network loses files of the app; the answered function mends it. */
const loseFiles = (phone: Page, ...names: string[]) =>
  lose(phone, ({ pathname }) => names.some((name) => pathname.startsWith(`/assets/${name}`)))
const again = (phone: Page) => phone.getByRole('button', { name: '重试' })
/**
 * A change of the hash does not reload the document, so the running app has to fetch the new page
 * itself.
 */
const goTo = (phone: Page, route: string) =>
  phone.evaluate((address) => (location.hash = address), `#/${route}`)

test('a page that got lost opens by itself once the network is back', async () => {
  const phone = await openApp({ keepsNothing: true })
  await phone.getByText('￥').first().waitFor()
  await phone.context().setOffline(true)
  await goTo(phone, 'mine/feedback/feedback')
  // A try while still offline must end in the message. No tap follows once the network is back, so
  // the page has to open without one.
  await again(phone).tap()
  await phone.getByText('页面没有打开').waitFor()
  await phone.context().setOffline(false)
  await phone.getByText('立即反馈').waitFor()
  // One step back must reach the start page, so the failed tries may not leave entries of their
  // own in the history.
  await phone.goBack()
  await expectRoute(phone, 'pages/index/index')
})

test('a page that a release has removed opens after "重试"; the app begins anew for it', async () => {
  const phone = await openApp({ keepsNothing: true })
  await phone.getByText('￥').first().waitFor()
  const release = await loseFiles(phone, 'feedback')
  await goTo(phone, 'mine/feedback/feedback')
  await phone.getByText('页面没有打开').waitFor()
  // The files come back only when a frame navigates. A mere second try within the old document
  // would still fail, so the page can open only after the app has loaded anew.
  phone.once('framenavigated', release)
  await Promise.all([phone.waitForEvent('load'), again(phone).tap()])
  await phone.getByText('立即反馈').waitFor()
  await expectRoute(phone, 'mine/feedback/feedback')
})

test('what comes after its page comes by itself: words, the editor, signs', async () => {
  const phone = await openApp({ path: '/mine/about/about', signedInAs: 1004, keepsNothing: true })
  const words = phone.locator('.rich-text p').first()
  await words.waitFor()
  const mend = await loseFiles(phone, 'signs', 'clean', 'squire')
  // The words were already shown, so what they need had been loaded; the reload makes the app ask
  // for it again while it is lost.
  await phone.reload()
  await phone.getByText('关于').first().waitFor()
  await goTo(phone, 'material/pressFirst/index')
  const undo = phone.getByLabel('撤销')
  await undo.waitFor()
  await phone.getByText('加载中').waitFor()
  const sign = undo.locator('svg > *').first()
  // The button is there and has its label, but its drawing is still missing.
  expect(await sign.count()).toBe(0)
  mend()
  await phone.getByRole('textbox', { name: '请输入软文内容' }).fill('山上还冷。')
  await sign.waitFor()
  await phone.goBack()
  // The words of the first page were lost at the reload as well, and must be there on the way
  // back.
  await words.waitFor()
})

test('what lies over a page says that it is on its way, and can be called off', async () => {
  const phone = await openApp({
    path: '/mine/company/company',
    signedInAs: 1001,
    keepsNothing: true,
  })
  const mend = await loseFiles(phone, 'place-chooser')
  const choose = phone.getByText('定位')
  await choose.tap()
  // Called off while the chooser is still loading: no dialog may stay, and a second tap must open
  // it again.
  await phone.getByText('取消').tap()
  expect(await phone.getByRole('dialog').count()).toBe(0)
  await choose.tap()
  await phone.getByText('加载中').waitFor()
  mend()
  await phone.getByPlaceholder('搜索地点').waitFor()
})

test('pictures that got lost leave no torn signs, and come once the network is back', async () => {
  const phone = await openApp({ keepsNothing: true })
  const mend = await lose(phone, /\/static\//)
  await goTo(phone, 'topics/home/home?userId=1014')
  const face = phone.locator('[data-route="topics/home/home"] img.rounded-full').first()
  // The picture itself must bear the mark. Only its presence is awaited here, since it is expected
  // to be hidden.
  await face.and(phone.locator('[data-lost]')).waitFor({ state: 'attached' })
  await face.waitFor({ state: 'hidden' })
  mend()
  await face.waitFor()
  await expect.poll(() => face.getAttribute('src')).toContain('avatar')
})
