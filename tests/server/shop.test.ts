/*
 * Reads the shop as visitors and customers do: products, prices, stores, activities, coupons and
 * orders. A test asks for a client, with or without a person, sends requests through it and
 * compares the answers with the demo's records or with a plain filter of the full list. Code 0
 * means success. Where the clock is moved, the checks build on each other and must keep their
 * order.
 */
import { expect, test } from 'vitest'
import type { Activity } from '@/records/activity'
import type { Coupon } from '@/records/coupon'
import type { Product, Sku } from '@/records/product'
import type { Store } from '@/records/store'
import { ask } from './client'

const HOUR = 3_600_000
const NOON = new Date(2024, 2, 8, 12).getTime()

interface Page<T> {
  list: T[]
  total: number
}

const LIST = '/api/v3/morvane/product/list'

// Each filter is paired with a condition of the same meaning in plain code. '5_7' is a list joined
// by an underscore, price limits come as number or text and include their ends, spaces around a
// search are ignored, and category 100 brings in 101 to 199. A product without a merchantId fits
// whichever store is asked for.
test.each<[object, (product: Product & Record<string, any>) => boolean]>([
  [{ orgType: '5_7' }, ({ orgType }) => [5, 7].includes(orgType)],
  [{ gePrice: 9, lePrice: '100' }, ({ salePrice }) => +salePrice >= 9 && +salePrice <= 100],
  [{ categoryId: 100 }, ({ categoryId }) => categoryId > 100 && categoryId < 200],
  [{ searchTitle: ' 龙井 ' }, ({ title }) => title.includes('龙井')],
  [{ isPresale: 1 }, ({ estimatedDeliveryTimeStr }) => !!estimatedDeliveryTimeStr],
  [{ p_gongyi: '烫金', p_yongtu: '茶叶' }, ({ id }) => id === 2501],
  [{ merchantId: 13 }, ({ merchantId }) => merchantId === undefined || merchantId === 13],
])('products by %j', async (filter, fits) => {
  const { get } = ask()
  const all = await get<Page<Product>>(LIST, { limit: 1000 })
  const { list, total } = await get<Page<Product>>(LIST, { ...filter, limit: 1000 })
  // The ids are compared in order, so a filter may drop products but not rearrange them.
  expect(list.map(({ id }) => id)).toEqual(all.list.filter(fits).map(({ id }) => id))
  // A filter that finds nothing, or lets everything through, would prove little; both are ruled
  // out here.
  expect(total).toBeGreaterThan(0)
  expect(total).toBeLessThan(all.total)
})

test('pages follow each other in the order of the prices, texts and numbers alike', async () => {
  const { get } = ask()
  const page = (page: number) => get<Page<Product>>(LIST, { sort: 'ltPrice', page, limit: 30 })
  const lists = [await page(1), await page(2), await page(3)]
  // Prices are compared as numbers; as texts, '100' would stand before '9'.
  const prices = lists.flatMap(({ list }) => list.map(({ salePrice }) => Number(salePrice)))
  expect(prices).toEqual(prices.toSorted((a, b) => a - b))
  // As many distinct ids as the total means that no product is repeated or lost between pages.
  // Three pages of 30 suffice for up to 90 products.
  expect(new Set(lists.flatMap(({ list }) => list.map(({ id }) => id))).size).toBe(lists[0]!.total)
})

test('a member pays the member price, everybody else the sale price', async () => {
  for (const [person, price] of [
    [undefined, '268.00'],
    [1001, '268.00'],
    // His membership ran out.
    [1002, '268.00'],
    [1003, '238.00'],
  ] as const) {
    const { get } = ask(person)
    expect(await get('/api/product/detail', { id: 2001 })).toMatchObject({ actualPrice: price })
    expect((await get<Sku[]>('/api/product/sku', { id: 2001 }))[0]?.actualPrice).toBe(price)
  }
})

test('a visitor may look at everything in the shop', async () => {
  const { read } = ask()
  for (const path of [
    '/api/config',
    '/api/banner?code=index',
    '/api/category/list?pid=0',
    '/api/product/list',
    '/api/product/detail?id=2001',
    '/api/content/list',
    '/api/content/detail?id=301',
    '/api/merchant/getIsdefault',
    '/api/merchant/default',
    '/api/merchant/detail?id=12',
    '/api/merchant/getMerchantList',
    '/api/merchant/page',
    '/api/merchant/list?page=0&limit=10000',
    '/api/v3/morvane/merchant/occupation',
    '/api/coupon/list?bindType=use',
    '/api/activity/list?type=1',
    '/api/activity/listNew?type=2',
    '/area/list',
  ]) {
    const [name = '', query] = path.split('?')
    const data = Object.fromEntries(new URLSearchParams(query))
    // The path is part of the compared pair so that a failure names it.
    expect([path, (await read(name, data)).code]).toEqual([path, 0])
  }
})

test('the nearest store comes first, a small shop brings its parent along', async () => {
  const { get } = ask()
  const near = await get<Store[]>('/api/merchant/page', { lat: 22.53, lng: 113.94 })
  expect(near[0]).toMatchObject({ id: 14, mDistance: expect.any(Number) })
  expect(near[0]!.range).toBeLessThan(1)
  expect(near.find(({ id }) => id === 16)?.merchantDTO?.id).toBe(11)
  // Asked for without a position, the store has the range 0.
  expect(await get('/api/merchant/detail', { id: 14 })).toMatchObject({ range: 0 })
})

test('activities begin and end by the clock of the platform', async () => {
  let now = NOON
  const { get } = ask(1001, { now: () => now })
  const seckills = async (dayType: number) =>
    (await get<Page<Activity>>('/api/activity/listNew', { type: 2, dayType, limit: 50 })).list

  // One of today's seckills that has not begun: the clock stands at 12:00 and it starts at 12:42.
  const coming = (await seckills(1)).find(({ start }) => !start)!
  expect(coming.startTime).toBe('2024-03-08 12:42:00')
  expect((await seckills(2)).map(({ date }) => date)).toEqual(['3月9日'])

  now += HOUR
  // At 13:00 it has begun and not yet ended.
  expect((await seckills(1)).find(({ id }) => id === coming.id)).toMatchObject({ start: 1, end: 0 })
  now += 9 * HOUR
  // At 22:00 it is over and gone from the list.
  expect((await seckills(1)).map(({ id }) => id)).not.toContain(coming.id)

  // On another day the demo offers new ones.
  now += 3 * HOUR
  // It is 01:00 on 9 March now, and the same id is on offer again.
  expect((await seckills(1)).map(({ id }) => id)).toContain(coming.id)
})

test('nobody gets more of a coupon than it allows', async () => {
  const { get, platform, headers } = ask(1001)
  const receive = async (id: number) => {
    const body = new URLSearchParams({ id: `${id}` }).toString()
    const kind = { ...headers, 'content-type': 'application/x-www-form-urlencoded' }
    const address = 'http://127.0.0.1/api/coupon/receive'
    const answer = await platform.fetch(
      new Request(address, { method: 'POST', headers: kind, body }),
    )
    return (await answer.json()).code
  }
  // This coupon may be taken twice; the third try is refused and must not raise the count below.
  expect([await receive(1808), await receive(1808), await receive(1808)]).toEqual([0, 0, 500])
  const list = await get<Coupon[]>('/api/coupon/listV2', { productId: 2304 })
  expect(list.find(({ id }) => id === 1808)).toMatchObject({ userCount: 2, userReceive: 2 })
})

// The codes follow the four replies below: order 5004, parcel 50040, order 5011 and the extension
// of 5011. 1001 gets through with the first two, 1003 with the last two, and 1002, on the store's
// side, with all four.
test.each([
  [1001, [0, 0, 500, 500]],
  [1002, [0, 0, 0, 0]],
  [1003, [500, 500, 0, 0]],
])(
  'an order and its parcels are read by its buyer and its store, not by others: %i',
  async (person, codes) => {
    const { read, platform, headers } = ask(person)
    const extend = async (id: number) => {
      const request = { method: 'POST', headers, body: new URLSearchParams({ id: `${id}` }) }
      const address = 'http://127.0.0.1/api/order/deliverExtend'
      return (await platform.fetch(new Request(address, request))).json() as Promise<{
        code: number
      }>
    }
    const replies = [
      await read('/api/order/detail', { id: 5004 }),
      await read('/api/deliver/detail', { id: 50040 }),
      await read('/api/order/detail', { id: 5011 }),
      await extend(5011),
    ]
    expect(replies.map(({ code }) => code)).toEqual(codes)
  },
)
