/*
 * Drives the order pages as a customer would: a test opens a route as some user, taps and types by
 * visible text, then checks the screen, the page stack, the recorded calls and the rows of the
 * platform. What happens outside the app goes through helpers: `play` acts for the store,
 * `leaveCashier` ends a payment, and `fault` makes a path fail. Tests that need special data
 * change the rows first and hand the prepared platform to `openApp`. The cases run from lists and
 * single orders to instalments, refunds and reviews.
 */
import { waitFor } from '@testing-library/dom'
import { describe, expect, test } from 'vitest'
import { codes } from '@server/tables/codes'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { configuration } from '@server/tables/config'
import { orders } from '@server/tables/order/orders'
import { reviews } from '@server/tables/order/reviews'
import { navigateTo, topPage } from '@/kit/pages'
import {
  answer,
  comeBack,
  dialog,
  fault,
  loadAnew,
  openApp,
  route,
  routes,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'
import { play } from '../support/backstage'
import { leaveCashier } from '../support/cashier'
import { chooses, picture } from '../support/files'
import { ordersNow } from '../support/orders'

/**
 * Gives the row itself, so a test can also write to it to stage a situation. An unknown id gives
 * undefined in spite of the `!` and fails at the first use.
 */
const order = (platform: Platform, id: number) =>
  platform.rows(orders).find((each) => each.id === id)!
/**
 * Looks the order up in `ordersNow` instead of the table; the tests read states and paid sums
 * through it.
 */
const now = (platform: Platform, id: number) => ordersNow(platform).find((each) => each.id === id)!
const openOrder = (id: number, user = 1001, platform?: Platform) =>
  openApp({ route: '/mine/orderDet/orderDet', query: { id }, user, platform })
/**
 * Pages ask for the same path repeatedly, so the latest call is the one that belongs to the step
 * just taken.
 */
const lastQuery = (platform: Platform, path: string) =>
  platform.calls.findLast((call) => call.path === path)?.data

describe('my orders', () => {
  // The search field is there under 全部 but not under a state. Moving on to 已完成 has to drop the
  // search word, or the list there would still be narrowed to 龙井.
  test('stand under their states, and are searched among all of them', async () => {
    const platform = await openApp({ route: '/mine/order/order?state=3', user: 1001 })
    await sees('商务伴手礼盒')
    expect(lastQuery(platform, '/api/order/list')).toMatchObject({ state: '3', neOrderType: '28' })
    expect(seen()).not.toContain('待付款 取消订单')
    expect(screen().queryByPlaceholderText('输入关键词搜索')).toBeNull()

    await tap('全部')
    await sees('菊花枸杞')
    await type('输入关键词搜索', '龙井')
    // `requestSubmit` raises the submit event that the page listens to; a plain `submit()` would
    // skip it.
    screen().getByPlaceholderText('输入关键词搜索').closest('form')!.requestSubmit()
    await settled()
    await sees('明前特级龙井')
    expect(seen()).not.toContain('菊花枸杞')
    await tap('已完成')
    await sees('黄油曲奇')
    expect(lastQuery(platform, '/api/order/list')).not.toHaveProperty('search')
  })

  test('go on page by page; a page that failed can be asked for again', async () => {
    const platform = await openApp({ route: '/mine/order/order', user: 1003 })
    await sees('香氛洗手液')
    // Set only after the first rows are on screen, so it is the request for more that fails. With
    // `times: 1` it is used up by then, and the retry gets through.
    fault(platform, { path: '/api/order/list', kind: 'fail', times: 1 })
    // The event is raised by hand, so nothing depends on real scrolling.
    topPage()!.fire('reachBottom')
    await sees('加载失败')
    await tap('重试')
    expect(screen().getAllByRole('link')).toHaveLength(20)
  })

  // Declining the question must leave the order in state 1. Only the confirmed one moves it to 8,
  // which also empties the list of unpaid orders.
  test('an unpaid one is cancelled, then deleted from its own page', async () => {
    const platform = await openApp({ route: '/mine/order/order?state=1', user: 1001 })
    await tap('取消订单')
    await answer('cancel')
    expect(now(platform, 5001).state).toBe(1)
    await tap('取消订单')
    await answer('confirm')
    await sees('还没有订单哦')
    expect(now(platform, 5001).state).toBe(8)

    await tap('全部')
    await tap(/订单5001/)
    expect(seen()).not.toContain('取消订单')
    await tap('删除订单')
    await answer('confirm')
    expect(route()).toBe('mine/order/order')
    // The route is back at once, but the list may still show its former rows until its request has
    // been answered.
    await settled()
    expect(seen()).not.toContain('菊花枸杞')
  })

  test('one that is cancelled on its own page reads so at once', async () => {
    await openOrder(5001)
    await tap('取消订单')
    await answer('confirm')
    await sees('订单状态已取消')
  })

  // Order 5001 belongs to user 1001. For anyone else the page reads as if there were no such
  // order.
  test('somebody else finds none of them', async () => {
    await openOrder(5001, 1003)
    await sees('订单不存在')
  })
})

// Each match is cut down to its sum, so a single element shows both that the amount is right and
// that it is not repeated elsewhere on the page. Without a match the result is undefined, which
// fails as well.
test('what was paid is said once, from whatever account it came', async () => {
  const platform = createPlatform()
  const money = () =>
    seen()
      .match(/实付金额 ?￥[\d.]+/g)
      ?.map((row) => row.replace(/.*￥/, ''))
  await openOrder(5005, 1001, platform)
  expect(money()).toEqual(['71.50'])
})

// The page gets only the key 88. The row in `codes` leads from there to the order, and the request
// for the detail has to carry 5001 and not 88.
test('the code that staff show for an order opens it', async () => {
  const platform = createPlatform()
  platform.rows(codes).push({ key: '88', page: 'mine/orderDet/orderDet', scene: '5001' })
  await openApp({ route: '/mine/orderDet/orderDet?scene=88', user: 1001, platform })
  await sees('立即付款')
  expect(lastQuery(platform, '/api/order/detail')).toEqual({ id: '5001' })
})

test('the list knows what was paid above it, also when the phone has loaded the app anew there', async () => {
  const platform = await openApp({ route: '/mine/order/order?state=1', user: 1001 })
  await tap('立即付款')
  await waitFor(() => expect(route()).toBe('pages/web-view/web-view'))
  // Loading anew while the cashier is open takes away what the pages held in memory, so the list
  // below has to learn of the payment some other way.
  await loadAnew()
  await leaveCashier(platform, 'pay')
  expect(route()).toBe('mine/order/order')
  await sees('还没有订单哦')
})

test('a payment that was given up is taken up again from the order', async () => {
  const platform = await openOrder(5001)
  await tap('立即付款')
  await leaveCashier(platform, 'leave')
  expect(route()).toBe('mine/orderDet/orderDet')
  await tap('立即付款')
  await leaveCashier(platform, 'pay')
  await sees('支付成功')
  // A finished payment leaves a single page on the stack, so going back cannot lead to the order
  // page as it was before paying.
  expect(routes()).toEqual(['product/pay/pay'])
  expect(now(platform, 5001)).toMatchObject({ state: 3, actualMoney: '69.80' })
})

test('a store ships in parts, the customer follows the parcels, receives them and rates', async () => {
  const platform = await openApp({ route: '/mine/order/order', user: 1003 })
  navigateTo('/mine/orderDet/orderDet?id=5009')
  await tap('提醒发货')
  expect(toast()).toBe('发货提醒成功')
  expect(seen()).not.toContain('提醒发货')

  // One piece on its way is not the whole order: the state stays 3 until the second `play` sends
  // the rest.
  play(platform, '订单5009', '拆出一件先发')
  expect(now(platform, 5009).state).toBe(3)
  play(platform, '订单5009', '发货')
  // Hiding and showing the page stands for leaving it and coming back, which is when it has to
  // notice the shipment.
  topPage()!.hide()
  topPage()!.show()
  await sees('查看快递')
  await tap('查看快递')
  await sees('该订单已被拆分为2个包裹发货')
  await tap(/商家已发货/)
  await sees('物流跟踪')
  await tap('确认收货')
  await answer('confirm')
  expect(route()).toBe('mine/deliverExtend/deliverExtend')
  // Receiving one parcel moves only that one to 4. The other stays at 2 until the customer
  // receives the rest, and then the order reaches 7.
  expect(order(platform, 5009).deliverList!.map(({ state }) => state)).toEqual([4, 2])

  topPage()!.back()
  await tap('确认收货')
  await answer('confirm')
  expect(now(platform, 5009).state).toBe(7)
  expect(route()).toBe('mine/order/order')

  navigateTo('/mine/comments/comments?id=5009')
  await sees('香氛洗手液')
  await tap('发表评价', 1)
  // The rating of the service has to be given by the customer; without it nothing is sent.
  expect(toast()).toBe('请对服务态度进行评分')
  await tap('商品评分3星')
  await sees('一般')
  await type('产品评价', '比图片小一点')
  // The pictures are laid ready before the tap, because the tap is what asks for them.
  chooses(picture('a.png'), picture('b.png'))
  await tap('上传图片')
  await tap('服务态度4星')
  await tap('发表评价', 1)
  expect([toast(), route()]).toEqual(['评分成功', 'mine/order/order'])
  // There is one review for each of the two goods. The stars for the product are their own, and
  // the goods left untouched count as 5, while the 4 for the service is shared by both.
  const made = platform.rows(reviews).filter(({ orderId }) => orderId === 5009)
  expect(
    made.map(({ productRating, serviceAttitude }) => [productRating, serviceAttitude]),
  ).toEqual([
    [3, 4],
    [5, 4],
  ])
  expect(made[0]).toMatchObject({ evaluateText: '比图片小一点' })
  // The addresses of the pictures are kept in one text, joined by commas.
  expect(made[0]!.buyShow!.split(',')).toHaveLength(2)
})

// The code is read from the row, so the test does not rest on a certain value. Once the store has
// handed the goods over, the order is completed without any step by the customer.
test('goods that are picked up show their code until they are handed over', async () => {
  const platform = await openOrder(5003)
  await sees(`核销码：${order(platform, 5003).code}`)
  expect(seen()).toContain('自提点：青屿茶事·西溪店')
  await tap('出示核销码')
  await sees('我的核销码')
  play(platform, '订单5003', '核销')
  expect(now(platform, 5003).state).toBe(7)
})

describe('what is paid bit by bit', () => {
  // The order costs 399.00 in parts of 133.00, the first of which is paid. The next one brings it
  // to 266.00 and leaves it unpaid in state 1; the last makes it 399.00 and state 3.
  test('a deposit, then the next instalment, then the rest', async () => {
    const platform = await openOrder(5048, 1003)
    await sees('待付金额￥266.00')
    await tap('支付 ￥133.00')
    expect(lastQuery(platform, '/api/order/weixin/pay')).toMatchObject({
      batchPayStr: '{"payMoney":"133.00"}',
    })
    await leaveCashier(platform, 'pay')
    expect(now(platform, 5048)).toMatchObject({ state: 1, actualMoney: '266.00' })

    navigateTo('/mine/orderDet/orderDet?id=5048')
    await tap('支付尾款')
    // The rest is asked for with `isFullPayment` and without a `batchPayStr`, unlike the
    // instalment before it.
    const sent = lastQuery(platform, '/api/order/weixin/pay')
    expect([sent?.isFullPayment, sent?.batchPayStr]).toEqual(['1', undefined])
    await leaveCashier(platform, 'pay')
    expect(now(platform, 5048)).toMatchObject({ state: 3, actualMoney: '399.00' })
  })

  // The stages are 2133.33, 2133.33 and 2133.34, so the last carries the odd cent. Paying online
  // goes through the cashier and marks the stage with 2, while a bank transfer leads to a page of
  // its own with the order and the merchant.
  test('packaging, online or by bank transfer, stage by stage', async () => {
    const platform = await openOrder(5007)
    await sees('第1期已支付￥2133.33')
    await tap('支付 ￥2133.33')
    await tap('在线支付')
    expect(lastQuery(platform, '/api/order/weixin/pay')).toMatchObject({ isFullPayment: '0' })
    await leaveCashier(platform, 'pay')
    expect(order(platform, 5007).stages!.map(({ state }) => state)).toEqual([2, 2, 1])
    navigateTo('/mine/orderDet/orderDet?id=5007')
    await tap('支付 ￥2133.34')
    await tap('对公转账')
    expect(topPage()).toMatchObject({
      route: 'order/offlinePayment/index',
      query: { orderId: '5007', merchantId: '13' },
    })
  })

  test.each([
    ['an instalment', 5007, 1001, '支付 ￥2133.33', '支付 ￥2133.34'],
    ['a deposit', 5048, 1003, '支付 ￥133.00', '支付尾款'],
  ])(
    'after %s whose money was not heard of in time the next part is paid, not taken for paid',
    async (_, id, user, part, next) => {
      const platform = await openOrder(id, user)
      const payBy = async (button: string) => {
        await tap(button)
        // Only the packaging order asks how to pay before it goes on.
        if (id === 5007) await tap('在线支付')
      }
      await payBy(part)
      // Without `times` both faults last until they are cleared. As neither the check nor the
      // detail answers, the app cannot tell whether the money came, and has to say so.
      fault(platform, { path: '/api/order/check', kind: 'fail' })
      fault(platform, { path: '/api/order/detail', kind: 'fail' })
      await leaveCashier(platform, 'pay')
      expect(toast()).toBe('暂时无法确认支付结果，请稍后重试')
      platform.faults.length = 0
      await loadAnew()
      await payBy(next)
      // Reaching the cashier again shows that the next part is really charged. Had the earlier
      // payment counted for it, no cashier would open.
      await waitFor(() => expect(route()).toBe('pages/web-view/web-view'))
    },
  )

  test('whoever still reads the sum of before pays no part twice', async () => {
    const platform = await openOrder(5007)
    await tap('支付 ￥2133.33')
    await tap('在线支付')
    fault(platform, { path: '/api/order/detail', kind: 'fail' })
    fault(platform, { path: '/api/order/check', kind: 'fail' })
    await leaveCashier(platform, 'pay')
    // Takes away the fault set last, the one on the check, so the order of the two calls above
    // matters. The detail still fails, which keeps the old sum on the button; tapping it again
    // finds the part paid instead of charging it anew.
    platform.faults.pop()
    await tap('支付 ￥2133.33')
    await tap('在线支付')
    await sees('支付成功')
  })

  test('the choice of how to pay a part ends when that part is paid meanwhile', async () => {
    const platform = await openOrder(5007)
    await tap('支付 ￥2133.33')
    await sees('在线支付')
    // The stage is marked as paid directly in the row, as if it had been paid elsewhere: 2 ×
    // 2133.33 = 4266.66. The open choice was for the old part, so it must close once the app comes
    // back and reads the new one.
    const kept = order(platform, 5007)
    kept.stages![1]!.state = 2
    kept.actualMoney = '4266.66'
    comeBack()
    await sees('支付 ￥2133.34')
    expect(seen()).not.toContain('在线支付')
  })

  test('what was paid of a cancelled order goes back', async () => {
    const platform = await openApp({ route: '/mine/order/order?state=1', user: 1003 })
    await sees('手绘青瓷茶壶')
    expect(seen()).not.toContain('立即付款')
    await tap('取消订单')
    await answer('confirm')
    await tap('全部')
    // The list does not give away the number of the order, so it is found by its owner and state
    // 8. `findLast` takes the later row if there are several.
    const isHers = ({ uid, state }: { uid: number; state: number }) => uid === 1003 && state === 8
    const cancelled = ordersNow(platform).findLast(isHers)!
    navigateTo(`/mine/orderDet/orderDet?id=${cancelled.id}`)
    await sees('删除订单')
    expect(seen()).not.toContain('支付尾款')
  })
})

// The button is there for both orders, but it opens a dialog that names the current state and
// offers customer service.
test.each([
  ['whose deposit alone is paid', 5048, '待付款'],
  ['that a store took off a balance', 5042, '已完成'],
])('an order %s leads to customer service, not to a refund', async (_, id, state) => {
  await openOrder(id, 1003)
  await tap('申请售后')
  expect(dialog()).toMatchObject({
    content: `当前${state}，如有售后问题，请咨询客服`,
    confirmText: '咨询客服',
  })
})

test('other pages of orders, too, offer nothing that would be refused', async () => {
  const platform = createPlatform()
  // The rows are set before the app opens, so the first load already sees an order that has been
  // rated and a parcel in state 1, which cannot be received yet.
  order(platform, 5040).deliverList![0]!.state = 4
  order(platform, 5040).isEvaluate = 1
  order(platform, 5012).deliverList![0]!.state = 1
  await openApp({ route: '/integralshop/order/order?orderType=11', user: 1003, platform })
  await sees(/积分\+￥/)
  expect(seen()).not.toContain('立即评价')
  navigateTo('/service/virtuallyDetail/index?id=5037')
  await sees('订单编号5037')
  expect(seen()).not.toContain('申请售后')
  navigateTo('/mine/deliverExtend/deliverExtend?orderId=5012')
  await tap(/商家已发货|等待商家发货|快件/)
  await sees('物流跟踪')
  expect(seen()).not.toContain('确认收货')
})

test('an account is opened on the platform’s own site, which alone learns for whom', async () => {
  const platform = await openOrder(5043, 1003)
  await tap('开通产品')
  expect(Object.keys(topPage()!.query)).toEqual(['webUrl', 'orderId', 'appId'])
  const frame = await waitFor(() => screen().getByTitle<HTMLIFrameElement>('开通'))
  const address = new URL(frame.src)
  // The page knows the order, but the address of the frame has only o, a and t. Neither the order
  // number nor the name of the user may show up in it.
  expect([...address.searchParams.keys()]).toEqual(['o', 'a', 't'])
  expect(address.search).not.toMatch(/5043|user-/)
  // Posts to the same address in place of the form on that site. The order then shows the account
  // as soon as the page is back.
  const opened = await platform.fetch(new Request(address, { method: 'POST' }))
  expect(await opened.text()).toContain('已开通')
  topPage()!.back()
  await sees('后台登录账号mv5043')

  // An address of another site is passed on unchanged, with nothing added, although an order is
  // given as well.
  const elsewhere = 'https://example.com/pages'
  navigateTo('/topic/webs/index', { webUrl: elsewhere, orderId: 5043 })
  await waitFor(() => expect(screen().getByTitle<HTMLIFrameElement>('开通').src).toBe(elsewhere))
})

test('nobody rates where the tenant takes no reviews', async () => {
  const platform = createPlatform()
  // The switch is set before opening. The order shown is completed and would otherwise be a
  // candidate for rating.
  platform.rows(configuration)[0]!.is_open_comments = 0
  await openApp({ route: '/mine/order/order?state=7', user: 1001, platform })
  await sees('黄油曲奇')
  expect(seen()).not.toContain('立即评价')
})
