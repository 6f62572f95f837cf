/*
 * Walks through the ways to sign in: by phone and code, through the messaging platform and as one
 * of the demonstration people. It also checks where the user lands afterwards. A page that needs
 * an account puts the sign-in page on top of itself, so the tests mostly compare the whole stack
 * of routes before and after. The rest is about what must not happen: a second request after a
 * double tap, a sign-in page opened over somebody who has moved on, or a leftover account.
 * `fillIn` prepares the form and `press` submits it, so a test can look at the state in between.
 */
import { expect, test, vi } from 'vitest'
import { messagingAccounts, pushDevices } from '@server/tables/account/accounts'
import { createPlatform } from '@server/index'
import { people, tokens } from '@server/people'
import { configuration } from '@server/tables/config'
import { dialogs } from '@/kit/dialogs'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack, navigateTo, topPage } from '@/kit/pages'
import { clearStored } from '@/kit/storage'
import type { User } from '@/records/user'
import { currentUser, getStorage, keepUser, savePushCid, setStorage } from '@/utils/request'
import {
  closeApp,
  fault,
  openApp,
  route,
  routes,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'

const SIGN_IN = 'login/applogin/index'
const ADDRESSES = 'mine/address/address'

/**
 * The default number belongs to user 1001. Only the fields and the agreement are filled in;
 * nothing is sent until `press`.
 */
async function fillIn(mobile = '13800000001', code = '246810') {
  await type('请输入手机号码', mobile)
  await type('请输入短信验证码', code)
  await tap(/^已阅读并同意/)
}

/** The button below the fields; the bar's title reads the same. */
const press = () => tap('登录', 1)

const calls = (platform: Awaited<ReturnType<typeof openApp>>, path: string) =>
  platform.calls.filter((call) => call.path === path)

test('whoever needs an account signs in and lands on the filled page that he had opened', async () => {
  const platform = await openApp({ route: `/${ADDRESSES}?isChoose=1` })
  expect(routes()).toEqual([ADDRESSES, SIGN_IN])
  await fillIn()
  await press()
  expect(routes()).toEqual([ADDRESSES])
  // The query has to survive as well, since the page was opened to choose an address.
  expect(topPage()?.query).toEqual({ isChoose: '1' })
  await sees('林建国')
  // The token on the phone must be one that the server knows for 1001, not merely any token.
  const token = getStorage('AUTH_TOKEN')
  expect(platform.rows(tokens).find((row) => row.token === token)?.uid).toBe(1001)
})

test('the app may be reloaded while the code is awaited', async () => {
  const platform = await openApp({ route: `/${ADDRESSES}?isChoose=1` })
  // A copy of what a reload would find, put back once the app is closed. The app then starts on
  // the sign-in page with nothing beneath it, so the way back to the addresses, query included,
  // can come only from storage.
  const kept = { ...localStorage }
  await closeApp()
  Object.assign(localStorage, kept)
  await openApp({ route: `/${SIGN_IN}`, platform })
  await fillIn()
  await press()
  expect(routes()).toEqual([ADDRESSES])
  expect(topPage()?.query).toEqual({ isChoose: '1' })
})

test('nobody is held on the sign-in page: who leaves it is asked again at his next tap only', async () => {
  await openApp()
  navigateTo(`/${ADDRESSES}`)
  await settled()
  expect(route()).toBe(SIGN_IN)
  navigateBack()
  await settled()
  expect(route()).toBe(ADDRESSES)
  // Coming back to the page alone does not ask again. The click counts as his next tap, and the
  // `show` after it opens the sign-in page.
  document.body.click()
  topPage()?.fire('show')
  await settled()
  expect(route()).toBe(SIGN_IN)
})

test('a visitor who has gone on from a page that needs an account is not sent to sign in', async () => {
  const platform = await openApp()
  fault(platform, { path: '/api/address/list', kind: 'slow', ms: 100 })
  navigateTo(`/${ADDRESSES}`)
  await vi.waitFor(() => expect(calls(platform, '/api/address/list')).toHaveLength(1))
  navigateTo('/product/detail/detail?id=2001')
  await vi.waitFor(() => expect(calls(platform, '/api/address/list')).toHaveLength(2))
  // Longer than the 100 ms of the fault, so the slow answers have arrived by now. They must not
  // pull the visitor away from the product; only his return to the addresses brings the sign-in
  // page.
  await new Promise((resolve) => setTimeout(resolve, 150))
  expect(route()).toBe('product/detail/detail')
  navigateBack()
  await vi.waitFor(() => expect(route()).toBe(SIGN_IN))
})

test('a lapsed sign-in opens one sign-in page, and what visitors may read still comes', async () => {
  const platform = createPlatform()
  const opening = openApp({ route: `/${ADDRESSES}`, user: 1001, platform })
  // Emptied while the app is still opening, so the phone starts with a token that the server has
  // stopped accepting.
  platform.rows(tokens).length = 0
  await opening
  expect(routes()).toEqual([ADDRESSES, SIGN_IN])
  expect(currentUser()).toBeUndefined()
  await sees('体验环境')
})

// Each row gets one step further than the one before. The first three are stopped on the phone;
// the last is complete, so it causes the single request counted at the end, and the server refuses
// its code.
test.each([
  ['', '', false, '请输入手机号'],
  ['13800000001', '', false, '请输入验证码'],
  ['13800000001', '123456', false, '请勾选协议'],
  ['13800000001', '12', true, '验证码错误'],
])('%s with the code "%s" does not sign in', async (mobile, code, isAgreed, text) => {
  const platform = await openApp({ route: `/${SIGN_IN}` })
  await type('请输入手机号码', mobile)
  await type('请输入短信验证码', code)
  if (isAgreed) await tap(/^已阅读并同意/)
  await press()
  expect(toast()).toBe(text)
  expect(route()).toBe(SIGN_IN)
  expect(currentUser()).toBeUndefined()
  expect(calls(platform, '/api/mobileLogin')).toHaveLength(isAgreed ? 1 : 0)
})

test('two taps ask for one code and sign in once', async () => {
  // `setTimeout` stays real, so replies still arrive by themselves while the countdown moves only
  // when the test advances it.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
  const platform = await openApp({ route: `/${SIGN_IN}` })
  await type('请输入手机号码', '12800000001')
  await tap('获取验证码')
  expect(toast()).toBe('请输入11位有效手机号')

  await fillIn()
  const code = screen().getByText('获取验证码')
  // Plain clicks with nothing awaited in between: the second lands before the page can redraw the
  // button as disabled.
  code.click()
  code.click()
  await settled()
  expect(calls(platform, '/api/sms/login')).toHaveLength(1)
  vi.advanceTimersByTime(1000)
  await sees('59秒后再获取')
  // Together with the second already passed this makes the full 60, after which the button offers
  // a code again.
  vi.advanceTimersByTime(59_000)
  await sees('获取验证码')

  const button = screen().getByRole('button', { name: '登录' })
  button.click()
  button.click()
  await settled()
  expect(calls(platform, '/api/mobileLogin')).toHaveLength(1)
})

test('a failed code request frees the button and starts no countdown', async () => {
  const platform = await openApp({ route: `/${SIGN_IN}` })
  fault(platform, { path: '/api/sms/login', kind: 'refuse', message: '今日次数已用完' })
  await type('请输入手机号码', '13800000001')
  await tap('获取验证码')
  expect(toast()).toBe('今日次数已用完')
  // Finding the button by this text also shows that no countdown has taken the label's place.
  expect((screen().getByText('获取验证码') as HTMLButtonElement).disabled).toBe(false)
  expect(dialogs.notice?.kind).toBe('toast')
})

test('a new number becomes a user who names the share that brought him', async () => {
  const platform = await openApp({ route: `/${SIGN_IN}` })
  setStorage('BEHAVIOR_PARENT_CODE', 'abc')
  // Stored as a number but expected in the request as the string '1004'.
  setStorage('BEHAVIOR_PARENT_USERID', 1004)
  setStorage('pushCid', 'phone-1')
  await fillIn('13700000007')
  await press()
  expect(calls(platform, '/api/mobileLogin')[0]?.data).toEqual({
    mobile: '13700000007',
    code: '246810',
    shareCode: 'abc',
    parentId: '1004',
  })
  expect(platform.rows(people).at(-1)).toMatchObject({ mobile: '13700000007' })
  expect(calls(platform, '/api/equipmentCode/save')[0]?.data.equipmentCode).toBe('phone-1')
})

test('notifications come to the phone of whoever is signed in on it', async () => {
  const platform = await openApp()
  // With nobody signed in, the device must not be registered to anyone.
  await savePushCid()
  expect(platform.rows(pushDevices)).toEqual([])
  for (const user of [1001, 1002]) {
    const person = platform.rows(people).find(({ id }) => id === user)!
    platform.rows(tokens).push({ token: `phone-${user}`, uid: user })
    keepUser({ ...person, token: `phone-${user}` } as User)
    await savePushCid()
  }
  // Both users saved the same phone. One row, for the later of them, means that 1001 gets no more
  // notices on it.
  expect(platform.rows(pushDevices)).toMatchObject([{ uid: 1002 }])
})

test('whoever signs in by the messaging platform binds a phone before he goes back', async () => {
  const platform = await openApp({ route: `/${ADDRESSES}` })
  // Taken before the messaging sign-in. The same list at the end proves that no extra user remains
  // once the phone is bound to 1001.
  const before = platform.rows(people).map(({ id }) => id)
  await tap(/^已阅读并同意/)
  expectOutcome('signIn', 'refused')
  await tap('微信登录')
  expect(route()).toBe(SIGN_IN)
  expectOutcome('signIn', 'accepted')
  await tap('微信登录')
  // The binding page takes the place of the sign-in page, so going back from it leads straight to
  // the addresses.
  expect(routes()).toEqual([ADDRESSES, 'topic/bind/index'])

  await tap('绑定')
  expect(toast()).toBe('请输入手机号')
  await type('请输入手机号码', '13800000001')
  await type('请输入短信验证码', '123456')
  await tap('绑定')
  expect(routes()).toEqual([ADDRESSES])
  await sees('林建国')
  expect(currentUser()).toMatchObject({ id: 1001, mobile: '13800000001' })
  // The account on the messaging platform is his from now on; nobody is left over.
  expect(platform.rows(messagingAccounts).map(({ uid }) => uid)).toEqual([1001])
  expect(platform.rows(people).map(({ id }) => id)).toEqual(before)
})

test('on iOS the other way in shows once the tenant has passed the review', async () => {
  vi.stubGlobal('navigator', { ...navigator, userAgent: 'iPhone' })
  const platform = createPlatform()
  platform.rows(configuration)[0]!.iosPassed = 0
  await openApp({ route: `/${SIGN_IN}`, platform })
  // Waits for content that comes from the server, so that the missing text is not just a page
  // still loading.
  await sees('体验环境')
  expect(seen()).not.toContain('其他方式登录')
})

test('only a platform for demonstrations offers people to sign in as', async () => {
  const platform = await openApp({ route: `/${SIGN_IN}` })
  await tap(/周掌柜/)
  await tap(/^已阅读并同意/)
  await press()
  expect(currentUser()?.id).toBe(1002)
  await closeApp()

  // Without people on the server there is nobody to offer, and the heading 体验环境 has to go too.
  platform.rows(people).length = 0
  await openApp({ route: `/${SIGN_IN}`, platform })
  await sees('登录')
  expect(seen()).not.toContain('体验环境')
})

// `refuse` is declared further down as a constant. That works because the arrow functions read it
// only when a test runs, not while this table is built.
test.each([
  ['full', () => vi.spyOn(Storage.prototype, 'setItem').mockImplementation(refuse)],
  ['blocked', () => vi.spyOn(globalThis, 'localStorage', 'get').mockImplementation(refuse)],
])('with the storage %s the app signs in, and remembers until it closes', async (_, happens) => {
  // Written while the storage still works. This old token can no longer be overwritten afterwards,
  // so the app has to prefer the one it holds in memory.
  setStorage('AUTH_TOKEN', 'of last year')
  const happening = happens()
  try {
    await openApp({ route: `/${ADDRESSES}` })
    await fillIn()
    await press()
    await sees('林建国')
    expect(currentUser()?.id).toBe(1001)
  } finally {
    // Restored before clearing, because `clearStored` needs a storage that can be reached, and in
    // `finally`, so that a failed test does not leave it broken for the next.
    happening.mockRestore()
    clearStored()
  }
})
const refuse = () => {
  // The error a browser raises when its quota is used up; here it also serves for the storage that
  // cannot be opened at all.
  throw new DOMException('no room', 'QuotaExceededError')
}
