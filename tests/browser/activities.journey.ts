/*
 * Drives the activity offers from phone pages through to the orders that the in-memory platform
 * records. A handle made for one signed-in person wraps its page with the few gestures the
 * journeys share: press, read, move to a route, choose, pay. Before a test starts, the balances
 * are emptied and the store hours widened, so a purchase has to go through the cashier frame. The
 * journeys then alternate between taps on the page, changes made straight in the platform's rows
 * or through backstage plays, and checks of the newest order of the buyer.
 */
import type { Page } from 'playwright-core'
import { beforeEach, expect, test } from 'vitest'
import { cents } from '@/rules/money'
import { people } from '@server/people'
import { addresses } from '@server/tables/account/addresses'
import { offers } from '@server/tables/activity/offers'
import { groups } from '@server/tables/activity/groups'
import { balanceOf, changeWallet, offlineBalances } from '@server/tables/loyalty/wallet'
import { stores } from '@server/tables/store/stores'
import { play } from '../support/backstage'
import { isTold, loseAnswer, openApp, picture, platform, submitOrder, topPage } from './support'
import { ordersNow } from '../support/orders'

const LIN = 1001
const SU = 1003
const CHEN = 1004

/** A phone in somebody's hand. */
function handle(page: Page) {
  const screen = topPage(page)
  // Several matching buttons may be in the page at once, as when a dialog repeats the label of the
  // button that opened it; the last one in the document is tapped.
  const press = (name: string | RegExp) => screen.getByRole('button', { name }).last().tap()
  return {
    page,
    press,
    reads: (text: string | RegExp) => screen.getByText(text).first().waitFor(),
    // Setting the hash moves the app without loading the document anew, so an installed page clock
    // and the app's state live on.
    open: (route: string) => page.evaluate((hash) => (location.hash = hash), `#${route}`),
    /** Buys one piece of what the page offers. */
    async choose() {
      await press('立即购买')
      // The dialog repeats the label that opened it, so the second tap is scoped to the dialog.
      await screen.getByRole('dialog').getByRole('button', { name: '立即购买' }).tap()
    },
    /** From the order's page to the paid order. */
    async pay() {
      await submitOrder(page)
      const cashier = page.frameLocator('iframe')
      await cashier.getByRole('button', { name: '确认支付' }).press('Enter')
      await cashier.getByText('支付成功').waitFor()
      await press('返回')
    },
  }
}
const phone = async (signedInAs: number | undefined, path: string) =>
  handle(await openApp({ signedInAs, path }))

/** Friends have their goods sent home too. */
function settleDown(uid: number) {
  const [home] = platform.rows(addresses)
  // Copies the first address and overrides its key and owner: uid 1003 gets the id 91003, so
  // friends don't collide. The table must already hold one row to copy from.
  platform.rows(addresses).push({ ...home!, id: 90_000 + uid, uid })
}
/** Everybody pays at the cashier, and the store is open at every hour. */
beforeEach(() => {
  // Empties the live table in place; giving it a new array would not reach the platform.
  platform.rows(offlineBalances).length = 0
  // Books minus the whole balance, turned into cents, so that nothing is left to pay with.
  for (const uid of [LIN, SU, CHEN])
    changeWallet(platform, uid, -cents(balanceOf(platform, uid)), { logType: 3, note: '支付订单' })
  for (const store of platform.rows(stores)) store.businessTime = '00:00-23:59'
})
/**
 * Relies on orders being listed oldest first. Read it after the payment has shown, or it yields an
 * earlier order of the same person.
 */
const lastOrder = (uid: number) => ordersNow(platform).findLast((order) => order.uid === uid)!

test('a seckill begins before the eyes of who waits for it; a community group-buy is fetched', async () => {
  const offer = platform.rows(offers).find(({ id }) => id === 7204)!
  // A day has 1440 minutes, so minus 10/1440 days ago is ten minutes from now.
  offer.startTime = platform.daysAgo(-10 / 1440)
  const lin = await phone(LIN, '/mine/set/index')
  // The page clock must be installed before it can be moved forward.
  await lin.page.clock.install()
  await lin.open('/activity/seckillDetails/seckillDetails?acid=7204&id=2002')
  await lin.press('预约提醒')
  await lin.page.getByRole('button', { name: '允许' }).tap()
  await lin.reads('距开始还剩')
  await picture(lin.page, 'seckill-coming')
  // Fast-forwarding moves just the page's clock. The offer's start is therefore set to the present
  // as well, or the platform would still hold it to be ten minutes away.
  offer.startTime = platform.daysAgo(0)
  await lin.page.clock.fastForward('10:00')
  await lin.choose()
  await lin.reads('￥39.90')
  await lin.pay()
  await lin.reads('支付成功')
  expect(lastOrder(LIN)).toMatchObject({ orderType: 3, state: 3, money: '39.90' })

  await lin.open('/product/groupDetail/groupDetail?acid=7100&id=2304')
  await lin.choose()
  await lin.pay()
  await lin.reads('支付成功')
  const { id } = lastOrder(LIN)
  play(platform, `订单${id}`, '核销')
  expect(lastOrder(LIN)).toMatchObject({ orderType: 2, mode: 1, state: 7 })
})

test('three friends make one group, however often the network breaks; a group that runs out pays back', async () => {
  for (const uid of [SU, CHEN]) settleDown(uid)
  // New groups are appended, so whatever lies beyond this count was made by the test.
  const before = platform.rows(groups).length
  const lin = await phone(LIN, '/activity/group/detail/detail?acid=7300&id=2103')
  // Three presses follow: the first loses the answer to the group's creation, the second the
  // answer to the purchase, and the third goes through to the cashier.
  await loseAnswer(lin.page, '/api/activity/createActivityPurchaseRecords')
  await lin.press('发起拼团')
  await lin.page.waitForEvent('requestfailed')
  await loseAnswer(lin.page, '/api/purchase/direct/buy')
  await lin.press('发起拼团')
  await lin.page.waitForEvent('requestfailed')
  await lin.press('发起拼团')
  await lin.pay()
  await lin.reads('邀请好友参团')
  const [group, ...more] = platform.rows(groups).slice(before)
  // Despite the repeated presses there must be one new group with one member, and no others.
  expect([group?.members.length, more]).toEqual([1, []])

  const card = `/activity/group/ptDetail/ptDetail?id=${group!.id}&acid=7300&userId=${LIN}&merchantId=11`
  const friends = await Promise.all([SU, CHEN].map((uid) => phone(uid, card)))
  // The pages were opened side by side, but the friends join and pay in turn.
  for (const friend of friends) {
    await friend.press('我要参团')
    await friend.pay()
    await friend.reads('拼团记录')
  }
  // The first phone was opened before the friends joined; reloading lets all three show the
  // finished group.
  for (const each of [lin, ...friends]) {
    await each.page.reload()
    await each.reads('拼团成功啦~')
  }
  await picture(lin.page, 'group-complete')

  const [su] = friends
  await su!.open('/activity/group/detail/detail?acid=7301&id=2201')
  await su!.press('发起拼团')
  await su!.pay()
  await su!.reads('邀请好友参团')
  await su!.open('/mine/order/order')
  await su!.reads('待成团')
  await su!.page.goBack()
  // The group runs out on the platform's side, after the page has been shown, hence the reload
  // before the refund can be read.
  play(platform, '苏雨晴的团', '时间到')
  await su!.page.reload()
  await su!.reads('拼团失败，已退款~')
  expect(lastOrder(SU).state).toBe(8)
  await su!.open(`/mine/orderDet/orderDet?id=${lastOrder(SU).id}`)
  await su!.reads('已退款')
})

test('friends cut a price to its floor; specials are for those who are new', async () => {
  const lin = await phone(LIN, '/activity/bargain/detail/detail?acid=7500&id=2010')
  await lin.press('发起砍价')
  await lin.press('立即砍价')
  await lin.reads('您砍了120.00元')
  await picture(lin.page, 'bargain-cut')
  // Cuts the "#" off the current address, which leaves a path the friend's phone can open.
  const su = await phone(SU, await lin.page.evaluate(() => location.hash.slice(1)))
  await su.press('帮TA砍一刀')
  await su.reads('帮TA砍掉63.00元')
  play(platform, '林小满的砍价', '朋友帮砍')
  play(platform, '林小满的砍价', '朋友帮砍')
  // The two backstage cuts happened behind the page's back; the reload fetches the lowered price
  // before buying.
  await lin.page.reload()
  await lin.press('立即购买')
  await lin.pay()
  await lin.reads('支付成功')
  // Own cut 120.00, friend's cut 63.00, then two more from backstage: the order is charged at
  // 99.00.
  expect(lastOrder(LIN)).toMatchObject({ orderType: 7, state: 3, money: '99.00' })

  const special = '/activity/newbornDetails/newbornDetails?acid=7400&id=2301'
  await su.open(special)
  await su.press('立即购买')
  await isTold(su.page, '您不是新用户')

  // A person added just now has no orders yet, unlike the friend who was turned away; an address
  // is needed too before the purchase.
  platform.rows(people).push({ id: 9, nickName: '新来的', mobile: '13700000009', listMerchant: [] })
  settleDown(9)
  const newcomer = await phone(9, special)
  await newcomer.choose()
  await newcomer.pay()
  await newcomer.reads('支付成功')
  expect(lastOrder(9)).toMatchObject({ orderType: 6, money: '9.90' })
})
