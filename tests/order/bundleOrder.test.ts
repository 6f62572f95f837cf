/*
 * Drives the ordering of a bundle from the page down to the tables of a simulated platform.
 * openOrder signs a customer in, stores the chosen variant and opens the page; a test then taps on
 * to the cashier and compares what the page says with the order, wallet, payment and stock rows.
 * Some tests break calls on the way and expect the same button to finish the order without making
 * a second one. The two tables at the end check bundleProblem and lineTotal directly, without a
 * page.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { balanceOf } from '@server/tables/loyalty/wallet'
import { orders } from '@server/tables/order/orders'
import { payments } from '@server/tables/order/payments'
import { bundles } from '@server/tables/product/bundles'
import { expectOutcome } from '@/kit/messaging'
import { navigateTo } from '@/kit/pages'
import { bundleProblem, lineTotal } from '@/rules/order/bundle'
import { setStorage } from '@/utils/request'
import {
  answer,
  asked,
  dialog,
  fault,
  openApp,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
} from '../support/app'
import { leaveCashier } from '../support/cashier'
import { ordersNow } from '../support/orders'

/** The button waits three seconds between two orders; nobody does here. */
let clock = 0
beforeEach(() => {
  // Each reading moves the time on by 5000 ms, so any two readings lie further apart than the
  // three seconds. The counter is not reset between tests, so time never runs backwards.
  vi.spyOn(performance, 'now').mockImplementation(() => (clock += 5000))
  expectOutcome('subscription', 'refused')
})

/** Half of this bundle is mailed, fetched, used and activated; it costs 499 or 899. */
const ID = 3005
const ALONE = { id: 30050 }
/**
 * The stored price of 1.00 must not reach the page, which shows the bundle's own 899.00 for this
 * id.
 */
const TOGETHER = { id: 30051, salePrice: '1.00' }

async function openOrder(
  mergeProduct: object = ALONE,
  mergeQuantity = 1,
  platform = createPlatform(),
) {
  await openApp({ route: '/pages/user/user', user: 1001, platform })
  // The chosen variant travels through storage while the bundle's id and quantity go in the route,
  // so it has to be stored before the page opens.
  setStorage('mergeProduct', mergeProduct)
  navigateTo('/product/subMerge/subOrder', { id: ID, mergeQuantity })
  await settled()
  await sees('周末慢下来')
  return platform
}
const order = (platform: Platform) => ordersNow(platform).at(-1)!
/**
 * Without spaces a label and its amount stand side by side and can be matched as one string.
 */
const read = () => seen().replace(/ /g, '')

test('what it costs is the bundle’s own price, whatever was chosen for another one', async () => {
  // This id belongs to no variant of the bundle, so the page falls back to the one at 499.00 and
  // ignores the stored title and 638.
  await openOrder({ id: 30011, title: '双套礼盒', salePrice: 638 })
  expect(read()).toContain('规格：一人份￥499.00')
  setStorage('mergeProduct', TOGETHER)
  navigateTo('/product/subMerge/subOrder', { id: ID, mergeQuantity: 2 })
  await sees('共2件')
  expect(read()).toContain('规格：双人同行￥899.00')
  // Two at 899.00 make 1798.00; the stored 1.00 would have given 2.00.
  expect(read()).toContain('订单金额￥1798.00')
})

test('the wallet gives what the page says, and each part goes its own way', async () => {
  const platform = await openOrder()
  expect(balanceOf(platform, 1001)).toBe('128.50')
  // The number is copied before ordering, because the row itself changes when the order is made.
  const left = platform.rows(bundles).find(({ id }) => id === ID)!.quantity
  expect(read()).toContain('优惠券-￥20.00')
  expect(asked(platform, '/api/v3/coupon/use')).toMatchObject([{ ids: '' }])
  expect(read()).toContain('余额-￥128.50')

  await tap('自提点')
  await tap(/^青屿茶事/)
  await vi.waitFor(() =>
    expect(dialog()?.content).toBe('有其他产品可在该门店一同下单，是否切换至该门店？'),
  )
  await answer('confirm')
  expect(screen().getAllByText('青屿茶事·西溪店')).toHaveLength(2)

  await tap('提交订单')
  await leaveCashier(platform, 'pay')
  await sees('支付成功')
  expect(balanceOf(platform, 1001)).toBe('0.00')
  // 499.00 less the coupon of 20.00 is 479.00; the wallet gives its whole 128.50 and leaves 350.50
  // for the cashier.
  expect(order(platform)).toMatchObject({
    state: 3,
    orderType: 12,
    balancePayMoney: '128.50',
    payMoney: '350.50',
    productMergeDTO: { priceList: [{ title: '一人份', salePrice: '499.00' }] },
  })
  // One order splits into four deliveries, compared in their order. Only the third carries
  // merchant 12, the store that was switched to; the others stay with 11.
  expect(
    order(platform).deliverList?.map(({ mode, productForm, merchantId, extendDTOList }) => [
      mode,
      productForm,
      merchantId,
      extendDTOList.length,
    ]),
  ).toEqual([
    [2, 1, 11, 1],
    [1, 2, 11, 1],
    [1, 1, 12, 2],
    [1, 3, 11, 1],
  ])
  expect(platform.rows(bundles).find(({ id }) => id === ID)!.quantity).toBe(left - 1)
})

test('stores and address that got lost are asked for again by the button', async () => {
  const platform = createPlatform()
  // The faults must be in place before the page opens, as it asks for these while loading. Each
  // has a limited number of failures, so that the calls repeated by the button can succeed.
  fault(platform, { path: '/api/merchant/getIsdefault', kind: 'fail', times: 1 })
  fault(platform, { path: '/api/merchant/allToProduct', kind: 'fail', times: 2 })
  fault(platform, { path: '/api/address/get/default', kind: 'fail', times: 1 })
  await openOrder(ALONE, 1, platform)
  expect(seen()).toContain('请选择门店')
  await tap('提交订单')
  await leaveCashier(platform, 'pay')
  await sees('支付成功')
})

test('a paid one is never paid again: the page keeps its order and asks how it stands', async () => {
  const platform = await openOrder()
  const count = platform.rows(orders).length
  await tap('提交订单')
  // Set after the order is submitted and without a limit, this keeps the check failing until the
  // faults are cleared below. The page then knows of an order but not whether it is paid.
  fault(platform, { path: '/api/order/check', kind: 'fail' })
  await leaveCashier(platform, 'pay')
  await sees('订单已提交，内容不能再修改，请完成支付')
  platform.faults.length = 0
  await tap('提交订单')
  await sees('支付成功')
  expect(platform.rows(orders)).toHaveLength(count + 1)
  // A second payment, even an unpaid one, would lengthen this list.
  expect(platform.rows(payments).map(({ state }) => state)).toEqual(['paid'])
})

test('one whose answer was lost is made once', async () => {
  const platform = await openOrder()
  const count = platform.rows(orders).length
  const send = globalThis.fetch
  vi.stubGlobal('fetch', async (address: string, options?: RequestInit) => {
    // The call is passed on first, so the server has made the order by the time the page sees an
    // error. The former fetch is put back before throwing, which lets the second tap through.
    const reply = await send(address, options)
    if (!address.includes('/api/v3/merge/buy')) return reply
    vi.stubGlobal('fetch', send)
    throw new TypeError('network')
  })
  await tap('提交订单')
  await tap('提交订单')
  await leaveCashier(platform, 'pay')
  await sees('支付成功')
  expect(platform.rows(orders)).toHaveLength(count + 1)
  expect(order(platform)).toMatchObject({ discountMoney: '20.00', state: 3 })
})

test('one that costs too little for its coupon by now shows its new price, and takes another one', async () => {
  // Chosen was another one's price last.
  const platform = await openOrder({ id: 30011 })
  expect(read()).toContain('优惠券-￥20.00')
  // This is the server's own row: changing it alters the price behind the back of the open page,
  // which still shows 499.00.
  const [alone] = platform.rows(bundles).find(({ id }) => id === ID)!.priceList
  alone!.salePrice = '150.00'
  await tap('提交订单')
  expect(toast()).toBe('所选优惠券不能用于该订单，请重新选择')
  await vi.waitFor(() => expect(read()).toContain('规格：一人份￥150.00'))
  expect(read()).toContain('优惠券-￥10.00')
  // 150.00 less 10.00 is 140.00, more than the 128.50 in the wallet, so the cashier is still
  // needed.
  await tap('提交订单')
  await leaveCashier(platform, 'pay')
  await sees('支付成功')
  expect(order(platform)).toMatchObject({ state: 3, money: '150.00' })
})

describe('what an order of a bundle lacks', () => {
  // Complete in every respect; each case below spoils part of it. When both name and address are
  // missing, the name is asked for first, and without pickup stores neither name nor phone is
  // needed.
  const whole = {
    merchantId: 11,
    pickupStores: [12],
    hasMail: true,
    userName: '小满',
    phone: '13900000001',
    addressId: 501,
  }
  test.each([
    [{}, undefined],
    [{ pickupStores: [12, undefined] }, '请选择提货门店'],
    [{ userName: '', addressId: undefined }, '请填写提货人和提货电话'],
    [{ phone: '12900000001' }, '请填写正确的手机号码！'],
    [{ addressId: undefined }, '请选择收货地址'],
    [{ pickupStores: [], userName: '', phone: '' }, undefined],
    [{ pickupStores: [], hasMail: false, merchantId: undefined }, undefined],
  ])('%o', (change, problem) => {
    // A key given as undefined still overrides the one in whole, which is how a case takes a value
    // away.
    expect(bundleProblem({ ...whole, ...change })).toBe(problem)
  })
})

// The price is multiplied before it is rounded: 3.333 × 3 is 9.999 and gives 10, while rounding
// first would give 9.99. The result is a string without trailing zeros.
test.each([
  [12.5, 2, '25'],
  [3.333, 3, '10'],
  ['39.90', 2, '79.8'],
])('%s × %i is %s', (price, quantity, total) => {
  expect(lineTotal({ price, quantity })).toBe(total)
})
