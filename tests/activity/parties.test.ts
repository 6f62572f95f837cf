/*
 * Plays through group-buys and bargains that several customers share. `withGroup` and
 * `withBargain` put a party into the tables in a chosen state, and `play` lets friends act on the
 * platform behind the open page's back. The page learns of that only when it asks again, through
 * `comeBack` or the next tap. The checks cover what each onlooker reads and which order page the
 * party ends in.
 */
import { describe, expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { bargains, type Bargain } from '@server/tables/activity/bargains'
import { groups, type Group } from '@server/tables/activity/groups'
import { topPage } from '@/kit/pages'
import { comeBack, openApp, route, screen, seen, sees, settled, tap, toast } from '../support/app'
import { play } from '../support/backstage'

const LIN = 1001
const SU = 1003
const GROUP = '/activity/group/ptDetail/ptDetail'
const BARGAIN = '/activity/bargain/kjDetail/kjDetail'

/** A group that 苏雨晴 has opened, and how it stands. */
function withGroup(changes: Partial<Group> = {}, uids = [SU, 1011]) {
  const platform = createPlatform()
  const date = platform.daysAgo(0.1)
  // By default two of the three places are taken, so one is open. `changes` is spread last and
  // wins over the fields above it: { state: 1 } replaces the 0, and a `members` in it would
  // replace the list made from `uids`.
  platform.rows(groups).push({
    id: 7,
    offerId: 7300,
    uid: SU,
    state: 0,
    endDate: platform.daysAgo(-0.5),
    members: uids.map((uid) => ({ uid, date, orderId: uid === SU ? 5037 : undefined })),
    ...changes,
  })
  return platform
}

describe('a group-buy', () => {
  test('lists the open groups; two quick taps open one group of one’s own', async () => {
    const platform = await openApp({
      route: '/activity/group/detail/detail?acid=7300&id=2103',
      user: LIN,
    })
    await sees(/拼团价.*49\.90.*原价￥99\.00.*3人团.*24人正在组团，可直接参与/)
    expect(screen().getAllByText('去参团')).toHaveLength(2)
    await tap(/可直接参与/)
    // The two groups on the page are still there behind the dialog, which lists 20 more: 2 + 20 =
    // 22. The other people of the 24 are left out, as the notice says.
    expect(screen().getAllByText('去参团')).toHaveLength(22)
    await sees('--仅显示20个正在拼团的人--')
    // A KeyboardEvent made this way does not bubble, so it has to be sent to the dialog itself.
    const escape = new KeyboardEvent('keydown', { key: 'Escape' })
    screen().getByRole('dialog').dispatchEvent(escape)
    await settled()

    const before = platform.rows(groups).length
    // The button is looked up once and clicked twice without an await between, so the second click
    // comes before the platform's answer to the first can be handled.
    const button = screen().getByText(/发起拼团/)
    button.click()
    button.click()
    await settled()
    const own = platform.rows(groups).at(-1)!
    expect(platform.rows(groups)).toHaveLength(before + 1)
    // The order page gets the id of the group just opened, as text, which ties the payment to that
    // group.
    expect(topPage()!.query).toMatchObject({
      orderType: '4',
      aprId: `${own.id}`,
      activityId: '7300',
    })
    await sees('49.90')
  })

  test('can be had alone at the ordinary price, as an ordinary purchase', async () => {
    const platform = await openApp({
      route: '/activity/group/detail/detail?acid=7300&id=2103',
      user: LIN,
    })
    await tap(/单独购买/)
    await tap('立即购买')
    expect(topPage()!.query).toMatchObject({ orderType: '1' })
    // An activityId would make this a purchase within the activity. Its absence is what keeps the
    // ordinary price.
    expect(
      platform.calls.findLast(({ path }) => path.endsWith('direct/buy'))?.data,
    ).not.toHaveProperty('activityId')
  })

  // A group needs three. Two members leave 还差1人, and what is offered then depends on whether the
  // reader is one of them. States 1 and 3 stand for a complete and a failed group.
  test.each([
    ['a stranger', LIN, {}, [SU, 1011], /还差 ?1人 ?成团.*我要参团 ?我也要开团/],
    ['one of its members', SU, {}, [SU, 1011], /还差 ?1人 ?成团.*邀请好友参团/],
    [
      'a member once it is complete',
      SU,
      { state: 1 },
      [SU, 1011, 1012],
      /成功啦~ ?查看订单详情 ?查看其他拼团/,
    ],
    ['a member after it has failed', SU, { state: 3 }, [SU], /拼团失败，已退款~.*查看订单详情/],
  ])('reads differently for %s', async (_, user, changes, uids, text) => {
    const platform = withGroup(changes, uids)
    await openApp({ route: `${GROUP}?id=7`, user, platform })
    await sees(text)
    expect(seen().includes('我要参团')).toBe(user === LIN)
    await tap('拼团记录')
    await sees(/团长苏雨晴.*开团/)
  })

  test.each(['我要参团', '提交订单'])(
    'whose last place goes before "%s" leads to others',
    async (last) => {
      const platform = withGroup()
      await openApp({ route: `${GROUP}?id=7`, user: LIN, platform })
      await sees('我要参团')
      // In this case the order page is already open when the place goes, so the refusal comes on
      // submitting and has to lead back to the group.
      if (last === '提交订单') {
        await tap('我要参团')
        await sees('49.90')
      }
      // The friend joins on the platform only. The open page still offers the place, and the tap
      // that follows runs into the full group.
      play(platform, '苏雨晴的团7', '朋友参团')
      await tap(last)
      await sees('查看其他拼团')
      expect([route(), toast()]).toEqual(['activity/group/ptDetail/ptDetail', '该团参与人数已满'])
    },
  )

  test('sends a card that brings a friend into the group, once he has signed in', async () => {
    const platform = withGroup()
    await openApp({ route: `${GROUP}?id=7&merchantId=11`, user: SU, platform })
    await sees('邀请好友参团')
    const card = await topPage()!.shareCard('share')
    expect(card?.title).toMatch(/^苏雨晴邀请您一起拼团：/)
    // The share is recorded by a request of its own, which has to arrive before the calls are
    // searched. Its bindId joins the offer and the group: 7300_7.
    await settled()
    const shared = platform.calls.findLast(({ path }) => path === '/api/recordShare')
    expect(shared?.data).toMatchObject({ bindId: '7300_7', shareInfoType: '7' })

    // With the storage empty and no user given, nobody is signed in, so the card first leads to
    // the login. The group's page lies beneath it.
    localStorage.clear()
    await openApp({ route: card!.path, platform })
    expect(route()).toBe('login/applogin/index')
    topPage()!.back()
    await sees('我要参团')
  })
})

/** A bargain of 林小满. */
function withBargain(changes: Partial<Bargain> = {}) {
  const platform = createPlatform()
  const endDate = platform.daysAgo(-0.5)
  platform.rows(bargains).push({ id: 7, offerId: 7500, uid: LIN, endDate, cuts: [], ...changes })
  return platform
}
/**
 * Each round is one friend's cut, made directly on the platform; an open page shows it only after
 * `comeBack`.
 */
const friends = (platform: Platform, count: number) => {
  for (let each = 0; each < count; each++) play(platform, '林小满的砍价', '朋友帮砍')
}

describe('a bargain', () => {
  test('is started, cut down with friends, and ends in an order at its floor', async () => {
    const platform = await openApp({
      route: '/activity/bargain/detail/detail?acid=7500&id=2010',
      user: LIN,
    })
    await sees(/砍后价.*99\.00.*原价￥399\.00.*22人正在砍价/)
    await tap('发起砍价')
    // From 399.00 down to the floor of 99.00 there are 300.00 to cut. The customer's own cut takes
    // 120.00, and three friends take the remaining 180.00, which leaves 0 and brings up the
    // purchase.
    await sees(/已邀0人，共砍 ?¥0\.00 ?，仅差 ?¥300\.00.*立即砍价 ?邀请好友砍价/)
    await tap('立即砍价')
    await sees('您砍了120.00元')
    await tap('返回')
    // The customer's own cut can be made once, so its button must be gone after the first.
    expect(seen()).not.toContain('立即砍价')

    friends(platform, 3)
    comeBack()
    await sees(/已邀3人，共砍 ?¥300\.00 ?，仅差 ?¥0立即购买/)
    topPage()!.back()
    await tap('我的砍价')
    await tap('立即购买')
    expect(topPage()!.query).toMatchObject({ orderType: '7', activityId: '7500' })
    await sees('99.00')
  })

  test('is helped by a friend once', async () => {
    const platform = withBargain()
    friends(platform, 1)
    await openApp({ route: `${BARGAIN}?id=7&proid=2010`, user: SU, platform })
    await tap('帮TA砍一刀')
    await sees(/帮TA砍掉63\.00元.*我也要砍价/)
    // The page is loaded again to show that the help is remembered by the platform: the button to
    // cut has given way to inviting others.
    comeBack()
    await sees(/邀请好友帮TA砍价 ?我也要发起砍价/)
    await tap('砍价亲友团')
    await sees(/苏雨晴.*帮砍63\.00元/)
    await tap('我也要发起砍价')
    expect(route()).toBe('activity/bargain/index/index')
  })

  test('that has run out can neither be cut nor bought', async () => {
    const platform = withBargain()
    friends(platform, 4)
    // The friends cut while the bargain still runs, and only then is its end moved back to 2.4
    // hours ago.
    platform.rows(bargains).at(-1)!.endDate = platform.daysAgo(0.1)
    await openApp({ route: `${BARGAIN}?id=7&proid=2010`, user: LIN, platform })
    await sees(/已过期.*已过期 ?商品详情/)
    expect(seen()).not.toMatch(/立即购买|邀请好友/)
  })
})
