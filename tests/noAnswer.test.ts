/*
 * Checks what pages do when the server is silent, refuses, or answers with nothing. Taps that fail
 * have to tell the user, while background reading stays quiet or offers 重试. Many tests start on
 * the feedback page, take answers away and then go to the page in question with reLaunch, so the
 * app itself has started before anything is missing. Giving answers back, through connect or by
 * emptying platform.faults, shows that a page recovers.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { reLaunch, topPage } from '@/kit/pages'
import {
  connect,
  cutOff,
  fault,
  openApp,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
  toasts,
  type,
} from './support/app'

/** What a tap has sent and gets no answer for, the user hears of; what a page reads stays silent. */
const TOLD = '网络不给力，请稍后重试'

test('a code that could not be asked for says so, and can be asked for again', async () => {
  const platform = await openApp({ route: '/login/applogin/index' })
  // Cut after the page has opened, so the tap is what fails and not the loading.
  cutOff('/api/sms/login')
  await type('请输入手机号码', '13800000001')
  await tap('获取验证码')
  expect(toast()).toBe(TOLD)
  connect(platform)
  await tap('获取验证码')
  // The failed attempt must not start any waiting time that would hold back this second tap.
  expect(toast()).toBe('验证码获取成功')
})

test('a sheet that has closed says that nothing came of it; the page itself stays silent', async () => {
  await openApp({ route: '/product/detail/detail?id=2001', user: 1001 })
  await tap('立即购买')
  cutOff()
  // Showing the page again makes it read without a connection. Nobody asked for that, so the toast
  // has to stay empty.
  topPage()!.fire('show')
  await settled()
  expect(toast()).toBe('')
  // The second argument picks among several matches counted from 0, so this is the second button
  // of that name.
  await tap('加入购物车', 1)
  expect(toast()).toBe(TOLD)
})

test('what has words of its own keeps them', async () => {
  await openApp({
    route: '/product/subOrder/subOrder?ids=6001&merchantId=12&orderType=1',
    user: 1001,
  })
  // The order page has loaded completely by now; what gets lost is the order itself, and its
  // message says more than the general TOLD.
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
  ['product/coupon/coupon', '/api/coupon/list', '优惠券没有加载出来', '供应商券'],
])('%s asks again for %s', async (route, path, says, shows) => {
  // Starting on another page keeps the fault away from the start of the app and lets it hit the
  // page that reLaunch opens.
  const platform = await openApp({ route: '/mine/feedback/feedback', user: 1001 })
  cutOff(path)
  reLaunch(`/${route}`)
  await sees(says)
  // Every page has its bar from the start.
  expect(document.querySelectorAll('.page-frame:not(.covered) header').length).toBeGreaterThan(0)
  connect(platform)
  await tap('重试')
  await sees(shows)
  // The message has to go once the content is there; a page showing both would leave the user in
  // doubt.
  expect(seen()).not.toContain(says)
})

test.each([
  [1004, 'promote/withdrawal/index/index', '/api/rrLogs/profit', /^提现$/],
  [
    1001,
    'product/subOrder/subOrder?ids=6001&merchantId=12',
    '/api/address/get/default',
    /提交订单/,
  ],
  [1001, 'product/subOrder/subOrder?ids=6001&merchantId=12', '/api/merchant/detail', /提交订单/],
])('for %i on %s the network is not to blame for what %s refuses', async (...row) => {
  const [user, route, path, button] = row
  const platform = createPlatform()
  // A refusal with 403 is an answer, so its own message must reach the user in place of the one
  // about the network.
  fault(platform, { path, kind: 'fail', status: 403, message: '暂不开放' })
  await openApp({ platform, route: `/${route}`, user })
  // Messages from loading are dropped, so that what is read below stems from the tap.
  toasts.length = 0
  // The same text can stand several times on the page. Counting from 0, length - 1 is the last
  // match: with 2 matches, index 1.
  await tap(button, screen().queryAllByText(button).length - 1)
  await expect.poll(toast).toBe('暂不开放')
})

test('a coupon that could not be given away says so', async () => {
  await openApp({ route: '/mine/coupons/coupons', user: 1001 })
  await tap('转赠')
  cutOff()
  await tap('赠送')
  expect(toast()).toBe(TOLD)
})

/** Whatever is read holds nothing, only who somebody is and what he may do is known. */
function answerNothing(platform: Platform, data: unknown) {
  // Picks the reading routes by their names, such as "GET /api/user/my". Names that end in
  // merchant or permission, in upper or lower case, are left out, because who somebody is has to
  // stay known.
  const paths = platform.servedNames.filter((name) =>
    /^GET (?!.*(merchant|permission)$)/i.test(name),
  )
  // Faults of the round before are removed first; otherwise the null of the first round would
  // still be in the list beside the [] of the second.
  platform.faults.length = 0
  // The name starts with "GET ", four characters, and a fault wants the bare path, hence slice(4).
  for (const name of paths) fault(platform, { path: name.slice(4), kind: 'answer', data })
}

test.each([
  ['pages/index/index', '进入Morvane商城'],
  ['pages/shop/index', '暂无内容'],
  ['pages/product/index', '暂无商品'],
  ['pages/user/user', '我的订单'],
  ['pages/service/index', '暂无商品'],
  ['pages/course/index', '养生学堂暂无内容'],
  ['pages/interactive/index', '暂无动态发布'],
  ['pages/empowerment/index', '贡献流量'],
  ['product/index/index', '暂无内容'],
  ['course/index/index', '暂无内容'],
  ['merchant/index', '您还没有门店'],
  ['merchant/expressList/index', '没有要发货的商品'],
  ['match/form/index', '没有找到相关内容'],
])('%s is never blank where the server has nothing', async (route, text) => {
  const platform = await openApp({ route: '/mine/feedback/feedback', user: 1005 })
  // Nothing can arrive as null or as an empty list, and a page that handles one may still break on
  // the other.
  for (const data of [null, []]) {
    answerNothing(platform, data)
    reLaunch(`/${route}`)
    await sees(text)
  }
})

test.each([
  [1003, 'order/packagePriceList/index', 'title', '明前龙井礼盒'],
  [1002, 'merchant/show?id=5009', 'extendDTOList', '去发货'],
  [1003, 'product/mergeDetail/detail?id=3001', 'productSku', '套餐内容'],
  [1001, 'activity/group/detail/detail?acid=7300&id=2103', 'groupMainP', '人正在组团'],
  [1002, 'business/settlement/index', 'createDate', '已结算'],
  [1002, 'business/index/index', 'label', '销售简报'],
  [1002, 'promote/performance/index/index', 'moneyList', '数据统计'],
  [1002, 'pages/user/user', 'census', '商家中心'],
  [1001, 'serviceProject/orderList/orderList', 'serviceName', 'x1'],
])('for %i %s shows the rest where %s is null', async (user, route, field, text) => {
  const platform = await openApp({ route: '/mine/feedback/feedback', user })
  // Replaces one field by null wherever the platform writes it out, and passes the other values on
  // as they are, so the rest of the answer stays real.
  platform.writes = (name, value) => (name === field ? null : value)
  reLaunch(`/${route}`)
  await sees(text)
  // A missing value that slips into a text or a sum would show up as one of these two words.
  expect(seen()).not.toMatch(/undefined|NaN/)
})

test('a business that gives somebody no rights still lets him open its pages', async () => {
  const platform = createPlatform()
  // Both paths answer successfully with null, which is not a refusal; code that reads rights from
  // the answer has to cope with having no object.
  for (const path of ['/manage/v3/app/permission', '/manage/v3/app/authPermission'])
    fault(platform, { path, kind: 'answer', data: null })
  await openApp({ platform, route: '/team/index/index', user: 1004 })
  await sees('企业通讯录')
})

test('a learning hub without an answer can be asked again', async () => {
  const platform = await openApp({ route: '/mine/feedback/feedback' })
  // Cut without a path, so nothing the hub asks for gets through, and it has to say so as a whole.
  cutOff()
  reLaunch('/pages/course/index')
  await sees('养生学堂没有加载出来')
  connect(platform)
  await tap('重试')
  await sees('视频课程')
})

/**
 * A row names the page, the path it lacks and the text that depends on it. Without a user it runs
 * as 1001, without a kind the request gets lost; 'fail' stands for a server that answers with an
 * error.
 */
type Lacking = [route: string, path: string, text: string, user?: number, kind?: 'fail' | 'lost']
test.each<Lacking>([
  ['pages/user/user', '/api/integral/config', '签到'],
  ['pages/user/user', '/api/user/my', '签到'],
  ['pages/user/user', '/api/levelStrategy/userLevelList', '会员'],
  ['pages/shop/index', '/api/coupon/list', '更优惠'],
  ['pages/shop/index', '/api/merchant/getIsdefault', '本周热卖'],
  ['pages/shop/index', '/api/v3/professional/list', '专家坐诊'],
  ['mine/vip/vip', '/api/config', 'VIP￥'],
  ['product/subOrder/subOrder?ids=6001&merchantId=12', '/api/address/get/default', '文三路'],
  ['product/subOrder/subOrder?ids=6001&merchantId=12', '/api/purchase/list', '配送方式'],
  ['product/detail/detail?id=2001', '/api/config', '48小时发货'],
  ['mine/refund/applyRefund/applyRefund?id=5023&isrefund=1', '/api/config', '选择售后商品'],
  ['product/detail/detail?id=2001', '/api/coupon/listV2', '领券'],
  ['product/detail/detail?id=2001', '/api/content/list', '七天无理由退货'],
  ['merchant/nearbyDetails/nearbyDetails?id=12', '/api/merchant/detail', '店铺地址'],
  ['match/form/index?matchId=8102', '/api/match/detail', '手机号'],
  ['product/shop/index?id=15', '/api/activity/listNew', '限时秒杀'],
  ['product/coupon/coupon', '/api/coupon/list', '新人见面礼'],
  // A server that gives up says so, and is asked again all the same.
  ['product/coupon/coupon', '/api/coupon/list', '新人见面礼', 1001, 'fail'],
  ['pages/service/index', '/api/coupon/list', '新人见面礼', 1001, 'fail'],
  ['merchant/merchantDetail/index?id=12', '/api/v3/sysUser/getDoctorV2', '专家团队'],
  ['merchant/index', '/api/merchant/detail', '编号：11', 1002],
  ['merchant/index', '/api/order/merchant/list', '确认发货', 1002],
  ['businessProduct/addProduct/addProduct?type=1', '/manage/v3/freight/list', '包邮', 1002],
])(
  'what %s lacks without %s comes by itself',
  async (route, path, text, user = 1001, kind = 'lost') => {
    const platform = createPlatform()
    fault(platform, { path, kind })
    await openApp({ route: `/${route}`, user, platform })
    await settled()
    // The text must be absent after everything has settled, which proves that it hangs on this
    // path and that its later appearance is a real recovery.
    expect(seen()).not.toContain(text)
    platform.faults.length = 0
    // Browsers fire this event when the network returns. No tap follows, so the page has to ask
    // again of its own accord.
    dispatchEvent(new Event('online'))
    await sees(text)
  },
)
