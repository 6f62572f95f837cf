/*
 * Covers the help centre, the text pages and the feedback form, each opened by its own route as a
 * user would reach it. The tests put rows into the simulated server before the app opens, then
 * compare what is on screen with the requests and rows that the server recorded.
 */
import { expect, test, vi } from 'vitest'
import { feedback } from '@server/tables/account/feedback'
import { codes } from '@server/tables/codes'
import { createPlatform } from '@server/index'
import { articles } from '@server/tables/course/articles'
import { topPage } from '@/kit/pages'
import { getStorage } from '@/utils/request'
import { openApp, seen, sees, settled, tap, tapTwice, toast, type } from '../support/app'

test('the help centre lists fifteen questions at a time and opens their answers', async () => {
  const platform = createPlatform()
  const rows = platform.rows(articles)
  const question = rows.find(({ code }) => code === 'help')!
  // Tops the help articles up to exactly 15, one full page. With 3 rows present, 12 are added, ids
  // 900 to 911. A full first page cannot show that it is the last, so a second request has to
  // follow before the list may say that nothing more comes.
  const missing = 15 - rows.filter(({ code }) => code === 'help').length
  for (let id = 900; id < 900 + missing; id++) rows.push({ ...question, id, title: `问题${id}` })
  await openApp({ route: '/mine/help/help', platform })
  await sees('问题900')
  topPage()!.fire('reachBottom')
  await sees('没有更多了')
  const lists = platform.calls.filter(({ path }) => path === '/api/content/list')
  expect(lists.map(({ data }) => [data.page, data.limit])).toEqual([
    ['1', '15'],
    ['2', '15'],
  ])
  await tap('积分怎么用？')
  expect(topPage()!.window.title).toBe('积分怎么用？')
  await sees(/积分.*抵/)
})

test('whoever comes by a shared code to the help centre is remembered with its sharer', async () => {
  const platform = createPlatform()
  // The `scene` in the route is the key of this row, and its `userId` 1004 is what must end up
  // stored, as the string '1004'.
  platform.rows(codes).push({ key: '77', page: '', scene: '', userId: 1004 })
  await openApp({ route: '/mine/help/help?scene=77', platform })
  await vi.waitFor(() => expect(getStorage('pidCode')).toBe('1004'))
})

test.each([
  ['isXieyi=1&isGroup=1', '一、服务内容'],
  ['isOpen=1&isXieyi=1', '添加客服后邀请进群'],
  ['isYinsi=true', '我们收集什么'],
  ['issjrz=1', '入驻商家须提供'],
  ['isYuYue=true', '前十分钟到店'],
])('the text page shows what %s names', async (query, text) => {
  await openApp({ route: `/mine/page/page?title=说明&${query}` })
  await vi.waitFor(() => expect(seen()).toContain(text))
})

test('feedback is sent once it is complete, then the form is empty again', async () => {
  const platform = await openApp({ route: '/mine/feedback/feedback', user: 1001 })
  await sees('紧急问题可拨打400-000-0088')
  const steps: [string, () => Promise<void>][] = [
    ['请简要描述你在使用产品过程中的问题和意见', () => type(/^请简要描述/, '字再大一点')],
    ['请输入您的姓名', () => type('姓名', '林小满')],
    ['请输入您的手机号', () => type('手机号', '12800000001')],
    ['请输入正确的手机号', () => type('手机号', '13800000001')],
  ]
  // Each refusal is expected before the step that cures it, so the array follows the order in
  // which the form checks its fields. The phone comes twice: left empty first, then with
  // 12800000001, which has eleven digits and is still refused.
  for (const [refusal, step] of steps) {
    await tap('立即反馈')
    expect(toast()).toBe(refusal)
    await step()
  }
  // Two taps, yet the table below may hold one row only.
  await tapTwice('立即反馈')
  expect(platform.rows(feedback).map(({ uid, text }) => [uid, text])).toEqual([
    [1001, '字再大一点'],
  ])
  await vi.waitFor(() => expect(topPage()!.data.text).toBe(''))
  await settled()
  expect(seen()).toContain('立即反馈')
})
