/*
 * Checks what open pages do when a locked phone wakes: which ask again, and what they keep.
 * `sleep` hides the document, moves the clock on and shows it again, and the platform's list of
 * calls tells whether a page asked anew. One or two minutes away bring no new data, while ten do,
 * except for a report that is being read.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { offers } from '@server/tables/activity/offers'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { followForeground } from '@/kit/foreground'
import { navigateTo } from '@/kit/pages'
import { dateText } from '@/rules/dates'
import { asked, beAtNoonInJune, openApp, seen, sees, settled, tap } from './support/app'

followForeground()

/** The phone is locked for so many minutes; the browser's own clock stands still meanwhile. */
async function sleep(minutes: number): Promise<void> {
  const turn = (isHidden: boolean) => {
    // `hidden` can't be assigned, so its getter is replaced, and the event a browser would send is
    // dispatched by hand.
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(isHidden)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  turn(true)
  // The clock moves between hiding and showing, so the time away reads as `minutes`.
  vi.setSystemTime(Date.now() + minutes * 60_000)
  turn(false)
  // What the showing asks for comes first.
  await new Promise((resolve) => setTimeout(resolve, 150))
  await settled()
}

const SECKILL = '/activity/seckill/seckill?merchantId=11'

test('a sale that ended while the phone slept is over, and one that began can be bought', async () => {
  beAtNoonInJune()
  const platform = createPlatform()
  const [sale, next] = platform.rows(offers).filter(({ type }) => type === 2)
  // One sale ends at the very moment the next begins, a minute ahead, so two minutes of sleep
  // carry the page past both.
  sale!.endTime = next!.startTime = dateText(Date.now() + 60_000)
  // The splice empties the platform's own array and refills it with these two.
  platform.rows(offers).splice(0, Infinity, sale!, next!)
  await openApp({ route: SECKILL, user: 1001, platform })
  await sees(/距结束 ?00天00:00:\d\d.*距?开始/)
  await sleep(2)
  expect(seen()).toMatch(/已结束.*距结束/)
  // The texts have changed without a second call, so they follow the clock and not a fresh answer.
  expect(asked(platform, '/api/activity/listNew')).toHaveLength(1)
  await sleep(10)
  expect(asked(platform, '/api/activity/listNew')).toHaveLength(2)
})

test('after minutes away a coupon that was taken elsewhere reads so', async () => {
  const platform = await openApp({ route: '/product/couponList/index', user: 1001 })
  await sees('全场通用')
  // Splitting gives one more than the number of marks, which does no harm as only differences are
  // compared.
  const taken = () => seen().split('已领取').length
  const before = taken()
  const [, coupon] = platform.rows(takenCoupons)
  platform.rows(takenCoupons).push({ ...coupon!, id: 9000 })
  await sleep(1)
  expect(taken()).toBe(before)
  await sleep(10)
  expect(taken()).toBe(before + 1)
})

test('what its user has chosen stays, as does a report that he reads', async () => {
  const platform = await openApp({ route: '/course/list/index', user: 1005 })
  await tap('茶艺入门')
  await sleep(10)
  const [, chosen, again] = asked(platform, '/api/lesson/list')
  // The calls are the opening, the choice and the waking; the last equals the second, so the
  // category was kept.
  expect([chosen!.cateId, again]).toEqual([expect.any(String), chosen])
  navigateTo('/finance/statement/index')
  await sees('营业额')
  await sleep(10)
  expect(asked(platform, '/api/order/dataBoardV2')).toHaveLength(1)
})
