/*
 * Checks that an answer is shown only for the question it belongs to, and that a value nobody
 * could get reads "-" and not 0. The first test works on the two composables directly, the others
 * on whole pages. Faults or a cut connection take answers away; tests that go on to recover give
 * them back and tap 重试. Where a test looks for something to vanish, it first waits until it was
 * there, since absence alone would prove little.
 */
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import { createPlatform } from '@server/index'
import { usePagedList } from '@/composables/pagedList'
import { useRecord } from '@/composables/record'
import { pageKey } from '@/kit/page'
import { newPage, topPage } from '@/kit/pages'
import {
  beAtNoonInJune,
  connect,
  cutOff,
  fault,
  openApp,
  seen,
  sees,
  signIn,
  tap,
  type,
} from './support/app'

test('another question drops the former answer, the same one keeps it', async () => {
  const platform = createPlatform()
  connect(platform)
  signIn(platform, 1004)
  const app = createApp({})
  // No page is opened here, so the composables get a bare one through provide; runWithContext lets
  // them inject it outside a component.
  app.provide(pageKey, newPage({ route: 'drawn', title: '' }))
  let timeType = -30
  // The query is a function, so each load reads timeType anew and can tell whether the question
  // has changed.
  const query = () => ({ timeType })
  const [total, rows] = app.runWithContext(() => [
    useRecord('/api/distribution/incomeCountMoney', query),
    usePagedList('/api/distribution/incomeV2', query),
  ])
  const ask = () => Promise.all([total.load(), rows.reload()])
  await ask()
  // Kept for comparison: the repeated question below fails without a connection and must leave
  // exactly this standing.
  const known = [total.value, rows.rows.length]
  expect(known).toEqual([expect.anything(), expect.any(Number)])
  cutOff()
  await ask()
  expect([total.value, rows.rows.length]).toEqual(known)
  // From -30 to 0 it is another question. The failed answer now leaves undefined and an empty
  // list, as the old figures would pass for those of the new period.
  timeType = 0
  await ask()
  expect([total.value, total.hasFailed, rows.rows, rows.hasFailed]).toEqual([
    undefined,
    true,
    [],
    true,
  ])
})

test('a search that could not be had counts nobody, not 0', async () => {
  beAtNoonInJune()
  await openApp({ route: '/member/today/today', user: 1005 })
  // The pattern demands a number above 0, so the list is known to have loaded before its path is
  // cut.
  await sees(/全部用户[1-9]\d*人/)
  // Just this one path fails, so the rest of the page goes on working while the search gets no
  // answer.
  cutOff('/manage/index/userList')
  await type('搜索用户昵称、姓名或手机号', '林')
  await sees('全部用户-人')
  await sees('重试')
  expect(seen()).not.toContain('全部用户0人')
})

test.each([
  ['/pages/user/user', '/api/user/my', 1003, /-余额-优惠券-积分-收藏-足迹/],
  ['/pages/user/user', '/manage/v3/morvane/deliver/census', 1002, /-全部订单-待发货/],
  ['/pages/shop/index', '/api/v3/secondary/card/count', 1003, /-服务次卡3优惠券/],
  ['/pages/empowerment/index', '/none', 1001, /-贡献流量-分享锁客/],
  ['/promote/withdrawal/index/index', '/api/rrLogs/profit', 1004, /可提现金额 -/],
  ['/promote/withdrawal/income/income', '/api/rrLogs/profit', 1004, /-总收益-已提现-待结算/],
  ['/merchant/index', '/api/order/statistics', 1002, /-今日订单\/昨日订单.*-本周营业额/],
  ['/integralshop/index/index', '/api/integral/totalIntegral', 1003, /-积分余额/],
  ['/integralshop/task/index', '/api/integral/totalIntegral', 1003, /我的积分- 重试/],
])('%s says of nothing that could not be had that it is 0', async (route, path, user, reads) => {
  const platform = createPlatform()
  // The fault is set before the page opens, so there is no earlier answer that could fill the gap.
  fault(platform, { path, kind: 'fail' })
  await openApp({ route, user, platform })
  await sees(reads)
})

test('levels that could not be had promise nothing, not even that there is nothing', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/api/levelStrategy/userLevelList', kind: 'fail' })
  await openApp({ route: '/mine/vip/vip', user: 1001, platform })
  await sees('重试')
  // Neither a benefit nor an empty list of benefits may appear, since an empty list would also be
  // a statement about the levels.
  expect(seen()).not.toContain('会员权益')
})

test('the income of a period that could not be had reads "-", and can be asked for again', async () => {
  const route = '/promote/settleDetail/settleDetail?timeIndex=4'
  const platform = await openApp({ route, user: 1004 })
  await sees(/总计 ￥\d/)
  // Both the total and the list are cut, as either of them could leave an amount of the former
  // period on the screen.
  cutOff('/api/distribution/incomeCountMoney', '/api/distribution/incomeV2')
  await tap('近30天')
  await tap('今天')
  await sees(/总计 -\s*重试/)
  // With 总计 -, no amount in figures may remain anywhere, neither in the sum nor in a row below it.
  expect(seen()).not.toMatch(/￥\d/)
  // Reconnecting brings nothing back by itself in this test; the tap on 重试 asks for the period now
  // chosen.
  connect(platform)
  await tap('重试')
  await sees(/总计 ￥\d/)
})

test.each([
  ['/promote/team/team', 1004, '/api/distribution/info', '-待结算', /￥\d[\d.]*待结算/],
  ['/promote/recommend/index', 1004, '/api/v3/brand/recommend/officer/reward', '-积分', /\d积分/],
  [
    '/promote/recommend/index',
    1004,
    '/api/v3/brand/recommend/officer/config',
    '-积分',
    /\d积分.*第 \d/,
  ],
  ['/wallet/index/index', 1003, '/api/rrLogs/extendNew', '余额(元)- 重试', /余额\(元\)\d/],
  [
    '/merchant/myMerchant/index',
    1005,
    '/manage/v3/morvane/service/provider/profit',
    '收益：- 重试',
    /收益：￥\d/,
  ],
  ['/mine/coupons/coupons', 1003, '/api/v3/coupon/count', '未使用(-)', undefined],
  ['/service/secondCard/secondCard', 1003, '/api/v3/secondary/card/count', '未使用(-)', undefined],
])('%s %i: without an answer of %s it reads "-"', async (route, user, path, unknown, known) => {
  const platform = createPlatform()
  fault(platform, { path, kind: 'fail' })
  await openApp({ route, user, platform })
  await sees(unknown)
  // Rows without a last pattern end here; they check the dash and not the second attempt.
  if (!known) return
  // Emptying the list of faults lets the same platform answer again, so 重试 can succeed without
  // opening the page anew.
  platform.faults.length = 0
  await tap('重试')
  await sees(known)
})

test.each([
  [
    '/promote/recommend/index',
    1004,
    ['/api/v3/brand/recommend/officer/myRank', '/api/v3/brand/recommend/officer/rank'],
    async () => (await tap('按分享次数排名'), await tap('按成交订单排名')),
    /第 \d+ 名/,
    /-分享次数.*重试/,
  ],
  [
    '/merchant/myMerchantIncome/index',
    1005,
    ['/manage/v3/morvane/service/provider/single', '/manage/v3/morvane/service/provider/details'],
    () => topPage()!.setData({ date: '2023-01' }),
    /\d订单数量/,
    /-订单数量.*重试/,
  ],
  [
    '/member/userLogs/userLogs',
    1005,
    ['/manage/v3/application/behavior/selectAuthUserLog'],
    () => tap('按人展示'),
    /全部日志\d+条/,
    /全部日志-条.*重试/,
  ],
])(
  '%s: another question leaves nothing of the former answer',
  async (route, user, paths, ask, former, none) => {
    await openApp({ route, user })
    // The former answer has to be on the screen before the paths are cut, or the last check would
    // pass on a page that had shown nothing.
    await sees(former)
    cutOff(...paths)
    // Each row brings its own way of changing the question: tapping another ranking, setting
    // another month on the page, or switching the view.
    await ask()
    await sees(none)
    expect(seen()).not.toMatch(former)
  },
)
