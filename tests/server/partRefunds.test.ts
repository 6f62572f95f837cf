/*
 * Refunds an order of two tins one tin at a time and checks where the money returns to: cash,
 * balance, store balance or points. twoTins buys and pays through the API, then rewrites the sums
 * on the kept order, so that each test starts from its own mix of payments. askForOne files a
 * request for the amount the page would work out; pay settles it on the platform, and only then do
 * balances move and the freight join in.
 */
import { expect, test } from 'vitest'
import type { Order } from '@/records/order'
import { yuan } from '@/rules/money'
import { openToRefund, refundAmount, refundGroups } from '@/rules/order/refund'
import { offlineBalances, offlineBalanceOf } from '@server/tables/loyalty/wallet'
import { afterSales } from '@server/tables/order/afterSales'
import type { KeptOrder } from '@server/tables/order/keptOrder'
import { orders } from '@server/tables/order/orders'
import { book, payments } from '@server/tables/order/payments'
import { end, payRefund } from '@server/steps/order/refunds'
import { accountOf } from '@server/steps/store/account'
import { play } from '../support/backstage'
import { ask } from './client'

/** Two tins of cookies for 58.00 each, sent by mail for 10.00 and paid like this. */
async function twoTins(paid: Partial<KeptOrder>) {
  const { platform, post, send, get } = ask(1001)
  platform.rows(offlineBalances).push({ uid: 1001, balance: '0.00' })
  const tins = { productId: 2301, skuId: 230100, quantity: 2, merchantId: 11 }
  const ids = await post<string>('/api/purchase/direct/buy', tins)
  const id = await post<number>('/api/order/save', { ids, mode: 2, merchantId: 11, addressId: 501 })
  await post('/api/order/weixin/pay', { id })
  book(platform, platform.rows(payments).at(-1)!)
  const order = platform.rows(orders).find((each) => each.id === id)!
  // What a test passes wins over these sums. The parts paid should add up to 126.00, less a
  // coupon, for the refunds below to come out.
  Object.assign(order, { money: '116.00', expressFee: '10.00', payMoney: '0.00' }, paid)
  const newest = () => platform.rows(afterSales).at(-1)!
  return {
    platform,
    order,
    balance: () => offlineBalanceOf(platform, 1001),
    /** Asks for one tin, as the page does. */
    async askForOne() {
      const record = await get<Order>('/api/order/detail', { id })
      const chosen = openToRefund(record.deliverList).flatMap(({ items }) => items)
      const refundMoney = yuan(refundAmount(record, chosen).money)
      const jsonStr = JSON.stringify(refundGroups(chosen))
      const asked = { orderId: id, refundType: 1, refundReason: 1, refundMoney, jsonStr }
      expect(await send('/api/orderRefund/save', asked)).toMatchObject({ msg: 'success' })
      return newest()
    },
    // The default is looked up at the time of the call, so a bare pay() settles the latest
    // request.
    pay: (request = newest()) => payRefund(platform, request),
  }
}

test('who has paid with the balance at the store has it back piece by piece', async () => {
  const { balance, askForOne, pay } = await twoTins({
    balancePayMoney: '20.00',
    payMoney: '6.00',
    offlinePaymentMoney: '100.00',
  })
  expect(await askForOne()).toMatchObject({ refundMoney: '58.00' })
  pay()
  // Of the 58.00, the 6.00 of payMoney and the 20.00 of balance cover 26.00; the other 32.00 goes
  // back to the store balance.
  expect(balance()).toBe('32.00')
  await askForOne()
  pay()
  // The last tin brings the freight along: 32.00 + 58.00 + 10.00 = 100.00.
  expect(balance()).toBe('100.00')
})

test('points come back with the pieces that they have paid', async () => {
  const { askForOne, pay } = await twoTins({
    payPointMoney: '101.83',
    params: JSON.stringify({ payPoint: 10_183 }),
    payMoney: '24.17',
  })
  const first = await askForOne()
  // The freight is held back from the money, 24.17 - 10.00 = 14.17, and 4383 points make up the
  // other 43.83 of the 58.00.
  expect(first).toMatchObject({ refundMoney: '14.17', integral: 4383 })
  pay()
  expect(await askForOne()).toMatchObject({ refundMoney: '0.00', integral: 5800 })
})

test('who asks anew for what was refused has all his money back; the coupon counts once, the freight comes last', async () => {
  const { platform, askForOne, pay } = await twoTins({ discountMoney: '20.00', payMoney: '106.00' })
  const first = await askForOne()
  const second = await askForOne()
  // After the coupon the goods have cost 116.00 - 20.00 = 96.00, so 38.00 is left for the second
  // request.
  expect([first.refundMoney, second.refundMoney]).toEqual(['58.00', '38.00'])
  pay(second)
  end(platform, first, 32)
  const again = await askForOne()
  expect(again.refundMoney).toBe('58.00')
  pay(again)
  // Paying changes the kept row itself. No tin is left now, so the freight is added, 58.00 +
  // 10.00, and together with the 38.00 before it the whole 106.00 is back.
  expect(again).toMatchObject({ refundMoney: '68.00', refundExpressFee: '10.00' })
})

test('the freight stays paid where a parcel leaves after all', async () => {
  const { platform, order, askForOne, pay } = await twoTins({
    payMoney: '126.00',
    actualMoney: '126.00',
  })
  const first = await askForOne()
  const second = await askForOne()
  end(platform, first, 49)
  pay(second)
  play(platform, `订单${order.id} `, '发货')
  // The first request ended unpaid, so one tin is still to be sent and this refund stays without
  // the freight.
  expect(second.refundMoney).toBe('58.00')
  await askForOne()
  pay()
  expect(platform.rows(afterSales).at(-1)!.refundMoney).toBe('58.00')
  // The store keeps what the way has cost.
  const entry = accountOf(platform, 11).find(({ id }) => id === order.id)
  expect(entry).toMatchObject({ money: 126_00, refunded: 116_00 })
})
