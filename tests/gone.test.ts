/*
 * Checks how pages speak of records that do not exist and of requests that fail. A record that is
 * gone gets one text on the page, with no toast and no button to try again; a passing refusal does
 * offer another try. Where the page has something to show all the same, the reason comes as a
 * toast. `fault` makes one path of the platform slow or refusing.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { topPage } from '@/kit/pages'
import { fault, openApp, screen, seen, sees, settled, toasts } from './support/app'

test.each([
  ['/product/detail/detail?id=999999', '商品不存在或已下架'],
  ['/activity/seckillDetails/seckillDetails?acid=7200&id=999999', '商品不存在或已下架'],
  ['/mine/shop/shop?shopId=999999&merchantId=11', '门店不存在'],
  ['/martial/video/index?ccode=gone', '内容不存在或已下架'],
  ['/payment/wxPay/index?orderId=999999&payMoney=12.00', '订单不存在'],
  ['/pages/webPay/webPay?orderId=999999', '订单不存在'],
  ['/merchant/scanPay?scene=old', '付款码已失效，请顾客刷新后重试'],
  ['/product/subOrder/subOrder?ids=999999', '这些商品已经下单，或已不在购物车里'],
  ['/order/packageContract/index?code=999999&id=9&type=2', '合同不存在'],
  ['/activity/bargain/kjDetail/kjDetail?id=999999', '该砍价不存在'],
  ['/lottery/index/index?id=999999', '抽奖不存在'],
  ['/course/detail/index?id=999999', '课程不存在或已下架'],
  ['/match/sign/sign?id=999999', '活动不存在或已下架'],
  ['/office/team/index', '团队不存在'],
  ['/merchant/nearbyDetails/nearbyDetails?id=999999', '门店不存在'],
  ['/team/add/add?memberId=999999', '该成员已被删除'],
  ['/auth/applyPay/index', '支付渠道不存在'],
  ['/mine/orderDet/orderDet?id=999999', '订单不存在'],
  ['/merchant/show?id=999999', '订单不存在'],
  ['/office/comments/comments?commentId=999999', '评论已删除'],
])('%s says once what is gone, and offers nothing that cannot help', async (route, text) => {
  const platform = await openApp({ route, user: 1005 })
  await sees(text)
  // Toasts may come from requests that end after the text is drawn, so these are waited for first.
  await settled()
  expect(toasts).toEqual([])
  // The text is taken out first because one of them, for the expired payment code, itself contains
  // 重试.
  expect(seen().replace(text, '')).not.toMatch(/重试|重新支付/)
  expect(screen().queryByLabelText('转发')).toBeNull()
  expect(platform.unknownPaths).toEqual([])
})

test('what was refused for the moment can be asked for again', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/api/match/detail', kind: 'refuse' })
  await openApp({ platform, route: '/match/activityDetail/activityDetail?id=1', user: 1001 })
  expect(seen()).toContain('重试')
})

test('what else a page asks about a record that is gone says nothing before the page does', async () => {
  const platform = createPlatform()
  // The order's own answer is held back by 50 ms, so whatever else the page asks is answered first
  // and has its chance to speak too early.
  fault(platform, { path: '/api/order/detail', kind: 'slow', ms: 50 })
  await openApp({ platform, route: '/mine/orderDet/orderDet?id=999999', user: 1001 })
  await sees('订单不存在')
  // Three times the delay, so that a toast that comes after the page's text would be seen too.
  await new Promise((resolve) => setTimeout(resolve, 150))
  expect(toasts).toEqual([])
})

test('what the page still shows is told why it could not be read anew', async () => {
  const platform = await openApp({ route: '/mine/orderDet/orderDet?id=5021', user: 1001 })
  const message = '订单不存在'
  // Set once the page has its data, so the refusal meets the second reading, which `show` starts.
  // The order stays on the screen.
  fault(platform, { path: '/api/order/detail', kind: 'refuse', message })
  topPage()!.fire('show')
  await expect.poll(() => toasts).toEqual([message])
  expect(seen()).toContain('订单编号')
})

test('a store that gets no couriers to choose from is told why', async () => {
  const platform = createPlatform()
  const message = '系统维护中'
  fault(platform, { path: '/api/orderRefund/refundReason', kind: 'refuse', message })
  await openApp({ platform, route: '/merchant/express?id=5009', user: 1002 })
  await sees('快递公司')
  await expect.poll(() => toasts).toEqual([message])
})
