/*
 * Signs in for the day, gives a coupon to a friend and looks at the levels on offer, with one page
 * for the giver and one for the friend. The two are joined by the row of the coupon: the giver's
 * steps mark it as offered, its gift id goes into the friend's address, and accepting it must
 * change its owner.
 */
import { expect, test } from 'vitest'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { pointsOf } from '@server/tables/loyalty/points'
import { openApp, picture, platform } from './support'

test('a day signed, a coupon given to a friend, a level bought', async () => {
  const page = await openApp({ path: '/integralshop/task/index', signedInAs: 1001 })
  const press = (name: string | RegExp) => page.getByRole('button', { name }).last().tap()
  const follow = (route: string) => page.evaluate((hash) => (location.hash = hash), `#${route}`)
  const before = pointsOf(platform, 1001)
  await press(/签到/)
  await page.getByText('今日已签到').waitFor()
  expect(pointsOf(platform, 1001)).toBeGreaterThan(before)
  await picture(page, 'points desk')
  await page.getByText('积分记录').tap()
  await page.getByText('签到').last().waitFor()

  await follow('/mine/coupons/coupons')
  await press('转赠')
  await press('赠送')
  await page.locator('.messaging-sheet').getByRole('button').last().tap()
  await expect.poll(() => platform.rows(takenCoupons).some(({ offeredAt }) => offeredAt)).toBe(true)
  // This row is read again at the end without a new lookup, so the check of `gift.uid` relies on
  // the table changing its rows in place.
  const gift = platform.rows(takenCoupons).find(({ offeredAt }) => offeredAt)!

  const friend = await openApp({
    path: `/mine/give/index?id=${gift.giftIds![0]}&pName=小满&userId=1001`,
    signedInAs: 1004,
  })
  await picture(friend, 'coupon from a friend')
  await friend.getByRole('button', { name: '立即领取' }).tap()
  await friend.getByRole('dialog').getByRole('button', { name: '去查看' }).tap()
  await friend.getByText('未使用').first().waitFor()
  expect(gift.uid).toBe(1004)

  await friend.evaluate(() => (location.hash = '#/open/index/index'))
  // Either wording will do, to open a level or to renew it.
  await friend.getByRole('button', { name: /^立即(开通|续费)$/ }).waitFor()
  await picture(friend, 'levels')
})
