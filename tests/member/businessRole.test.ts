/*
 * Follows how a page comes to act for a business. A call to `/api/v3/switch/account` gives out a
 * business token, and calls under `/manage/` then carry the store's `merchantId`. The tests open
 * pages as a shop user, a customer or a visitor, make chosen paths fail through `fault`, and read
 * the platform's list of calls to see what was sent and how often. A customer without a business
 * must keep his sign-in and his own pages, whatever the switch answers, unless it rejects the
 * sign-in itself.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { tokens } from '@server/people'
import type { Platform } from '@server/platform'
import { navigateBack, navigateTo } from '@/kit/pages'
import { currentUser, getRequest, getStorage, setStorage } from '@/utils/request'
import {
  fault,
  openApp,
  route,
  routes,
  seen,
  sees,
  settled,
  signIn,
  tap,
  toast,
} from '../support/app'

const MERCHANTS = '/merchant/myMerchant/index'
const SIGN_IN = 'login/applogin/index'
/**
 * Anything under `/manage/` counts as a call made for the business; `called` below wants the exact
 * path instead, so that calls can be counted.
 */
const business = ({ calls }: Platform) => calls.filter(({ path }) => path.startsWith('/manage/'))
const called = ({ calls }: Platform, path: string) => calls.filter((call) => call.path === path)

test('a business page opened by its link asks in the name of a store from its first call on', async () => {
  const platform = await openApp({ route: MERCHANTS, user: 1002 })
  await sees('全部商家')
  expect(called(platform, '/api/v3/switch/account')).toHaveLength(1)
  // The very first call is picked because later ones could carry the store even if this one had
  // gone out too early, without it.
  const [first] = called(platform, '/manage/v3/morvane/service/provider/page')
  expect(first?.data).toMatchObject({ merchantId: '11' })
})

test('a refused business token is dropped alone, and the call goes out again with a new one', async () => {
  const platform = await openApp({ route: MERCHANTS, user: 1002 })
  await sees('全部商家')
  const rows = platform.rows(tokens)
  // Changes the array in place, since the platform goes on using that same one. Tokens without
  // `business` stay, so the person is still signed in and just the business token is refused.
  rows.splice(0, rows.length, ...rows.filter((token) => !token.business))
  const path = '/manage/v3/morvane/deliver/census'
  // Three calls meet the refusal at the same time and must share one new token. The count of 2
  // below is one switch for opening the page and one for all three; a switch for each would make
  // it 4.
  const replies = await Promise.all([getRequest(path), getRequest(path), getRequest(path)])
  expect(replies.map(({ ok }) => ok)).toEqual([true, true, true])
  expect([called(platform, '/api/v3/switch/account').length, route()]).toEqual([
    2,
    MERCHANTS.slice(1),
  ])
  expect([currentUser()?.id, getStorage('inMerchantId')]).toEqual([1002, 11])
})

test('who has no business stays signed in, sends it nothing, and reads why', async () => {
  const platform = await openApp({ route: MERCHANTS, user: 1001 })
  await sees('您还没有商家身份')
  expect([business(platform), routes(), toast()]).toEqual([[], [MERCHANTS.slice(1)], ''])
  expect(currentUser()?.id).toBe(1001)
})

test('a visitor signs in first and finds the page filled', async () => {
  const platform = await openApp({ route: MERCHANTS })
  expect(route()).toBe(SIGN_IN)
  // The visitor is signed in while the sign-in page is open. Going back must then load the page
  // beneath, which had nothing to show before.
  signIn(platform, 1002)
  navigateBack()
  await settled()
  await sees('全部商家')
  expect(business(platform).at(-1)?.data).toMatchObject({ merchantId: '11' })
})

test('a page whose business could not be asked opens once it can', async () => {
  const platform = createPlatform()
  // With `times: 1` the permission list fails once, so the tap on 重试 finds it working.
  fault(platform, { path: '/manage/v3/app/permission', kind: 'fail', times: 1 })
  await openApp({ route: MERCHANTS, user: 1002, platform })
  await sees('页面没有打开')
  await tap('重试')
  await sees('全部商家')
  expect(business(platform).at(-1)?.data).toMatchObject({ merchantId: '11' })
})

/** What a platform may answer a customer who asks to act for a business. */
const answers = {
  'no word': { kind: 'refuse', message: '' },
  'a 403': { kind: 'fail', status: 403, message: '' },
  'a 500': { kind: 'fail' },
  'a token, though he has no store': { kind: 'answer', data: { authToken: 'of nobody' } },
} as const

const customersPages = [
  ['/auth/personal/index', '身份证'],
  ['/order/packageList/index', '全部'],
  ['/promote/team/team', '推广'],
  ['/card/index/index', '名片'],
  ['/material/circle/index', '素材'],
] as const

test.each(Object.entries(answers))(
  "a customer's pages open where the switch answers him %s",
  async (_, answer) => {
    const platform = createPlatform()
    // No `times` is given, and the platform is shared by the whole loop, so the switch gives this
    // same answer on each of the pages.
    fault(platform, { path: '/api/v3/switch/account', ...answer })
    for (const [page, shows] of customersPages) {
      await openApp({ route: page, user: 1001, platform })
      await sees(shows)
      expect(seen()).not.toContain('页面没有打开')
    }
  },
)

test('whose sign-in has lapsed hears so by the switch', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/api/v3/switch/account', kind: 'rejected' })
  await openApp({ route: MERCHANTS, user: 1002, platform })
  expect([route(), currentUser()]).toEqual([SIGN_IN, undefined])
})

test('who may not look after stores keeps the one that he has chosen, but in the business centre', async () => {
  setStorage('inMerchantId', 12)
  const platform = createPlatform()
  const rights = ['/manage/v3/app/permission', '/manage/v3/app/authPermission']
  // Both lists of rights come back empty, as a proper answer and not as a failure. The team page
  // leaves the stored 12 alone, while the centre takes the empty lists as a reason to drop it.
  for (const path of rights) fault(platform, { path, kind: 'answer', data: [] })
  await openApp({ route: '/promote/team/team', user: 1002, platform })
  await sees('推广')
  expect(getStorage('inMerchantId')).toBe(12)
  navigateTo('/pages/empowerment/index')
  // Polls because the store is dropped after the rights have arrived, some time after the page has
  // opened.
  await expect.poll(() => getStorage('inMerchantId')).toBe('')
})
