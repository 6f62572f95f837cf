import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { memberships } from '@server/tables/member/memberships'
import { memberNotes } from '@server/tables/member/members'
import { staff } from '@server/tables/member/staff'
import { openApp, picture, platform } from './support'

const MANAGER = 1005
const MEMBER = 1003

const hands = (page: Page) => {
  const top = page.locator('.page-frame:not(.covered)')
  return {
    tap: (name: string | RegExp, exact = typeof name === 'string') =>
      top.getByRole('button', { name, exact }).first().tap(),
    sees: (text: string | RegExp) => top.getByText(text).first().waitFor(),
    type: (placeholder: string, text: string) => top.getByPlaceholder(placeholder).fill(text),
    confirm: (name = '确定') =>
      page.getByRole('dialog').getByRole('button', { name, exact: true }).last().tap(),
    open: (route: string) => page.evaluate((hash) => (location.hash = hash), `#${route}`),
  }
}

test('staff learn who a customer is, serve her, and she sees it on her phone', async () => {
  const customer = await openApp({ path: '/product/detail/detail?id=2002', signedInAs: MEMBER })
  await customer.getByText('加入购物车').waitFor()
  await customer.evaluate(() => (location.hash = '#/mine/vip/vip'))
  await customer.getByText('金叶会员').first().waitFor()

  const page = await openApp({ path: '/member/list/list', signedInAs: MANAGER })
  const { tap, sees, type, confirm, open } = hands(page)
  await type('搜索用户昵称、姓名或手机号', '苏雨晴')
  await page.keyboard.press('Enter')
  await sees('全部用户1人')
  await tap(/苏雨晴/)
  await sees('会员详情')
  await tap('修改备注')
  await type('填写备注', '爱喝桂花乌龙的苏姐')
  await tap('修改')
  await sees('爱喝桂花乌龙的苏姐')
  await tap('新建标签')
  await type('输入标签类型', '年底送礼')
  await tap('保存')
  await sees('年底送礼')
  await tap('变更会员等级')
  await page.getByRole('dialog').getByRole('button', { name: /年卡/ }).first().tap()
  await confirm('确认')
  await sees('银叶会员')
  await tap('变更服务顾问')
  await tap(/陈立/)
  await confirm()
  await sees('会员详情')
  await picture(page, 'member')
  expect(platform.rows(memberships).find(({ uid }) => uid === MEMBER)?.levelGrade).toBe(1)
  expect(platform.rows(memberNotes).find(({ uid }) => uid === MEMBER)?.manageMarkName).toBe(
    '爱喝桂花乌龙的苏姐',
  )
  await customer.reload()
  await customer.getByText('银叶会员').first().waitFor()

  await open('/member/userLogs/userLogs')
  await sees('爱喝桂花乌龙的苏姐')
  await picture(page, 'visitor radar')
})

test('a new colleague has the rights of his role, as long as he has it', async () => {
  const page = await openApp({ path: '/team/add/add?isAdd=1', signedInAs: MANAGER })
  const { tap, type } = hands(page)
  await type('请输入姓名', '林小满')
  await type('通过手机号登陆', '13800000001')
  await type('请输入验证码', '1234')
  await type('请输入前端用户手机号', '13800000001')
  await tap(/^林小满/)
  await tap(/角色配置/)
  await tap(/客服/)
  await tap('确定')
  await Promise.all([tap('保存'), tap('保存').catch(() => {})])
  await expect.poll(() => platform.rows(staff).filter(({ id }) => id === 1001)).toHaveLength(1)

  const colleague = await openApp({ path: '/member/index/index', signedInAs: 1001 })
  await colleague.getByText('全部会员').waitFor()
  await picture(colleague, 'new colleague')

  await hands(page).open('/team/index/index')
  await tap(/林小满/)
  await tap(/角色配置/)
  await tap(/客服/)
  await tap('确定')
  await tap('保存')
  await expect
    .poll(() => platform.rows(staff).find(({ id }) => id === 1001)?.permissions)
    .toEqual([])
})
