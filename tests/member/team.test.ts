/*
 * Drives the pages for colleagues, departments and member labels as a user would, then checks
 * which rows the server platform ended up with. A test opens a page for a numbered user, works
 * through its labels and placeholders, waits for the toast or text that ends the save, and reads
 * the tables with platform.rows. Each test hands the shared platform variable to openApp, so the
 * rows it reads are those its own app has written. Where a test changes users, it opens the app
 * again over the same platform, so what one person saves decides what the next one sees.
 */
import { beforeEach, expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import { carers } from '@server/tables/clinic/experts'
import { labels } from '@server/tables/member/labels'
import { memberNotes } from '@server/tables/member/members'
import { departments } from '@server/tables/member/roles'
import { staff } from '@server/tables/member/staff'
import { team } from '@server/tables/member/team'
import { clearStored } from '@/kit/storage'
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
import { play } from '../support/backstage'

let platform = createPlatform()
// A new platform for each test keeps rows that one test adds or deletes out of the next, which
// counts such as 共3人 rely on. The void makes the hook return undefined, since vitest runs a
// function returned from beforeEach as a cleanup.
beforeEach(() => void (platform = createPlatform()))

test('a customer becomes a colleague with his roles, and is one no longer', async () => {
  await openApp({ route: '/team/index/index', user: 1005, platform })
  await sees('共3人')
  await tap('添加成员')
  await type('请输入姓名', '方知夏')
  await type('通过手机号登陆', '13500001101')
  await type('请输入验证码', '1234')
  await tap('保存')
  // Name, phone and code are filled in by now, yet the save is refused until a front-end user is
  // bound as well.
  expect(toast()).toBe('请绑定前端用户')
  await type('请输入前端用户手机号', '13900000000')
  await sees('请提醒用户进入小程序并绑定手机号13900000000')
  // The former number brought up just a reminder; this one belongs to a person, who is then
  // offered for tapping.
  await type('请输入前端用户手机号', '13500001101')
  await tap(/^知夏/)
  await tap('角色配置')
  await tap('客服')
  await sees('完善会员资料')
  await tap('确定')
  await sees('客服')
  await tap('保存')
  await expect.poll(toast).toBe('添加成功')
  await sees('共4人')
  // New rows are appended, so the last one is the colleague just added. His staff id equals his id
  // in people, which is how the last check of this test finds him again.
  expect(platform.rows(staff).at(-1)).toMatchObject({ id: 1101, roleName: '客服' })
  expect(platform.rows(staff).at(-1)!.permissions).toContain('user_mark_permission')

  await tap('方知夏')
  await tap('删除成员')
  await answer('confirm')
  await expect.poll(toast).toBe('删除成功')
  expect(platform.rows(team)).toHaveLength(3)
  // Deleting has to undo two things: the team row, back from 4 to 3, and the mark on the person.
  // The person must still exist, because a missing row would give undefined and not false.
  expect(platform.rows(people).find(({ id }) => id === 1101)?.isStaff).toBe(false)
})

test('a store’s desk is for those whose role runs it', async () => {
  const seller = platform.rows(people).find(({ id }) => id === 1004)!
  // A store in listMerchant is not enough: this seller has store 11 there and is still turned away
  // until a role lets him in.
  seller.listMerchant = [{ id: 11, title: '旗舰店' }]
  const openAs = (user: number, route: string, query = {}) => {
    // Storage outlives openApp, so it is emptied before each change of user; otherwise the next
    // one could start with what the former one left.
    clearStored()
    return openApp({ route, query, user, platform })
  }
  await openAs(1004, '/business/shop/info/index')
  await sees('您没有管理该门店的权限')
  await openAs(1004, '/pages/user/user')
  await sees('陈立')
  // A text that is merely still loading would also be absent, so the page has to come to rest
  // before its absence counts.
  await settled()
  expect(seen()).not.toContain('商家中心')

  const memberId = platform.rows(team).find(({ uid }) => uid === 1004)!.id
  await openAs(1005, '/team/add/add', { memberId })
  await tap('角色配置')
  await tap('店长')
  await tap('确定')
  await tap('保存')
  await expect.poll(toast).toBe('修改成功')
  await openAs(1004, '/pages/user/user')
  await sees('商家中心')
})

test('in another role a colleague runs his own store alone', async () => {
  const memberId = platform.rows(team).find(({ uid }) => uid === 1002)!.id
  await openApp({ route: '/team/add/add', query: { memberId }, user: 1005, platform })
  await tap('角色配置')
  // Both roles are tapped before 确定, so a single save carries the whole change.
  await tap('店长')
  await tap('客服')
  await tap('确定')
  await tap('保存')
  await expect.poll(toast).toBe('修改成功')
  clearStored()
  await openApp({ route: '/pages/user/user', user: 1002, platform })
  await sees('青屿茶事·西溪店')
  await settled()
  expect(seen()).not.toContain('切换商家')
})

test('nobody is invited once the last seat is taken', async () => {
  await openApp({ route: '/team/add/index', user: 1005, platform })
  // The last seat is taken after the page has opened, so the tap has to go by the seats of that
  // moment and not by those known at loading.
  play(platform, '员工席位', '占满')
  await tap('邀请员工')
  expect(dialog()?.content).toBe('员工席位不足，请联系商务人员购买席位')
})

test('what the form does not show stays after saving', async () => {
  await openApp({ route: '/team/add/add', query: { memberId: '303' }, user: 1005, platform })
  await sees('请选择')
  expect(seen()).not.toContain('删除成员')
  await tap('保存')
  await expect.poll(toast).toBe('修改成功')
  // The form shows 请选择 while the row has a role. A save that sent back just what is visible would
  // empty roleIds, and the three stores of the person could go the same way.
  expect(platform.rows(team).find(({ id }) => id === 303)?.roleIds).toEqual([724])
  expect(platform.rows(people).find(({ id }) => id === 1005)?.listMerchant).toHaveLength(3)
})

test('a member gets labels of several kinds and another adviser', async () => {
  await openApp({ route: '/member/detail/detail', query: { id: '1001' }, user: 1005, platform })
  await tap('新建标签')
  await sees('已选标签')
  await tap('高意向')
  await type('输入标签类型', '茶友')
  // One request for labels gets lost, so the first save breaks off midway and the user has to tap
  // again.
  fault(platform, { path: '/api/v3/industry/label', kind: 'lost', times: 1 })
  await tap('保存')
  await expect.poll(toast).toBe('网络不给力，请稍后重试')
  await tap('保存')
  await expect.poll(toast).toBe('添加成功')
  await expect.poll(route).toBe('member/detail/detail')
  const created = platform.rows(labels).at(-1)!
  // Two saves must leave one 茶友 behind; a second row of that name would make this list longer than
  // [created].
  expect(platform.rows(labels).filter(({ label }) => label === '茶友')).toEqual([created])
  // Labels of other kinds must survive next to the new one; arrayContaining leaves their order
  // open.
  expect(platform.rows(memberNotes).find(({ uid }) => uid === 1001)?.characterList).toEqual(
    expect.arrayContaining([6602, 6605, 6621, 6631, created.id]),
  )

  await tap('变更服务顾问')
  await tap(/陈立/)
  await answer('confirm')
  await expect.poll(toast).toBe('变更成功')
  expect(platform.rows(carers).find(({ uid }) => uid === 1001)?.advisorId).toBe(1004)
})

test('a department is founded with its groups, those without a name left out', async () => {
  await openApp({ route: '/team/department/department', user: 1005, platform })
  await sees('旗舰店组')
  await tap('创建新的部门')
  await type('请输入部门名称', '直播部')
  await tap('+添加组别')
  await type('组别2', '主播组')
  await tap('创建')
  await sees('主播组')
  // 组别2 was filled in and the group before it was not, so the department is stored with a single
  // child.
  expect(platform.rows(departments).at(-1)).toMatchObject({
    name: '直播部',
    children: [{ name: '主播组' }],
  })
})

test('the labels of a member stay when their page is opened by its link', async () => {
  const query = { edit: 'true', userId: '1001' }
  await openApp({ route: '/member/label/label', query, user: 1005, platform })
  await sees('已选标签')
  await tap('高意向')
  await tap('保存')
  await expect.poll(toast).toBe('添加成功')
  // The whole list is compared here. A page that had started without the labels the member already
  // has would save little more than the one just tapped.
  expect(platform.rows(memberNotes).find(({ uid }) => uid === 1001)?.characterList).toEqual([
    6602, 6605, 6621, 6631,
  ])
})
