/*
 * Covers three tab pages: services, courses and the community. Each test prepares a platform or
 * stored values, opens a page and judges it by its text, its route and the rows or calls left on
 * the platform. Two of them delay a single answer and act while it is on its way, to show that a
 * late answer does not overwrite what was asked for since.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { fabulous, votes } from '@server/tables/community/posts'
import { configuration } from '@server/tables/config'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack, pageBelow, topPage } from '@/kit/pages'
import { getStorage, setStorage } from '@/utils/request'
import { fault, openApp, route, screen, seen, sees, settled, tap, toast } from '../support/app'

const SERVICES = '/pages/service/index'
/**
 * Changes the one configuration row before the app is opened with it, so the page finds the
 * setting on its first read.
 */
const withConfig = (changes: object) => {
  const platform = createPlatform()
  Object.assign(platform.rows(configuration)[0]!, changes)
  return platform
}

test('services: only the marked category fills the list, and its sub-category narrows it', async () => {
  const platform = createPlatform()
  await openApp({ route: SERVICES, platform })
  await sees('Morvane云平台旗舰店')
  // The delay hits the list of the first category, which is still on its way when the second is
  // tapped. Waiting 70 ms outlasts its 50 ms, and its tea must still not appear.
  fault(platform, { path: '/api/product/list', kind: 'slow', ms: 50, times: 1 })
  await tap('茶叶茶具')
  await tap('滋补养生')
  await sees('椴树雪蜜')
  await tap('到店理疗')
  await sees('肩颈舒缓推拿')
  expect(seen()).not.toContain('椴树雪蜜')
  await new Promise((resolve) => setTimeout(resolve, 70))
  expect(seen()).not.toContain('龙井')
})

test('services: a coupon is handed out up to its limit', async () => {
  const platform = await openApp({ route: SERVICES, user: 1001 })
  const taken = () => platform.rows(takenCoupons).filter((row) => row.uid === 1001).length
  const before = taken()
  await tap(/新人见面礼/)
  expect(toast()).toBe('超出优惠券领取限制，无法领取')
  await tap(/全场通用/)
  expect(toast()).toBe('领取成功')
  await tap(/全场通用/)
  // Two taps on the second coupon add just one row, and the refused first coupon adds none, so the
  // count ends at one more than before.
  expect(taken()).toBe(before + 1)
})

test.each([
  { user: 1003, price: '79.00' },
  { user: 1004, price: '会员可见' },
  { user: undefined, price: '会员可见' },
])('services: where prices are for certified members, $user sees $price', async (viewer) => {
  const platform = withConfig({ is_visible_for_members: '1' })
  await openApp({ route: SERVICES, user: viewer.user, platform })
  await tap('滋补养生')
  // The text is polled because the list arrives some time after the tap. Name and price are
  // matched together, so a price belonging to another product cannot satisfy the check.
  await expect.poll(seen).toContain(`椴树雪蜜 长白山成熟蜂蜜￥${viewer.price}`)
})

test('services: with prices by store, what is opened names the store', async () => {
  setStorage('MERCHANT', { id: 15, title: '半夏养生', type: 1, isDefault: 0 })
  const platform = withConfig({ Is_Store_Price_Stock: 1, Product_Sort_ico: 1 })
  await openApp({ route: SERVICES, platform })
  await tap('到店理疗')
  expect(topPage()!.query).toEqual({ id: '203', merchantId: '15', title: '到店理疗' })
  navigateBack()
  // The store from before is still in storage, but the small shop now wins: the query holds
  // smallShop and no merchantId. toEqual would fail on any extra key.
  setStorage('smallShop', { id: 16, merchantDTO: { id: 11 } })
  await tap('滋补养生', 1)
  expect(topPage()!.query).toEqual({ id: '200', smallShop: 'true', title: '滋补养生' })
})

test('courses: a shared link names its sharer; a lesson needs somebody signed in', async () => {
  const shared = encodeURIComponent(JSON.stringify({ userId: 7 }))
  await openApp({ route: `/pages/course/index?custom_params=${shared}` })
  await sees('￥68.00 立即报名')
  // The sharer is kept as text although the link held the number 7. This happens for a visitor
  // too, before anybody signs in.
  expect(getStorage('pidCode')).toBe('7')
  await tap('春茶品鉴会：一席喝懂明前与雨前')
  expect(route()).toBe('match/activityDetail/activityDetail')
  navigateBack()
  await tap('跟着节气吃一年')
  expect(route()).toBe('login/applogin/index')
})

test('courses: members see their prices; a started video keeps the banners still', async () => {
  await openApp({ route: '/pages/course/index', user: 1003 })
  await sees('￥38.00 查看报名')
  await tap('播放视频')
  expect(topPage()!.data.isAutoPlay).toBe(false)
  await tap('查看报名')
  expect(route()).toBe('match/activitys/activity')
  navigateBack()
  // Leaving the page ends the video's hold on the banners, so they run again on return. The last
  // line is a check as well, since getByLabelText throws when the play button is not back.
  expect(topPage()!.data.isAutoPlay).toBe(true)
  await settled()
  screen().getByLabelText('播放视频')
})

const COMMUNITY = '/pages/interactive/index'

test('community: a like counts until the next tap takes it back', async () => {
  const platform = await openApp({ route: COMMUNITY, user: 1003 })
  const liked = () => platform.rows(fabulous).filter(({ uid }) => uid === 1003)
  await sees('99+次浏览 57')
  await tap('点赞')
  await sees('99+次浏览 58')
  // The user starts without any like, so the exact list shows that one tap writes one row; the
  // second tap has to empty it again.
  expect(liked()).toEqual([{ uid: 1003, momentsId: 8501, type: 2 }])
  await tap('取消点赞')
  await sees('99+次浏览 57')
  expect(liked()).toEqual([])
})

test('community: a vote shows the results; a closed poll takes none', async () => {
  const platform = await openApp({ route: COMMUNITY, user: 1003 })
  await tap('抽屉式')
  expect(toast()).toBe('投票成功')
  await sees('抽屉式39.8%')
  expect(platform.rows(votes)).toContainEqual({ uid: 1003, pollId: 8703, code: 1 })
  topPage()!.fire('reachBottom')
  await sees('248人参与投票已结束')
  await tap('荠菜春卷')
  expect(route()).toBe('office/detail/detail')
  // The choice in the closed poll opened its detail page instead of voting. Two rows in all are
  // expected at the end, one of them the vote cast above.
  expect(platform.rows(votes)).toHaveLength(2)
})

test('community: a visitor reads and shares; to write he signs in', async () => {
  await openApp({ route: COMMUNITY })
  expectOutcome('card', 'accepted')
  await tap('分享')
  expect(route()).toBe('pages/interactive/index')
  await tap('发布')
  expect(route()).toBe('login/applogin/index')
})

test('community: the feed keeps to its order, and starts anew after a post', async () => {
  const platform = await openApp({ route: COMMUNITY, user: 1003 })
  const asked = () => platform.calls.filter(({ path }) => path === '/api/v3/moments/page')
  await sees('今早头一锅龙井')
  // The next page of the old order is held back for 50 ms while the order is changed. The text is
  // remembered once the new feed stands and must be the same after the late answer has arrived.
  fault(platform, { path: '/api/v3/moments/page', kind: 'slow', ms: 50, times: 1 })
  topPage()!.fire('reachBottom')
  await tap('综合')
  await sees('熬夜三年')
  const overall = seen()
  await new Promise((resolve) => setTimeout(resolve, 70))
  expect(seen()).toBe(overall)

  await tap('发布')
  // The flag is set on the feed while it lies below the writing page, as if a post had been made
  // there; coming back then makes the feed load again.
  pageBelow()!.setData({ isRefresh: true })
  navigateBack()
  await settled()
  // The four requests are the first page, the one from reaching the bottom, the one in the new
  // order and the fresh start. The last keeps orderType 1 and goes back to page 1.
  expect(asked()).toHaveLength(4)
  expect(asked().at(-1)!.data).toMatchObject({ orderType: '1', page: '1' })
})
