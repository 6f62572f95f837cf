/*
 * Follows a customer through lists, search, categories, a supplier's page and bundles, and checks
 * two things: which request a page sends and where a tap leads. The platform records its calls;
 * `asked` keeps those for product lists and `last` takes the latest, so a check must wait until
 * the page has settled. Settings and faults are put into a platform before the page opens or
 * before the action they are meant for. Numbers in queries reach the server and the next page as
 * text, which is why the expected values are strings.
 */
import { describe, expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { configuration } from '@server/tables/config'
import { navigateTo, topPage } from '@/kit/pages'
import { getStorage, setStorage } from '@/utils/request'
import {
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'

const LIST = '/product/list/list'
const SEARCH = '搜索你想要的商品'

/** What the lists of products were asked for, without what each page asks. */
const asked = (platform: Platform) =>
  platform.calls.filter(({ path }) => /product\/(list|store)$|shopProduct\/list$/i.test(path))
/**
 * Fails at the first property read if no list was requested yet.
 */
const last = (platform: Platform) => asked(platform).at(-1)!
/**
 * `queryAllByRole` returns an empty array where `getAllByRole` would throw, so an empty list
 * counts as 0.
 */
const cards = () => screen().queryAllByRole('article').length

/**
 * Scrolling is replaced by the page's own event. Waiting for things to settle lets the next page
 * arrive before anything is counted.
 */
async function reachBottom() {
  topPage()!.fire('reachBottom')
  await settled()
}

describe('the list of products', () => {
  test.each([
    [{ id: 100, title: '茶&茶具' }, '/api/v3/morvane/product/list', { categoryId: '100' }],
    [
      { merchantId: 12, merchantCategoryId: 101, shopId: 16 },
      '/api/v3/morvane/product/store',
      { merchantId: '12', merchantCategoryId: '101' },
    ],
    [
      { merchantId: 11, shopId: 16, searchTitle: '茶' },
      '/api/shopProduct/list',
      { sid: '16', title: '茶', type: '1' },
    ],
    [{ isLimitVip: '1', attr: 'boutique' }, '/api/v3/morvane/product/list', { isLimitVip: '1' }],
  ])('opened with %o asks %s', async (query, path, fields) => {
    const platform = await openApp({ route: LIST, query })
    expect(last(platform)).toMatchObject({ path, data: { ...fields, page: '1', sort: 'default' } })
    // For a shop's list the word travels as `title`, so `searchTitle` must not be sent beside it.
    expect('searchTitle' in last(platform).data).toBe(false)
    // The title 茶&茶具 contains the character that separates query fields, so it arrives whole only
    // if it was encoded on the way. Without a title the page falls back to 产品.
    expect(topPage()!.window.title).toBe('title' in query ? query.title : '产品')
    screen().getAllByRole('article')[0]!.click()
    // A product opened from a store's list takes the store and shop along, as text; from a general
    // list it takes its id alone.
    const { merchantId, shopId } = query as Record<string, unknown>
    const store = merchantId ? { merchantId: String(merchantId), shopId: String(shopId) } : {}
    expect(topPage()!.query).toEqual({ id: expect.any(String), ...store })
  })

  test('goes on until a page comes back short; another order or word begins it anew', async () => {
    const platform = await openApp({ route: LIST })
    await reachBottom()
    await reachBottom()
    // The opening and two further pages of ten make 30. A new order must drop these and start
    // again at page 1, hence the 10 below.
    expect(cards()).toBe(30)
    await tap('价格')
    expect([cards(), last(platform).data.sort]).toEqual([10, 'ltPrice'])
    await tap('价格')
    expect(last(platform).data).toMatchObject({ sort: 'gtPrice', page: '1' })

    // The answer for 茶 is held back 50 ms, so the one for 龙井 overtakes it. The wait of 70 ms lets
    // the late answer land; it must not replace or extend the single card found for 龙井.
    fault(platform, { path: '/api/v3/morvane/product/list', kind: 'slow', ms: 50, times: 1 })
    await type(SEARCH, '茶')
    await type(SEARCH, '龙井')
    await sees('亲，没有更多了')
    await new Promise((resolve) => setTimeout(resolve, 70))
    await settled()
    expect(cards()).toBe(1)
    // The list has shown its end, so reaching the bottom again must send no further request.
    const count = asked(platform).length
    await reachBottom()
    expect(asked(platform).length).toBe(count)
  })

  test('is filtered by bounds and values once the drawer is confirmed', async () => {
    const platform = await openApp({ route: `${LIST}?orgType=5_7` })
    await tap('筛选')
    // The bounds are entered the wrong way round and are sent swapped, 9 as the lower and 100 as
    // the upper. Comparing them as text would miss this, because '100' sorts before '9'.
    await type('最低价', '100')
    await type('最高价', '9')
    await tap('铜版纸')
    // Loads another page while the drawer is still unconfirmed: the request must not carry the
    // filters yet.
    await reachBottom()
    expect(last(platform).data).not.toHaveProperty('gePrice')
    await tap('确定')
    expect(last(platform).data).toMatchObject({ gePrice: '9', lePrice: '100', p_caizhi: '铜版纸' })
    // Choosing 全部 removes the field from the request altogether instead of sending it empty.
    await tap('筛选')
    await tap('全部')
    await tap('确定')
    expect(last(platform).data).not.toHaveProperty('p_caizhi')
  })

  test('of brands is narrowed by category; without any there is nothing to filter by', async () => {
    const platform = createPlatform()
    await openApp({ route: `${LIST}?orgType=6`, platform })
    await tap('筛选')
    await tap('花草茶')
    await tap('确定')
    expect(last(platform).data.categoryId).toBe('103')
    // The same list opened with a category already given offers no filter button.
    navigateTo(`${LIST}?orgType=6&id=103`)
    await settled()
    expect(screen().queryByText('筛选')).toBeNull()
  })
})

describe('search', () => {
  test('remembers what was typed, the latest first, and hands it on as it stands', async () => {
    await openApp({ route: '/pages/index/index' })
    // Set after the app has started and before the search page opens, which then shows the stored
    // words.
    setStorage('HISTORYS', ['x', '茶 & 杯', 'y'])
    navigateTo('/product/search/search?supplier=31&storeId=12')
    await sees('历史搜索')
    await type(SEARCH, '茶 & 杯')
    await tap('搜索', 1)
    // The word keeps its spaces and its & on the way. `storeId` is handed on, `supplier` is
    // dropped.
    expect(topPage()).toMatchObject({
      route: 'product/list/list',
      query: { searchTitle: '茶 & 杯', storeId: '12' },
    })
    expect(topPage()!.query).not.toHaveProperty('supplier')
    // The repeated word moves to the front without leaving its old entry behind.
    expect(getStorage('HISTORYS')).toEqual(['茶 & 杯', 'x', 'y'])
  })

  test('of a word from the past leaves its place; of nothing goes nowhere', async () => {
    await openApp({ route: '/product/search/search?shopId=16' })
    // `requestSubmit` fires the form's submit event, as pressing Enter would; nothing was typed,
    // so the page warns and stays.
    screen().getByPlaceholderText(SEARCH).closest('form')!.requestSubmit()
    expect([toast(), route()]).toEqual(['请输入商品名称', 'product/search/search'])
    setStorage('HISTORYS', ['x', 'y'])
    navigateTo('/product/search/search?shopId=17')
    await tap('y')
    // An exact comparison: `shopId` is not passed along. Tapping an old word also leaves the
    // history in its order, unlike typing one.
    expect(topPage()!.query).toEqual({ searchTitle: 'y' })
    expect(getStorage('HISTORYS')).toEqual(['x', 'y'])
  })
})

describe('categories', () => {
  test('keep the search word from one to the next', async () => {
    const platform = await openApp({ route: '/product/sort/sort', user: 1001 })
    await sees(/个优惠.*明前特级龙井/)
    await type('请输入商品名称搜索', '茶')
    await tap('礼品文创')
    expect(last(platform).data).toMatchObject({ categoryId: '300', searchTitle: '茶', page: '1' })
    // An emptied word must vanish from the next request, not travel as an empty string.
    await type('请输入商品名称搜索', '')
    await tap('节令礼盒')
    expect(last(platform).data).toMatchObject({ categoryId: '302' })
    expect(last(platform).data).not.toHaveProperty('searchTitle')
  })

  test('lead on before any store is chosen, and from a linked one to all goods', async () => {
    const platform = createPlatform()
    // Changes the live configuration row, so it has to happen before the app opens and reads it.
    Object.assign(platform.rows(configuration)[0]!, { Is_Store_Price_Stock: '1' })
    await openApp({ route: '/product/sort/sort?id=302', platform })
    await sees('全部')
    expect(last(platform).data).toMatchObject({ categoryId: '302' })
    await tap('全部')
    // Passes when the category is absent as well as when it is another one.
    expect(last(platform).data).not.toMatchObject({ categoryId: '302' })
    document.querySelector<HTMLElement>('article')!.click()
    await settled()
    expect(route()).toBe('product/detail/detail')
  })

  test.each(['0', '1'])('that cannot be read can be asked for again (icons: %s)', async (icons) => {
    const platform = createPlatform()
    Object.assign(platform.rows(configuration)[0]!, { Product_Sort_ico: icons })
    // The first reading of the categories fails and the next succeeds, so one tap on 重试 must be
    // enough. Both settings of the icons run through this.
    fault(platform, { path: '/api/category/list', kind: 'fail', times: 1 })
    await openApp({ route: '/product/sort/sort', platform })
    await tap('重试')
    expect(seen()).toContain('礼品文创')
  })

  test('stand as icons where the tenant wants it; their search is the mall’s', async () => {
    const platform = createPlatform()
    Object.assign(platform.rows(configuration)[0]!, { Product_Sort_ico: '1' })
    await openApp({ route: '/product/sort/sort', platform })
    // With icons on, a tap opens a page for the category with its id and title, and the search
    // field leads to the search page instead of filtering in place.
    await tap('花草茶')
    expect(topPage()!.query).toEqual({ id: '103', title: '花草茶' })
    topPage()!.back()
    await tap('请输入商品名称搜索')
    expect(route()).toBe('product/search/search')
  })
})

test('a supplier’s goods lead to their own pages', async () => {
  await openApp({ route: '/product/supplier/supplier?id=31' })
  await sees(/青屿茶事.*资质类型：企业.*月成交4862件/)
  await tap(/明前特级龙井/)
  expect(topPage()).toMatchObject({ route: 'product/detail/detail', query: { id: '2001' } })
})

test('bundles show their lowest price; their search takes the place of the list', async () => {
  await openApp({ route: '/product/merge/list?searchTitle=关怀' })
  // The amount is followed by 起, as a bundle shows the lowest of its prices. The second check
  // makes sure the word from the query really narrowed the list.
  await sees(/加班关怀包.*￥179\.00起/)
  expect(seen()).not.toContain('伴手礼')
  await tap('关怀')
  expect(topPage()).toMatchObject({
    route: 'product/search/search',
    query: { searchTitle: '关怀' },
  })
})
