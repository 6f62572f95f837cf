/*
 * Drives the user tab through the running app against a platform whose tables the tests can read
 * and change directly. Rows and faults are put on the platform first, then openApp starts the app
 * on it. Tests act by taps and by swapping the signed-in user, and judge by the visible text, the
 * storage, the table rows or the recorded calls. A change made behind the page's back is followed
 * by comeBack, since the tab looks again when it is shown.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { tokens } from '@server/people'
import { configuration } from '@server/tables/config'
import { pointsChanges } from '@server/tables/loyalty/points'
import { footprints } from '@server/tables/product/noted'
import { navigateBack, switchTab } from '@/kit/pages'
import { currentUser, getStorage, setStorage, signOut } from '@/utils/request'
import { fault, openApp, route, seen, sees, settled, signIn, tap, toast } from '../support/app'

const MINE = '/pages/user/user'

/** Leaves the tab and comes back to it. */
async function comeBack() {
  // There can be no return without leaving first. Callers change the user or add a fault
  // beforehand, so this return is the moment at which the page has to notice it.
  switchTab('/pages/index/index')
  switchTab(MINE)
  await settled()
}

test('nothing of a former user stays, whoever comes after him', async () => {
  const platform = await openApp({ route: MINE, user: 1004 })
  await sees('陈立')
  await sees('86.40余额')
  await sees('达人中心')

  // The visitor in between matters: name, balance, member entry and number of user 1004 must be
  // gone before the next user's data could cover them up.
  signOut()
  await comeBack()
  expect(seen()).toContain('点击登录')
  expect(seen()).not.toMatch(/陈立|86\.40|达人中心|13800000004/)

  signIn(platform, 1002)
  await comeBack()
  await sees('周掌柜')
  await sees('0.00余额')
  await sees('商家中心Morvane云平台旗舰店')
  // 1002 has the merchant entry and 1003 has not. Waiting for 1003's own text first keeps the
  // negative check from looking at the previous screen.
  signIn(platform, 1003)
  await comeBack()
  await sees('金叶会员')
  expect(seen()).not.toContain('商家中心')
})

test('a late answer about somebody else changes nobody', async () => {
  const platform = createPlatform()
  // Only the first answer, the one about 1004, is slow, so the one about 1001 can overtake it.
  fault(platform, { path: '/api/user/my', kind: 'slow', ms: 60, times: 1 })
  await openApp({ route: MINE, user: 1004, platform })
  signIn(platform, 1001)
  await comeBack()
  await sees('林小满')
  // 80 ms outlasts the delay of 60 ms. Without this wait the checks would pass before the late
  // answer had come in.
  await new Promise((resolve) => setTimeout(resolve, 80))
  expect(currentUser()).toMatchObject({ id: 1001, mobile: '13800000001' })
  expect(seen()).not.toContain('陈立')
})

test('signing in for points counts once a day', async () => {
  const platform = await openApp({ route: MINE, user: 1001 })
  const signed = () =>
    platform.rows(pointsChanges).filter(({ uid, source }) => uid === 1001 && source === 1).length
  // While no points are shown this is NaN, which is not greater than 0, so the first waitFor goes
  // on until a real number appears.
  const held = () => Number(/(\d+)\s*积分/.exec(seen())?.[1])
  expect(signed()).toBe(2)
  await vi.waitFor(() => expect(held()).toBeGreaterThan(0))
  const before = held()
  await tap('签到')
  expect(toast()).toBe('连续签到3天,获得15积分')
  await vi.waitFor(() => expect(held()).toBe(before + 15))
  await tap('已签到')
  await comeBack()
  await tap('已签到')
  expect(signed()).toBe(3)
})

test('what was looked at twice on a day counts once, as it is listed', async () => {
  const platform = createPlatform()
  const seenOnce = platform.rows(footprints).filter(({ uid }) => uid === 1001)
  // The list was filtered before this copy went in: with n rows for the user the table now holds n
  // + 1, and the page must still show n.
  platform.rows(footprints).push({ ...seenOnce[0]! })
  await openApp({ route: MINE, user: 1001, platform })
  await sees(`${seenOnce.length}足迹`)
})

test('with the task page on, the button leads there at any time and signs nobody in', async () => {
  const platform = createPlatform()
  platform.rows(configuration)[0]!.is_open_integralTask = '1'
  await openApp({ route: MINE, user: 1001, platform })
  await tap('签到')
  expect(route()).toBe('integralshop/task/index')
  navigateBack()
  // The answer 0 makes the button read 已签到 although nobody has signed in for points, so both
  // labels are tried with the task page on.
  fault(platform, { path: '/api/integral/isSign', kind: 'answer', data: 0 })
  await comeBack()
  await tap('已签到')
  expect(route()).toBe('integralshop/task/index')
  expect(platform.calls.some(({ path }) => path === '/api/integral/sign')).toBe(false)
})

test('a visitor finds the help, everything else asks him to sign in first', async () => {
  await openApp({ route: MINE })
  await sees('会员立享专属权益')
  await tap('帮助中心')
  expect(route()).toBe('mine/help/help')
  navigateBack()
  await tap('优惠券')
  expect(route()).toBe('login/applogin/index')
})

test('of two quick changes of the store the newer one counts', async () => {
  const platform = await openApp({ route: MINE, user: 1005 })
  await sees('商家中心Morvane云平台旗舰店')
  expect(getStorage('inMerchantId')).toBe(11)

  // Only the first switch is slow, so the answer for the older choice arrives after that for the
  // newer one. The 60 ms wait below lets it arrive before the storage is checked.
  fault(platform, { path: '/api/v3/switch/account', kind: 'slow', ms: 40, times: 1 })
  for (const store of ['禾木包装制造', '微芯智能标签']) {
    await tap('切换商家')
    await tap(store)
  }
  await sees('微芯智能标签 切换商家2全部订单')
  await new Promise((resolve) => setTimeout(resolve, 60))
  await settled()
  expect(getStorage('inMerchantId')).toBe(14)
  expect(seen()).toContain('微芯智能标签 切换商家2全部订单')
})

// The limit is five minutes: exactly 300000 ms left keeps the token, one millisecond less renews
// it, and so does a token that has just run out.
test.each([
  { left: 300_000, switches: 0 },
  { left: 299_999, switches: 1 },
  { left: 0, switches: 1 },
])('a business token with $left ms left is renewed $switches times', async ({ left, switches }) => {
  // Only Date is faked. The clock stands still, so the time left is exact to the millisecond,
  // while the real timers go on serving the page.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2023-05-06T10:00:00') })
  const platform = createPlatform()
  platform.rows(tokens).push({ token: 'known', uid: 1002, business: true })
  setStorage('B_AUTH_TOKEN', 'known')
  setStorage('B_tokenExpires', Date.now() + left)
  await openApp({ route: MINE, user: 1002, platform })
  await sees(/\d全部订单/)
  const calls = platform.calls.filter(({ path }) => path === '/api/v3/switch/account')
  expect(calls).toHaveLength(switches)
})
