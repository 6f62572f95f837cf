import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { tokens } from '@server/people'
import type { Platform } from '@server/platform'
import { navigateBack } from '@/kit/pages'
import { currentUser, getRequest, getStorage } from '@/utils/request'
import { fault, openApp, route, routes, sees, settled, signIn, tap, toast } from '../support/app'

const MERCHANTS = '/merchant/myMerchant/index'
const SIGN_IN = 'login/applogin/index'
const business = ({ calls }: Platform) => calls.filter(({ path }) => path.startsWith('/manage/'))
const called = ({ calls }: Platform, path: string) => calls.filter((call) => call.path === path)

test('a business page opened by its link asks in the name of a store from its first call on', async () => {
  const platform = await openApp({ route: MERCHANTS, user: 1002 })
  await sees('全部商家')
  expect(called(platform, '/api/v3/switch/account')).toHaveLength(1)
  const [first] = called(platform, '/manage/v3/morvane/service/provider/page')
  expect(first?.data).toMatchObject({ merchantId: '11' })
})

test('a refused business token is dropped alone, and the call goes out again with a new one', async () => {
  const platform = await openApp({ route: MERCHANTS, user: 1002 })
  await sees('全部商家')
  const rows = platform.rows(tokens)
  rows.splice(0, rows.length, ...rows.filter((token) => !token.business))
  const path = '/manage/v3/morvane/deliver/census'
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
  signIn(platform, 1002)
  navigateBack()
  await settled()
  await sees('全部商家')
  expect(business(platform).at(-1)?.data).toMatchObject({ merchantId: '11' })
})

test('a page whose business could not be asked opens once it can', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/manage/v3/app/permission', kind: 'fail', times: 1 })
  await openApp({ route: MERCHANTS, user: 1002, platform })
  await sees('页面没有打开')
  await tap('重试')
  await sees('全部商家')
  expect(business(platform).at(-1)?.data).toMatchObject({ merchantId: '11' })
})
