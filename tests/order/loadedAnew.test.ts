/*
 * Orders on several pages, loads the app anew while a payment is still open, and checks that the
 * buyer can finish without a second row appearing in that page's table. Setup builds a fresh
 * platform for each test, fills it with a cart row and opens the app as one buyer. The first table
 * of cases leaves the cashier unpaid, takes the payment up again and pays; the second pays
 * directly on the platform and expects the page to tell the result. Both count the rows once the
 * payment stands open and compare that number at the end.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import type { Table } from '@server/table'
import { registrations } from '@server/tables/clinic/registrations'
import { dayAhead } from '@server/tables/clinic/roster'
import { enlists } from '@server/tables/course/contests'
import { counterBills } from '@server/tables/loyalty/counter'
import { levelOrders, strategies } from '@server/tables/member/strategies'
import { orders } from '@server/tables/order/orders'
import { pay, payments } from '@server/tables/order/payments'
import { purchases, type KeptPurchase } from '@server/tables/order/purchases'
import { stores } from '@server/tables/store/stores'
import { expectOutcome } from '@/kit/messaging'
import { navigateTo } from '@/kit/pages'
import { keepStore } from '@/utils/merchant'
import { setStorage } from '@/utils/request'
import { loadAnew, openApp, route, sees, settled, tap } from '../support/app'
import { leaveCashier } from '../support/cashier'

const BUYER = 1001
/**
 * Worked out from a platform of its own, because the case tables below are built while the module
 * loads, before `beforeEach` has assigned `platform`.
 */
const tomorrow = dayAhead(createPlatform(), 1)
const CASHIER = 'pages/web-view/web-view'

/** The button waits three seconds between two orders; nobody does here. */
let clock = 0
let platform: Platform
beforeEach(async () => {
  // Each reading lies 5000 ms after the one before, so two taps in a row are further apart than
  // the three seconds that the button asks for.
  vi.spyOn(performance, 'now').mockImplementation(() => (clock += 5000))
  platform = createPlatform()
  const bought = { id: 900, uid: BUYER, productId: 2002, skuId: 200200, quantity: 1 }
  const row = { ...bought, merchantId: 11, purchaseType: 1, addType: 1, isDirect: true }
  platform.rows(purchases).push(row as KeptPurchase)
  // What costs nothing at first is left out.
  platform.rows(strategies).shift()
  keepStore(platform.rows(stores).find(({ id }) => id === 15)!)
  await openApp({ route: '/pages/user/user', user: BUYER, platform })
  setStorage('mergeProduct', { id: 30050 })
})

/**
 * The answer to the subscription prompt is set before navigating, so that it is in place by the
 * time a step brings the prompt up.
 */
async function open(page: string, query?: Record<string, unknown>) {
  expectOutcome('subscription', 'refused')
  navigateTo(page, query)
  await settled()
}

test.each<{
  page: string
  query?: Record<string, unknown>
  order: (string | RegExp)[]
  table: Table<any>
  /** What takes the payment when the buyer has come back without it. */
  again: RegExp
  /**
   * Written without a leading slash, since it is compared with what `route()` returns.
   */
  end: string
}>([
  {
    page: '/product/subOrder/subOrder',
    query: { ids: 900, orderType: 1, merchantId: 11 },
    order: ['余额', /^账户余额/, '确定', '提交订单'],
    table: orders,
    again: /^立即付款$/,
    end: 'product/pay/pay',
  },
  {
    page: '/product/subMerge/subOrder',
    query: { id: 3005, mergeQuantity: 1 },
    order: ['提交订单'],
    table: orders,
    again: /^立即付款$/,
    end: 'product/pay/pay',
  },
  {
    page: '/open/index/index',
    order: ['金叶会员', /^￥128|季卡/, /开通前请确认/, '立即开通'],
    table: levelOrders,
    again: /^立即开通$/,
    end: 'pages/user/user',
  },
  {
    page: '/topic/card/index',
    order: [/领取会员$/],
    table: levelOrders,
    again: /领取会员$/,
    end: 'product/pay/pay',
  },
  {
    page: '/topic/payment/payment',
    query: { scene: 'id=71' },
    order: ['马上付款'],
    table: counterBills,
    again: /^马上付款$/,
    end: 'payment/success/success',
  },
])(
  'on $page one order is made and paid, though the phone loads the app anew under its cashier',
  async ({ page, query, order, table, again, end }) => {
    await open(page, query)
    for (const step of order) await tap(step)
    await vi.waitFor(() => expect(route()).toBe(CASHIER))
    // The order exists by now, so this count includes it. Counting before the steps would make the
    // last expectation fail by one.
    const count = platform.rows(table).length
    await loadAnew()
    await leaveCashier(platform, 'leave')
    // The consent given before the reload does not carry over on this page, so it is tapped again
    // before the button.
    if (page.startsWith('/open')) await tap(/开通前请确认/)
    await tap(again)
    await vi.waitFor(() => expect(route()).toBe(CASHIER))
    await loadAnew()
    await leaveCashier(platform, 'pay')
    await vi.waitFor(() => expect(route()).toBe(end))
    expect(platform.rows(table)).toHaveLength(count)
  },
)

test.each<{
  page: string
  query: Record<string, unknown>
  order: (string | RegExp)[]
  table: Table<any>
  told: string
}>([
  {
    page: '/outpatient/appointment/index',
    query: { doctorId: 2601, departmentId: 3011 },
    order: [tomorrow, /^14:00-15:00/, /^预约（余/, '立即预约'],
    table: registrations,
    told: '待就诊',
  },
  {
    page: '/match/sign/sign',
    query: { id: 8106, priceId: 81061 },
    order: ['提交报名'],
    table: enlists,
    told: '报名成功',
  },
])(
  'whoever has paid by phone what $page offers reads so, though the phone has loaded the app anew',
  async ({ page, query, order, table, told }) => {
    await open(page, query)
    for (const step of order) await tap(step)
    // These pages are followed by the state of the newest payment and not by a route. `pay` then
    // settles that payment on the platform while the app has not heard of it, and the reload comes
    // after.
    await vi.waitFor(() => expect(platform.rows(payments).at(-1)?.state).toBe('open'))
    const count = platform.rows(table).length
    pay(platform, platform.rows(payments).at(-1)!)
    await loadAnew()
    await sees(told)
    expect(platform.rows(table)).toHaveLength(count)
  },
)
