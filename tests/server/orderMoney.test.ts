/*
 * Follows an order's money from checkout to refund: freight, instalments, bundles, balances,
 * points and limits, along with a few rules on reviews and addresses. Each test begins with its
 * own `ask`, mostly sends what a customer's pages would send, and then reads the platform's rows.
 * Where the messaging platform or the store would act, the tests call `book`, `payRefund` or
 * `ship` themselves, or press backstage buttons with `play`. `orderOf` gives them an order's row,
 * which `refundAll` uses to name the pieces it asks for.
 */
import { expect, test } from 'vitest'
import type { Address } from '@/records/address'
import { encipher, OPENING_KEY } from '@/rules/cipher'
import { cents, yuan } from '@/rules/money'
import { changePoints, pointsOf } from '@server/tables/loyalty/points'
import { offlineBalanceOf } from '@server/tables/loyalty/wallet'
import { afterSales } from '@server/tables/order/afterSales'
import { orders } from '@server/tables/order/orders'
import { stateOf } from '@server/tables/order/orderState'
import { book, payments } from '@server/tables/order/payments'
import { ship, splitOff, useUp } from '@server/steps/order/deliveries'
import { payRefund } from '@server/steps/order/refunds'
import { accountOf } from '@server/steps/store/account'
import { reviews } from '@server/tables/order/reviews'
import { bundles } from '@server/tables/product/bundles'
import { products } from '@server/tables/product/products'
import { play } from '../support/backstage'
import { ask } from './client'

type Person = ReturnType<typeof ask>

/**
 * The `!` hides an unknown id: it gives undefined, and the test fails only where the order is
 * first used.
 */
const orderOf = ({ platform }: Person, id: number) =>
  platform.rows(orders).find((order) => order.id === id)!

/** Asks for all pieces of an order. */
const refundAll = (person: Person, orderId: number, refundMoney: string) =>
  person.send('/api/orderRefund/save', {
    orderId,
    refundType: 1,
    refundReason: 1,
    refundMoney,
    jsonStr: JSON.stringify([
      {
        refundProductList: orderOf(person, orderId).purchases.map(({ id, quantity }) => ({
          orderProductId: id,
          refundQuantity: quantity,
        })),
      },
    ]),
  })

test('with the freight never more goes back than was paid', async () => {
  const customer = ask(1001)
  // Coupon and points have covered all but 6.00 of the goods and their freight.
  const order = orderOf(customer, 5002)
  // The freight is dearer than what was paid in money, so giving it back in full would return 4.00
  // too much.
  Object.assign(order, { expressFee: '10.00', payMoney: '6.00', actualMoney: '6.00' })
  await refundAll(customer, 5002, '0.00')
  const request = customer.platform.rows(afterSales).at(-1)!
  payRefund(customer.platform, request)
  // Nothing was asked for the goods, so the whole refund is freight: 6.00 of the 10.00.
  expect(request).toMatchObject({ orderId: 5002, refundMoney: '6.00', refundExpressFee: '6.00' })
})

test('an order whose first instalment is paid stays as it is, though its page sends it again', async () => {
  const customer = ask(1001)
  const { platform, post, send } = customer
  const teapot = { productId: 2010, skuId: 201000, quantity: 1, merchantId: 11, payMethod: 2 }
  // Kept in `ids` because both saves below must describe exactly the same purchase.
  const ids = await post<string>('/api/purchase/direct/buy', teapot)
  const described = { ids, merchantId: 11, mode: 1, userName: '林小满', phone: '13800000001' }
  const id = await post<number>('/api/order/save', described)
  await send('/api/order/v2/weixin/pay', { id })
  // Enters the payment as paid without a notice from the messaging platform. It takes the newest
  // row, so it has to follow the pay request directly.
  book(platform, platform.rows(payments).at(-1)!)
  // The same rows sent again lead to the order that exists, and neither of its sums may be
  // reckoned anew.
  expect(await post('/api/order/save', described)).toBe(id)
  expect(orderOf(customer, id)).toMatchObject({ payMoney: '133.00', actualMoney: '133.00' })
})

test('of two parcels the one gives its piece back that the customer has named', async () => {
  const customer = ask(1115)
  const { platform, send } = customer
  const order = orderOf(customer, 51_003)
  const [waiting] = order.deliverList!
  // One piece goes into a parcel of its own, and only that parcel is shipped; the rest stays
  // behind in `waiting`.
  const sent = splitOff(platform, order, waiting!, [1])
  ship(platform, order, sent, { express: '云雀速运', expressNo: 'YQ1' })
  const { orderProductId, money } = sent.extendDTOList[0]!
  // `orderProductId` names a line of the order, not the parcel it went in; `deliverId` has to say
  // which one is meant.
  const group = { deliverId: sent.id, refundProductList: [{ orderProductId, refundQuantity: 1 }] }
  await send('/api/orderRefund/save', {
    orderId: order.id,
    refundType: 2,
    refundReason: 11,
    refundMethod: 2,
    refundMoney: money,
    jsonStr: JSON.stringify([group]),
  })
  expect(platform.rows(afterSales).at(-1)!.listRefundProduct).toMatchObject([
    { deliverId: sent.id, refundStock: 1 },
  ])
})

test('the pieces of a bundle are worth its price to the cent', async () => {
  const customer = ask(1001)
  const { platform, post } = customer
  // Made once for all products, so it covers the parts of whichever bundle is ordered below.
  const deliveryMethods = platform
    .rows(products)
    .map(({ id }) => ({ productId: id, merchantId: 11 }))
  // Gathers each price that is off, so that a failure shows them all and not just the first.
  const wrong: string[] = []
  for (const bundle of platform.rows(bundles)) {
    // Each price of the bundle is ordered three times over, and a small stock could run out before
    // the last.
    bundle.quantity = 99
    for (const { id, title, salePrice } of bundle.priceList) {
      const who = { userName: '林小满', phone: '13800000001', addressId: 501 }
      const asked = { mergePriceId: id, quantity: 3, orderKey: `${id}`, deliveryMethods, ...who }
      const order = orderOf(customer, await post<number>('/api/v3/merge/buy', asked))
      // Adds up the single lines, since a price divided among parts may lose cents: 10.00 as three
      // times 3.33 makes 9.99, and 29.97 for three bundles where 30.00 is due.
      const sum = order.products.reduce(
        (sum, line) => sum + cents(line.salePrice) * line.quantity,
        0,
      )
      if (sum !== cents(salePrice) * 3) wrong.push(`${title} ${salePrice}: ${yuan(sum)}`)
    }
  }
  expect(wrong).toEqual([])
})

test('an order that a balance covers is paid, and reads so to its store once it is refunded', async () => {
  const customer = ask(1003)
  const { platform, post } = customer
  const bought = { productId: 2303, skuId: 230300, merchantId: 11 }
  const buy = async (quantity: number, offlinePaymentMoney: string) => {
    const ids = await post<string>('/api/purchase/direct/buy', { ...bought, quantity })
    // `mode` comes after the spread and so replaces the 2 that `order` sets.
    const asked = { ...order(ids), mode: 1, offlinePaymentMoney }
    const id = await post<number>('/api/order/save', asked)
    // The balance covers the whole sum, so no payment is booked here; the answer alone tells that
    // the order is settled.
    expect(await post('/api/order/weixin/pay', { id })).toMatchObject({ type: 2 })
    return orderOf(customer, id)
  }
  const before = offlineBalanceOf(platform, 1003)
  const made = await buy(2, '59.80')
  const { id } = made
  // The balance must have gone down by exactly the price of the two pieces, 5980 cents.
  expect([
    stateOf(made, platform),
    cents(before) - cents(offlineBalanceOf(platform, 1003)),
  ]).toEqual([3, 59_80])

  await refundAll(customer, id, '59.80')
  // The store first agrees and then pays, as two separate steps.
  play(platform, `订单${id} `, '同意')
  play(platform, `订单${id} `, '付款')
  expect(offlineBalanceOf(platform, 1003)).toBe(before)
  const entry = accountOf(platform, 11).find((each) => each.id === id)
  // The store's account keeps the entry, with all 5980 cents refunded and nothing left to settle.
  expect(entry).toMatchObject({ state: 3, refunded: 59_80, settled: 0 })
})

test('what its buyer wants his money back for is neither opened nor served meanwhile', async () => {
  const buyer = ask(1003)
  const { platform } = buyer
  const [opened, service] = [orderOf(buyer, 5043), orderOf(buyer, 5059)]
  const open = async () => {
    // The page takes the order's id and the customer's token only in enciphered form, as `o` and
    // `t`.
    const [o, t] = await Promise.all([
      encipher('5043', OPENING_KEY),
      encipher('known', OPENING_KEY),
    ])
    const address = `http://127.0.0.1/outside/h5/pages/openMerchant/index?${new URLSearchParams({ o, t })}`
    const answer = await platform.fetch(new Request(address, { method: 'POST' }))
    // The page answers in HTML; its first paragraph holds the message. Without one this is
    // undefined, and the comparison fails.
    return /<p>(.*?)<\/p>/.exec(await answer.text())?.[1]
  }
  // A function and not a call, because `toThrow` has to run it itself; it is used once more after
  // the refusal.
  const serve = () => useUp(platform, service, service.purchases[0]!.id)
  await refundAll(buyer, 5043, yuan(cents(opened.payMoney)))
  await refundAll(buyer, 5059, yuan(cents(service.payMoney)))
  // Both ways are barred by the same message, though one answers with a page and the other throws.
  expect(await open()).toBe('商品正在售后处理中，请先处理售后')
  expect(serve).toThrow('商品正在售后处理中，请先处理售后')

  // Refusing the requests must free both orders again, or `serve` would throw here and end the
  // test.
  for (const id of [5043, 5059]) play(platform, `订单${id} `, '拒绝')
  serve()
  expect(await open()).toBe('已开通，请返回订单查看账号')
  expect([opened, service].map((order) => stateOf(order, platform))).toEqual([7, 7])
})

test('an order is reviewed once for each of its lines', async () => {
  const { platform, send } = ask(1001)
  const count = platform.rows(reviews).length
  const [product] = platform.rows(orders).find(({ id }) => id === 5005)!.products
  // The same line is scored three times in one request, next to a score that belongs to no line.
  const scoreList = [
    ...[1, 2, 3].map(() => ({ bindType: 1, bindId: product!.id, score: 5 })),
    { bindType: 5, score: 5 },
  ]
  const said = await send('/api/sysScore/save', {
    orderId: 5005,
    scoreList: JSON.stringify(scoreList),
  })
  // The request is refused as a whole: the count is as before, so not even the first of the scores
  // was kept.
  expect([said.msg, platform.rows(reviews).length]).toEqual(['每件商品只能评价一次', count])
})

/** An order of purchase rows, as the checkout sends it. */
const order = (ids: string) => ({
  ids,
  mode: 2,
  orderType: 1,
  merchantId: 11,
  addressId: 501,
  userName: '林小满',
  phone: '13800000001',
})

test('a limit holds for an order, in however many rows its goods stand', async () => {
  const { platform, post, send } = ask(1001)
  const product = platform.rows(products).find(({ id }) => id === 2303)!
  // Changed in the row itself, so that each of the two purchases below just reaches the limit.
  product.maxBuy = 2
  const buy = () =>
    post<string>('/api/purchase/direct/buy', {
      productId: 2303,
      skuId: product.skus[0]!.skuId,
      quantity: 2,
      merchantId: 11,
    })
  const [first, second] = [await buy(), await buy()]
  // Each row has 2 pieces and would pass alone; together they make 4.
  const both = await send('/api/order/save', order(`${first},${second}`))
  expect(both.msg).toBe('非常的抱歉，本产品最多可购买2')
  // A single row of 2 is still allowed, and the refusal before has not used it up.
  expect((await send('/api/order/save', order(first))).msg).toBe('success')
})

test('a row that is gone meanwhile stops the order; the order of all its rows is found again', async () => {
  const { platform, send, post } = ask(1001)
  const count = platform.rows(orders).length
  await send('/api/purchase/deletes', { ids: '6005' })
  // Row 6004 is still there, but the order must not be placed with only a part of what was asked
  // for.
  expect((await send('/api/order/save', order('6005,6004'))).msg).toBe('商品信息已变化，请重新确认')
  expect(platform.rows(orders)).toHaveLength(count)
  await send('/api/purchase/cart', { productId: 2303, skuId: 230300, quantity: 1, merchantId: 11 })
  const id = await post('/api/purchase/direct/buy', {
    productId: 2007,
    skuId: 200700,
    quantity: 1,
    merchantId: 11,
  })
  const former = await post('/api/order/save', order(`${id},6004`))
  // Sending the same rows a second time answers the first order's id instead of placing another.
  expect(await post('/api/order/save', order(`${id},6004`))).toBe(former)
})

test('a whole refund that failed is paid later; one that is being paid can be withdrawn', async () => {
  const customer = ask(1003)
  const { platform, read } = customer
  play(platform, '订单5057 ', '付款')
  expect(stateOf(orderOf(customer, 5057), platform)).toBe(43)
  const { id } = platform.rows(afterSales).find(({ orderId }) => orderId === 5056)!
  // The first withdrawal goes through; the second finds nothing left to withdraw and is refused.
  expect((await read('/api/orderRefund/cancel', { refundId: id })).code).toBe(0)
  expect((await read('/api/orderRefund/cancel', { refundId: id })).code).toBe(500)
})

test('who deletes his default address has another one', async () => {
  const { send, get } = ask(1001)
  await send('/api/address/delete', { id: 501 })
  // The other address must carry the mark itself, not merely be the one that is answered.
  expect(await get<Address>('/api/address/get/default')).toMatchObject({ id: 502, isDefault: 1 })
})

// The last value is how many bundles are missing from the stock after the refund.
test.each([
  ['before anything of it has left, can be sold again', false, 0],
  ['and kept, is gone', true, 1],
])('a bundle whose money is given back %s', async (_, hasLeft, gone) => {
  const customer = ask(1001)
  const { platform, post } = customer
  const bundle = platform.rows(bundles)[0]!
  // Read before the purchase, so a bundle that is taken and put back leaves the number as it was.
  const before = bundle.quantity
  const deliveryMethods = bundle.parts.map(({ productId }) => ({ productId, merchantId: 11 }))
  const who = { userName: '林小满', phone: '13800000001', addressId: 501 }
  const asked = { mergePriceId: bundle.priceList[0]!.id, quantity: 1, orderKey: '1', ...who }
  const id = await post<number>('/api/v3/merge/buy', { ...asked, deliveryMethods })
  // No part of it is paid from the wallet, so there is a payment for `book` to enter.
  await post('/api/order/weixin/pay', { id, balance: 0 })
  book(platform, platform.rows(payments).at(-1)!)
  const order = orderOf(customer, id)
  // Sets each parcel forward by hand, in place of shipping and receiving it.
  if (hasLeft) for (const part of order.deliverList!) part.state = 4
  await refundAll(customer, id, order.money as string)
  payRefund(platform, platform.rows(afterSales).at(-1)!)
  expect(bundle.quantity).toBe(before - gone)
})

test('a paid order brings the points that the rules promise; a refund takes them back, spent or not', async () => {
  const customer = ask(1001)
  const { platform } = customer
  const order = orderOf(customer, 5001)
  const before = pointsOf(platform, 1001)
  await customer.send('/api/order/weixin/pay', { id: order.id, balance: 0 })
  book(platform, platform.rows(payments).at(-1)!)
  // One point for each whole yuan paid: 59.80 would bring 59.
  const spent = Math.floor(cents(order.payMoney) / 100)
  // An order that brings no points would let the checks below pass without showing anything.
  expect(spent).toBeGreaterThan(0)
  expect(pointsOf(platform, 1001)).toBe(before + spent)

  const [part] = order.products
  const refund = async (refundMoney: string, pieces: typeof order.purchases) => {
    const refundProductList = pieces.map(({ id, quantity }) => ({
      orderProductId: id,
      refundQuantity: quantity,
    }))
    const jsonStr = JSON.stringify([{ refundProductList }])
    const asked = { orderId: order.id, refundType: 1, refundReason: 1, refundMoney, jsonStr }
    // Checked at once, because after a refused request the next line would pay out an older one.
    expect(await customer.send('/api/orderRefund/save', asked)).toMatchObject({ code: 0 })
    payRefund(platform, platform.rows(afterSales).at(-1)!)
  }
  await refund(yuan(cents(part!.salePrice)), order.purchases.slice(0, 1))
  const left = cents(order.payMoney) - cents(platform.rows(afterSales).at(-1)!.refundMoney)
  // What remains should match the money that was kept. Rounding may move it by less than one
  // point: with 41.50 kept, 41 and 42 both pass.
  expect(Math.abs(pointsOf(platform, 1001) - before - left / 100)).toBeLessThan(1)
  // He has spent them all meanwhile: what he gets next makes up for it first.
  const what = { source: 20, sourceStr: '兑换优惠券', note: '' }
  changePoints(platform, 1001, -pointsOf(platform, 1001), what)
  await refund(yuan(left), order.purchases.slice(1))
  // The points for the rest are due back, but there are none to take; the balance stops at 0 and
  // does not go below.
  expect(pointsOf(platform, 1001)).toBe(0)
  changePoints(platform, 1001, 1, what)
  // The shortfall is remembered: the point just given goes towards it and does not show in the
  // balance.
  expect(pointsOf(platform, 1001)).toBe(0)
})
