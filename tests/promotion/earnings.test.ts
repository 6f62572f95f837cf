/*
 * Follows money through the server's interface, without a screen: a purchase is paid and booked,
 * perhaps sent back, and the promoter's earnings are read from four places that must agree.
 * start() binds the buyer to the promoter, has her application approved and returns helpers that
 * share one platform and one client. That client speaks for one person at a time, so a request has
 * to follow the right call of as(). Amounts are reckoned in cents and compared as strings in yuan.
 */
import { expect, test } from 'vitest'
import { people, tokens } from '@server/people'
import { earningsOf } from '@server/steps/promotion/books'
import { referrals } from '@server/tables/account/accounts'
import type { KeptOrder } from '@server/tables/order/keptOrder'
import { orders } from '@server/tables/order/orders'
import { book, payments } from '@server/tables/order/payments'
import { bundled, bundles } from '@server/tables/product/bundles'
import { products } from '@server/tables/product/products'
import { cents, yuan } from '@/rules/money'
import { ask } from '../server/client'
import { play } from '../support/backstage'

const BUYER = 1001
const PROMOTER = 1003

/** 苏雨晴 has bought a lot, and brought 林小满, when she becomes a promoter. */
async function start() {
  const { platform, get, post } = ask(BUYER)
  // Rewrites the uid behind the client's token, so the same get and post speak for another person.
  // This lasts until the next call, whoever makes it.
  const as = (uid: number) =>
    void (platform.rows(tokens).find(({ token }) => token === 'known')!.uid = uid)
  // Still sent as the buyer, for whom the client was made. The switch to the promoter follows for
  // her application, which 通过 then approves.
  await post('/api/v3/distribution/lock', { pid: PROMOTER })
  as(PROMOTER)
  await post('/api/distribution/apply', { level: 1 })
  play(platform, '苏雨晴', '通过')
  // Asking to pay only creates the payment, and book enters it as received. The last row is the
  // right one as long as no other payment is started in between. The order returned is the row
  // itself, so later changes show in it.
  const pay = async (id: number) => {
    as(BUYER)
    await post('/api/order/weixin/pay', { id, balance: 0 })
    book(platform, platform.rows(payments).at(-1)!)
    return platform.rows(orders).find((order) => order.id === id)!
  }
  return {
    platform,
    as,
    get,
    post,
    /** 林小满 buys one piece, and pays what is due of it. */
    async buy(piece: { productId: number; activityId?: number }, more = {}) {
      as(BUYER)
      // The first SKU of a product has its id times 100, so 2007 gives 200700.
      const skuId = piece.productId * 100
      const bought = { ...piece, skuId, quantity: 1, merchantId: 11 }
      const ids = await post<string>('/api/purchase/direct/buy', bought)
      const buyer = { mode: 1, merchantId: 11, userName: '林小满', phone: '13800000001' }
      // Fields in more come last and can add to the order, as the coupon does in a later test.
      return pay(await post<number>('/api/order/save', { ids, ...buyer, ...more }))
    },
    pay,
    /** She sends back all of it, and gets what she has paid. */
    async refund({ id, payMoney, purchases }: KeptOrder) {
      as(BUYER)
      // Sends back one piece of each line, which is all of it because buy orders a single piece.
      const pieces = purchases.map((row) => ({ orderProductId: row.id, refundQuantity: 1 }))
      const jsonStr = JSON.stringify([{ refundProductList: pieces }])
      const asked = { orderId: id, refundType: 1, refundReason: 1, refundMoney: payMoney, jsonStr }
      await post('/api/orderRefund/save', asked)
      // The request is agreed to first and paid out second, both by name of the order.
      play(platform, `订单${id} `, '同意')
      play(platform, `订单${id} `, '付款')
    },
    /** What the promoter's pages call "累计收益" or "总收益". */
    async totals(uid = PROMOTER) {
      // Must come before the four requests, which run side by side for the same person. Afterwards
      // the client still speaks for her, so callers that act for the buyer switch back themselves.
      as(uid)
      const [centre, dashboard, own, account] = await Promise.all([
        get<{ total: string }>('/api/distribution/info'),
        get<{ estimate: string }>('/api/v3/distribution/commission/index'),
        get<{ estimate: string }>('/api/v3/distribution/commission/data'),
        get<{ profit: string }>('/api/rrLogs/profit'),
      ])
      return [centre.total, dashboard.estimate, own.estimate, account.profit]
    },
  }
}

test('a promoter earns on what is paid from then on, what its page has promised, whatever changes later', async () => {
  const { platform, buy, totals } = await start()
  // What the buyer had bought before does not count. Starting from zero also makes the 1.00 below
  // the yield of this one purchase.
  expect(await totals()).toEqual(Array(4).fill('0.00'))
  // A seckill at 19.90 of goods that cost more.
  await buy({ productId: 2007, activityId: 7200 })
  expect(await totals()).toEqual(Array(4).fill('1.00'))
  // Commission, referral and the promoter's own standing are all changed after payment, and the
  // total has to stay at 1.00. The last check makes sure that the purchase has not moved over to
  // 1004 either.
  platform.rows(products).find(({ id }) => id === 2007)!.commission = '50.00'
  platform.rows(referrals).find(({ uid }) => uid === BUYER)!.pid = '1004'
  platform.rows(people).find(({ id }) => id === PROMOTER)!.isDistriUser = 0
  expect(await totals()).toEqual(Array(4).fill('1.00'))
  expect(earningsOf(platform, 1004).some(({ order }) => order.uid === BUYER)).toBe(false)
})

test('a bundle earns what its own page promises', async () => {
  const { platform, as, post, pay, totals } = await start()
  const bundle = platform.rows(bundles)[0]!
  const who = { userName: '林小满', phone: '13800000001', addressId: 501 }
  // Names a store for all products, so whatever the bundle holds is covered.
  const deliveryMethods = platform
    .rows(products)
    .map(({ id }) => ({ productId: id, merchantId: 11 }))
  as(BUYER)
  const asked = { mergePriceId: bundle.priceList[0]!.id, quantity: 2, deliveryMethods, ...who }
  await pay(await post<number>('/api/v3/merge/buy', asked))
  const promised = cents(bundled(bundle, platform).commission)
  // Guards the comparison below: with a commission of zero it would hold even if nothing had been
  // earned.
  expect(promised).toBeGreaterThan(0)
  expect(await totals()).toEqual(Array(4).fill(yuan(promised * 2)))
})

test('what comes back takes along what its own page had promised', async () => {
  const { platform, as, get, post, pay, totals } = await start()
  // Without a commission this product earns nothing, so the whole total comes from 2007, the first
  // line of the order.
  platform.rows(products).find(({ id }) => id === 2303)!.commission = undefined
  as(BUYER)
  const rows = [2007, 2303].map((productId) =>
    post<string>('/api/purchase/direct/buy', {
      productId,
      skuId: productId * 100,
      quantity: 2,
      merchantId: 11,
    }),
  )
  const buyer = { mode: 1, merchantId: 11, userName: '林小满', phone: '13800000001' }
  const ids = (await Promise.all(rows)).join()
  const order = await pay(await post<number>('/api/order/save', { ids, ...buyer }))
  const { id, purchases, products: lines } = order
  const [tea] = await totals()
  // Asks for a refund without having it agreed to or paid out. The totals must drop from the
  // request on.
  const giveBack = async (line: number, refundQuantity: number) => {
    as(BUYER)
    const pieces = [{ orderProductId: purchases[line]!.id, refundQuantity }]
    const jsonStr = JSON.stringify([{ refundProductList: pieces }])
    const refundMoney = Number(lines[line]!.salePrice) * refundQuantity
    const asked = { orderId: id, refundType: 1, refundReason: 1, refundMoney, jsonStr }
    await post('/api/orderRefund/save', asked)
  }
  await giveBack(1, 2)
  // Both pieces of 2303 come back and change nothing. One of the two pieces of 2007 then takes
  // exactly half of the total along.
  expect(await totals()).toEqual(Array(4).fill(tea))
  await giveBack(0, 1)
  expect(await totals()).toEqual(Array(4).fill(yuan(cents(tea) / 2)))

  // Of four pieces one is sold: so say sales, products, the fee of her small shop and the company.
  const price = cents(lines[0]!.salePrice)
  // Three of four pieces are returned, one of 2007 and two of 2303, which leaves the price of one
  // 2007 as actual sales.
  const [refundMoney, actualMoney] = [price + cents(lines[1]!.salePrice) * 2, price].map(yuan)
  expect(await get('/api/distribution/achievementCount')).toMatchObject({
    refundMoney,
    actualMoney,
  })
  const sold = { quantity: 1, payMoney: actualMoney }
  expect(await get('/api/distribution/getDistributionProduct')).toMatchObject([sold])
  const promoter = platform.rows(people).find((person) => person.id === PROMOTER)!
  promoter.listShopBase = [{ id: 31, merchant_id: 11 }]
  // The fee is 3 percent, rounded to whole cents: a price of 100.00 is 10000 cents and gives 300,
  // that is 3.00.
  const serviceShopMoney = yuan(Math.round(price * 0.03))
  expect(await get('/api/shopServiceFee/list')).toMatchObject({ list: [{ serviceShopMoney }] })
  /** What her manager reads of all who sell. */
  const team = async () => {
    // The client speaks for the manager from here on, which does not disturb giveBack, as it
    // switches to the buyer first.
    as(1005)
    const { saleTypeIndexResponses: types } = await get<{
      saleTypeIndexResponses: { personal: string }[]
    }>('/api/v3/distribution/commission/index')
    return cents(types.at(-1)!.personal)
  }
  const before = await team()
  await giveBack(0, 1)
  // Returning the last piece has to lower the company's figure by its full price, not by the
  // commission on it.
  expect(before - (await team())).toBe(price)
})

test('nothing is earned on what was refunded in full, though a coupon had paid a part of it', async () => {
  const { buy, refund, totals } = await start()
  const order = await buy({ productId: 2007 }, { couponId: 1901 })
  expect(Number(order.discountMoney)).toBe(10)
  // The list must not contain a single zero, so all four places have counted the purchase before
  // it is refunded.
  expect(await totals()).not.toContain('0.00')
  // Refunds payMoney, which the coupon has made 10 less than the price. The earnings must still go
  // down to nothing instead of leaving a rest for those 10.
  await refund(order)
  expect(await totals()).toEqual(Array(4).fill('0.00'))
})

test('who works for the company, too, reads one total, and one balance beside each withdrawal', async () => {
  const { get, post, totals } = await start()
  const [total] = await totals(1004)
  // A large total shows that there are earnings to compare, so the agreement of the four is not
  // one between zeros.
  expect(Number(total)).toBeGreaterThan(1000)
  expect(await totals(1004)).toEqual(Array(4).fill(total))
  const account = { smallType: 1, page: 1, limit: 200 }
  // The limit has to reach back to an entry older than the first withdrawal, or the search at the
  // end finds nothing and throws.
  const ledger = await post<Record<'createDate' | 'currentMoney', string>[]>(
    '/api/rrLogs/balanceLogs',
    account,
  )
  const { ktx } = await get<{ ktx: string }>('/api/rrLogs/profit')
  // The ledger runs from new to old, so its first entry holds the present balance, the same that
  // ktx and the income count report.
  expect(ledger[0]!.currentMoney).toBe(ktx)
  expect(await get('/api/distribution/incomeCountMoney', { state: 2 })).toBe(ktx)
  const requests = await get<Record<'time' | 'balance', string>[]>('/api/withdraw/list')
  expect(requests).toHaveLength(5)
  // Since the newest entry comes first, find stops at the latest one that is not after the
  // withdrawal. The times are compared as strings, which needs both lists to write them in the
  // same sortable form.
  for (const { time, balance } of requests)
    expect(balance).toBe(ledger.find(({ createDate }) => createDate <= time)!.currentMoney)
})
