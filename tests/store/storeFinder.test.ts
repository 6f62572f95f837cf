/*
 * Opens the finder of stores in its different uses and checks what a choice leaves behind: the
 * current store in `MERCHANT`, a small shop in `smallShop`, data on the page below, or an event
 * for a listener. The query decides which of these happens. Later tests cover the order of the
 * list, fresh data on return and answers that arrive late.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { configuration } from '@server/tables/config'
import { stores } from '@server/tables/store/stores'
import { onAppEvent } from '@/kit/appEvents'
import { navigateTo, topPage } from '@/kit/pages'
import type { Store } from '@/records/store'
import { getStorage, setStorage } from '@/utils/request'
import { fault, openApp, route, screen, seen, sees, settled, tap, type } from '../support/app'

const FINDER = '/merchant/nearby/nearby'
/**
 * `dispatchEvent` doesn't wait for the search it starts, so callers decide whether to settle
 * first. The event bubbles, so handlers on outer elements hear it too.
 */
const key = (name: string) =>
  screen()
    .getByPlaceholderText('搜索您想要找的网点')
    .dispatchEvent(new KeyboardEvent('keydown', { key: name, bubbles: true }))

test('a store that is found becomes the current one and goes back', async () => {
  await openApp()
  setStorage('smallShop', { id: 16 })
  navigateTo(FINDER)
  await sees('半夏养生·湖滨深夜馆')
  await type('搜索您想要找的网点', '青屿')
  expect(seen()).toContain('半夏养生')
  key('Enter')
  await settled()
  expect(seen()).not.toContain('半夏养生')
  await tap('青屿茶事·西溪店')
  await sees('已切换至：')
  expect(getStorage('MERCHANT')).toMatchObject({ id: 12, time: expect.any(Number) })
  expect(getStorage('smallShop')).toBe('')
  await tap('我知道了')
  expect([route(), topPage()!.data.freshen]).toEqual(['pages/index/index', true])
})

// The first store is a small shop: 16 goes to `smallShop` while 11 becomes the current store. The
// second has none, and `undefined` means that no id is stored there.
test.each([
  ['陈立的精选小店', { merchantId: 11, query: { merchantId: 11, shopId: 16 } }, 16],
  ['青屿茶事·西溪店', { merchantId: 12, query: { merchantId: 12, shopId: '' } }, undefined],
])('%s is handed to the page that asked for a store', async (title, handed, smallShop) => {
  await openApp()
  topPage()!.setData({ scene: '77', query: {} })
  navigateTo(FINDER, { isChoose: true })
  await tap(title)
  expect(route()).toBe('pages/index/index')
  expect(topPage()!.data).toMatchObject({ ...handed, merchant: { title }, switch: false })
  expect(getStorage('MERCHANT').id).toBe(handed.merchantId)
  expect(getStorage('smallShop').id).toBe(smallShop)
})

test('the stores of a product are there to be read, or for whoever listens', async () => {
  await openApp({ route: FINDER, query: { productId: 2001 } })
  await sees('青屿茶事·西溪店')
  expect([topPage()!.window.title, seen()]).toEqual([
    '适用门店',
    expect.not.stringMatching(/半夏|总店/),
  ])
  await tap('青屿茶事·西溪店')
  expect(route()).toBe('merchant/nearby/nearby')

  let heard: Store | undefined
  onAppEvent('productChooseMerchant', (store: Store) => (heard = store))
  navigateTo(FINDER, { productId: 2001, productChoose: true })
  await settled()
  await tap('青屿茶事·西溪店')
  expect([heard?.id, getStorage('MERCHANT')]).toEqual([12, ''])
})

test('without a search the stores where the customer buys come first, and no store comes twice', async () => {
  const platform = createPlatform()
  platform.rows(configuration)[0]!.Many_Store = 0
  await openApp({ platform, user: 1001 })
  setStorage('MERCHANT', { id: 15 })
  navigateTo(FINDER)
  await sees(/常用门店.*湖滨深夜馆.*当前门店.*最近下单.*附近门店/)
  expect(screen().queryByPlaceholderText(/搜索/)).toBeNull()
  topPage()!.fire('reachBottom')
  await sees('没有更多了')
  // The labels of the call buttons stand for the listed stores. List and set being equally long
  // shows that none repeats, and the table gives the expected number.
  const titles = screen()
    .getAllByLabelText(/^致电/)
    .map((button) => button.getAttribute('aria-label'))
  const selling = platform.rows(stores).filter(({ isGoods }) => isGoods === 1)
  expect([titles.length, new Set(titles).size]).toEqual([selling.length, selling.length])
})

test('a store on the map is asked for again whenever it is shown', async () => {
  const platform = await openApp({ route: FINDER })
  await tap('去青屿茶事·西溪店')
  await sees('联系电话：0571-80000012')
  navigateTo('/pages/service/index')
  // The row changes while the finder is covered, so the new number can only come from a fresh
  // request.
  platform.rows(stores).find(({ id }) => id === 12)!.phone = '400-1'
  topPage()!.back()
  await settled()
  expect(seen()).toContain('联系电话：400-1')
})

test('a late answer to an earlier search changes nothing', async () => {
  const platform = await openApp({ route: FINDER })
  // Put in after opening, so that the one slow answer goes to the search for 半夏. No `settled`
  // follows its Enter, which lets the second search overtake it.
  fault(platform, { path: '/api/merchant/page', kind: 'slow', ms: 50, times: 1 })
  await type('搜索您想要找的网点', '半夏')
  key('Enter')
  await type('搜索您想要找的网点', '青屿')
  key('Enter')
  await sees('青屿茶事·西溪店')
  // 70 ms outlast the delay of 50, so the late answer has arrived before the check.
  await new Promise((resolve) => setTimeout(resolve, 70))
  await settled()
  expect(seen()).not.toContain('半夏')
})
