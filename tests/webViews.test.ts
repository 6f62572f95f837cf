/*
 * Opens web pages in the app's embedded frame and checks which address the frame gets, whose
 * messages move the app, and what a shared card holds. Most tests start with `openModule`, which
 * signs a user in, navigates to the host page and waits for the frame. `post` then dispatches a
 * message event on the window and lets the app settle before the test reads route, title or card.
 * The two site addresses live in the shared environment, so they are set before each test opens
 * the app.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { codes } from '@server/tables/codes'
import { createPlatform } from '@server/index'
import { articles } from '@server/tables/course/articles'
import { jumpUrlH5 } from '@/app/webPages'
import { navigateTo, topPage } from '@/kit/pages'
import { readWebAddress } from '@/kit/webAddress'
import { environment, getStorage, setStorage } from '@/utils/request'
import { openApp, route, routes, sees, settled, signIn } from './support/app'

const MODULE = 'http://127.0.0.1/outside/module'
const HOST = 'pages/webView/webView'

const frame = () => document.querySelector('iframe')
const shown = () => frame()?.getAttribute('src')

/** Opens a web address in the host of the web modules, above the home tab. */
async function openModule(url = `${MODULE}/topic/list`) {
  const platform = await openApp({ user: 1001 })
  // Encoded so that the `?` and `&` of the address don't mix with the host's own query.
  navigateTo(`/${HOST}?url=${encodeURIComponent(url)}`)
  await vi.waitFor(() => expect(frame()).toBeTruthy())
  return platform
}

/** The embedded page, or somebody else, posts to the app. */
async function post(data: unknown, from: { origin?: string; source?: Window | null } = {}) {
  // Defaults replace only `undefined`, so a test that passes `source: null` really posts without a
  // source.
  const { origin = 'http://127.0.0.1', source = frame()?.contentWindow } = from
  dispatchEvent(new MessageEvent('message', { data, origin, source }))
  await settled()
}
const act = (eventName: string, data: object) => ({ type: 'function', eventName, data })
const jump = act('jumpUrl', { url: '/mine/address/address' })

beforeEach(() => {
  environment().H5_module_url = MODULE
  environment().h5Url = 'http://127.0.0.1/outside/h5/'
})

// The second column is the expected address up to the token; an empty one means the address stays
// as given. `list?id=1` already has a query, so the additions join with `&`. The refused ones come
// close: `module-evil` only begins like the module's path, `%2e%2e` counts as `..` and climbs out
// of it, and what stands before `@` is a user name, not the host.
test.each([
  [`${MODULE}/list`, `${MODULE}/list?appId=mvtenant0000001&token=`],
  [`${MODULE}/list?id=1`, `${MODULE}/list?id=1&appId=mvtenant0000001&token=`],
  [
    'http://127.0.0.1/outside/h5/shop',
    'http://127.0.0.1/outside/h5/shop?appId=mvtenant0000001&token=',
  ],
  ['http://127.0.0.1/outside/module-evil/x', ''],
  ['http://127.0.0.1/outside/module/%2e%2e/evil', ''],
  ['http://127.0.0.1.evil.test/outside/module', ''],
  ['http://127.0.0.1@evil.test/outside/module', ''],
  ['https://127.0.0.1/outside/module', ''],
])('%s learns of tenant and user only when it is a site of the platform', async (url, known) => {
  await openModule(url)
  expect(shown()).toBe(known ? known + getStorage('AUTH_TOKEN') : url)
})

test('a foreign page has what it needs to work, but cannot take the place of the app', async () => {
  await openModule('https://cashier.test/pay')
  const liberties = frame()!.getAttribute('sandbox')!.split(' ')
  expect(liberties).toEqual(expect.arrayContaining(['allow-scripts', 'allow-same-origin']))
  expect(liberties).not.toContain('allow-top-navigation')
  expect(liberties).not.toContain('allow-top-navigation-by-user-activation')
})

test('what is no web address does not open', async () => {
  await openApp({ user: 1001 })
  navigateTo(`/${HOST}`, { url: 'javascript:alert(1)' })
  await settled()
  navigateTo('/webviews/webs/webs', { webUrl: 'data:text/html,hello' })
  // Nothing will appear to wait for, so the app is left to settle before the absence is checked.
  await settled()
  expect(frame()).toBeNull()
})

test('an address is decoded to its beginning and no further', () => {
  // `%26` is an `&` inside the value of `q`; decoding once too often would turn it into a
  // separator.
  const address = 'https://shop.test/?q=%E8%8C%B6%26x'
  for (const text of [
    address,
    encodeURIComponent(address),
    encodeURIComponent(encodeURIComponent(address)),
  ])
    expect(readWebAddress(text)).toBe(address)
  // A lone `%` is no valid escape and makes `decodeURIComponent` throw; the text must come back
  // unchanged.
  expect(readWebAddress('100%')).toBe('100%')
})

test('the module sets title and card, and opens pages by the four steps only', async () => {
  await openModule()
  const card = { title: '春茶', path: '/pages/shop/index' }
  await post([act('setPageTitle', { title: '茶讯' }), act('setShareDate', card), { type: 'x' }])
  expect(topPage()?.window.title).toBe('茶讯')
  for (const place of ['share', 'shareTimeline'] as const)
    expect(await topPage()?.shareCard(place)).toEqual({ ...card, imageUrl: '' })

  await post(act('jumpUrl', { url: '/mine/address/address', type: 'navigateBack' }))
  // Plain objects inherit `constructor`, so a bare lookup of the type in an object would find
  // something.
  await post(act('jumpUrl', { url: '/mine/address/address', type: 'constructor' }))
  expect(route()).toBe(HOST)
  await post(jump)
  expect(routes()).toEqual(['pages/index/index', HOST, 'mine/address/address'])
})

test('messages of foreign origins and windows do nothing', async () => {
  await openModule()
  // Each message is wrong in one respect: first the origin, then the window, then no window at
  // all.
  await post(jump, { origin: 'http://evil.test' })
  await post(jump, { source: window })
  await post(jump, { source: null })
  expect(route()).toBe(HOST)
})

test('a page that nobody of the platform runs cannot steer the app', async () => {
  await openModule('http://evil.test/')
  // Origin and window both match the frame here, so the refusal must rest on the page's address.
  await post(jump, { origin: 'http://evil.test' })
  expect(route()).toBe(HOST)
})

test('the module opens anew when another token is stored while it is covered', async () => {
  const platform = await openModule()
  navigateTo('/mine/address/address')
  await settled()
  // Read before the second sign-in, so it still holds the first user's token.
  const former = shown()
  signIn(platform, 1002)
  topPage()?.back()
  await vi.waitFor(() => expect(shown()).not.toBe(former))
  expect(shown()).toContain(getStorage('AUTH_TOKEN'))
})

test('whoever enters by a code finds the home tab below, and shares the page itself', async () => {
  const platform = createPlatform()
  const scene = JSON.stringify({
    url: encodeURIComponent(`${MODULE}/a?b=1`),
    title: encodeURIComponent('新品'),
  })
  // The row must exist before the app starts, because the launch route names only the code's key.
  platform.rows(codes).push({ key: '9', page: HOST, scene, userId: 1004 })
  await openApp({ route: `/${HOST}?scene=9`, platform, user: 1001 })
  await vi.waitFor(() => expect(routes()).toEqual(['pages/index/index', HOST]))
  await vi.waitFor(() => expect(shown()).toContain(`${MODULE}/a?b=1&appId=`))
  const url = encodeURIComponent(`${MODULE}/a?b=1`)
  // The card carries the sharer, 1001, not the code's 1004, and leaves out `appId` and token.
  expect(await topPage()?.shareCard('share')).toEqual({
    title: '新品',
    imageUrl: '',
    path: `/${HOST}?url=${url}&userId=1001`,
  })
  expect(
    platform.calls.some(({ path, data }) => path.endsWith('/lock') && data.pid === '1004'),
  ).toBe(true)
})

test("the store managers' site opens once somebody is signed in, on the order of a code", async () => {
  const platform = createPlatform()
  platform.rows(codes).push({ key: '3', page: '', scene: 'MV77' })
  await openApp({ platform })
  navigateTo('/webviews/web/web?scene=3')
  await settled()
  expect(route()).toBe('login/authorize/authorize')
  signIn(platform, 1002)
  topPage()?.back()
  // The order comes from the code's `scene`, and `$` requires it to be the last parameter.
  await vi.waitFor(() => expect(shown()).toMatch(/token=user-.*&orderId=MV77$/))
})

test('a module has its article shared by a card that leads back to it', async () => {
  const platform = await openModule()
  const { id, title } = platform.rows(articles)[0]!
  const path = encodeURIComponent(`${MODULE}/a?b=1`)
  await post(
    act('jumpUrl', {
      url: `/pages/webShare/webShare?title=%E8%8C%B6&path=${path}&shareType=1&id=${id}`,
    }),
  )
  await sees(title)
  // The title is the decoded one from the link, not the article's own.
  expect(await topPage()?.shareCard('share')).toEqual({
    title: '茶',
    imageUrl: '',
    path: `/${HOST}?url=${path}&userId=1001`,
  })
  // The share page now covers the host, so the same jump no longer moves the app.
  await post(jump)
  expect(route()).toBe('pages/webShare/webShare')
})

test('a module has its product shared: below the card its buyers read what it is', async () => {
  await openApp({
    route: '/pages/webShare/webShare?title=茶&path=x&shareType=2&id=2001',
    user: 1001,
  })
  await sees('即时达')
  await sees('预计分销收益')
  await sees('￥13.40')
})

test('pages of the modules open by their path', async () => {
  await openApp({ user: 1001 })
  setStorage('AUTH_TOKEN', '')
  jumpUrlH5('/product/pay/pay?isSuccess=true')
  await vi.waitFor(() =>
    expect(shown()).toContain(`${MODULE}/product/pay/pay?isSuccess=true&appId=`),
  )
})
