/*
 * Checks a store's page for visitors, members and sharers, on a platform whose rows, clock and
 * faults the tests prepare. Faults meant for the opening go in before `openApp`; the slow one goes
 * in after it, so that the first load doesn't use it up.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { configuration } from '@server/tables/config'
import { stores } from '@server/tables/store/stores'
import { topPage } from '@/kit/pages'
import {
  comeBack,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  signIn,
  tap,
} from '../support/app'

const STORE = '/product/shop/index?id=15'

test('a store shows its hours, offers, goods and people; a visitor signs in to see more of them', async () => {
  const platform = createPlatform({ now: () => new Date(2024, 2, 1, 1, 0).getTime() })
  // This text is not a list: the page must still draw, only without 环境设施.
  Object.assign(
    platform.rows(stores).find(({ id }) => id === 15)!,
    { environment: 'no list' },
  )
  await openApp({ route: STORE, platform })
  await sees(/半夏养生·湖滨深夜馆.*全部秒杀商品\(\d+\).*更多商品.*品牌介绍.*许知微/)
  expect(seen()).not.toContain('环境设施')
  for (const more of ['许知微', '更多商品']) {
    await tap(more)
    expect(route()).toBe('login/applogin/index')
    // Each tap leads away, so going back puts the store on top for the next.
    topPage()!.back()
  }
})

test('who signs in on the way sees the prices that are for members', async () => {
  const platform = createPlatform()
  Object.assign(platform.rows(configuration)[0]!, { is_visible_for_members: '1' })
  await openApp({ route: STORE, platform })
  await sees('￥会员可见')
  signIn(platform, 1003)
  // Hiding and showing the page is what gives it the occasion to load the prices for the person
  // now signed in.
  comeBack()
  await sees(/商务伴手礼盒.*￥\d/)
})

test('goods of the category chosen last are shown, however late the former ones come', async () => {
  const platform = createPlatform()
  await openApp({ route: STORE, platform })
  await sees('商务伴手礼盒')
  fault(platform, { path: '/api/product/list', kind: 'slow', ms: 60, times: 1 })
  await tap('茶叶茶具')
  await tap('包装印刷')
  await sees('暂无商品')
  // 80 ms outlast the delay of 60. Had the goods of 茶叶茶具 been drawn late, 暂无商品 would be gone.
  await new Promise((resolve) => setTimeout(resolve, 80))
  await settled()
  expect(seen()).toContain('暂无商品')
  expect(screen().getByText('包装印刷').getAttribute('aria-pressed')).toBe('true')
})

test('the shared card and the printed code lead to the home tab with store and sharer', async () => {
  const platform = createPlatform()
  // A fixed answer, so that the picture's address can be compared exactly.
  fault(platform, { path: '/api/program/codev', kind: 'answer', data: '/code.png' })
  await openApp({ route: STORE, platform, user: 1003 })
  await sees('半夏养生')
  expect(await topPage()!.shareCard('share')).toMatchObject({
    title: '为您推荐半夏养生·湖滨深夜馆',
    path: '/pages/index/index?userId=1003&merchantId=15',
  })
  await tap('分享码')
  expect(screen().getByAltText('小程序码').getAttribute('src')).toBe('/code.png')
})

test('a store that cannot be read can be asked for again', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/api/merchant/detail', kind: 'fail', times: 1 })
  await openApp({ route: STORE, platform })
  await tap('重试')
  expect(seen()).toContain('半夏养生·湖滨深夜馆')
})
