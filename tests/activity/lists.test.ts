/*
 * Opens the activity lists, a small shop, a store's home and the articles, and checks which rows
 * appear, in what order, and where a tap leads. Besides the visible text, the tests read the
 * requests the platform received, which shows how paging, sorting and tabs turn into parameters.
 * Several tests alter offers, products or settings first and pass that same platform to `openApp`.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { offers, reminders } from '@server/tables/activity/offers'
import { bargains } from '@server/tables/activity/bargains'
import { configuration } from '@server/tables/config'
import { products } from '@server/tables/product/products'
import { topPage } from '@/kit/pages'
import {
  asked,
  beAtNoonInJune,
  comeBack,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
} from '../support/app'

/** As many offers of a kind as a test needs. */
function withMore(type: number, count: number) {
  // Copies the first offer of the type under ids from 9000, so a count of 8 gives 9000 to 9007.
  // The copies are shallow. Without an offer of that type the new rows would hold nothing but an
  // id.
  const platform = createPlatform()
  const rows = platform.rows(offers)
  const [first] = rows.filter((offer) => offer.type === type)
  for (let each = 0; each < count; each++) rows.push({ ...first!, id: 9000 + each })
  return platform
}

// Each pattern follows the page from top to bottom: first what is running, then what is still to
// begin and, where the list has it, what is over. A changed order of rows fails as much as a
// missing one.
test.each([
  ['/activity/seckill/seckill', /已抢156 ?距结束.*19\.90.*59\.00 ?立即抢购.*人预约.*开始.*预约/],
  ['/activity/newbornZone/newbornZone', /已抢322 ?距结束.*9\.90.*立即抢购.*人预约 ?距开始/],
  ['/product/groupList/groupList', /已售214\/剩余86 ?累计销量 \d+.*开团提醒.*亲，没有更多了/],
  ['/activity/group/index/index', /3人团.*拼团价￥49\.90 ?立即开团.*已结束 \d{4}-/],
  ['/activity/bargain/index/index', /砍价后￥99\.00 ?原价：￥399\.00 ?立即砍价.*预约提醒.*已结束/],
])('%s shows what runs, what begins and what is over', async (page, text) => {
  beAtNoonInJune()
  await openApp({ route: page, user: 1001 })
  await sees(text)
  expect(seen()).not.toContain('暂无商品')
})

test('seckills are listed by day; coming back to them leaves rows and next page as they were', async () => {
  beAtNoonInJune()
  // Eight more seckills push the list beyond ten rows, so that a second page exists to be asked
  // for.
  const platform = withMore(2, 8)
  await openApp({ route: '/activity/seckill/seckill?merchantId=11', user: 1001, platform })
  await sees('已抢156')
  const reachBottom = async () => {
    topPage()!.fire('reachBottom')
    await settled()
    return screen().getAllByRole('article').length
  }
  const rows = await reachBottom()
  comeBack()
  // The second reach of the bottom finds as many rows as the first. Had coming back reloaded the
  // list, the count or the requests below would differ.
  expect([rows > 10, await reachBottom()]).toEqual([true, rows])
  await tap('明天')
  const calls = asked(platform, '/api/activity/listNew')
  // Day 1 is asked for pages 1 and 2, then 明天 starts day 2 at page 1. A fourth entry would mean a
  // needless reload.
  expect(calls.map(({ dayType, page }) => `${dayType} ${page}`)).toEqual(['1 1', '1 2', '2 1'])
  expect(calls.at(-1)).toMatchObject({ storeId: '11', type: '2' })
  await tap('预约')
  expect([toast(), platform.rows(reminders).length]).toEqual(['预约成功', 1])
  await tap('取消预约')
  expect([toast(), platform.rows(reminders).length]).toEqual(['取消预约成功', 0])
})

test('community group-buys are ordered by sales, and by price from either end; a tap leads to the search', async () => {
  const platform = await openApp({ route: '/product/groupList/groupList', user: 1001 })
  // Tapping 价格 twice in a row turns the order round. 销量 in between resets that, so the last tap
  // begins with the same order as the first.
  for (const tab of ['价格', '价格', '销量', '价格']) await tap(tab)
  // A request without either sort gives undefined, which is the list as it first opens. One sorted
  // by sales is written as `stock`.
  const orders = asked(platform, '/api/activity/list').map(
    ({ moneySort, stockSort }) => moneySort ?? (stockSort && 'stock'),
  )
  expect(orders).toEqual([undefined, '2', '1', 'stock', '2'])
  // The last request had moneySort 2, and the prices now rise from 22.90 to 69.00, so 2 puts the
  // cheapest first.
  await sees(/22\.90.*59\.90.*69\.00/)
  await tap('搜索你想要的商品')
  expect(route()).toBe('product/search/search')
})

test('whoever comes from a small shop to the group-buys stays with it', async () => {
  await openApp({ route: '/activity/group/index/index?type=4&merchantId=11', user: 1001 })
  await tap(/黑芝麻丸/)
  // Compares the whole query, so a parameter too many fails as well. The values are text, hence
  // 'false' and not false.
  expect(topPage()!.query).toEqual({ acid: '7300', id: '2103', hideShop: 'false' })
})

test('a small shop shows who bought of what is running, prices to the cent, and a way to buy', async () => {
  await openApp({ route: '/mine/shop/shop?shopId=16&merchantId=11', user: 1001 })
  await sees(/￥22\.90 ?￥.*已售361\/剩余139 ?累计销量/)
  // Avatars have no text that `sees` could find, so the images are counted in the document.
  expect(document.querySelectorAll('img[src*="avatar"]').length).toBeGreaterThan(0)
  await tap('+')
  expect(route()).toBe('product/groupDetail/groupDetail')
})

test('a store’s home counts what is left of its seckills, and leaves out what can’t be had', async () => {
  const platform = createPlatform()
  const { productId } = platform.rows(offers).find(({ id }) => id === 7202)!
  await openApp({ route: '/product/shop/index?id=11', user: 1001, platform })
  await sees(/菊花枸杞.*仅剩44份/)
  // The states change after the home page was checked. The list opened next uses the same platform
  // and must drop both goods.
  platform.rows(products).find(({ id }) => id === 2007)!.state = 2
  platform.rows(products).find(({ id }) => id === productId)!.state = 3
  await openApp({ route: '/activity/seckill/seckill?merchantId=11', user: 1001, platform })
  // Waiting for a seckill that stays makes sure the list has arrived before the others are found
  // missing.
  await sees('肩颈舒缓')
  expect(seen()).not.toMatch(/菊花枸杞|洗手液/)
})

test('a customer finds his own bargains on top; members’ prices are for members', async () => {
  const platform = createPlatform()
  // A negative number of days lies ahead: the bargain ends in half a day and is still running.
  const endDate = platform.daysAgo(-0.5)
  platform.rows(bargains).push({ id: 7, offerId: 7501, uid: 1001, endDate, cuts: [] })
  Object.assign(platform.rows(configuration)[0]!, { is_visible_for_members: '1' })
  await openApp({ route: '/activity/bargain/index/index', user: 1001, platform })
  await sees(/我的砍价.*砍价后￥会员可见 ?继续砍价 ?全民砍价/)
  // The sign alone may stay, as in ￥会员可见; only a sign followed by a digit gives a price away.
  expect(seen()).not.toMatch(/￥\d/)
  await tap('预约提醒')
  // The tap leads to another page instead of setting a reminder, so the table must still be empty.
  expect([route(), platform.rows(reminders)]).toEqual(['mine/company/company', []])
})

test.each([
  ['id=baozhang', '/api/help/detailV2', { code: 'baozhang' }, '正品保障'],
  ['id=301&type=1', '/api/content/detail', { id: '301' }, '一枚小标签'],
])('the article %s opens, and its card opens it again', async (query, path, data, title) => {
  const platform = await openApp({ route: `/activity/content/content?${query}` })
  await sees(title)
  // The whole list of requests is compared, so the article is fetched exactly once. A word as id
  // is sent as `code`, while the one with type=1 goes to another path as `id`.
  expect(asked(platform, path)).toEqual([data])
  // The card's own path is opened next, which proves that it carries everything needed to find the
  // article.
  const card = await topPage()!.shareCard('share')
  await openApp({ route: card!.path, platform })
  await sees(title)
})
