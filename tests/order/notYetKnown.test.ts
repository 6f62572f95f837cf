/*
 * Makes requests fail or come late and checks that the app neither acts on what it has not learnt
 * nor loses a choice over a reload. The table of cases sends the same tap through two phases: a
 * failed answer must leave the buyer where he is with a message, a slow one must still lead to the
 * right end. The single tests after it do the same for shop data, settings, agreements and
 * membership, or load the app anew in the middle of a choice. Faults and rows live on the
 * `platform` that is rebuilt before each test, so they are set before the step that they are meant
 * to disturb.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import type { Platform } from '@server/platform'
import { configuration } from '@server/tables/config'
import { groups } from '@server/tables/activity/groups'
import { joins } from '@server/tables/loyalty/draws'
import { levelOrders, strategies } from '@server/tables/member/strategies'
import { orders } from '@server/tables/order/orders'
import { purchases, type KeptPurchase } from '@server/tables/order/purchases'
import { expectOutcome } from '@/kit/messaging'
import { navigateTo, topPage } from '@/kit/pages'
import { setStorage } from '@/utils/request'
import {
  answer,
  asked,
  dialog,
  fault,
  loadAnew,
  openApp,
  route,
  screen,
  seen,
  sees,
  tap,
  toast,
  toasts,
} from '../support/app'
import { answered, LATE } from '../support/late'

/** The button waits three seconds between two orders; nobody does here. */
let clock = 0
let platform: Platform
beforeEach(() => {
  vi.spyOn(performance, 'now').mockImplementation(() => (clock += 5000))
  expectOutcome('subscription', 'refused')
  platform = createPlatform()
})

/**
 * The given fields are spread last and win over the defaults. `productId` and `skuId` have no
 * default, and the cast hides that from the type checker, so callers pass both.
 */
const buy = (row: Partial<KeptPurchase>) => {
  const bought = { id: 900, uid: 1001, quantity: 1, merchantId: 11, purchaseType: 1, addType: 1 }
  platform.rows(purchases).push({ ...bought, isDirect: true, ...row } as KeptPurchase)
}
/**
 * Changes the configuration row in place, so it has to run before the app asks for its settings.
 */
const forMembers = () =>
  Object.assign(platform.rows(configuration)[0]!, { is_visible_for_members: '1' })
const MEMBERSHIP = '/api/user/levelDetails'

test.each<{
  what: string
  page: string
  user: number
  path: string
  begin?: () => unknown
  steps: (string | RegExp)[]
  ends: () => unknown
}>([
  {
    what: 'a packaging order is paid by its instalments',
    page: '/mine/orderDet/orderDet?id=5051',
    user: 1003,
    path: '/api/v3/morvane/order/stages',
    steps: ['立即付款', '在线支付'],
    // Waits for the request itself and looks at what it carries: '0' shows that the instalment is
    // asked for and not the full price.
    ends: () =>
      vi.waitFor(() =>
        expect(asked(platform, '/api/order/weixin/pay')).toMatchObject([{ isFullPayment: '0' }]),
      ),
  },
  {
    what: 'who leads a group opens no second one',
    page: '/activity/group/detail/detail?acid=7300&id=2103',
    user: 1001,
    path: '/api/activity/participationActivity',
    // Turns the newest group of offer 7300 into one led by user 1001, with him as its sole member.
    // The case then expects his own group's page instead of a new group.
    begin: () => {
      const group = platform.rows(groups).findLast(({ offerId }) => offerId === 7300)!
      Object.assign(group, { uid: 1001, members: [{ uid: 1001, date: '' }] })
    },
    steps: [/发起拼团/],
    ends: async () => {
      await vi.waitFor(() => expect(route()).toBe('activity/group/ptDetail/ptDetail'))
      expect(asked(platform, '/api/activity/createActivityPurchaseRecords')).toEqual([])
    },
  },
  {
    what: 'a member buys what is for members',
    page: '/product/detail/detail?id=2104',
    user: 1003,
    path: MEMBERSHIP,
    steps: ['立即购买'],
    ends: () => vi.waitFor(() => expect(screen().getByRole('dialog')).toBeTruthy()),
  },
  {
    what: 'a certified member is reminded',
    page: '/activity/bargain/index/index',
    user: 1003,
    path: MEMBERSHIP,
    begin: forMembers,
    steps: ['预约提醒'],
    ends: () => vi.waitFor(() => expect(asked(platform, '/api/activity/remind')).toHaveLength(1)),
  },
  {
    what: 'who holds a member card buys it no second time',
    page: '/topic/card/index',
    user: 1004,
    path: MEMBERSHIP,
    // Takes the first strategy away, so that the card page offers the one for 99.00 that the step
    // taps.
    begin: () => platform.rows(strategies).shift(),
    steps: ['支付99.00元领取会员'],
    ends: async () => {
      await sees('会员卡已领取')
      expect(platform.rows(levelOrders)).toEqual([])
    },
  },
  {
    what: 'who has no phone binds one before he takes a coupon',
    page: '/mine/give/index?id=1',
    user: 1004,
    path: '/api/user/info',
    // Three things must hold together here: the user has no phone number, the coupon is reported
    // in state 4, and the request for his number is refused. With a number on record the case
    // would not test the binding.
    begin: () => {
      platform.rows(people).find(({ id }) => id === 1004)!.mobile = ''
      fault(platform, { path: '/api/coupon/user/info', kind: 'answer', data: { couponState: 4 } })
      expectOutcome('phoneNumber', 'refused')
    },
    steps: ['立即领取'],
    // Waiting comes first, because an empty list of requests proves nothing while the late answer
    // is still under way.
    ends: async () => {
      await answered()
      expect(asked(platform, '/api/v3/coupon/give/receive')).toEqual([])
    },
  },
  {
    what: 'who has applied reads how his application stands',
    page: '/pages/index/index',
    user: 1002,
    path: '/api/v3/morvane/merchant/occupation',
    steps: ['品牌商入驻'],
    ends: () => vi.waitFor(() => expect(route()).toBe('merchant/occupation/info/index')),
  },
])('$what, though it is lost at first and comes late', async (row) => {
  const { page, user, path, begin, steps, ends } = row
  begin?.()
  // Set after `begin`, which may have added a fault of its own, and before the app opens, so that
  // a request made while the page loads fails as well.
  fault(platform, { path, kind: 'fail', message: '' })
  await openApp({ route: page, user, platform })
  // Drops whatever messages the opening of the page has left, so that the toast found below comes
  // from the tap.
  toasts.length = 0
  await tap(steps[0]!)
  await vi.waitFor(() => expect(toast()).toMatch(/^网络不给力/))
  // The tap must neither navigate nor open a dialog. For '/mine/orderDet/orderDet?id=5051' the
  // expected route is 'mine/orderDet/orderDet': the slash goes and the query is cut off.
  expect([route(), dialog()]).toEqual([page.slice(1).split('?')[0], undefined])
  // Swaps the failing fault for a slow one on the same path and leaves the others alone, such as
  // the coupon answer that one case sets in `begin`.
  platform.faults.splice(
    platform.faults.findIndex((each) => each.path === path),
    1,
    { path, kind: 'slow', ms: LATE },
  )
  // Starts again from the first step, since the tap during the failure was not to have any effect.
  for (const step of steps) await tap(step)
  await ends()
})

test('an order from a small shop goes as that shop delivers', async () => {
  buy({ productId: 2002, skuId: 200200, shopId: 16 })
  fault(platform, { path: '/api/params/value', kind: 'fail' })
  const query = 'ids=900&orderType=1&merchantId=11&shopId=16'
  await openApp({ route: `/product/subOrder/subOrder?${query}`, user: 1001, platform })
  const count = platform.rows(orders).length
  // With the shop's data missing, the tap gives a message and the number of orders stays as it
  // was. Going on would mean choosing a way of delivery without knowing what the shop offers.
  await tap('提交订单')
  expect([toast(), platform.rows(orders).length]).toEqual([
    '网络不给力，门店没有加载出来，请重试',
    count,
  ])
  // Emptying the list in place ends the failure for the platform that is already running; the page
  // is not reopened, so the second tap has to fetch the data again by itself.
  platform.faults.length = 0
  await tap('提交订单')
  await vi.waitFor(() => expect(platform.rows(orders)).toHaveLength(count + 1))
  expect(platform.rows(orders).at(-1)!.mode).toBe(2)
})

test('without the tenant’s settings nobody orders past an agreement', async () => {
  buy({ productId: 2209, skuId: 220900 })
  fault(platform, { path: '/api/config', kind: 'fail' })
  const query = 'ids=900&orderType=1&merchantId=11'
  await openApp({ route: `/product/subOrder/subOrder?${query}`, user: 1001, platform })
  const count = platform.rows(orders).length
  await tap('提交订单')
  expect(toast()).toBe('网络不给力，商城设置没有加载出来，请重试')
  platform.faults.length = 0
  // Now that the settings arrive, the same tap leads to the agreement and still makes no order,
  // which shows why the first tap had to stop.
  await tap('提交订单')
  await sees('代言人协议')
  expect(platform.rows(orders)).toHaveLength(count)
})

test('nobody agrees to a text that he has not seen', async () => {
  fault(platform, { path: '/api/config', kind: 'slow', ms: LATE })
  await openApp({ route: '/order/agree/index?merchantId=13', user: 1003, platform })
  // Read at once, while the settings are still held back. The button may appear only together with
  // the text, which the next line waits for.
  expect(seen()).not.toContain('同意并使用')
  await sees('同意并使用')
})

test('a certified member is not told that he is none', async () => {
  forMembers()
  fault(platform, { path: MEMBERSHIP, kind: 'slow', ms: LATE })
  await openApp({ route: '/product/detail/detail?id=2002', user: 1003, platform })
  // Neither invitation may show while the membership is unknown. Once the late answer is there,
  // the ordinary buy button has to appear.
  expect(seen()).not.toMatch(/成为会员|立即认证/)
  await sees('立即购买')
})

test('the preferred accounts of the pay code outlast a reload', async () => {
  await openApp({ route: '/mine/payCode/payCode', user: 1003, platform })
  for (const step of [/账户余额/, /线下余额/, '确认']) await tap(step)
  // The balances come late after the reload, so the second round of taps happens before they are
  // known. It touches just one of the two accounts, and the page data must then hold one type,
  // '2'.
  fault(platform, { path: '/api/v3/payment/getBalance', kind: 'slow', ms: LATE })
  await loadAnew()
  for (const step of [/账户余额/, '确认']) await tap(step)
  expect(topPage()!.data.payAccountTypes).toEqual(['2'])
})

test('what a choice on the next page is for outlasts a reload there: a store, an address', async () => {
  await openApp({ route: '/pages/user/user', user: 1001, platform })
  setStorage('mergeProduct', { id: 30050 })
  navigateTo('/product/subMerge/subOrder', { id: 3005, mergeQuantity: 1 })
  await tap('自提点')
  // The reload happens on the page where the store is chosen, so whatever the choice was meant for
  // has to survive outside the page's memory.
  await loadAnew()
  await tap(/^青屿茶事/)
  await answer('confirm')
  // Two places must show the name, so a single match is not enough to pass.
  await vi.waitFor(() => expect(screen().getAllByText('青屿茶事·西溪店')).toHaveLength(2))

  const draw = { id: 1, uid: 1001, drawId: 3401, prizeId: 34_010 }
  // The cast lets a partial row in; the test needs just enough of it for the prize record to ask
  // for an address.
  platform.rows(joins).push(draw as never)
  navigateTo('/lottery/record/index?luckDrawId=3401')
  await tap('填写地址')
  await loadAnew()
  await tap('林建国')
  // Checks the stored row and not the screen: tapping the name must have written address 502 to
  // the draw that was pushed above.
  await vi.waitFor(() => expect(platform.rows(joins).at(-1)!.addressId).toBe(502))
})
