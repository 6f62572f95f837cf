/*
 * Checks that an order is not placed while parts of its sum are still unknown to the buyer. Each
 * case opens an order page while the answers about wallet, freight or coupons are held back, and
 * presses the button too early. Once the answers arrive, the page must show the new lines and ask
 * for a second press. Only that press may create the order.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { balanceOf } from '@server/tables/loyalty/wallet'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { orders } from '@server/tables/order/orders'
import { purchases, type KeptPurchase } from '@server/tables/order/purchases'
import { dayAhead } from '@server/tables/clinic/roster'
import { expectOutcome } from '@/kit/messaging'
import { navigateTo } from '@/kit/pages'
import { openApp, seen, sees, settled, tap, toast } from '../support/app'

const CUSTOMER = 1001
const STAFF = 1002
const WALLET = '/api/rrLogs/extendNew'
const COUPONS = '/api/v3/coupon/use'

/** Answers of these paths stay on their way until they are let through. */
function hold(paths: string[]): () => void {
  // Wraps the fetch in place at this moment, so hold has to be called after openApp and before the
  // page under test sends its requests. A request still reaches the server at once; just its reply
  // is kept back.
  const send = globalThis.fetch
  let letThrough!: () => void
  const isOver = new Promise<void>((resolve) => (letThrough = resolve))
  vi.stubGlobal('fetch', async (address: string, options?: RequestInit) => {
    const reply = await send(address, options)
    if (paths.includes(new URL(address, 'http://localhost').pathname)) await isOver
    return reply
  })
  return letThrough
}

async function chooseHour(platform: ReturnType<typeof createPlatform>) {
  // The day is shown without its year and with a slash, so the date is cut and rewritten to match
  // the button.
  await tap(new RegExp(dayAhead(platform, 1).slice(5).replace('-', '/')))
  await tap(/^14:00-15:00/)
  await tap('马上预约')
  await tap('已经阅读并同意')
}

// In late, each path stands beside the text that its answer brings to the screen, so one entry
// serves both to hold the reply and to check its line.
test.each([
  {
    what: 'goods',
    route: '/product/subOrder/subOrder?ids=900&orderType=1&merchantId=11',
    button: '提交订单',
    late: { [WALLET]: /余额 ?-￥/, '/api/purchase/freight': '邮费' },
  },
  {
    what: 'a bundle',
    route: '/product/subMerge/subOrder?id=3005&mergeQuantity=1',
    button: '提交订单',
    late: { [WALLET]: /余额 ?-￥/ },
  },
  {
    what: 'a booked service',
    route: '/serviceProject/serviceIndex/serviceIndex?projectId=2109&skuId=210900',
    button: '确认预约',
    before: chooseHour,
    late: { [WALLET]: /余额 ?-￥/ },
  },
  {
    what: 'what staff order for themselves',
    route: '/businessProduct/subOrder/subOrder?ids=900&orderType=13&merchantId=11',
    user: STAFF,
    button: '生成付款码',
    late: { [COUPONS]: /优惠券 ?-￥/ },
  },
])('nobody pays a sum for $what that he has not read', async (each) => {
  const { route, button, late, before, user = CUSTOMER } = each
  const platform = createPlatform()
  const goods = { id: 900, uid: user, productId: 2002, skuId: 200200, quantity: 1, merchantId: 11 }
  const addType = user === STAFF ? 2 : 1
  platform.rows(purchases).push({ ...goods, purchaseType: 1, addType } as KeptPurchase)
  platform.rows(takenCoupons).push({ id: 990, uid: STAFF, couponId: 1801, takenAt: '' })
  expectOutcome('subscription', 'accepted')
  const held = balanceOf(platform, user)
  const count = platform.rows(orders).length

  // Starts on another page so that the app is already running when the replies are held; the order
  // page is opened only after that.
  await openApp({ route: '/pages/user/user', user, platform })
  const letThrough = hold(Object.keys(late))
  navigateTo(route)
  await settled()
  await before?.(platform)
  for (const line of Object.values(late)) expect(seen()).not.toMatch(line)
  await tap(button)
  letThrough()
  await vi.waitFor(() => expect(toast()).toBe('金额有变化，请确认后再提交'))
  for (const line of Object.values(late)) await sees(line)
  // The early press has cost nothing: neither the number of orders nor the wallet has changed. The
  // second press then adds exactly one order.
  expect([platform.rows(orders).length, balanceOf(platform, user)]).toEqual([count, held])

  await tap(button)
  await vi.waitFor(() => expect(platform.rows(orders)).toHaveLength(count + 1))
})
