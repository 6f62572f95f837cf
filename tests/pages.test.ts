/*
 * Steps through the stack of pages and checks which are open, what events they hear and what ends
 * with them. One handler writes load, show, hide and unload of the pages into a log that the tests
 * share; happened returns the log and empties it, so a test drops leftovers before it counts. The
 * stack changes as soon as a step is taken, while a newly opened page gets until settled to be
 * loaded. Other tests cover addresses, data written between pages, timers and loading masks.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { dialogs, showLoading } from '@/kit/dialogs'
import { addressOf, readAddress } from '@/kit/pageAddress'
import type { PageEvents } from '@/kit/openPage'
import {
  currentPages,
  everyPage,
  navigateBack,
  navigateTo,
  pageBelow,
  reLaunch,
  redirectTo,
  switchTab,
  topPage,
  type Page,
} from '@/kit/pages'
import { openApp, route, routes, settled } from './support/app'

const names = ['load', 'show', 'hide', 'unload'] as const
let log: string[] = []
everyPage((page) =>
  Object.fromEntries(names.map((name) => [name, () => log.push(`${name} ${page.route}`)])),
)

/** What happened to pages since the last look. */
function happened(): string[] {
  const events = log
  log = []
  return events
}

const ADDRESSES = 'mine/address/address'
const HOME = 'pages/index/index'

test('each step gives the pages their events in order', async () => {
  happened()
  await openApp({ route: `/${HOME}`, user: 1001 })
  expect(happened()).toEqual([`load ${HOME}`, `show ${HOME}`])

  expect(navigateTo(`/${ADDRESSES}?isChoose=1`)).toBe(true)
  expect(routes()).toEqual([HOME, ADDRESSES])
  await settled()
  expect(happened()).toEqual([`hide ${HOME}`, `load ${ADDRESSES}`, `show ${ADDRESSES}`])

  navigateBack()
  expect(happened()).toEqual([`unload ${ADDRESSES}`, `show ${HOME}`])

  navigateTo(`/${ADDRESSES}`)
  await settled()
  happened()
  // Home lay underneath all the while, so it is shown again without a second load.
  switchTab(`/${HOME}`)
  expect(happened()).toEqual([`unload ${ADDRESSES}`, `show ${HOME}`])

  reLaunch(`/${ADDRESSES}`)
  await settled()
  expect(happened()).toEqual([`unload ${HOME}`, `load ${ADDRESSES}`, `show ${ADDRESSES}`])
  // The only page of the stack: its way back leads home.
  navigateBack()
  await settled()
  expect(routes()).toEqual([HOME])
})

test('routes are found with and without a slash, unknown ones open nothing', async () => {
  await openApp({ route: `/${ADDRESSES}`, user: 1001 })
  expect(navigateTo('/no/such/page')).toBe(false)
  expect(switchTab(`/${ADDRESSES}`)).toBe(false)
  // A relative route starts from the folder of the page on top: one folder up from mine/address is
  // mine.
  expect(redirectTo('../editAddress/editAddress?id=501')).toBe(true)
  expect(route()).toBe('mine/editAddress/editAddress')
  // This name leads to the home tab, and opening it clears the stack, so the address page is gone
  // too.
  navigateTo('/pages/tabBar/index')
  expect(routes()).toEqual([HOME])
})

test('two taps within a moment open a page once', async () => {
  await openApp({ user: 1001 })
  expect([navigateTo(`/${ADDRESSES}`), navigateTo(`/${ADDRESSES}`)]).toEqual([true, false])
  expect(routes()).toEqual([HOME, ADDRESSES])
})

test('a page writes into the one below and closes nothing but itself', async () => {
  await openApp({ user: 1001 })
  navigateTo(`/${ADDRESSES}`)
  await settled()
  const page = topPage() as Page
  pageBelow()?.setData({ 'query.merchantId': 7, 'list[2].name': 'c', 'a.b.3': 'd' })
  // The second path leads through a plain text, which gives way to an object.
  pageBelow()?.setData({ text: '', 'text.id': 1 })
  expect(currentPages()[0]?.data).toMatchObject({
    query: { merchantId: 7 },
    a: { b: { 3: 'd' } },
    text: { id: 1 },
  })
  expect(Array.isArray(currentPages()[0]?.data.a)).toBe(true)

  page.back()
  // The page is gone by now; a second call must not close home in its stead.
  page.back()
  expect(routes()).toEqual([HOME])
  expect(await pageBelow()?.call('nothing')).toBeUndefined()
})

test('what a page has begun ends with it', async () => {
  await openApp({ user: 1001 })
  navigateTo(`/${ADDRESSES}`)
  await settled()
  const page = topPage() as Page
  const late = vi.fn<() => void>()
  showLoading('保存中')
  page.after(10, late)
  navigateBack()
  // Asked for after the page has closed, so it must not start. The 50 ms below would give both
  // timers time to fire.
  page.every(10, late)
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect([dialogs.notice, late.mock.calls]).toEqual([undefined, []])
})

test('a loading mask covers the page that asked for it, and no other', async () => {
  await openApp({ user: 1001 })
  const home = topPage()
  const masks = () => document.querySelectorAll('.notice').length
  const hide = showLoading('保存中')
  navigateTo(`/${ADDRESSES}`)
  await settled()
  expect(masks()).toBe(0)
  // What the covered page asks now keeps nobody from the one on top.
  showLoading('加载中', true, home)
  await nextTick()
  expect(masks()).toBe(0)
  navigateBack()
  await nextTick()
  expect(masks()).toBe(1)
  // The function from the first call still takes the mask away, though home has asked for another
  // since.
  hide()
  await nextTick()
  expect(masks()).toBe(0)
})

test('a handler that throws takes no other along', async () => {
  await openApp()
  const heard: string[] = []
  const page = topPage() as Page
  const fail: PageEvents['show'] = () => {
    throw new Error('broken')
  }
  // The broken handler is registered first, so the other one would be lost if its error got
  // through.
  page.on('show', fail)
  page.on('show', () => heard.push('shown'))
  const told = console.error
  console.error = () => {}
  page.fire('show')
  console.error = told
  expect(heard).toEqual(['shown'])
})

test('the address bar keeps every value of a page', () => {
  // Signs such as &, = and # would cut a value short or begin another one if they went into the
  // address as they are.
  const query = { title: '茶 & 礼盒?=#%', webUrl: 'https://a.test/?x=1&y=2' }
  const address = addressOf({ route: 'webviews/webs/webs', query })
  expect(readAddress(address)).toEqual({ route: 'webviews/webs/webs', query })
  // A lone % is no valid escape and would make decodeURIComponent throw, so the value is kept as
  // it stands.
  expect(readAddress('#/product/detail/detail?id=1&name=100%')).toEqual({
    route: 'product/detail/detail',
    query: { id: '1', name: '100%' },
  })
})
