/*
 * Covers finding goods: search with a price filter, the choice of a variant, sharing, a list that
 * loads further, and the category column. Page locators are scoped by route, because list and
 * detail show the same texts. The shared link is taken from the messaging sheet and opened by a
 * second person, whose visit must leave a referral row naming the sharer.
 */
import type { Locator } from 'playwright-core'
import { expect, test } from 'vitest'
import { referrals } from '@server/tables/account/accounts'
import { configuration } from '@server/tables/config'
import { openApp, picture, platform } from './support'

test('a customer finds a product, chooses, and shares it; a friend buys where he did', async () => {
  const page = await openApp({ path: '/product/search/search', signedInAs: 1004 })
  const on = (route: string) => page.locator(`[data-route="product/${route}"]`)

  await page.getByPlaceholder('搜索你想要的商品').fill('茶')
  await page.getByPlaceholder('搜索你想要的商品').press('Enter')
  const list = on('list/list')
  await list.getByText('手绘青瓷茶壶').waitFor()
  await list.getByText('筛选').tap()
  await list.getByPlaceholder('最高价').fill('300')
  await picture(page, 'filter')
  await list.getByText('确定').tap()
  // The teapot was listed before the price limit of 300; its disappearance shows that the filter
  // was applied, and not merely closed.
  await list.getByText('手绘青瓷茶壶').waitFor({ state: 'detached' })
  await picture(page, 'product list')
  await list.getByText('明前特级龙井').tap()

  const detail = on('detail/detail')
  await detail.getByText('立即购买').tap()
  await detail.getByRole('radio', { name: '125g' }).tap()
  await picture(page, 'SKU chooser')
  await detail.getByRole('dialog').getByText('加入购物车').tap()
  await detail.getByText('125g / 单罐').waitFor()
  await detail.getByText('￥578.00').first().waitFor()
  // The picture is taken once the chooser has left the document, so that it doesn't cover the
  // detail.
  await detail.getByRole('dialog').waitFor({ state: 'detached' })
  await picture(page, 'product detail')

  await detail.getByText('分享', { exact: true }).tap()
  await detail.getByText('生成海报').tap()
  await detail.getByAltText('海报').waitFor()
  await picture(page, 'product poster')
  await detail.getByText('关闭').tap()
  await detail.getByText('分享', { exact: true }).tap()
  await detail.getByText('微信好友').tap()
  const link = await page.locator('.messaging-sheet').getByText(/http/).textContent()

  // Keeps what follows the "#", which is the route with its query, including the sharer's mark.
  const friend = await openApp({ path: link!.trim().split('#')[1], signedInAs: 1001 })
  await friend.getByText('明前特级龙井 头采嫩芽礼罐装').last().waitFor()
  // The referral may be recorded after the product is visible, so the newest row is polled.
  await expect
    .poll(() => platform.rows(referrals).at(-1))
    .toMatchObject({ uid: 1001, pid: '1004', shareCode: expect.any(String) })
})

test('a list goes on by itself as long as its end is on the screen', async () => {
  const page = await openApp({ path: '/product/sort/sort' })
  await page.getByText('没有更多了').waitFor()
  // Nothing scrolls here: more than six articles must arrive by the list's own loading.
  await expect.poll(() => page.getByRole('article').count()).toBeGreaterThan(6)
})

test('a tapped category comes to lie at the top of the column', async () => {
  // The setting has to be in place before the app opens and reads its configuration.
  Object.assign(platform.rows(configuration)[0]!, { Product_Sort_ico: 1 })
  const page = await openApp({ path: '/pages/service/index' })
  const column = page.getByRole('navigation').filter({ hasText: '滋补养生' })
  const topOf = async (place: Locator) => (await place.boundingBox())!.y
  await column.getByText('滋补养生').tap()
  const section = page.locator('section').filter({ hasText: '滋补养生' }).last()
  // A precision of -1 allows a difference below 5 pixels between the tops of section and column;
  // polling waits out the scrolling.
  await expect.poll(async () => (await topOf(section)) - (await topOf(column))).toBeCloseTo(0, -1)
})
