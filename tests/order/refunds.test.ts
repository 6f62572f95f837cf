/*
 * Plays the after-sales flow of an order from both sides: the customer taps through the pages,
 * while the store's moves are made by play on the same platform object. Tests that walk through
 * the form start with openRefund, submit, and then read the newest row of afterSales to see what
 * was stored. Those rows are live, so one kept in a variable shows later steps too. Other tests
 * send requests straight to the interface, to show that the server refuses what the pages would
 * not offer.
 */
import { describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { configuration } from '@server/tables/config'
import { balanceOf } from '@server/tables/loyalty/wallet'
import { afterSales } from '@server/tables/order/afterSales'
import { orders } from '@server/tables/order/orders'
import { expectOutcome } from '@/kit/messaging'
import { navigateTo, topPage } from '@/kit/pages'
import { getRequest, postRequest, putRequest } from '@/utils/request'
import {
  answer,
  dialog,
  fault,
  openApp,
  route,
  routes,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'
import { play } from '../support/backstage'
import { ordersNow } from '../support/orders'

/**
 * Takes the last row of the table, so it names the right request only until another one is added.
 */
const newest = (platform: Platform) => platform.rows(afterSales).at(-1)!

/**
 * The order list is opened first so that a page lies beneath the refund pages; the first test
 * expects to land there after a submit. Pass a platform to keep its rows across two calls or to
 * change its settings beforehand.
 */
async function openRefund(orderId: number, kind: '仅退款' | '退货退款', platform?: Platform) {
  const server = await openApp({ route: '/mine/order/order', user: 1001, platform })
  expectOutcome('subscription', 'accepted')
  navigateTo(`/mine/refund/refundType/refundType?id=${orderId}`)
  await tap(kind)
  return server
}
/**
 * A choice in a picker counts only once 确定 is tapped, hence three taps for one field.
 */
async function pick(field: string, option: string) {
  await tap(field)
  await tap(option)
  await tap('确定')
}
/** The page shows the latest, as after a step on another one. */
async function refresh() {
  topPage()!.hide()
  topPage()!.show()
  await settled()
}

test('a part of an order is refunded: asked for, withdrawn, asked for again, paid', async () => {
  const platform = await openRefund(5023, '仅退款')
  await sees('黄油曲奇')
  await sees('三个工作日内到账')
  const submit = () => tap('提交申请')
  await submit()
  expect(toast()).toBe('请您选择退款商品')
  await tap(/^选择黄油曲奇/)
  await sees('退款金额:￥58.00')
  await tap('增加')
  await sees('退款金额:￥116.00')
  // Two pieces at 58.00 make 116.00. The third tap is refused, since no more than two pieces can
  // be given back.
  await tap('增加')
  expect(toast()).toBe('非常的抱歉，不能超过可退数量')
  // A typed 0 does not bring back the message about choosing goods; the next complaint is about
  // the missing reason. The quantity is set to 2 again so that the request is for 116.00.
  await type('数量', '0')
  await submit()
  expect(toast()).toBe('请您填写退款原因')
  await type('数量', '2')
  await pick('退款原因', '不想要了')
  // The refusal happens once and must leave the form open with its entries, because the next
  // submit fills nothing in again.
  fault(platform, { path: '/api/orderRefund/save', kind: 'refuse', message: '稍后再试', times: 1 })
  await submit()
  expect([toast(), route()]).toEqual(['稍后再试', 'mine/refund/applyRefund/applyRefund'])
  // The page leaves only after a delay. The submit is not awaited, as time moves only with the
  // following line; real timers must be back before settled is called.
  vi.useFakeTimers()
  void submit()
  await vi.advanceTimersByTimeAsync(2500)
  vi.useRealTimers()
  await settled()
  expect(routes()).toEqual(['mine/order/order'])
  const first = newest(platform)
  // The reason is stored as its code, '1' for 不想要了. In state 30 the request waits for the store.
  expect(first).toMatchObject({ refundState: 30, refundMoney: '116.00', refundReason: '1' })

  navigateTo('/mine/orderDet/orderDet?id=5023')
  await tap('您已提交退款申请，等待审核中')
  await sees('处理进度')
  // The customer sees a network failure and cancels a second time. That repeat has to end in
  // 已取消售后, whatever the first attempt did on the server.
  fault(platform, { path: '/api/orderRefund/cancel', kind: 'lost', times: 1 })
  await tap('取消售后申请')
  await answer('confirm')
  await vi.waitFor(() => expect(toast()).toBe('网络不给力，请稍后重试'))
  await tap('取消售后申请')
  await answer('confirm')
  await sees('已取消售后')
  expect(first.refundState).toBe(49)

  const balance = balanceOf(platform, 1001)
  // Only 100.00 of the payment now counts as paid from the balance. Of the 116 refunded, the
  // wallet therefore gains 100 and not the whole amount.
  platform.rows(orders).find(({ id }) => id === 5023)!.balancePayMoney = '100.00'
  // The same two pieces can be asked for again, because a withdrawn request no longer uses them
  // up.
  const piece = { orderProductId: first.listRefundProduct[0]!.orderProductId, refundQuantity: 2 }
  const sent = {
    orderId: 5023,
    refundType: 1,
    refundReason: 1,
    refundMoney: 116,
    jsonStr: JSON.stringify([{ refundProductList: [piece] }]),
  }
  expect((await postRequest('/api/orderRefund/save', sent)).ok).toBe(true)
  play(platform, `售后${newest(platform).id} `, '同意')
  play(platform, `售后${newest(platform).id} `, '付款')
  // The balances are decimal strings turned into floating-point numbers, so their difference is
  // compared with a tolerance.
  expect(Number(balanceOf(platform, 1001)) - Number(balance)).toBeCloseTo(100)
})

test('who asks again in the same words, since the store has refused meanwhile, asks anew', async () => {
  // Both calls of ask share this platform; the second must meet the request that the first one
  // left behind.
  const platform = createPlatform()
  const ask = async () => {
    await openRefund(5023, '仅退款', platform)
    await tap(/^选择黄油曲奇/)
    await pick('退款原因', '不想要了')
    await tap('提交申请')
    return newest(platform)
  }
  fault(platform, { path: '/api/orderRefund/save', kind: 'lost', times: 1 })
  const first = await ask()
  await vi.waitFor(() => expect(toast()).toBe('网络不给力，请稍后重试'))
  play(platform, `售后${first.id} `, '拒绝')
  // The second request has the same content as the first, so it could be mistaken for a repeat.
  // toBe compares the row itself, which proves that a new one was added.
  expect(await ask()).not.toBe(first)
  expect(newest(platform)).toMatchObject({ orderId: 5023, refundState: 30 })
})

test('a store asks nobody to bring back what has never left it', async () => {
  const platform = await openApp({ user: 1002 })
  const request = newest(platform)
  // An existing row is reshaped into a waiting refund without goods to return, so no page has to
  // be walked through.
  Object.assign(request, { orderId: 5002, refundState: 30, refundType: 1, listRefundProduct: [] })
  const agree = (refundType: number) =>
    putRequest('/api/orderRefund/apply', { id: request.id, checkState: 1, refundType })
  // Agreeing with type 2 would turn the refund into a return and is refused. Type 1 then moves the
  // same request from 30 to 40.
  await agree(2)
  expect(toast()).toBe('没有需要退回的商品，请选择“只退款”')
  await agree(1)
  expect(request).toMatchObject({ refundState: 40, refundType: 1 })
})

test('goods go back: the store agrees, the customer sends them, the store pays', async () => {
  const platform = await openRefund(5005, '退货退款')
  await tap('全选')
  await tap('提交申请')
  expect(toast()).toBe('请您填写货物状态')
  await pick('货物状态', '已收货')
  await tap('提交申请')
  expect(toast()).toBe('请您填写退货方式')
  await pick('退货方式', '邮寄')
  // The picker is opened by hand instead of through pick, because its options must be read before
  // one is tapped.
  await tap('退款原因')
  expect(seen()).not.toContain('审方失败')
  await tap('质量问题')
  await tap('确定')
  await tap('提交申请')
  const request = newest(platform)
  // All goods of order 5005 come to 64.80, less than the 71.50 that the whole-order test below
  // asks for.
  expect(request).toMatchObject({ refundMoney: '64.80', refundMethod: 1, refundType: 2 })

  play(platform, `售后${request.id} `, '同意')
  navigateTo('/mine/refund/refundDetails/refundDetails', { id: request.id, isrefund: 2 })
  await sees('收件人：售后组')
  await tap('填写物流信息')
  await tap('确定')
  expect(toast()).toBe('请您选择快递公司')
  await tap('快递公司')
  expect(seen()).not.toContain('无需物流')
  await tap('山海快递')
  // The form has a 确定 of its own behind the picker's, so this tap needs an index.
  await tap('确定', 1)
  // A blank must count as no tracking number at all.
  await type('输入您的快递单号', ' ')
  await tap('确定')
  expect(toast()).toBe('请您填写快递单号')
  await type('输入您的快递单号', 'SH1')
  await tap('确定')
  await sees('商品已寄回，等待卖家确认收货')
  await tap('查看快递')
  await sees('山海快递：SH1')
  expect(seen()).not.toContain('确认收货')
  topPage()!.back()

  play(platform, `售后${request.id} `, '收到退货')
  play(platform, `售后${request.id} `, '付款')
  // The store's steps changed the rows behind the open page, which shows them only after being
  // hidden and shown again.
  await refresh()
  await sees('退款成功')
  expect(ordersNow(platform).find(({ id }) => id === 5005)!.state).toBe(43)
})

test('a refund that the store turned into a return asks how the goods go back', async () => {
  const platform = await openApp({
    route: '/mine/refund/refundDetails/refundDetails?id=5903&isrefund=2',
    user: 1001,
  })
  await tap('选择退货方式')
  await tap('提交')
  expect(toast()).toBe('请您填写退货方式')
  await pick('退货方式', '送回门店')
  await tap('提交')
  await sees('请您把商品送回门店')
  const request = platform.rows(afterSales).find(({ id }) => id === 5903)!
  expect(request).toMatchObject({ refundMethod: 2, refundState: 36 })
  // Goods brought in person are addressed to the store of the order, whereas the posted return
  // above went to 售后组.
  const { merchantName } = platform.rows(orders).find(({ id }) => id === request.orderId)!
  await sees(`收件人：${merchantName}`)
})

describe('where the tenant refunds whole orders only', () => {
  const wholeOnly = () => {
    const platform = createPlatform()
    // The switch is set before the app opens on this platform, so the pages meet it from the
    // start.
    platform.rows(configuration)[0]!.is_open_multiple_refund = 0
    return platform
  }

  test('the whole payment is asked for, and the order goes the way of its refund', async () => {
    const platform = await openRefund(5005, '仅退款', wholeOnly())
    await sees('退款金额:￥71.50')
    await pick('退款原因', '不想要了')
    await tap('提交申请')
    navigateTo('/mine/orderDet/orderDet?id=5005')
    await sees('您已提交退款申请，等待审核中')
    expect(seen()).not.toContain('申请售后')
    play(platform, `售后${newest(platform).id} `, '同意')
    navigateTo('/mine/refund/refundlist/refundlist')
    await sees('退款中')
    await tap('删除记录')
    await answer('confirm')
    // The record stays while the refund is under way; after the payment the same taps remove it
    // and leave the list empty.
    expect(toast()).toBe('退款还没有完成，暂不能删除')
    await tap('查看详情')
    await sees('退款金额￥71.50')
    play(platform, `售后${newest(platform).id} `, '付款')
    topPage()!.back()
    topPage()!.fire('reachBottom')
    await sees('没有更多了')
    await tap('删除记录')
    await answer('confirm')
    await sees('还没有订单哦')
  })

  test('what is left of a payment can still be asked for, but not once a service was used', async () => {
    const platform = await openRefund(5023, '仅退款', wholeOnly())
    await sees('退款金额:￥135.90')
    await pick('退款原因', '不想要了')
    await tap('提交申请')
    expect(newest(platform)).toMatchObject({ orderId: 5023, refundMoney: '135.90' })

    const order = platform.rows(orders).find(({ id }) => id === 5005)!
    const [goods] = order.deliverList!
    const [first, second] = goods!.extendDTOList
    // The one delivery is divided in two: the first line stays as goods, the second becomes a
    // service in state 4. That service alone is enough to close the way to a refund.
    const service = { ...goods!, id: 1, productForm: 2, state: 4, extendDTOList: [second!] }
    order.deliverList = [{ ...goods!, extendDTOList: [first!] }, service]
    navigateTo('/mine/orderDet/orderDet?id=5005')
    await tap('申请售后')
    expect(dialog()?.content).toBe('当前已完成，如有售后问题，请咨询客服')
  })

  test('goods on their way are better refused at the door', async () => {
    await openApp({ route: '/mine/order/order', user: 1001, platform: wholeOnly() })
    navigateTo('/mine/refund/refundType/refundType?id=5004')
    await tap('仅退款')
    await answer('cancel')
    // Declining the question keeps the customer on the page where the kind is chosen; confirming
    // it leads on to the form.
    expect(route()).toBe('mine/refund/refundType/refundType')
    await tap('仅退款')
    await answer('confirm')
    await sees('退款金额:￥268.00')
  })
})

/**
 * The overrides are spread twice, into the line and into the request, so a case can change either
 * level by naming the field. A jsonStr among them replaces the whole list of lines.
 */
const asked = (more: object) => ({
  orderId: 5023,
  refundType: 1,
  refundReason: 1,
  refundMoney: '58.00',
  jsonStr: JSON.stringify([
    { refundProductList: [{ orderProductId: 50230, refundQuantity: 1, ...more }] },
  ]),
  ...more,
})

// In the piece-by-piece case three lines of 1 make 3 pieces, and 3 × 58.00 = 174.00 matches the
// amount. Each line alone is allowed, so only their sum can reveal the excess.
test.each<[string, object, string]>([
  ['an order of somebody else', { orderId: 5013 }, '订单不存在'],
  ['an unpaid order', { orderId: 5001 }, '该订单不能申请售后'],
  ['more money than the goods cost', { refundMoney: 500 }, '退款金额有变动，请返回后重新申请'],
  ['more pieces than were bought', { refundQuantity: 3 }, '非常的抱歉，不能超过可退数量'],
  [
    'a line that it names piece by piece',
    {
      refundMoney: '174.00',
      jsonStr: JSON.stringify([
        {
          refundProductList: [1, 1, 1].map((refundQuantity) => ({
            orderProductId: 50230,
            refundQuantity,
          })),
        },
      ]),
    },
    '非常的抱歉，不能超过可退数量',
  ],
  ['a part of a piece', { refundQuantity: 0.5 }, '非常的抱歉，不能超过可退数量'],
  ['pieces of another order', { orderProductId: 50050 }, '非常的抱歉，不能超过可退数量'],
])('a request about %s is refused', async (_, more, refusal) => {
  await openApp({ user: 1001 })
  expect((await postRequest('/api/orderRefund/save', asked(more))).ok).toBe(false)
  expect(toast()).toBe(refusal)
})

test('a customer moves his own requests only, and only by the steps that are open', async () => {
  const platform = await openApp({ user: 1003 })
  const update = (more: object) => putRequest('/api/orderRefund/update', { ...more })
  const others = await update({ id: 5903, refundMethod: 1 })
  // The additional RefundState tries to set the state directly; the comparison below shows that it
  // moved nothing.
  const notYet = await update({ id: 5911, refundMethod: 2, RefundState: 43 })
  const failed = await getRequest('/api/orderRefund/cancel', { refundId: 5908 })
  expect([others.ok, notYet.ok, failed.ok]).toEqual([false, false, false])
  const states = platform.rows(afterSales).map(({ id, refundState }) => [id, refundState])
  // A fresh platform supplies the starting states, so the check covers all requests and not just
  // the three that were tried.
  expect(states).toEqual(
    createPlatform()
      .rows(afterSales)
      .map(({ id, refundState }) => [id, refundState]),
  )
})
