/*
 * Checks the lists of members: levels, search, relations and today's visitors, and what a user's
 * role lets him see in them. The page tests work on one `platform` variable that is filled anew
 * before each test, so rows changed in one don't reach the next. The last test calls the rules for
 * relations and stages directly, without a page.
 */
import { beforeEach, expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import { carers } from '@server/tables/clinic/experts'
import { relationsOf, stageOf } from '@/rules/member/visitors'
import { closeApp, openApp, route, seen, sees, tap, type } from '../support/app'

let platform = createPlatform()
beforeEach(() => void (platform = createPlatform()))
const asked = (path: string) => platform.calls.filter((call) => call.path === path)

test('the home leads to the members of a level, and on to one of them', async () => {
  await openApp({ route: '/member/index/index', user: 1005, platform })
  await sees(/全部会员\d+人/)
  // Who acts for all stores names none.
  expect(asked('/api/v3/user/list')[0]?.data).not.toHaveProperty('merchantId')
  await tap('金叶会员')
  expect(route()).toBe('member/list/list')
  await sees('苏雨晴')
  expect(seen()).not.toContain('林小满')
  await type('搜索用户昵称、姓名或手机号', '苏雨')
  await sees('全部用户1人')
  await tap('苏雨晴')
  expect(route()).toBe('member/detail/detail')
})

test('staff see members of their stores, of none, and those whom they serve', async () => {
  platform.rows(carers).push({ uid: 1140, advisorId: 1004 })
  await openApp({ route: '/member/list/list', user: 1004, platform })
  await type('搜索用户昵称、姓名或手机号', '乐乐')
  await sees('@我')
  // Of a store that isn't his.
  await type('搜索用户昵称、姓名或手机号', '平生')
  await sees('暂无数据')
  expect(seen()).not.toContain('平生')
})

test('a filter of the relation list is back with its colleagues', async () => {
  await openApp({ route: '/member/lockList/lockList', user: 1005, platform })
  await sees('知夏')
  // One call shows that the list was asked for once on opening, and not a second time for its
  // filter.
  expect(asked('/manage/index/distriList')).toHaveLength(1)
  await tap('筛选')
  await tap('团队成员')
  await tap('周启明')
  await tap('确定')
  await sees('暂无数据')
  // The app is closed and opened again on the same platform. The list is still empty, so the
  // chosen colleague was kept and applied again.
  await closeApp()
  await openApp({ route: '/member/lockList/lockList', user: 1005, platform })
  await sees('暂无数据')
  await tap('筛选')
  await tap('重置')
  await tap('全部', 0)
  await tap('确定')
  await sees('知夏')
})

test('whoever came today is listed with what he did', async () => {
  platform.rows(people).find(({ id }) => id === 1101)!.registerTime = platform.daysAgo(0)
  await openApp({ route: '/member/today/today', query: { isMobile: '1' }, user: 1005, platform })
  await sees('全部用户1人')
  await sees('归属')
  expect(seen()).toContain('知夏')
})

test('relations and stages read as they are', () => {
  // The ids differ in type, 4 and '4'. The name for 归属 comes from `prealName`, while 推荐 keeps its
  // entry with an empty name.
  const row = { id: 1, referrer: { id: 4, realName: '陈立' }, parentId: '4', prealName: '陈立' }
  expect(relationsOf(row)).toEqual([
    { kind: '推荐', name: '' },
    { kind: '归属', name: '陈立' },
  ])
  const clue = { bigStatus: 3, smallStatus: 1 }
  expect(stageOf({ id: 1, clue })).toBe('已转线索')
  // A `customerId` outweighs the clue: the same clue that read 已转线索 now reads 已转商机.
  expect(stageOf({ id: 1, clue, customerId: 9 })).toBe('已转商机')
})
