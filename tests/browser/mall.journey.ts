/*
 * Opens the two mall pages and a store, takes a coupon and keeps pictures of what is shown.
 */
import { expect, test } from 'vitest'
import { isTold, openApp, picture } from './support'

test('a customer walks through the mall from top to bottom and takes a coupon on the way', async () => {
  const page = await openApp({ path: '/pages/shop/index', signedInAs: 1003 })
  await page.getByText('整点秒杀').waitFor()
  await picture(page, 'mall')
  await page.getByRole('button', { name: '立即领取' }).first().tap()
  await isTold(page, '领取成功')

  for (const title of ['店长推荐', '搭着买更省', '附近门店', '读一读'])
    await page.getByRole('heading', { name: title }).scrollIntoViewIfNeeded()
  await picture(page, 'mall-end')
  // Counted once and without waiting: after the walk down to the last heading no pulsing
  // placeholder may be left.
  expect(await page.locator('.animate-pulse').count()).toBe(0)
})

test('the second mall page and a store of it open by their addresses', async () => {
  const page = await openApp({ path: '/product/index/index?merchantId=12' })
  await page.getByText('整点秒杀').waitFor()
  await picture(page, 'second-mall')
  const store = await openApp({ path: '/product/shop/index?id=15' })
  await store.getByText('精选项目').waitFor()
  // The two states are counted together, so exactly one of them must be shown, open or closed,
  // whatever the hour.
  expect(await store.getByText('营业中').or(store.getByText('休息中')).count()).toBe(1)
  await picture(store, 'store')
})
