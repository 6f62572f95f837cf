/*
 * Shows a factory the merchants that it has recruited, their orders and its share of their sales.
 * `openFor` sets up the person, the business token and the store in an order that matters, and
 * each test goes on from the page it leaves open. The share is checked against the platform's own
 * receipts, not a fixed sum.
 */
import { expect, test } from 'vitest'
import { codes } from '@server/tables/codes'
import { createPlatform } from '@server/index'
import { tokens } from '@server/people'
import { accountOf } from '@server/steps/store/account'
import { receiptsOf } from '@server/steps/store/receipts'
import { occupations } from '@server/tables/store/occupations'
import { navigateTo, topPage } from '@/kit/pages'
import { setStorage } from '@/utils/request'
import { openApp, screen, seen, sees, settled, tap, type } from '../support/app'

/** Opens a page for the factory that has recruited other merchants. */
async function openFor(route: string, query = {}) {
  const platform = createPlatform({ now: () => new Date(2024, 1, 29, 12).getTime() })
  await openApp({ platform, user: 1005 })
  platform.rows(tokens).push({ token: 'business', uid: 1005, business: true })
  setStorage('B_AUTH_TOKEN', 'business')
  setStorage('inMerchantId', 13)
  setStorage('manage_merchant', { id: 13, erpCode: 'HM0013' })
  // The page opens last, so that its first calls already find the business token and the store in
  // storage.
  navigateTo(route, query)
  await settled()
  return platform
}

test('a factory sees whom it has recruited, what that earns, and invites others', async () => {
  const platform = await openFor('/merchant/myMerchant/index')
  await sees(/全部商家（12家）.*收益：￥\d+.*山野茶集正常.*拾光手作待审核.*北纬三十度果园审核失败/)
  // The count above covers 12 merchants, but the list comes in portions: this one is not there
  // until the end is reached.
  expect(seen()).not.toContain('鹿鸣文创')
  topPage()!.fire('reachBottom')
  await sees('鹿鸣文创')
  await type('搜索', '花坊')
  await sees('全部商家（1家）')
  await tap('邀请入驻+')
  expect(screen().getByAltText('小程序码')).toBeTruthy()
  expect(platform.rows(codes).at(-1)).toMatchObject({
    page: 'merchant/occupation/form/index',
    scene: JSON.stringify({ userId: 1005, parentCode: 'HM0013', merchantId: 13 }),
  })
  await tap('木棉花坊')
  expect(topPage()!.query).toMatchObject({ merchantTitle: '木棉花坊' })
})

test('the orders of a month come with its figures', async () => {
  const platform = await openFor('/merchant/myMerchantIncome/index')
  topPage()!.setData({ date: '2024-02' })
  await sees(/订单数量.*订单编号/)
  const { data } = platform.calls.findLast(({ path }) => path.endsWith('/provider/single'))!
  // February 2024 has a leap day, so the range ends on the 29th.
  expect(data).toMatchObject({ start: '2024-02-01', end: '2024-02-29', merchantId: '13' })
  expect(data).not.toHaveProperty('formMerchantId')
  topPage()!.setData({ date: '2023-01' })
  await sees('暂无订单~')
  expect(seen()).toMatch(/0订单数量0(\.00)?销售额/)
})

test('what a recruited merchant sells in the store that he has opened earns his recruiter a share', async () => {
  const platform = await openFor('/merchant/myMerchant/index')
  const earned = () => accountOf(platform, 13).filter(({ dataType }) => dataType === 4)
  const before = earned().length
  const merchant = platform.rows(occupations).find(({ merchantId }) => merchantId === 12)!
  // Store 12 becomes a recruit only now, after `before` was counted, so its sales are what the
  // account gains.
  merchant.parentCode = 'HM0013'
  const [sale] = receiptsOf(platform, [12]).filter(({ order, refunded }) => order && !refunded)
  navigateTo('/merchant/myMerchantIncome/index', { merchantId: merchant.id })
  topPage()!.setData({ date: sale!.payTime.slice(0, 7) })
  await sees(new RegExp(`订单编号.*${sale!.id}`))
  expect(earned().length).toBeGreaterThan(before)
  // The share is 3 percent, rounded: a sale of 12345 earns 370.35, booked as 370.
  expect(earned().find(({ id }) => id === sale!.id)?.money).toBe(Math.round(sale!.money * 0.03))
})
