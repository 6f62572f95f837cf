/*
 * Checks the radar of visitors' actions, the dashboard's figures and the shares of the sources.
 * The first test runs in a fixed order: it counts the logs, ignores a person, brings him back, and
 * then ignores a kind of action, with the platform's `ignored` rows as the record of each step.
 * The last one calls `sharesOf` directly.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { memberNotes } from '@server/tables/member/members'
import { ignored } from '@server/tables/member/visitors'
import { navigateBack } from '@/kit/pages'
import { sharesOf } from '@/rules/member/sources'
import { openApp, seen, sees, settled, tap, toast, type } from '../support/app'

test('who and what is ignored leaves the radar until it is brought back', async () => {
  const platform = createPlatform()
  await openApp({ route: '/member/userLogs/userLogs', user: 1005, platform })
  await sees(/全部日志[1-9]\d*条/)
  await sees('最近1周')
  // Reads the screen anew on each call. Without the text it gives NaN, which equals no number, so
  // a poll simply goes on.
  const total = () => Number(/全部日志(\d+)条/.exec(seen())?.[1])
  const before = total()

  await tap('忽略')
  await tap('忽略TA的动态')
  await expect.poll(toast).toBe('已忽略')
  // The ignored person has a single log here, so the total drops by exactly one.
  await expect.poll(total).toBe(before - 1)
  expect(platform.rows(ignored)).toMatchObject([{ by: 1005 }])

  await tap('已忽略')
  await tap('已忽略用户')
  await tap('恢复')
  await sees('暂无数据')
  expect(platform.rows(ignored)).toEqual([])

  navigateBack()
  await settled()
  await tap('按人展示')
  await tap('筛选')
  await tap('点赞')
  await tap('忽略此类型动态')
  // What is stored this time is a kind of action and not a person.
  await expect.poll(() => platform.rows(ignored)).toMatchObject([{ behaviorType: 3 }])
})

test('the dashboard counts the customers of the business', async () => {
  await openApp({ route: '/member/privateUser/privateUser', user: 1005 })
  await sees(/总用户数[1-9]/)
  await sees('商品分享')
  // The blanks are optional because the texts come from separate elements. `slice(1)` drops the
  // whole match and leaves the three numbers.
  const [users, members, rate] = /线上用户 ?(\d+) ?人 ?线上会员 ?(\d+) ?人 ?转化率 ?(\d+)%/
    .exec(seen())!
    .slice(1)
    .map(Number)
  // The rate is a whole percentage: 3 members among 8 users would be 37.5, shown as 38.
  expect(rate).toBe(Math.round((members! / users!) * 100))
})

test('the radar finds people by the name that it shows', async () => {
  const platform = createPlatform()
  platform.rows(memberNotes).find(({ uid }) => uid === 1101)!.manageMarkName = '西溪店老客'
  await openApp({ route: '/member/userLogs/userLogs', user: 1005, platform })
  await sees('西溪店老客')
  await type(/搜索用户昵称/, '西溪店')
  await sees('全部日志1条')
  expect(seen()).toContain('西溪店老客')
})

test('sources read by their size, those without anybody not at all', () => {
  expect(sharesOf({})).toEqual([])
  // The total is 5 + 5 + 10 = 20, so 10 makes 50.00 and 5 makes 25.00. The count given as text is
  // added as a number, and the result starts with the largest.
  expect(sharesOf({ cardShareUsers: 5, materialShareUsers: '5', fiveUsers: 10 })).toEqual([
    { name: '5G消息', value: 10, proportion: '50.00' },
    { name: '素材分享', value: 5, proportion: '25.00' },
    { name: '名片分享', value: 5, proportion: '25.00' },
  ])
})
