/*
 * Follows a payment from the pay page to the cashier and on to the page that comes after it. The
 * server gets a small order table of its own, in which order 1 owes nothing and order 2 still has
 * to be paid. The tests vary the query, the buyer's choice at the cashier and the faults of the
 * server, and then read where the app has gone.
 */
import { expect, test, vi } from 'vitest'
import { table } from '@server/table'
import { payable, payments } from '@server/tables/order/payments'
import { navigateBack, navigateTo, topPage } from '@/kit/pages'
import { readWebAddress } from '@/kit/webAddress'
import { fault, loadAnew, openApp, route, routes, sees, settled, tap } from '../support/app'
import { leaveCashier } from '../support/cashier'

/** Orders of a web module: the first costs nothing any more. */
const orders = table('moduleOrders', () => [
  { id: 1, due: 0 },
  { id: 2, due: 30_00 },
])
// Paying sets due to 0, and due is also what the server charges, so a paid order is afterwards
// like order 1.
payable('order', 'module order', {
  find: ({ rows }, id) => rows(orders).find((order) => order.id === id),
  mayPay: () => true,
  title: () => '春茶礼盒',
  due: ({ due }) => due,
  paid: (_platform, order) => void (order.due = 0),
})

const PAY = 'pages/webPay/webPay'
const HOST = 'pages/webView/webView'

async function openPayment(query: Record<string, unknown>) {
  const platform = await openApp({ user: 1001 })
  navigateTo(`/${PAY}`, query)
  await settled()
  return platform
}
/** What the server is asked every second has been asked often enough. */
async function untilAsked(step: () => unknown) {
  // Just the intervals are faked. Promises and timeouts keep running, so settled can still wait
  // for real answers between the seconds.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  await step()
  // Each second is followed by settled, so that one answer is dealt with before the clock moves
  // on.
  for (let second = 0; second < 7; second++) {
    vi.advanceTimersByTime(1000)
    await settled()
  }
  vi.useRealTimers()
}
/** The path of the module that follows the payment. */
const result = () => readWebAddress(topPage()?.query.url).split('/outside/module')[1]

// Order 1 owes nothing, so the pay page goes straight on without a cashier. What follows depends
// on the query: a group activity leads to its own page with the ids handed on.
test.each([
  [{}, '/product/pay/pay?isSuccess=true'],
  [{ isRx: 'false', orderType: 4 }, '/product/pay/pay?isSuccess=true&orderId=1&isRx=1'],
  [
    { orderType: 4, activityId: 7, aprId: 8, merchantId: 11 },
    '/activity/group/ptDetail/ptDetail?acid=7&id=8&merchantId=11',
  ],
])('an order with %o that is paid leads to %s', async (query, path) => {
  await openPayment({ orderId: 1, ...query })
  await vi.waitFor(() => expect(routes()).toEqual(['pages/index/index', HOST]))
  expect(result()).toBe(path)
})

test('a paid share of a group-buy leads back, a paid membership home', async () => {
  await openPayment({ orderId: 1, orderType: 4, pay: 1 })
  await vi.waitFor(() => expect(routes()).toEqual(['pages/index/index']))
  navigateTo('/mine/address/address')
  navigateTo(`/${PAY}`, { orderId: 1, payType: 'vip' })
  await vi.waitFor(() => expect(routes()).toEqual(['pages/index/index']))
})

test('whoever comes back from the cashier goes on when he has paid, else he can try again', async () => {
  const platform = await openPayment({ orderId: 2 })
  await vi.waitFor(() => expect(route()).toBe('pages/web-view/web-view'))
  await untilAsked(() => navigateBack())
  await sees('支付未完成')
  await tap('重新支付')
  await vi.waitFor(() => expect(route()).toBe('pages/web-view/web-view'))

  // Pays as the cashier's form would, by posting to its address with the step pay, while the app
  // itself hears nothing. After the reload it has to learn of the payment by asking.
  const address = new URL(topPage()!.query.url!)
  const body = new URLSearchParams([...address.searchParams, ['step', 'pay']])
  await platform.fetch(new Request(address.origin + address.pathname, { method: 'POST', body }))
  expect(platform.rows(payments).at(-1)?.state).toBe('paid')
  await loadAnew()
  navigateBack()
  await vi.waitFor(() => expect(route()).toBe(HOST), 3000)
})

test.each([
  ['pay', HOST],
  ['leave', PAY],
] as const)(
  'while nobody can say whether it is paid, the page doesn’t either (%s)',
  async (step, next) => {
    const platform = await openPayment({ orderId: 2 })
    // No number of times is given, so the check keeps failing until the list of faults is emptied
    // below. Till then the page may claim neither success nor failure.
    fault(platform, { path: '/api/order/check', kind: 'fail' })
    await leaveCashier(platform, step)
    await sees('支付结果确认中')
    platform.faults.length = 0
    await untilAsked(() => tap('查询支付结果'))
    expect(route()).toBe(next)
    if (next === PAY) await sees('支付未完成')
  },
)

test.each([
  [`/${PAY}`, '/api/order/weixin/pay', HOST],
  ['/payment/wxPay/index', '/api/order/v2/weixin/pay', 'payment/wxPaySuccess/index'],
])(
  'on %s a payment whose answer was lost is asked about, not begun again',
  async (page, path, next) => {
    const platform = await openApp({ user: 1001 })
    // The server has handled the request, but its answer is lost. Order 1 owes nothing, so asking
    // about it is enough to go on, and the payment path is called just once.
    fault(platform, { path, kind: 'lost', times: 1 })
    navigateTo(page, { orderId: 1, payMoney: '30.00' })
    await tap('重新支付')
    await vi.waitFor(() => expect(route()).toBe(next))
    expect(platform.calls.filter((call) => call.path === path)).toHaveLength(1)
  },
)
