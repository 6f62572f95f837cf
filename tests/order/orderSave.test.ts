/*
 * Sends orders through the app's own request functions to the platform and checks what the
 * platform stores: amounts, stock, coupons, points, wallet and cart rows. `order` describes an
 * order, `save` sends it, and `payAtCashier` settles it, which must come after a successful save.
 * Several tests save the same cart row twice, since a repeated request has to find the earlier
 * order again. Each test opens an app with a platform of its own, so changes to rows stay within
 * it.
 */
import { expect, test } from 'vitest'
import type { Platform } from '@server/platform'
import { configuration } from '@server/tables/config'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { pointsOf, pointsRules } from '@server/tables/loyalty/points'
import { balanceOf, changeWallet } from '@server/tables/loyalty/wallet'
import { orders } from '@server/tables/order/orders'
import { payments } from '@server/tables/order/payments'
import { purchases } from '@server/tables/order/purchases'
import { products } from '@server/tables/product/products'
import { topPage } from '@/kit/pages'
import type { Coupon } from '@/records/coupon'
import { getRequest, payOrder, postRequest } from '@/utils/request'
import { fault, openApp, toast } from '../support/app'
import { ordersNow } from '../support/orders'

/** A mailed order of somebody's cart rows, as the order confirmation sends it. */
const order = (ids: string, more = {}) => ({
  ids,
  mode: 2,
  orderType: 1,
  merchantId: 12,
  addressId: 501,
  userName: '林小满',
  phone: '13800000001',
  ...more,
})
/**
 * Answers with a reply whose `data` is the order's number if `ok` is true. Callers check `ok`
 * first.
 */
const save = (record: object) => postRequest<number>('/api/order/save', { ...record })
/**
 * Throws if the product or the SKU is missing. The stock may be kept as text, which is why callers
 * put `Number` around it before they subtract.
 */
const stockOf = (platform: Platform, productId: number, skuId: number) =>
  platform
    .rows(products)
    .find(({ id }) => id === productId)!
    .skus.find((sku) => sku.skuId === skuId)!.stock

test('an order is worked out by the platform, holds its goods and its coupon, and empties the cart', async () => {
  const platform = await openApp({ user: 1001 })
  const stock = stockOf(platform, 2001, 200100)
  const coupons = await getRequest<Coupon[]>('/api/v3/coupon/use', { ids: '6001' })
  const [coupon] = coupons.ok ? coupons.data : []
  expect(coupon).toMatchObject({ id: 1902, couponAmount: '20', isUse: true })
  // The `money` of '1.00' is there to be ignored. The platform works out 536.00 by itself, takes
  // 20.00 for the coupon and 1.83 for points, and arrives at 514.17.
  const saved = await save(order('6001', { couponId: 1902, payIntegral: 1, money: '1.00' }))
  expect(ordersNow(platform).at(-1)).toMatchObject({
    id: saved.ok && saved.data,
    uid: 1001,
    state: 1,
    money: '536.00',
    expressFee: undefined,
    discountMoney: '20.00',
    payPointMoney: '1.83',
    payMoney: '514.17',
    address: '浙江省 杭州市 西湖区 文三路 90 号 6 幢 1203 室',
    merchantName: '青屿茶事·西溪店',
  })
  // The cart row holds two pieces, and they are taken off the stock when the order is saved, not
  // when it is paid.
  expect(stockOf(platform, 2001, 200100)).toBe(Number(stock) - 2)
  expect(platform.rows(purchases).some(({ id }) => id === 6001)).toBe(false)
  expect(platform.rows(takenCoupons).find(({ id }) => id === 1902)?.orderId).toBe(
    saved.ok && saved.data,
  )
})

async function payAtCashier(platform: Platform, id: number) {
  // Throws the test out early when the order is already paid or called off, since the next line
  // reads the address from the cashier page on top.
  expect(await payOrder(id)).toBe('cashier')
  const { pathname, searchParams } = new URL(topPage()!.query.url!)
  searchParams.set('step', 'pay')
  // Plays the buyer's press on the cashier: the page's own parameters go back as a form with
  // `step` set to 'pay'. Host and port are fixed because the request is handed straight to the
  // platform.
  await platform.fetch(
    new Request(`http://127.0.0.1${pathname}`, { method: 'POST', body: searchParams }),
  )
  // Closes the cashier again, so that a second call finds its own cashier page on top.
  topPage()!.back()
}

/** What an order would change. */
const held = (platform: Platform) => [
  platform.rows(orders).length,
  platform.rows(purchases).length,
  platform.rows(takenCoupons).filter(({ orderId }) => orderId).length,
  stockOf(platform, 2001, 200100),
]

test.each<[string, object, string]>([
  ['rows of somebody else', order('6001', { ids: '1,2' }), '商品已下单或已失效，请返回购物车'],
  ['rows of two stores', order('6001,6004'), '门店与门店之间不能一起下单'],
  ['a store that does not sell them', order('6001', { merchantId: 13 }), '该门店不售此商品'],
  ['an address of somebody else', order('6001', { addressId: 999 }), '请选择收货地址'],
  [
    'a way that they do not go',
    order('6004', { mode: 3, merchantId: 11 }),
    '所选商品不支持该配送方式',
  ],
  [
    'a time that has passed',
    order('6001', { mode: 3, jsonDate: '1-32 9:00-10:00' }),
    '所选送达时间已过，请重新选择',
  ],
  [
    'a coupon of somebody else',
    order('6001', { couponId: 1903 }),
    '所选优惠券不能用于该订单，请重新选择',
  ],
  [
    'more from the wallet than it holds',
    order('6001', { balancePayMoney: '536.00' }),
    '订单金额有变动，请返回后重新下单',
  ],
  [
    'no phone to pick them up with',
    order('6001', { mode: 1, phone: '123' }),
    '请填写正确的手机号码！',
  ],
])('%s make no order, and nothing changes', async (_, record, refusal) => {
  const platform = await openApp({ user: 1001 })
  // `held` returns plain counts and the stock, not the rows themselves, so later changes can't
  // alter this earlier picture.
  const before = held(platform)
  expect((await save(record)).ok).toBe(false)
  expect(toast()).toBe(refusal)
  expect(held(platform)).toEqual(before)
})

test('whoever never heard of his order asks again and gets the same one, as he describes it now', async () => {
  const platform = await openApp({ user: 1001 })
  const stock = stockOf(platform, 2001, 200100)
  const count = platform.rows(orders).length
  const first = await save(order('6001', { couponId: 1902 }))
  // A refused repeat must leave the first order in place, or the next save could not get the same
  // number back.
  expect((await save(order('6001', { addressId: 1 }))).ok).toBe(false)
  // Sent again without the coupon and with another address. The order keeps its number but takes
  // the new name, and the price goes back to 536.00 because the coupon is released.
  const second = await save(order('6001', { addressId: 502 }))
  expect(second).toEqual(first)
  const kept = platform.rows(orders).at(-1)!
  expect([kept.name, kept.payMoney, platform.rows(orders).length]).toEqual([
    '林建国',
    '536.00',
    count + 1,
  ])
  // Still two pieces fewer than at the start: the repeat must not take the goods a second time.
  expect(stockOf(platform, 2001, 200100)).toBe(Number(stock) - 2)
  expect(platform.rows(takenCoupons).find(({ id }) => id === 1902)?.orderId).toBeUndefined()
})

test('an order whose answer was lost stands, though the wallet has changed meanwhile', async () => {
  const platform = await openApp({ user: 1001 })
  // Uses up the whole wallet, so any later withdrawal makes this same request ask for more than
  // there is.
  const sent = order('6001', { balancePayMoney: balanceOf(platform, 1001) })
  // The order is made but its answer gets lost, and just once, so the repeat below goes through.
  fault(platform, { path: '/api/order/save', kind: 'lost', times: 1 })
  expect((await save(sent)).ok).toBe(false)
  const { id } = platform.rows(orders).at(-1)!
  // The amount is in cents: 10.00 leaves the wallet. A new order with the old balance would now be
  // refused, yet the repeat has to return the order that already stands.
  changeWallet(platform, 1001, -10_00, { logType: 3, note: '支付订单' })
  expect(await save(sent)).toEqual({ ok: true, data: id })
})

test('the coupon that helps comes first, for a deposit another one than for the whole price', async () => {
  const platform = await openApp({ user: 1001 })
  const first = async () => {
    const reply = await getRequest<Coupon[]>('/api/v3/coupon/use', { ids: '6001' })
    return reply.ok && reply.data[0]!.couponAmount
  }
  expect(await first()).toBe('20')
  // The row and its product have to change together: one asks for a deposit, the other allows six
  // instalments. The order of the coupons then follows the smaller sum due now, and the coupon of
  // 10 moves ahead of the one of 20.
  platform.rows(purchases).find(({ id }) => id === 6001)!.payMethod = 2
  platform.rows(products).find(({ id }) => id === 2001)!.prepaymentConfigure = {
    payMethod: 'fq',
    stagesNumber: 6,
  }
  expect(await first()).toBe(10)
})

test.each([
  ['certain products', 2001, true],
  ['these alone', 2003, false],
])('a coupon is for %s', async (_, productId, isUse) => {
  const platform = await openApp({ user: 1001 })
  const shelf = platform.rows(products)
  const { categoryId, merchantId } = shelf.find(({ id }) => id === 2001)!
  // Gives the product the category and store of 2001, so that its number is the one thing left by
  // which the coupon can tell them apart. For 2001 itself nothing changes.
  Object.assign(
    shelf.find(({ id }) => id === productId)!,
    { categoryId, merchantId },
  )
  platform.rows(takenCoupons).push({ id: 990, uid: 1001, couponId: 1803, takenAt: '' })
  platform.rows(purchases).find(({ id }) => id === 6001)!.productId = productId
  const reply = await getRequest<Coupon[]>('/api/v3/coupon/use', { ids: '6001' })
  // If the coupon were missing from the list, this would be undefined and fail both cases, so an
  // unusable coupon must still be listed.
  expect(reply.ok && reply.data.find(({ id }) => id === 990)?.isUse).toBe(isUse)
})

test('rows of one SKU share its stock', async () => {
  const platform = await openApp({ user: 1001 })
  const offered = platform.rows(purchases).find(({ id }) => id === 6006)!
  // A second row of the same SKU with two pieces and no offer. Together with the single piece in
  // row 6006 that makes three.
  platform.rows(purchases).push({ ...offered, id: 900, offerId: undefined, quantity: 2 })
  const { skus } = platform.rows(products).find(({ id }) => id === offered.productId)!
  // Two pieces would be enough for either row alone, so a refusal shows that the quantities are
  // added up first. With three the order passes and leaves 0.
  skus[0]!.stock = 2
  expect((await save(order('6006,900', { merchantId: 11 }))).ok).toBe(false)
  expect(toast()).toBe('库存不足')
  skus[0]!.stock = 3
  expect((await save(order('6006,900', { merchantId: 11 }))).ok).toBe(true)
  expect(skus[0]!.stock).toBe(0)
})

test('an order that was called off is neither paid nor made again, and gives its coupon back', async () => {
  const platform = await openApp({ user: 1001 })
  const saved = await save(order('6001', { couponId: 1902 }))
  const id = saved.ok ? saved.data : 0
  // Keeps the row itself and not a copy, so the later checks see what saving and cancelling write
  // to it.
  const coupon = platform.rows(takenCoupons).find((taken) => taken.id === 1902)!
  expect(coupon.orderId).toBe(id)
  await postRequest('/api/order/cancel', { id })
  expect(coupon.orderId).toBeUndefined()
  expect([await payOrder(id), toast()]).toEqual(['gone', '订单已取消，请重新下单'])
  const check = await postRequest('/api/order/check', { id })
  expect(check).toMatchObject({ data: { isSuccess: false } })
  // The cart row went into the order that was called off, so the same request is refused. It
  // neither revives that order nor makes another one: the newest is still this one, in state 8.
  expect((await save(order('6001'))).ok).toBe(false)
  expect(ordersNow(platform).at(-1)).toMatchObject({ id, state: 8 })
})

test('points that goods cost cover nothing else of the order', async () => {
  const platform = await openApp({ user: 1001 })
  // What the payment itself would bring stays out of it.
  platform.rows(pointsRules).length = 0
  const points = pointsOf(platform, 1001)
  platform.rows(configuration)[0]!.Limit_Order_Type = '11'
  // The product and the cart row both have to be switched to points: 50 a piece, and two pieces
  // cost 100.
  Object.assign(
    platform.rows(products).find(({ id }) => id === 2001)!,
    { mode: 2, integral: 50 },
  )
  Object.assign(
    platform.rows(purchases).find(({ id }) => id === 6001)!,
    { purchaseType: 2 },
  )
  const saved = await save(order('6001', { payIntegral: 1 }))
  // The 100 points for the goods are set aside first, and just the rest may lower the money due,
  // at 100 points to one unit.
  const left = points - 2 * 50
  expect(ordersNow(platform).at(-1)).toMatchObject({
    id: saved.ok && saved.data,
    integral: 100,
    payPointMoney: (left / 100).toFixed(2),
  })
  await payAtCashier(platform, saved.ok ? saved.data : 0)
  // Both uses together take everything: 100 for the goods and `left` for the money.
  expect(pointsOf(platform, 1001)).toBe(0)
})

test('an order takes from wallet and points once; what they no longer hold is paid online', async () => {
  const platform = await openApp({ user: 1001 })
  // What the payment itself would bring stays out of it.
  platform.rows(pointsRules).length = 0
  const points = pointsOf(platform, 1001)
  const wallet = balanceOf(platform, 1001)
  const use = { payIntegral: 1, balancePayMoney: wallet }
  // The saves run one after the other, so `ids` keeps their order. Both orders promise the same
  // wallet and the same points, as nothing is taken from either before payment.
  const ids = [await save(order('6001', use)), await save(order('6002', use))].map((reply) =>
    reply.ok ? reply.data : 0,
  )
  for (const id of ids) await payAtCashier(platform, id)
  const [first, second] = ordersNow(platform).slice(-2)
  expect(first).toMatchObject({ state: 3, balancePayMoney: wallet, payPointMoney: '1.83' })
  // The first payment has used up the wallet, so the second order drops both deductions and its
  // full price is paid online.
  expect(second).toMatchObject({
    state: 3,
    balancePayMoney: undefined,
    payPointMoney: undefined,
    payMoney: second!.money,
  })
  expect([pointsOf(platform, 1001), balanceOf(platform, 1001)]).toEqual([points - 183, '0.00'])
  // Amounts in cents. The first is 536.00 less 1.83 in points and 128.50 from the wallet, which
  // leaves 405.67.
  expect(platform.rows(payments).map(({ amount }) => amount)).toEqual([
    40567,
    100 * Number(second!.money),
  ])
  // Asking to pay a settled order again answers 'paid' instead of 'cashier'.
  expect(await payOrder(ids[0]!)).toBe('paid')
})
