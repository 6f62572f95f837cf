/*
 * Checks how staff order on behalf of a customer, from choosing him to the payment by code. The
 * helper openOrder puts goods aside under the staff member's name, stores the customer under
 * vipParams and opens the order page, which takes him from there. The tests then compare the
 * stored order with what the page shows: whose it is, what it costs, and that neither coupon nor
 * membership of the staff member lowers a customer's price.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { codes } from '@server/tables/codes'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import type { Platform } from '@server/platform'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { memberships } from '@server/tables/member/memberships'
import { orders } from '@server/tables/order/orders'
import { purchases, type KeptPurchase } from '@server/tables/order/purchases'
import { navigateTo, topPage } from '@/kit/pages'
import { getRequest, getStorage, postRequest, setStorage } from '@/utils/request'
import {
  comeBack,
  fault,
  loadAnew,
  openApp,
  seen,
  sees,
  settled,
  signIn,
  tap,
  toast,
  type,
} from '../support/app'
import { leaveCashier } from '../support/cashier'
import { ordersNow } from '../support/orders'

const STAFF = 1002
const order = (platform: Platform) => ordersNow(platform).at(-1)!

/** The button waits three seconds between two orders; nobody does here. */
let clock = 0
// Each reading of the clock lies 5000 ms after the last, more than the three seconds of the wait.
// The counter runs on from test to test, so time never goes backwards.
beforeEach(() => {
  vi.spyOn(performance, 'now').mockImplementation(() => (clock += 5000))
})

/** Something that staff have put aside, and the customer that it is for. */
async function openOrder({
  row = {},
  customer = 1001 as number | null,
  query = {},
  platform = createPlatform(),
} = {}) {
  // The fields of `row` are applied after these, so a test can hand the purchase to another owner.
  const aside = { id: 900, uid: STAFF, productId: 2001, skuId: 200100, quantity: 1, merchantId: 11 }
  platform.rows(purchases).push({ ...aside, purchaseType: 1, addType: 2, ...row } as KeptPurchase)
  // The staff member holds a coupon in each of these tests, so its absence from a page or a price
  // means that it was withheld.
  platform.rows(takenCoupons).push({ id: 990, uid: STAFF, couponId: 1801, takenAt: '' })
  await openApp({ route: '/pages/user/user', user: STAFF, platform })
  // The customer has to be stored before the page opens. With null none is stored, and the order
  // falls to the staff member.
  if (customer)
    setStorage(
      'vipParams',
      platform.rows(people).find(({ id }) => id === customer),
    )
  navigateTo('/businessProduct/subOrder/subOrder', {
    ids: 900,
    orderType: 13,
    merchantId: 11,
    ...query,
  })
  await settled()
  return platform
}

test('staff order for a customer, who pays by the code; nothing of the staff member’s is used', async () => {
  const platform = createPlatform()
  // A negative number of days lies ahead, so the membership runs for nine more days. The customer
  // must pay 268.00 all the same.
  platform.rows(memberships).find(({ uid }) => uid === STAFF)!.expireTime = platform.daysAgo(-9)
  await openOrder({ platform })
  await sees('林小满 13800000001')
  await sees('文三路 90 号')
  expect(seen()).not.toContain('优惠券')
  await tap('生成付款码')
  await sees('请出示此码，让顾客扫码付款')
  expect(order(platform)).toMatchObject({
    uid: 1001,
    orderType: 13,
    mode: 2,
    state: 1,
    payMoney: '268.00',
    discountMoney: undefined,
  })
  // The customer is forgotten as soon as the order exists, or the next one would be made out to
  // him too.
  expect(getStorage('vipParams')).toBe('')
  // Neither a reload nor opening the code again may create a second order, so the count is taken
  // now and compared afterwards.
  const count = platform.rows(orders).length
  await loadAnew()
  await sees('请出示此码，让顾客扫码付款')
  await tap('关闭')
  await tap('查看付款码')
  await sees('请出示此码，让顾客扫码付款')
  expect(platform.rows(orders)).toHaveLength(count)

  const { key, page } = platform.rows(codes).at(-1)!
  expect(page).toBe('mine/orderDet/orderDet')
  signIn(platform, 1001)
  // The customer arrives as if he had scanned the code: its row names the page, and the key
  // travels as the scene.
  navigateTo(`/${page}`, { scene: key })
  await sees('明前特级龙井')
  await tap(/^(立即|去)?(支付|付款)$/)
  await leaveCashier(platform, 'pay')
  expect(order(platform)).toMatchObject({ uid: 1001, state: 3, payMoney: '268.00' })
})

test('coupons of the staff member’s that arrive late are no customer’s either', async () => {
  const platform = createPlatform()
  // The coupons take 60 ms, so they are still on their way when the customer is stored. The wait
  // of 80 ms below lets them arrive before the page is read.
  fault(platform, { path: '/api/v3/coupon/use', kind: 'slow', ms: 60 })
  await openOrder({ customer: null, platform })
  setStorage(
    'vipParams',
    platform.rows(people).find(({ id }) => id === 1003),
  )
  comeBack()
  await sees('苏雨晴')
  await new Promise((resolve) => setTimeout(resolve, 80))
  await settled()
  expect(seen()).not.toContain('优惠券')
})

test('a store that got lost is asked for again by the button', async () => {
  const platform = createPlatform()
  // The store's details fail once, while the page loads. The button has to fetch them again, or
  // the order would lack its merchantId.
  fault(platform, { path: '/api/merchant/detail', kind: 'fail', times: 1 })
  await openOrder({ platform })
  await tap('生成付款码')
  await sees('请出示此码，让顾客扫码付款')
  expect(order(platform).merchantId).toBe(11)
})

test('staff find the customer by his phone, who pays his own price; the next order starts without him', async () => {
  const platform = await openOrder({ customer: null })
  await tap(/选择顾客/)
  await type('输入顾客的姓名或手机号', '0003')
  await tap('查找')
  await tap(/^苏雨晴/)
  await sees(/苏雨晴 ?13800000003/)
  // The same goods cost customer 1001 268.00, so the price must be worked out for the person
  // chosen.
  await sees('实付： ￥238.00')
  await tap('生成付款码')
  await sees('请出示此码，让顾客扫码付款')
  const made = { uid: 1003, orderType: 13, address: '', payMoney: '238.00' }
  expect(order(platform)).toMatchObject(made)
  expect(getStorage('vipParams')).toBe('')
})

test('the staff member’s own order uses his coupon, and is made once', async () => {
  const platform = await openOrder({ customer: null })
  await sees('订单记在您自己名下')
  const count = platform.rows(orders).length
  await tap('生成付款码')
  await tap('关闭')
  // The coupon brings 268.00 down to 258.00. The page was opened with type 13, but without a
  // customer the order is stored as type 1.
  expect(order(platform)).toMatchObject({ uid: STAFF, orderType: 1, payMoney: '258.00' })
  // The second tap shows the code of the existing order, so the number of orders grows by one and
  // not by two.
  await tap('生成付款码')
  await sees('请出示此码，让顾客扫码付款')
  expect(platform.rows(orders)).toHaveLength(count + 1)
})

test('staff choose what goes together for a customer: an offer, goods and a service in one order', async () => {
  await openApp({ route: '/businessProduct/cart/cart', user: STAFF })
  await tap(/^选择高山云雾绿茶/)
  await tap(/^选择菊花枸杞决明子茶/)
  await tap(/^选择肩颈舒缓推拿/)
  await tap('去结算(3)')
  expect(topPage()).toMatchObject({
    route: 'businessProduct/subOrder/subOrder',
    query: { ids: '6011,6012,6013', orderType: '20', merchantId: '11' },
  })
})

test('a product that staff look at goes into their customer’s cart', async () => {
  const platform = createPlatform()
  // The scene holds product and store, 2001 and 12, which turn up again in the cart row; userId is
  // kept as pidCode.
  platform.rows(codes).push({ key: '77', page: '', scene: '2001_12', userId: 1004 })
  fault(platform, { path: '/api/code/params', kind: 'fail', times: 1 })
  await openApp({ route: '/businessProduct/detail/detail?scene=77', user: STAFF, platform })
  await tap('重试')
  // The code counts as a share: whoever comes by it is asked to sign in.
  await sees('授权登录')
  await tap('关闭')
  expect(getStorage('pidCode')).toBe('1004')
  await tap('为顾客选购')
  await tap('加入购物车')
  expect(platform.rows(purchases).at(-1)).toMatchObject({
    uid: STAFF,
    productId: 2001,
    merchantId: 12,
    addType: 2,
  })
  // The shared card leads to the customer's product page and not to the staff page it is sent
  // from.
  expect(await topPage()!.shareCard('share')).toMatchObject({
    path: '/product/detail/detail?id=2001&isShare=true',
    title: '明前特级龙井 头采嫩芽礼罐装',
  })
})

test.each<[string, number, object, string]>([
  ['a customer for another', 1003, { userId: 1001 }, '您没有为顾客下单的权限'],
  [
    'staff with their own coupon',
    STAFF,
    { userId: 1001, couponId: 990 },
    '为顾客下单不能使用优惠券、积分和余额',
  ],
])('%s cannot order', async (_, uid, record, refusal) => {
  // The purchase belongs to whoever sends the request, so ownership cannot be the reason for the
  // refusal.
  const platform = await openOrder({ row: { uid } })
  signIn(platform, uid)
  const saved = await postRequest('/api/order/save', { ids: 900, merchantId: 11, ...record })
  expect([saved.ok, toast()]).toEqual([false, refusal])
  const addresses = await getRequest('/api/address/noLogin/list', { uid: 1001 })
  // The addresses of customer 1001 are open to staff, who need them for an order, but not to
  // another customer.
  expect(addresses.ok).toBe(uid === STAFF)
})
