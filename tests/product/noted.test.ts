/*
 * Covers a customer's own lists: favourites, products looked at, and reminders of activities. The
 * tests push rows into the platform's tables, then open the page so that it reads them, and check
 * what it shows, what a tap opens and what is left in the table.
 */
import { expect, test } from 'vitest'
import { reminders } from '@server/tables/activity/offers'
import { favourites, footprints } from '@server/tables/product/noted'
import { products } from '@server/tables/product/products'
import { navigateBack, topPage } from '@/kit/pages'
import { openApp, route, seen, sees, settled, tap } from '../support/app'

test('a product that is no favourite any more leaves the list; none is passed over after it', async () => {
  const platform = await openApp({ user: 1002 })
  const goods = platform.rows(products).slice(0, 12)
  // 9000 is added to keep these ids apart from others in the table.
  for (const { id } of goods)
    platform.rows(favourites).push({ id: 9000 + id, uid: 1002, productId: id })
  await openApp({ route: '/mine/collect/collect', user: 1002, platform })
  // Counted from the latest, goods[11] is first and goods[1] eleventh. When the first is removed,
  // the eleventh moves up to tenth. With ten to a page, the next page counted by position would
  // start behind it and pass it over.
  const [eleventh, last] = [goods[1]!.title, goods[11]!.title]
  await tap(`取消收藏${last}`)
  expect(seen()).not.toContain(last)
  expect(platform.rows(favourites).filter(({ uid }) => uid === 1002)).toHaveLength(11)
  topPage()!.fire('reachBottom')
  await settled()
  topPage()!.fire('reachBottom')
  await sees(eleventh)
  await sees(goods[0]!.title)
})

test('what was looked at stands under its day and opens', async () => {
  const platform = await openApp({ route: '/mine/footprint/footprint', user: 1001 })
  // Returning an empty array from `flatMap` drops other users' rows; the set leaves one entry per
  // day.
  const days = new Set(
    platform.rows(footprints).flatMap(({ uid, day }) => (uid === 1001 ? day : [])),
  )
  // Cuts off the first five characters, which is the year in a day written like 2024-03-05.
  for (const day of days) await sees(day!.slice(5))
  await tap(platform.rows(products).find(({ id }) => id === 2509)!.title)
  expect(route()).toBe('product/detail/detail')

  navigateBack()
  // The first product with a nonzero `integral`. It has to open in the points shop, not on the
  // ordinary product page.
  const gift = platform.rows(products).find(({ integral }) => integral)!
  platform.rows(footprints).push({ id: 1, uid: 1001, productId: gift.id, day: platform.today() })
  await openApp({ route: '/mine/footprint/footprint', user: 1001, platform })
  await tap(gift.title)
  await sees(`${gift.integral}积分`)
  expect([route(), topPage()!.query.id]).toEqual(['integralshop/detail/detail', `${gift.id}`])
})

test('a reminder leads to its own kind of activity, and can be given up', async () => {
  const platform = await openApp({ user: 1001 })
  platform
    .rows(reminders)
    .push({ id: 1, uid: 1001, offerId: 7204 }, { id: 2, uid: 1001, offerId: 7101 })
  await openApp({ route: '/mine/remind/remind', user: 1001, platform })
  await sees(/距开始还有 ?\d\d天\d\d:\d\d:\d\d/)
  await sees(/距结束还有/)
  const seckill = platform.rows(products).find(({ id }) => id === 2002)!.title
  await tap(seckill)
  expect(route()).toBe('activity/seckillDetails/seckillDetails')
  navigateBack()
  await tap('取消预约')
  // One of the two reminders pushed above is left after the other was given up.
  expect(platform.rows(reminders).map(({ uid }) => uid)).toHaveLength(1)
})
