/*
 * Exercises loyalty points from earning to spending, checking what the screens say against the
 * platform's own tables. Most tests open a page for a user, tap through it and then read rows,
 * while others send requests through ask and open a page on the same platform afterwards. Passing
 * that platform on matters, because the orders and cart rows prepared earlier live in it. The last
 * test needs no app: it feeds hand-made cart rows straight to the grouping, choosing and settling
 * rules.
 */
import { describe, expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { pointsOf } from '@server/tables/loyalty/points'
import { payRefund } from '@server/steps/order/refunds'
import { afterSales } from '@server/tables/order/afterSales'
import { orders } from '@server/tables/order/orders'
import { book, payments } from '@server/tables/order/payments'
import { purchases } from '@server/tables/order/purchases'
import { products } from '@server/tables/product/products'
import { navigateTo } from '@/kit/pages'
import type { Purchase } from '@/records/purchase'
import { choosePoints, groupPoints, settlePoints } from '@/rules/order/pointsCart'
import { ask } from '../server/client'
import { openApp, route, routes, seen, sees, settled, tap } from '../support/app'

describe('the points desk', () => {
  test('a day is signed once; a task pays what was really done, once', async () => {
    const platform = await openApp({ route: '/integralshop/task/index', user: 1004 })
    const before = pointsOf(platform, 1004)
    await tap(/^签到赚/)
    await sees('今日已签到')
    // Signing pays 5 points. The base is read before the first tap, so the later sum can be
    // checked against the same number.
    expect(pointsOf(platform, 1004)).toBe(before + 5)

    await tap('领取任务')
    await sees('去完成')
    await tap('去完成')
    expect(route()).toBe('topic/list/list')
    // These two visits are the work that the task asks for. Without them there would be nothing
    // done to collect for when the points are claimed below.
    for (const path of ['/mine/about/about', '/mine/help/help']) {
      navigateTo(path)
      await settled()
    }
    navigateTo('/integralshop/task/index')
    await tap('领取积分')
    await sees('已完成')
    // The 15 is made of 5 for signing and 10 for the task, and the record page then has to show
    // that +10 on its own.
    expect(pointsOf(platform, 1004)).toBe(before + 15)
    await tap('积分记录')
    await sees('内容浏览')
    expect(seen()).toContain('+10')
  })

  test('what was spent and came back is not earned twice, nor what a refund takes back', async () => {
    const { platform, get, post } = ask(1001)
    // A function rather than a value, so that each use asks the server again; the total is
    // compared at three moments.
    const total = () => get('/api/integral/totalIntegral')
    const before = await total()
    const wanted = { productId: 2961, skuId: 296100, quantity: 1, merchantId: 11 }
    const ids = await post<string>('/api/purchase/direct/buy', wanted)
    const asked = { ids, mode: 2, addressId: 501, merchantId: 11 }
    const id = await post<number>('/api/order/save', asked)
    await post('/api/order/weixin/pay', { id, balance: 0 })
    // Asking to pay leaves a payment row, and booking it completes the purchase. The newest row is
    // taken, so no other payment may be created between the two calls.
    book(platform, platform.rows(payments).at(-1)!)
    expect(await total()).not.toEqual(before)
    const { money: refundMoney, purchases: bought } = platform
      .rows(orders)
      .find((order) => order.id === id)!
    // The refund is a full one: one piece was bought and one goes back, and refundMoney is the
    // order's own money. Only then can the total return to exactly its starting value.
    const refundProductList = [{ orderProductId: bought[0]!.id, refundQuantity: 1 }]
    const jsonStr = JSON.stringify([{ refundProductList }])
    const refund = { orderId: id, refundType: 1, refundReason: 1, refundMoney, jsonStr }
    await post('/api/orderRefund/save', refund)
    payRefund(platform, platform.rows(afterSales).at(-1)!)
    // The whole answer is compared, so every figure in it has to be back where it was, both the
    // points spent and those that the order earned.
    expect(await total()).toEqual(before)
  })

  test('rules read as sentences', async () => {
    await openApp({ route: '/integralshop/integralRule/index' })
    await sees('首次赠送5积分，连续叠加赠送5积分，最多叠加6次')
    expect(seen()).toMatch(/成为.+等级的会员，赠送200积分/)
  })
})

describe('the points shop', () => {
  test('its goods stand in its own list alone, by points too', async () => {
    const platform = await openApp({ route: '/integralshop/index/index', user: 1001 })
    const goods = platform.rows(products).filter(({ mode }) => mode === 2)
    await tap('积分')
    await tap('积分降序')
    // The dearest product is worked out from the rows, so the test holds for whatever goods the
    // table contains. Number() makes the comparison numeric even when integral is stored as text.
    const dearest = goods.toSorted((a, b) => Number(b.integral) - Number(a.integral))[0]!
    await sees(new RegExp(`积分 ?${dearest.title.slice(0, 6)}`))
    // The same platform is opened again on the ordinary product list, so the title is missing
    // there because of the list's own selection and not because the product is gone.
    await openApp({ route: '/product/list/list', user: 1001, platform })
    expect(seen()).not.toContain(dearest.title)
  })

  test('what is exchanged costs points and money', async () => {
    const platform = await openApp({ route: '/integralshop/detail/detail?id=2953', user: 1003 })
    const ordered = platform.rows(orders).length
    await tap('立即兑换')
    await tap('立即购买')
    await settled()
    expect(route()).toBe('product/subOrder/subOrder')
    await sees(/60 ?积分/)
    expect(platform.rows(purchases).at(-1)).toMatchObject({ productId: 2953, purchaseType: 2 })
    // Buying has only led to the page where the order is made up: a purchase row of type 2 exists
    // by now, but the number of orders must not have grown.
    expect(platform.rows(orders)).toHaveLength(ordered)
  })

  test('a product counts what lies in the points cart', async () => {
    const platform = await openApp({ route: '/integralshop/detail/detail?id=2953', user: 1001 })
    await sees('立即兑换')
    expect(seen()).toMatch(/购物车 ?加入购物车/)
    // The copied first row fills in the fields that this test does not care about, its uid
    // included. Only the product, the type and the quantity decide the number expected below.
    platform.rows(purchases).push({
      ...platform.rows(purchases)[0]!,
      id: 1,
      productId: 2953,
      purchaseType: 2,
      quantity: 3,
    })
    await openApp({ route: '/integralshop/detail/detail?id=2953', user: 1001, platform })
    await sees(/3 ?购物车|购物车 ?3/)
  })

  test('its bar counts the cart as it changes', async () => {
    const platform = createPlatform()
    // The row goes in before the app opens, so the bar starts at 3. The tap then has to bring it
    // to 4 without the page being opened again.
    platform.rows(purchases).push({
      ...platform.rows(purchases)[0]!,
      id: 1,
      uid: 1001,
      productId: 2953,
      skuId: 295300,
      quantity: 3,
      purchaseType: 2,
    })
    await openApp({ route: '/integralshop/cart/cart', user: 1001, platform })
    await sees(/3 ?兑换清单/)
    await tap('增加')
    await sees(/4 ?兑换清单/)
  })

  test('an order that points cover is paid where it is listed', async () => {
    const { platform, post } = ask(1001)
    // With no money left in the price, points alone cover the order. This has to happen before the
    // purchase is made, so that the order is built on the changed price.
    platform.rows(products).find(({ id }) => id === 2953)!.skus[0]!.salePrice = 0
    const wanted = { productId: 2953, skuId: 295300, quantity: 1, merchantId: 11 }
    const ids = await post<string>('/api/purchase/direct/buy', wanted)
    const buyer = { userName: '林小满', phone: '13800000001' }
    await post('/api/order/save', { ids, mode: 1, merchantId: 11, ...buyer })
    await openApp({ route: '/integralshop/order/order?orderType=11', user: 1001, platform })
    await tap('立即付款')
    await sees('待配货')
    expect(route()).toBe('integralshop/order/order')
  })

  test('its three pages take each other’s place', async () => {
    await openApp({ route: '/integralshop/index/index', user: 1001 })
    await tap('积分订单')
    await sees('还没有订单哦')
    await tap('兑换清单')
    await sees('购物车是空的')
    // A single route is left after two changes of page, so each one replaces the page before it
    // and the way back does not grow.
    expect(routes()).toEqual(['integralshop/cart/cart'])
  })
})

test('in the points cart everything goes together until it is settled', () => {
  const row = (id: number, more: Partial<Purchase>) =>
    ({
      id,
      title: `礼${id}`,
      store: 9,
      merchantId: 11,
      isTimely: 0,
      quantity: 1,
      ...more,
    }) as Purchase
  // Row 1 is the plain case and each other row differs from it in one field: row 2 in isTimely,
  // row 3 in merchantId, row 4 in having no stock.
  const groups = groupPoints([
    row(1, {}),
    row(2, { isTimely: 1 }),
    row(3, { merchantId: 12 }),
    row(4, { store: 0 }),
  ])
  const pick = (...ids: number[]) => {
    // The flag is set anew on every row, so a choice from an earlier call never leaks into the
    // next although all calls share the same groups.
    for (const each of groups.flatMap(({ list }) => list)) each.isActive = ids.includes(each.id)
    return settlePoints(groups, {} as never)
  }
  // Four rows give three groups, and the one named 及时达 comes last although the row marked isTimely
  // was second in the input.
  expect(groups.map(({ merchantName }) => merchantName)).toEqual([undefined, undefined, '及时达'])
  expect(pick()).toEqual({ refusal: '未选择结算商品' })
  expect(pick(1, 2).refusal).toBe('及时达商品和非及时达商品不能一起下单')
  expect(pick(1, 3).refusal).toBe('门店与门店之间不能一起下单')
  expect(pick(2).order).toEqual({ ids: '2', orderType: 11, merchantId: 11 })
  // Choosing everything is refused because row 4 has a store of 0. In edit mode stock does not
  // matter, and all four rows are chosen.
  expect(choosePoints(groups, {}).refusal).toBe('礼4商品已售罄')
  expect(choosePoints(groups, {}, { isEdit: true }).chosen).toHaveLength(4)
})
