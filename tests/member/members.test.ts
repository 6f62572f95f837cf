/*
 * Goes through a member's detail page as a manager uses it: note, level, profile and payments, and
 * then what others may not see or change. Actions are made on the page and checked twice where
 * they save something, by the text shown and by the platform's rows. The platform is made anew
 * before each test; `fault` or another clock is set before the page opens.
 */
import { beforeEach, expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { memberNotes } from '@server/tables/member/members'
import { memberships } from '@server/tables/member/memberships'
import { navigateBack } from '@/kit/pages'
import type { BehaviourRecord } from '@/records/member'
import { stayText } from '@/rules/member/visitors'
import {
  answer,
  dialog,
  fault,
  openApp,
  route,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'

let platform = createPlatform()
beforeEach(() => void (platform = createPlatform()))
/**
 * Looks the row up at the time of the call, in the platform of the running test.
 */
const note = (id: number) => platform.rows(memberNotes).find(({ uid }) => uid === id)

test('a manager names a member, gives him a level and completes his profile', async () => {
  await openApp({ route: '/member/detail/detail', query: { id: '1001' }, user: 1005, platform })
  await sees('小满（西溪店）')
  await sees('用户动态')
  await tap('修改备注')
  // Emptying the note is a valid change. The page then falls back to the member's own name, and
  // the server stores '' instead of keeping the old note.
  await type('填写备注', '')
  await tap('修改')
  await sees('林小满')
  expect(note(1001)?.manageMarkName).toBe('')

  await tap('变更等级')
  await tap('季卡')
  expect(dialog()?.content).toBe('确定变更会员类型？')
  await answer('confirm')
  await expect.poll(toast).toBe('变更成功')
  await sees('金叶会员')
  expect(platform.rows(memberships).find(({ uid }) => uid === 1001)).toMatchObject({
    levelGrade: 2,
  })

  await tap('完善信息')
  await type('输入邮箱', 'x')
  await tap('保存')
  // Read at once, without polling: the address is checked on the page, and nothing waits for the
  // server.
  expect(toast()).toBe('请输入正确的邮箱')
  await type('输入邮箱', 'lin@example.com')
  await tap('保存')
  await answer('confirm')
  await expect.poll(toast).toBe('提交成功')
  expect(route()).toBe('member/detail/detail')
  // Just the address was typed, so the labels in the same row must come through the save
  // unchanged.
  expect(note(1001)).toMatchObject({ email: 'lin@example.com', characterList: [6602, 6605, 6631] })
})

test('the list knows by which name and level a member goes since he was opened from it', async () => {
  await openApp({ route: '/member/index/index', user: 1005, platform })
  await tap('知夏')
  await tap('修改备注')
  await type('填写备注', '茶礼大客户')
  await tap('修改')
  await expect.poll(toast).toBe('编辑成功')
  // Going back shows the list that was already open. It must take over the new name all the same.
  navigateBack()
  await sees('全部会员')
  await sees('茶礼大客户')
})

test('levels that could not be had are asked for again, and not said to be missing', async () => {
  // The levels are refused once, while the page loads. The later tap on 变更等级 has to ask again, as
  // keeping the failed answer would leave the choice empty.
  fault(platform, { path: '/api/levelStrategy/listV2', kind: 'refuse', times: 1 })
  await openApp({ route: '/member/detail/detail', query: { id: '1001' }, user: 1005, platform })
  await sees('用户动态')
  await tap('变更等级')
  await sees('季卡')
})

test('what a member paid last month is known on the first of the next one', async () => {
  // Months count from 0, so this is ten seconds into 1 January 2027. The last month is then
  // December 2026: both month and year must step back, or the payment isn't found.
  platform = createPlatform({ now: () => new Date(2027, 0, 1, 0, 0, 10).getTime() })
  await openApp({ route: '/member/detail/detail', query: { id: '1003' }, user: 1005, platform })
  await sees('用户动态')
  await tap('付款记录')
  await sees('订单付款')
})

test('who may not act for a member reads no more than his name', async () => {
  await openApp({ route: '/member/detail/detail', query: { id: '1103' }, user: 1002, platform })
  await sees('晚晴天')
  expect(seen()).not.toContain('完善信息')
  await tap('购买记录')
  await expect.poll(toast).toBe('您没有权限查看')
  await tap('联系')
  expect(seen()).not.toContain('13500001103')
})

test('customers learn nothing of one another', async () => {
  await openApp({ route: '/mine/userinfo/userinfo', user: 1001, platform })
  const { getRequest, postRequest } = await import('@/utils/request')
  // Called directly, because no page offers this: the server itself must refuse user 1001 the data
  // of 1003.
  expect(await getRequest('/api/user/info', { userId: 1003 })).toMatchObject({ ok: false })
  expect(await postRequest('/api/user/save', { id: 1003, realName: '我' })).toMatchObject({
    ok: false,
  })
  navigateBack()
  await settled()
})

// Up to 60 seconds stay seconds; 61 becomes 1 minute 1, and 125 becomes 2 minutes 5. Type 15 takes
// its time from `payDuration`, type 1 from `readTime`, so a type 1 record with `payDuration` alone
// reads as nothing.
test.each<[string, Partial<BehaviourRecord>]>([
  ['停留了60秒', { type: 1, readTime: 60 }],
  ['停留了1分1秒', { type: 1, readTime: 61, payDuration: 5 }],
  ['播放了2分5秒', { type: 15, readTime: 61, payDuration: 125 }],
  ['', { type: 1, payDuration: 9 }],
])('a visit reads "%s"', (text, record) => {
  expect(stayText({ behaviorType: 4, ...record })).toBe(text)
})
