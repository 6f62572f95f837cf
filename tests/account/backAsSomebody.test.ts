/*
 * Signs a visitor in halfway through a page and checks that she comes back to that same page, now
 * showing what belongs to her account. Each test opens the app without a user, reads the page as a
 * visitor, lets `signsIn` fill in the sign-in page, and reads again. The last two tests also check
 * that choices made beforehand, such as a quantity of 2, survive the detour.
 */
import { expect, test } from 'vitest'
import { purchases } from '@server/tables/order/purchases'
import { navigateBack, navigateTo } from '@/kit/pages'
import { isLogins } from '@/utils/request'
import { openApp, route, screen, sees, seen, settled, tap, type } from '../support/app'

/** 苏雨晴, a member, signs in where she has been asked to. */
async function signsIn() {
  await settled()
  await type('请输入手机号码', '13800000003')
  await type('请输入短信验证码', '246810')
  await tap(/^已阅读并同意/)
  await tap('登录', 1)
}

test.each([
  ['course/detail/index?id=8402', '购买课程', 'VIP免费'],
  ['merchant/merchantDetail/index?id=12', '￥268.00', '会员价 ￥238.00'],
  ['match/activityDetail/activityDetail?id=8101', '立即报名', '我已报名'],
  ['mine/company/company', '请选择企业所在区域', '浙江省杭州市'],
  ['mine/payCode/payCode', '手机验证登录', '苏雨晴 点击刷新付款码'],
  ['material/shareContent/index?code=sc2861', 'parentCode=', 'userId=1003'],
  ['mine/vip/vip', '￥268.00VIP', '￥238.00VIP￥238.00'],
])('who signs in on the way finds %s as hers', async (address, before, after) => {
  await openApp()
  navigateTo(`/${address}`)
  await sees(before)
  // Without this check the last `sees` could pass on text that a visitor was already shown.
  expect(seen()).not.toContain(after)
  // These pages open for visitors too, so the sign-in is asked for here directly.
  isLogins(true)
  await signsIn()
  expect(address).toContain(route())
  await sees(after)
})

test('what a visitor has chosen for his booking stays; its price is the member’s', async () => {
  await openApp()
  navigateTo('/serviceProject/serviceIndex/serviceIndex?projectId=2110&skuId=211000')
  await settled()
  navigateBack()
  await sees(/单人套餐.*￥/)
  // Kept now because the price check after signing in is about what the visitor saw, not the later
  // screen.
  const asVisitor = seen()
  // To buy two he has to be somebody.
  await tap('增加')
  expect(route()).toBe('login/applogin/index')
  await signsIn()
  await sees('￥138.00')
  expect(asVisitor).not.toContain('￥138.00')
  expect(screen().getByLabelText<HTMLInputElement>('数量').value).toBe('2')
})

test('who signs in to buy finds the chooser as she left it, at her own price', async () => {
  const platform = await openApp({ route: '/product/detail/detail?id=2001' })
  await sees('268.00')
  await tap('加入购物车')
  await tap('125g')
  await tap('+')
  await tap('加入购物车', 1)
  expect(route()).toBe('login/applogin/index')
  await signsIn()
  await sees(/已选 ?125g \/ 单罐/)
  expect(screen().getByLabelText<HTMLInputElement>('数量').value).toBe('2')
  await tap('加入购物车', 1)
  await settled()
  expect(platform.rows(purchases).at(-1)).toMatchObject({ uid: 1003, quantity: 2 })
  expect(screen().queryByRole('dialog')).toBeNull()
})
