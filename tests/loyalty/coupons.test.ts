/*
 * Follows coupons from the list, the coupon centre and the exchange of a code to their use in an
 * order. The tests tap as a customer would and compare the page's text and toasts with the rows of
 * takenCoupons. Those rows are counted against a starting number, so coupons that user 1001 holds
 * from the beginning don't matter.
 */
import { expect, test, vi } from 'vitest'
import { people } from '@server/people'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { navigateTo, topPage } from '@/kit/pages'
import { currentUser } from '@/utils/request'
import { answer, dialog, fault, openApp, route, seen, sees, tap, toast, type } from '../support/app'

const LIST = '/product/couponList/index'

test('an order uses the coupon that was chosen for it, or none', async () => {
  await openApp({
    route: '/product/subOrder/subOrder?ids=6001&merchantId=12&orderType=1',
    user: 1001,
  })
  // Picks the coupon line out of the page's whole text: the sum taken off, the words for none, or
  // the sum that an order must reach. Where none of these is found it gives undefined.
  const used = () => /优惠券 ?(-￥[\d.]+|不使用优惠券|满\d+元可用)/.exec(seen())?.[1]
  await sees('-￥20.00')
  await tap('优惠券')
  await tap('代金券')
  expect([topPage()!.data.couponIndex, used()]).toEqual([1, '-￥10.00'])
  await tap('优惠券')
  await tap('不使用优惠券')
  // The index counts from 0, so false for none must be told apart from the first coupon by a
  // strict comparison.
  expect([topPage()!.data.couponIndex, used()]).toEqual([false, '不使用优惠券'])

  // A chosen one that the order doesn't reach says so.
  await openApp({
    route: '/product/subOrder/subOrder?ids=6004&merchantId=11&orderType=1',
    user: 1001,
  })
  await tap('优惠券')
  await tap('满减券')
  expect(used()).toBe('满199元可用')
})

test('a coupon is received as often as it allows, by somebody with a phone', async () => {
  const platform = await openApp({ route: LIST, user: 1001 })
  const count = () => platform.rows(takenCoupons).filter(({ uid }) => uid === 1001).length
  const before = count()
  await tap('满减券')
  expect([toast(), count()]).toEqual(['领取成功', before + 1])
  await tap('满减券')
  expect([toast(), count()]).toEqual(['不可重复领取', before + 1])

  // The phone is cleared on the server alone. Hiding and showing the page makes the app fetch the
  // user again, and the wait below keeps the tap from going by the old phone.
  platform.rows(people)[0]!.mobile = ''
  topPage()!.hide()
  topPage()!.show()
  await vi.waitFor(() => expect(currentUser()?.mobile).toBe(''))
  await tap('通用券')
  expect([route(), topPage()!.query]).toEqual(['login/authorize/authorize', { bindmobile: '1' }])
})

test('the coupon centre shows what there is; a section that does not come stays away', async () => {
  const platform = await openApp({ user: 1001 })
  // A single refused list costs its own section; the others must still come, in their order.
  fault(platform, { path: '/api/coupon/list', kind: 'refuse', times: 1 })
  navigateTo('/product/coupon/coupon')
  await sees('供应商券')
  expect(seen()).toMatch(/^优惠券 ?全场通用券.*品牌券/)
  await tap('供应商券')
  expect([route(), topPage()!.query]).toEqual(['product/couponList/index', { couponType: '7' }])
})

test('a code becomes coupons once, and says so though its first answer was lost', async () => {
  const platform = await openApp({ route: '/product/exchange/index', user: 1001 })
  const count = () => platform.rows(takenCoupons).filter(({ uid }) => uid === 1001).length
  const before = count()
  const exchange = async (code: string) => {
    await type('请输入兑换码', code)
    await tap('立即兑换')
    // Not every try brings up a dialog, so it is confirmed only where there is one.
    if (dialog()) await answer('confirm')
    return toast()
  }
  // The small s is enough for a refusal, as Spring2023 is accepted below: letter case counts.
  expect([await exchange(' '), await exchange('spring2023'), await exchange('HelloTea')]).toEqual([
    '请输入兑换码',
    '兑换码不正确',
    '您已经使用过这个兑换码',
  ])
  fault(platform, { path: '/api/v3/coupon/exchange', kind: 'lost', times: 1 })
  await exchange('Spring2023')
  await vi.waitFor(() => expect(toast()).toBe('网络不给力，请稍后重试'))
  // The lost call had already given the two coupons. The second try reports success instead of a
  // used code, and the number stays at two more.
  expect([await exchange('Spring2023'), count()]).toEqual(['兑换成功', before + 2])
  await vi.waitFor(() => expect(route()).toBe('mine/coupons/coupons'))
})
