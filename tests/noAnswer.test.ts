import { expect, test } from 'vitest'
import { reLaunch, topPage } from '@/kit/pages'
import { connect, cutOff, openApp, seen, sees, settled, tap, toast, type } from './support/app'

/** What a tap has sent and gets no answer for, the user hears of; what a page reads stays silent. */
const TOLD = '网络不给力，请稍后重试'

test('a code that could not be asked for says so, and can be asked for again', async () => {
  const platform = await openApp({ route: '/login/applogin/index' })
  cutOff('/api/sms/login')
  await type('请输入手机号码', '13800000001')
  await tap('获取验证码')
  expect(toast()).toBe(TOLD)
  connect(platform)
  await tap('获取验证码')
  expect(toast()).toBe('验证码获取成功')
})

test('a sheet that has closed says that nothing came of it; the page itself stays silent', async () => {
  await openApp({ route: '/product/detail/detail?id=2001', user: 1001 })
  await tap('立即购买')
  cutOff()
  topPage()!.fire('show')
  await settled()
  expect(toast()).toBe('')
  await tap('加入购物车', 1)
  expect(toast()).toBe(TOLD)
})

test('what has words of its own keeps them', async () => {
  await openApp({
    route: '/product/subOrder/subOrder?ids=6001&merchantId=12&orderType=1',
    user: 1001,
  })
  cutOff()
  await tap(/提交订单/)
  expect(toast()).toBe('网络不给力，订单还没有提交，请重试')
})

test.each([
  ['topic/content/content?id=301', '/api/content/detail', '文章没有打开', '查看全文'],
  ['topic/contentCode/contentCode?code=jjzn', '/api/category/detail', '没有加载出来', '进件'],
  ['merchant/occupation/industry/industry', '/manage/company/industry', '没有加载出来', '确定'],
  ['merchant/nearbyDetails/nearbyDetails?id=12', '/api/merchant/detail', '没有打开', '店铺地址'],
  ['product/supplier/supplier?id=31', '/api/supplier/detail', '供应商没有打开', '资质类型'],
  ['mine/deliverExtend/deliverExtend?orderId=5021', '/api/order/deliverExtend', '包裹没', '分单1'],
  ['mine/orderDet/orderDet?id=5021', '/api/order/deliverExtend', '快递没', '查看快递'],
  ['pages/index/index', '/api/content/list', '部分内容没有加载出来', '政务'],
])('%s asks again for %s', async (route, path, says, shows) => {
  const platform = await openApp({ route: '/mine/feedback/feedback', user: 1001 })
  cutOff(path)
  reLaunch(`/${route}`)
  await sees(says)
  // Every page has its bar from the start.
  expect(document.querySelectorAll('.page-frame:not(.covered) header').length).toBeGreaterThan(0)
  connect(platform)
  await tap('重试')
  await sees(shows)
  expect(seen()).not.toContain(says)
})

test('a coupon that could not be given away says so', async () => {
  await openApp({ route: '/mine/coupons/coupons', user: 1001 })
  await tap('转赠')
  cutOff()
  await tap('赠送')
  expect(toast()).toBe(TOLD)
})
