/*
 * Runs `usePayment` in a bare Vue app, tied to an open page, and ends its payments at the cashier.
 * `make` hands out 5001 and then 5999; giving up the first calls `letGo`, which frees the form, so
 * the next submit makes a new order and only that one is reported as paid.
 */
import { createApp } from 'vue'
import { expect, test, vi } from 'vitest'
import { orders } from '@server/tables/order/orders'
import { usePayment } from '@/composables/order/payment'
import { pageKey } from '@/kit/page'
import { topPage } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import { openApp, settled } from '../support/app'
import { leaveCashier } from '../support/cashier'

test('a buyer who is let go orders anew, and hears of money that came after all', async () => {
  const platform = await openApp({ route: '/mine/address/address', user: 1001 })
  const table = platform.rows(orders)
  table.push({ ...table.find(({ id }) => id === 5001)!, id: 5999 })
  let clock = 0
  // Each reading moves the clock on by five seconds, so limits measured with it run out without
  // real waiting.
  vi.spyOn(performance, 'now').mockImplementation(() => (clock += 5000))
  const unpaidOrders = [5001, 5999]
  const paid = vi.fn<(id: Loose) => void>()
  let order!: ReturnType<typeof usePayment>
  const setup = () => {
    order = usePayment({
      make: async () => ({ ok: true, data: unpaidOrders.shift()! }),
      paid,
      unpaid: () => order.letGo(),
    })
    return () => null
  }
  createApp({ setup }).provide(pageKey, topPage()!).mount(document.createElement('div'))

  order.submit()
  expect(order.isFixed.value).toBe(true)
  await leaveCashier(platform, 'leave')
  expect([order.isFixed.value, paid.mock.calls]).toEqual([false, []])

  order.submit()
  await settled()
  expect([unpaidOrders, order.orderId.value]).toEqual([[], 5999])
  await leaveCashier(platform, 'pay')
  expect(paid).toHaveBeenCalledExactlyOnceWith(5999)
})
