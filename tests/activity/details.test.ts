/*
 * Drives the detail pages of seckills, newcomers' offers and community group-buys against a
 * simulated platform whose tables are plain arrays. A test edits rows, opens a route as some user,
 * taps buttons by their visible text, then compares toasts, page text and the next page's query
 * with the rows the platform now holds. Rows and the platform's clock are set before the page is
 * opened, because the page shows what it was served while loading.
 */
import { describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import type { Platform } from '@server/platform'
import { offers, reminders } from '@server/tables/activity/offers'
import { codes } from '@server/tables/codes'
import { configuration } from '@server/tables/config'
import { purchases } from '@server/tables/order/purchases'
import { topPage } from '@/kit/pages'
import { dateText } from '@/rules/dates'
import { postRequest } from '@/utils/request'
import {
  asked,
  comeBack,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
} from '../support/app'

const SECKILL = '/activity/seckillDetails/seckillDetails'
const NEWCOMERS = '/activity/newbornDetails/newbornDetails'
const COMMUNITY = '/product/groupDetail/groupDetail'

/**
 * Gives the row itself and not a copy, so writing to it changes what the platform serves. An id
 * that is not in the table ends in a TypeError at the first property read.
 */
const offer = (platform: Platform, id: number) =>
  platform.rows(offers).find((each) => each.id === id)!
/**
 * The page beneath has buttons with the same text as the dialog, such as 立即购买, so the search stays
 * inside the dialog and wants the exact trimmed text. It throws when no dialog is open.
 */
const inDialog = (name: string) =>
  [...screen().getByRole('dialog').querySelectorAll('button')]
    .find(({ textContent }) => textContent?.trim() === name)!
    .click()

/** A newcomer: signed in, and nothing ordered yet. */
function withNewcomer(platform = createPlatform()) {
  platform.rows(people).push({ id: 9, nickName: '新来的', isDistriUser: 0, listMerchant: [] })
  return platform
}

test('who waits for a seckill is reminded of it, and buys at its price once it begins', async () => {
  // Date and setTimeout stay real. The platform's time comes from `now` instead, so the test has
  // to move `now` and the faked timers separately.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] })
  let now = new Date(2024, 2, 8, 12).getTime()
  const platform = createPlatform({ now: () => now })
  const { startTime } = offer(platform, 7204)
  const start = new Date(startTime).getTime()
  // The end is put one minute after the start, so that 60,000 ms of timers later in the test carry
  // the countdown past it.
  offer(platform, 7204).endTime = dateText(start + 60_000)
  now = start - 3000
  await openApp({ route: `${SECKILL}?acid=7204&id=2002`, user: 1001, platform })
  await sees(/39\.90.*距开始还剩.*预约提醒$/)
  await tap('预约提醒')
  expect([toast(), platform.rows(reminders)[0]?.offerId]).toEqual(['预约成功', 7204])
  await tap('已选')
  expect(toast()).toBe('活动还未开始')

  // The page opened 3000 ms before the start. Moving the platform's clock and the page's timers by
  // the same 3000 ms brings both to the start exactly.
  now += 3000
  await vi.advanceTimersByTimeAsync(3000)
  await sees(/距结束还剩.*加入购物车 ?立即购买$/)
  await tap('立即购买')
  inDialog('立即购买')
  await settled()
  expect(platform.rows(purchases).at(-1)).toMatchObject({ offerId: 7204, isDirect: true })
  expect(topPage()!.query).toMatchObject({ orderType: '3', activityId: '7204' })
  await sees('39.90')

  topPage()!.back()
  // Only the timers move here; `now` stays at the start. The end is therefore noticed by the
  // countdown on the page that was returned to.
  await vi.advanceTimersByTimeAsync(60_000)
  await sees('活动已结束')
})

test.each([
  ['a seckill that is sold out', SECKILL, 7201, 2101, 1001, '活动产品已售罄'],
  ['new customers’ goods to others', NEWCOMERS, 7400, 2301, 1003, '您不是新用户'],
])('nobody buys %s', async (_, page, acid, id, user, text) => {
  const platform = await openApp({ route: `${page}?acid=${acid}&id=${id}`, user })
  for (const button of ['立即购买', '加入购物车']) {
    await tap(button)
    expect(toast()).toBe(text)
  }
  expect(screen().queryByRole('dialog')).toBeNull()
  // The toasts prove only that the page holds the buyer back. Posting the purchase directly goes
  // past the page, and the unchanged row count shows that the platform refuses it too.
  const before = platform.rows(purchases).length
  const body = { productId: id, skuId: id * 100, quantity: 1, merchantId: 11, activityId: acid }
  await postRequest('/api/purchase/direct/buy', body)
  expect(platform.rows(purchases)).toHaveLength(before)
})

test.each([
  [SECKILL, 7202, 2007, /48小时发货/, /门店直供|现货/],
  [NEWCOMERS, 7400, 2301, /即时达.*48小时发货.*现货/, /门店直供/],
  // Fetched at the store.
  [COMMUNITY, 7100, 2304, /门店直供/, /48小时发货/],
])(
  '%s promises what whoever hands the goods over does',
  async (page, acid, id, promises, others) => {
    await openApp({ route: `${page}?acid=${acid}&id=${id}&merchantId=12`, user: 1001 })
    await sees(promises)
    // The text is read at once, without waiting. It has to follow the awaited `sees`, or it would
    // pass on a page that has not loaded yet.
    expect(seen()).not.toMatch(others)
  },
)

test('who is new puts a special into his cart, which counts it at once', async () => {
  const platform = withNewcomer()
  await openApp({ route: `${NEWCOMERS}?acid=7400&id=2301`, user: 9, platform })
  await tap('加入购物车')
  inDialog('加入购物车')
  await settled()
  expect(platform.rows(purchases).at(-1)).toMatchObject({ uid: 9, offerId: 7400 })
  // The anchor keeps 加入购物车 out of the match, as that text only ends in 购物车.
  expect(screen().getByRole('button', { name: /^购物车/ }).textContent).toContain('1')
})

test('of the pieces that are left nobody gets more, however many the SKU has', async () => {
  const platform = createPlatform()
  // 300 offered less 299 paid leaves 1. Raising the quantity in the dialog asks for 2, and the
  // toast names the 1 that remains.
  Object.assign(offer(platform, 7100), { quantity: 300, payQuantity: 299 })
  await openApp({ route: `${COMMUNITY}?acid=7100&id=2304`, user: 1001, platform })
  await tap('立即购买')
  await sees('库存1件')
  await tap('增加')
  inDialog('立即购买')
  await settled()
  expect(toast()).toBe('非常的抱歉，本产品库存量剩余1')
})

describe('an activity', () => {
  test('that is gone says so; one that did not come is asked for again', async () => {
    const platform = createPlatform()
    // Given without `times`, the fault lasts until the list of faults is emptied, so the retry can
    // only succeed after that.
    fault(platform, { path: '/api/activity/detail', kind: 'fail' })
    await openApp({ route: `${COMMUNITY}?acid=7100&id=2304`, user: 1001, platform })
    await sees('活动没有打开')
    platform.faults.length = 0
    await tap('重试')
    await sees('人已拼')
    // The answer is a bare number in place of an activity. The page takes it as gone, both when it
    // is shown again and when it is opened afresh.
    fault(platform, { path: '/api/activity/detail', kind: 'answer', data: 2001 })
    comeBack()
    await sees(/活动不存在$/)
    await openApp({ route: `${COMMUNITY}?acid=7100&id=2304`, user: 1001, platform })
    await sees(/活动不存在$/)
    // This page never had an activity to show, so not even a price sign may appear.
    expect(seen()).not.toContain('￥')
  })

  test('is loaded for the store that was chosen, also on a page that a code has opened', async () => {
    const platform = createPlatform()
    // The route carries only the key `k`; product, activity and store come from this text once the
    // code is looked up. Its mid=12 leads to the 西溪店 shown first.
    const scene = 'poid=2304_acid=7100_mid=12_prd000000000001'
    platform.rows(codes).push({ key: 'k', scene, userId: 1004 } as never)
    await openApp({ route: `${COMMUNITY}?scene=k`, user: 1001, platform })
    await sees('青屿茶事·西溪店')
    await tap('提货门店')
    await tap(/旗舰店/)
    await sees(/提货门店.*旗舰店/)
    // The last request counts, since an earlier one was made for the first store. Choosing 旗舰店
    // must send merchantId 11.
    expect(asked(platform, '/api/activity/detail').at(-1)).toMatchObject({ merchantId: '11' })
  })

  test('reminds only members where prices are for them', async () => {
    const platform = createPlatform()
    // The setting is changed before the page opens, so that the first prices drawn are already
    // hidden.
    Object.assign(platform.rows(configuration)[0]!, { is_visible_for_members: '1' })
    await openApp({ route: `${COMMUNITY}?acid=7103&id=2205`, user: 1004, platform })
    await sees('会员可见')
    expect(seen()).not.toMatch(/开团提醒|￥\d/)
    await tap('立即认证')
    expect(route()).toBe('mine/company/company')
  })
})
