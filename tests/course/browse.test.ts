/*
 * Opens the app at a route, taps and types as a person would, and then checks the screen, the
 * route or the rows of the platform behind it. Rows that a test needs are changed before the app
 * opens on them. Handing the same platform to a second openApp keeps its data while the session
 * starts anew, for instance with somebody signed in.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { courseOrders } from '@server/tables/course/lessonAccess'
import { topics } from '@server/tables/course/topics'
import { visits } from '@server/tables/material/visits'
import { navigateBack, topPage } from '@/kit/pages'
import { getStorage } from '@/utils/request'
import { openApp, route, seen, sees, tap, toast, type } from '../support/app'

test('courses are narrowed down by category and by word; a visitor signs in to open one', async () => {
  const platform = await openApp({ route: '/course/list/index' })
  await sees('礼盒结构十例')
  await tap('茶艺入门')
  // Waits until the other course is gone, since the following check could otherwise pass on the
  // unfiltered list.
  await vi.waitFor(() => expect(seen()).not.toContain('礼盒结构十例'))
  await sees('认识六大茶类已更新5节/共6节￥29.00')
  await tap('认识六大茶类')
  expect(route()).toBe('login/applogin/index')
  await openApp({ route: '/course/list/index?cateId=8301', user: 1001, platform })
  await tap('冲泡')
  await vi.waitFor(() => expect(seen()).not.toContain('认识六大茶类'))
  await tap('请输入课程名称')
  const box = () =>
    document.querySelector<HTMLInputElement>('[data-route="course/search/index"] input')!
  // The box is looked up on each call. The first Enter meets an empty box and brings a hint
  // instead of a search.
  const enter = () => box().dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  enter()
  expect(toast()).toBe('请输入课程关键词')
  await type('请输入课程名称', '肩颈')
  enter()
  await tap('肩颈自救操')
  expect(topPage()!.query.id).toBe('8403')
})

test.each([
  [1003, '￥99.00VIP免费'],
  [1001, '已购买'],
])('user %i reads how he stands to a course in its list: %s', async (user, text) => {
  const platform = createPlatform()
  // The order belongs to 1001 alone, so 1003 still reads the price and what membership gives him.
  platform
    .rows(courseOrders)
    .push({ id: 1, uid: 1001, lessonId: 8402, createDate: '', payTime: platform.daysAgo(1) })
  await openApp({ route: '/course/list/index?isRecommend=1', user, platform })
  await sees(`跟着节气吃一年已更新20节/共24节${text}`)
  expect(seen()).not.toContain('全部')
})

test('the hub leads to contests, courses and articles; its card opens the hub', async () => {
  const shared = encodeURIComponent(JSON.stringify({ userId: 7 }))
  await openApp({ route: `/course/index/index?custom_params=${shared}&title=学堂` })
  await sees('￥68.00')
  // The sender's id travels as a number inside encoded JSON and is stored as text.
  expect(getStorage('pidCode')).toBe('7')
  expect((await topPage()!.shareCard('share'))!).toMatchObject({
    title: '学堂',
    path: expect.stringMatching(/^\/course\/index\/index\?appId=/),
  })
  await tap('更多课程')
  expect(route()).toBe('course/list/index')
  navigateBack()
  await tap('更多内容')
  expect(route()).toBe('material/list/list')
})

test('a topic shows its banners and its goods, and counts who looks at it', async () => {
  const platform = await openApp({ route: '/topic/list/list', user: 1003 })
  await tap('送礼不出错')
  await sees(/￥\d/)
  expect(topPage()!.window.title).toBe('送礼不出错')
  // The visit just counted is the last row, as new ones are appended.
  expect(platform.rows(visits).at(-1)).toMatchObject({ type: '3', bindId: '3101' })
  // With no title of its own the topic falls back to 专题详情, and a banner group that yields nothing
  // must not keep the goods from showing.
  Object.assign(platform.rows(topics)[0]!, { title: '', bannerGroupId: 999 })
  await openApp({ route: '/topic/detail/detail?id=3101', platform })
  await sees(/￥\d/)
  expect(topPage()!.window.title).toBe('专题详情')
})
