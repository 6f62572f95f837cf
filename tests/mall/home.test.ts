/*
 * Checks where the home page leads: a visitor who wants to buy has to sign in, and a brand's
 * application decides which page opens for it. Server answers are replaced on the platform before
 * the app opens, because the page may ask for them as soon as it loads.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { tokens } from '@server/people'
import { fault, openApp, route, screen, sees, tap } from '../support/app'

test('a visitor sees goods and articles; buying leads him to sign in', async () => {
  const platform = await openApp()
  await sees('集采爆款')
  await sees('平台公告')
  screen().getByText('￥268.00').click()
  expect(route()).toBe('login/applogin/index')
  expect(platform.rows(tokens)).toHaveLength(1)
})

// The state may come as text or as a number, so both forms are listed. With no state at all the
// answer is null, and the form opens.
test.each([
  { state: undefined, opens: 'merchant/occupation/form/index' },
  { state: '0', opens: 'merchant/occupation/state/index' },
  { state: 1, opens: 'merchant/occupation/info/index' },
  { state: 2, opens: 'merchant/occupation/state/index' },
])('a brand whose application is in state $state goes on at $opens', async ({ state, opens }) => {
  const platform = createPlatform()
  fault(platform, {
    path: '/api/v3/morvane/merchant/occupation',
    kind: 'answer',
    data: state === undefined ? null : { state },
  })
  await openApp({ platform, user: 1001 })
  await tap('品牌商入驻')
  expect(route()).toBe(opens)
})

test('the page goes on when the application cannot be read, and opens what a code names', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/api/v3/morvane/merchant/occupation', kind: 'fail' })
  fault(platform, {
    path: '/api/code/params',
    kind: 'answer',
    data: { scene: 'no record', userId: 7 },
  })
  await openApp({ platform, user: 1001, route: '/pages/index/index?scene=abc' })
  await sees('集采爆款')
  await sees('平台公告')
  const lock = platform.calls.find(({ path }) => path === '/api/v3/distribution/lock')
  // The userId 7 in the code's answer travels on as the text '7', even though the application
  // request failed on the same page.
  expect(lock?.data).toMatchObject({ pid: '7' })
})
