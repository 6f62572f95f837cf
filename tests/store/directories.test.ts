/*
 * Checks the lists of brands and factories: narrowing, searching, sorting, loading further pages
 * and where a card leads. Choices are made on the page, and their effect is read both from the
 * text shown and from the last query that reached the platform. Stores, ratings and sales are
 * edited in the tables before the page opens, so that the order and marks can be foreseen.
 */
import { expect, test } from 'vitest'
import { nextTick } from 'vue'
import { createPlatform } from '@server/index'
import { soldIn } from '@server/steps/promotion/sales'
import { reviews } from '@server/tables/order/reviews'
import { stores } from '@server/tables/store/stores'
import { askBeforeLeaving } from '@/kit/leaving'
import { topPage } from '@/kit/pages'
import { openApp, route, screen, seen, sees, tap, type } from '../support/app'

/**
 * The page asks again after a choice, so the latest call counts. Without any call yet this throws.
 */
const lastQuery = (platform: ReturnType<typeof createPlatform>) =>
  platform.calls.findLast(({ path }) => path === '/api/v3/morvane/merchant/page')!.data

test('brand merchants are narrowed by trade and place, searched for and put in order', async () => {
  const platform = await openApp({ route: '/merchant/shopList/index' })
  await sees(/青屿茶事.*半夏养生.*云朵礼造/)
  await tap('所在地区')
  await tap('浙江省')
  await tap('上海市')
  await tap('确定')
  // The two places were tapped the other way round; codes and names come out in the order of the
  // codes, 310000 before 330000.
  expect(lastQuery(platform)).toMatchObject({ provinces: '310000_330000', organizationType: '6' })
  await sees('上海市、浙江省')
  expect(seen()).not.toContain('山禾田')
  await tap('所属行业')
  await tap('医疗健康')
  await tap('确定')
  // The look-ahead refuses the second brand anywhere after the first, so one pattern checks both
  // presence and absence.
  expect(seen()).toMatch(/半夏养生(?!.*云朵礼造)/)
  await tap('医疗健康')
  await tap('清空选择')
  // Clearing drops the field from the query altogether instead of sending it empty.
  expect(lastQuery(platform)).not.toHaveProperty('industryIds')

  await tap('销量')
  await tap('热度')
  // The second field takes the place of the first; they don't add up, which is why the first
  // button is no longer pressed.
  expect(lastQuery(platform)).toMatchObject({ orderField: 'heat', order: 'desc' })
  expect(screen().getByText('销量').getAttribute('aria-pressed')).toBe('false')
  expect(seen()).toMatch(/半夏养生.*青屿茶事.*云朵礼造/)

  await type('搜索', '没有这样的店')
  screen()
    .getByPlaceholderText('搜索')
    .dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  await sees('暂无记录')
})

test('the way back closes an open panel first', async () => {
  await openApp({ route: '/merchant/merchantList/index' })
  await tap(/地区/)
  await sees('清空选择')
  // False means that the page is not left: this first attempt is used up by closing the panel. Vue
  // draws the change a tick later, hence the wait before looking.
  expect(await askBeforeLeaving()).toBe(false)
  await nextTick()
  expect(seen()).not.toContain('清空选择')
  expect(await askBeforeLeaving()).toBe(true)
})

test.each([
  { query: {}, button: '进店', opens: 'merchant/merchantDetail/index', with: { id: '13' } },
  {
    query: { packageType: 'pt' },
    button: '定制',
    opens: 'order/agree/index',
    with: { merchantId: '13', type: 'pt' },
  },
])('a factory card leads to $opens', async ({ query, button, opens, with: sent }) => {
  const platform = createPlatform()
  // Ten copies of the third store, each with an id and title of its own, make the list too long
  // for its first page, so the last one appears after the bottom is reached.
  for (let id = 30; id < 40; id++)
    platform.rows(stores).push({ ...platform.rows(stores)[2]!, id, title: `第${id}厂` })
  await openApp({ route: '/merchant/merchantList/index', query, platform })
  await sees(/禾木包装制造.*距离1025.72km/)
  expect(seen()).not.toContain('第39厂')
  topPage()!.fire('reachBottom')
  await sees('第39厂')
  await tap(button)
  expect([route(), topPage()!.query]).toEqual([opens, sent])
})

test('a brand is marked by the buyers of its goods, and stands where its sales put it', async () => {
  const platform = createPlatform()
  // With 2 for the goods and 3 for the service in all ratings, the mark is their mean, 2.5.
  for (const review of platform.rows(reviews))
    Object.assign(review, { productRating: 2, serviceAttitude: 3 })
  const [sold] = soldIn(platform).filter(({ merchantId }) => merchantId === 12)
  // The quantity is changed in the sale itself and is large enough to lead the order by sales.
  sold!.products[0]!.quantity = 9000
  await openApp({ route: '/merchant/shopList/index', platform })
  await tap('销量')
  await sees(/销量热度青屿茶事·西溪店2\.5分/)
})
