/*
 * Drives the merchant pages on a keeper's phone and the matching customer pages on a buyer's
 * phone, both against one platform whose tables the test reads directly. The steps build on one
 * another: order 5009 has to be shipped before the buyer can see its parcels, and his pay code has
 * to exist before the keeper can charge it. Changed screens are waited for before the next tap,
 * since a tap alone doesn't say that the server has answered.
 */
import { expect, test } from 'vitest'
import { payCodes } from '@server/tables/loyalty/payCodes'
import { balanceOf } from '@server/tables/loyalty/wallet'
import { orders } from '@server/tables/order/orders'
import { stateOf } from '@server/tables/order/orderState'
import { products } from '@server/tables/product/products'
import { play } from '../support/backstage'
import { isTold, openApp, picture, platform, topPage } from './support'

const KEEPER = 1002
const BUYER = 1003

test('a day at the counter: two parcels, a pick-up, 25 yuan from a pay code, and a product off and on the shelf', async () => {
  const order = platform.rows(orders).find(({ id }) => id === 5009)!
  const page = await openApp({ path: '/merchant/index', signedInAs: KEEPER })
  const screen = topPage(page)
  // A string has to match the whole name, while a pattern such as /^快递公司/ leaves open what follows
  // the label. Of several buttons with one name the first is taken.
  const press = (name: string | RegExp) =>
    screen.getByRole('button', { name, exact: true }).first().tap()
  // Changing the hash moves the running app to another route without loading it anew.
  const go = (route: string) => page.evaluate((to) => (location.hash = to), `#${route}`)
  const confirm = () => page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await screen.getByText('经营简报').waitFor()
  await picture(page, 'desk of a store')

  await press('确认发货')
  await screen.getByRole('switch').tap()
  // With 0 in the first field, the split makes the second parcel, 发货单2. One parcel then goes by
  // courier and the other by the store's own messenger, and the buyer must find both.
  await screen.getByRole('textbox').first().fill('0')
  await press('拆单')
  await screen.getByText('发货单2').waitFor()
  await picture(page, 'an order in two parcels')
  await press('确认发货')
  await press(/^快递公司/)
  await press('云雀速运')
  await screen.getByPlaceholder('请输入快递单号').fill('YQ778899')
  await press('确定')
  await press('确认')
  await screen.getByText('已发货').waitFor()
  await press('确认发货')
  await press(/^发货方式/)
  await press('自主配送')
  await screen.getByPlaceholder('请输入配送人姓名').fill('小马')
  await screen.getByPlaceholder('请输入联系方式').fill('13600000006')
  await press('确定')
  await press('确认')
  // nth counts from 0, so this waits for the second 已发货; the first parcel's mark is there already
  // and would end a plain wait at once.
  await screen.getByText('已发货').nth(1).waitFor()
  expect(stateOf(order, platform)).toBe(5)

  await go('/merchant/search?searchValue=5010')
  await press('提货出库')
  await confirm()
  await screen.getByText('已完成').waitFor()

  const buyer = await openApp({
    path: '/mine/deliverExtend/deliverExtend?orderId=5009',
    signedInAs: BUYER,
  })
  await buyer.getByText('YQ778899').waitFor()
  await buyer.getByText('配送员小马正在为您配送').waitFor()
  await picture(buyer, 'two parcels on their way')
  await buyer.evaluate(() => (location.hash = '#/mine/payCode/payCode'))
  // The buyer's page has the code made on the server, so the keeper can't go on before a row is
  // there.
  await expect.poll(() => platform.rows(payCodes).length).toBeGreaterThan(0)
  // Read before the keeper charges anything; the keys 2 and 5 make 25, which must be the whole
  // difference afterwards.
  const before = Number(balanceOf(platform, BUYER))
  await go(`/merchant/scanPay?scene=${platform.rows(payCodes).at(-1)!.key}`)
  await screen.getByText('苏雨晴').waitFor()
  for (const key of ['2', '5', '确定'])
    await screen.getByRole('button', { name: key, exact: true }).tap()
  await page.getByText('成功扣除25元').waitFor()
  await picture(page, 'taken by a pay code')
  await confirm()
  expect(before - Number(balanceOf(platform, BUYER))).toBe(25)

  await go('/businessProduct/addProduct/addProduct?id=2303')
  await screen.getByPlaceholder('请输入商品标题').fill('当季栗子仁')
  await picture(page, 'product form')
  await press('保存')
  // Saving puts the product into state 0. It is then passed backstage under its new title, which
  // therefore has to be the one typed above.
  await expect.poll(() => platform.rows(products).find(({ id }) => id === 2303)!.state).toBe(0)
  play(platform, '当季栗子仁', '通过')
  await go('/businessProduct/sort/sort')
  await screen.getByPlaceholder('搜索商品或者商品标签').fill('当季栗子仁')
  await screen.getByPlaceholder('搜索商品或者商品标签').press('Enter')
  // The product is on the shelf at this point, so the tap takes it off.
  await screen.getByRole('switch', { name: '当季栗子仁上架' }).tap()
  await isTold(page, '下架成功')
  await picture(page, 'own products')
})
