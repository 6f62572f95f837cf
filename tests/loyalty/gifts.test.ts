/*
 * Plays out what customers give, win and use up: coupons passed to a friend, prizes of a draw,
 * visits of a service card, and a live room. Some tests tap through the opened app, others talk to
 * the server alone through ask. One platform is handed from user to user, so that what one gives
 * away is what the next one finds. Its rows are live: tests change them to set the stage and read
 * them for the result.
 */
import { describe, expect, test, vi } from 'vitest'
import { tokens } from '@server/people'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { draws, joins, prizes } from '@server/tables/loyalty/draws'
import { cardUses } from '@server/tables/loyalty/serviceCards'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack, navigateTo, topPage } from '@/kit/pages'
import type { HeldCoupon } from '@/records/coupon'
import {
  answer,
  consent,
  fault,
  openApp,
  route,
  seen,
  sees,
  settled,
  tap,
  tapTwice,
  toast,
} from '../support/app'
import { ask } from '../server/client'
import { play } from '../support/backstage'

describe('coupons in hand', () => {
  test('one goes to one friend, and is no longer its giver’s', async () => {
    const platform = await openApp({ route: '/mine/coupons/coupons', user: 1001 })
    await sees('未使用(2)')
    await sees('已使用(1)')
    await sees('已失效(1)')
    await tap('转赠')
    await tap('赠送')
    const sheet = () => document.querySelector('.messaging-sheet')?.textContent
    // The giver's name has to stand encoded in the shared link, as it is followed by further
    // parameters.
    await vi.waitFor(() => expect(sheet()).toContain(`pName=${encodeURIComponent('林小满')}&`))
    await consent('发送')
    await sees('未使用(1)')
    // offeredAt marks the coupon as being on offer. The row is the platform's own, so changing it
    // below acts on the server, and its uid later tells who has got the coupon.
    const given = platform.rows(takenCoupons).find(({ offeredAt }) => offeredAt)!

    const link = `/mine/give/index?id=${given.giftIds![0]}&pName=小满&userId=1001`
    await openApp({ route: link, platform })
    await sees('恭喜您！获得好友小满')
    await openApp({ route: link, user: 1003, platform })
    await sees('立即领取')
    // Somebody else is faster, and gives it back.
    const { offeredAt } = given
    // Takes the coupon off offer while the page of user 1003 still shows the button. His tap has
    // to be turned down and the button has to go; afterwards the old value is put back so that
    // user 1004 can accept.
    given.offeredAt = undefined
    await tap('立即领取')
    expect([toast(), seen().includes('立即领取')]).toEqual(['优惠券已被领取或已退回', false])
    given.offeredAt = offeredAt
    await openApp({ route: link, user: 1004, platform })
    await tap('立即领取')
    await answer('confirm')
    expect(route()).toBe('mine/coupons/coupons')
    expect(given.uid).toBe(1004)
    // The link still opens once the coupon is taken, but offers nothing to receive.
    await openApp({ route: link, user: 1003, platform })
    await sees('恭喜您')
    expect(seen()).not.toContain('立即领取')
  })

  test('without an answer the coupon is not on its way', async () => {
    const platform = await openApp({ route: '/mine/coupons/coupons', user: 1001 })
    fault(platform, { path: '/api/v3/coupon/give/share', kind: 'silent', times: 1 })
    await tap('转赠')
    await tap('赠送')
    // Without an answer nothing may be marked as given, and the giver has to be left on the page
    // where he can try again.
    expect(platform.rows(takenCoupons).some(({ offeredAt }) => offeredAt)).toBe(false)
    expect(seen()).toContain('赠送一张优惠券')
  })
})

test('who has given away his one coupon can take no second; his friend can still take his own', async () => {
  const giver = ask(1003)
  const { rows } = giver.platform
  const take = () => giver.send('/api/coupon/receive', { id: 1801 })
  await take()
  const { id } = rows(takenCoupons).at(-1)!
  await giver.send('/api/v3/coupon/give/share', { id })
  // Turns the token over to user 1004, so that the same client now speaks for the friend; further
  // down it is turned back.
  rows(tokens)[0]!.uid = 1004
  expect((await giver.send('/api/v3/coupon/give/receive', { id })).code).toBe(0)
  // Coupon 1801 allows one each. The one that user 1004 was given doesn't use up his turn, so his
  // first take succeeds and the second is refused. User 1003 no longer holds his, but his turn
  // stays used.
  expect((await take()).code).toBe(0)
  expect((await take()).msg).toBe('超出优惠券领取限制，无法领取')
  rows(tokens)[0]!.uid = 1003
  expect((await take()).msg).toBe('超出优惠券领取限制，无法领取')
})

test.each(['/api/coupon/receive', '/api/coupon/receiveCoupon'])(
  'by %s nobody takes the coupon of a level that he has not',
  async (path) => {
    const { platform, send } = ask(1001)
    const before = platform.rows(takenCoupons).length
    await send(path, { id: 1810 })
    // The refusal is judged by the table and not by the reply, for both paths alike.
    expect(platform.rows(takenCoupons)).toHaveLength(before)
  },
)

test('a coupon that was won arrives once its draw is held, and is worth what the prize says', async () => {
  // Some of the coupons that he holds end at midnight.
  let now = new Date().setHours(12, 0)
  // The server reads the time through this function, so raising the variable later moves its
  // clock.
  const guest = ask(1001, { now: () => now })
  const { rows } = guest.platform
  const [prize] = rows(prizes).filter(
    ({ drawId, title }) => drawId === 3402 && title.includes('券'),
  )
  // One prize gets chance 1 and the others 0, so that the draw can only end with the coupon.
  for (const other of rows(prizes)) other.chance = other === prize ? 1 : 0
  const held = async () =>
    (await guest.get<HeldCoupon[]>('/api/coupon/user', { couponState: 1, limit: 50 })).map(
      ({ couponAmount }) => `${couponAmount}元`,
    )
  const before = await held()
  await guest.send('/api/v3/activity/multi/joinDraw', { luckDrawId: 3402 })
  // He has won already, but the draw is not held yet, so the coupon must not show.
  expect(await held()).toEqual(before)
  // Four minutes carry the clock past the moment at which draw 3402 is held.
  now += 4 * 60_000
  // New coupons come first, so cutting as many off the end as there were before leaves what has
  // arrived. This needs at least one earlier coupon: slice(0, -0) would give an empty list.
  const arrived = (await held()).slice(0, -before.length)
  expect(arrived).toEqual([/\d+元/.exec(prize!.title)![0]])
  expect(await held()).toHaveLength(before.length + 1)
})

test('a visit of a service card is served once, and says so', async () => {
  const platform = await openApp({ route: '/service/secondCard/secondCard', user: 1001 })
  await sees('未使用(8)')
  await tap('去使用')
  await tap('去使用')
  await sees('待使用')
  // Read before the visit is served, to check at the end that the page no longer shows it.
  const code = /CK\d+/.exec(seen())![0]
  navigateBack()
  play(platform, '林小满的肩颈舒缓十次卡', '核销一次')
  const used = platform.rows(cardUses).filter(({ uid, useTime }) => uid === 1001 && useTime)
  // The visit just served is among these three, and as the last row it is the one opened next.
  expect(used).toHaveLength(3)
  navigateTo(`/service/cardDetail/index?id=${used.at(-1)!.id}`)
  await sees('核销人员：周启明')
  expect(seen()).not.toContain(code)
})

describe('a draw', () => {
  test('is joined as often as it allows; its prize gets an address', async () => {
    const platform = await openApp({ route: '/lottery/index/index', user: 1001 })
    // Limits the draw to one try per person on the live row, before the page with the draw's id is
    // opened.
    platform.rows(draws)[0]!.frequency = 1
    navigateTo('/lottery/index/index?id=3401')
    await tapTwice('参与抽奖')
    const own = () => platform.rows(joins).filter(({ uid }) => uid === 1001)
    await vi.waitFor(() => expect(own()).toHaveLength(1), 5000)
    // The wait ends with the first row, but the second tap could still have a request on its way,
    // so the rows are counted again once all is settled.
    await settled()
    expect(own()).toHaveLength(1)
    // What a draw yields is left to chance, so the prize is set by hand to one that has to be sent
    // and therefore asks for an address.
    own()[0]!.prizeId = 34_010
    navigateTo('/lottery/record/index?luckDrawId=3401')
    await tap('填写地址')
    await tap('林建国')
    await sees('收货地址')
    expect(own()[0]!.addressId).toBe(502)
    expect(topPage()!.route).toBe('lottery/record/index')
  })

  test('one that is drawn later tells nobody before', async () => {
    const platform = await openApp({ route: '/lottery/index/index?id=3402', user: 1001 })
    // Declining to be notified must not keep him from taking part.
    expectOutcome('subscription', 'refused')
    await tap('参与抽奖')
    await sees('等待开奖')
    expect(toast()).not.toContain('恭喜')
    const path = '/api/v3/activity/multi/luckDrawUserRecord'
    expect(platform.calls.some((call) => call.path === path)).toBe(true)
    navigateTo('/lottery/record/index?luckDrawId=3402')
    await sees('等待开奖')
    expect(seen()).not.toContain('填写地址')
  })
})

test('a live room is found by its code’s id and opens in the player', async () => {
  await openApp({ route: '/service/live/live', user: 1001 })
  await tap('明前龙井开采现场')
  await sees('进入直播间')
  expect(seen()).toContain('明前龙井开采现场')
})
