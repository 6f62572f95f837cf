/*
 * Takes member levels through their life: claimed or bought, paid, prolonged, refused and carried
 * over to the next day. The page tests tap through the app and then look at both levelOrders and
 * memberships, since the order comes first and the level follows from it. Other tests call
 * orderLevel, newEnd or the server's requests directly. Where rows have to be prepared before a
 * page reads them, the platform is created first and handed to openApp. The last test completes
 * the personal file of a card's holder.
 */
import { describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { pointsOf } from '@server/tables/loyalty/points'
import { memberships } from '@server/tables/member/memberships'
import { levelOrders, orderLevel, strategies } from '@server/tables/member/strategies'
import { purchases } from '@server/tables/order/purchases'
import { navigateTo, topPage } from '@/kit/pages'
import type { User } from '@/records/user'
import { newEnd } from '@/rules/member/member'
import { answer, openApp, route, seen, sees, settled, tap, toast, type } from '../support/app'
import { ask } from '../server/client'
import { leaveCashier } from '../support/cashier'

/**
 * Gives the live row, or undefined for a user without a membership. Whoever wants to compare it
 * later has to copy what he needs first.
 */
const heldBy = (platform: ReturnType<typeof createPlatform>, uid: number) =>
  platform.rows(memberships).find((row) => row.uid === uid)

describe('a member level', () => {
  test('is bought by one order however often it is paid for, and makes a member at once', async () => {
    const platform = await openApp({ route: '/mine/vip/vip', user: 1001 })
    const points = pointsOf(platform, 1001)
    await tap('立即领取')
    await sees('开通时长')
    await tap('金叶会员')
    await tap(/^￥128|季卡/)
    // The first try comes before the agreement is ticked and must stop there, without an order.
    await tap('立即开通')
    expect(toast()).toBe('请确认用户协议')
    await tap(/开通前请确认/)
    await tap('立即开通')
    await leaveCashier(platform, 'leave')
    expect(route()).toBe('open/index/index')
    // A hasty second tap would count for nothing.
    vi.spyOn(performance, 'now').mockReturnValueOnce(performance.now() + 5000)
    await tap('立即开通')
    await leaveCashier(platform, 'pay')
    await vi.waitFor(() => expect(route()).toBe('mine/vip/vip'))
    // Two visits to the cashier page share one order, as the one left open is taken up again.
    // Paying it brings the level and 200 points together.
    expect(platform.rows(levelOrders)).toHaveLength(1)
    expect(heldBy(platform, 1001)).toMatchObject({ levelGrade: 2 })
    expect(pointsOf(platform, 1001)).toBe(points + 200)
    await sees('立即续费')
  })

  test('is ordered anew when its order was left open for too long', async () => {
    let clock = 0
    // Each reading lies 5 seconds after the one before, so that none of the three taps on the same
    // button counts as a hasty repeat.
    vi.spyOn(performance, 'now').mockImplementation(() => (clock += 5000))
    const platform = createPlatform()
    platform.rows(strategies).shift()
    await openApp({ route: '/topic/card/index', user: 1001, platform })
    await tap(/领取会员$/)
    await leaveCashier(platform, 'leave')
    // Dated back by a day, the order has been open for too long. The next tap only reports that it
    // is cancelled; the one after that makes a new order.
    platform.rows(levelOrders)[0]!.createdAt = platform.daysAgo(1)
    await tap(/领取会员$/)
    expect(toast()).toBe('订单已取消，请重新下单')
    await tap(/领取会员$/)
    await leaveCashier(platform, 'pay')
    // The cancelled order keeps its row with state 1, and the paid one is a second row with state
    // 7.
    expect(platform.rows(levelOrders)).toMatchObject([{ state: 1 }, { state: 7 }])
  })

  test('its coupon is for those who hold it', async () => {
    const platform = await openApp({ route: '/mine/vip/vip', user: 1003 })
    await sees('会员优惠券')
    const before = platform.rows(takenCoupons).length
    await tap(/金叶生日券/)
    expect(toast()).toBe('领取成功')
    expect(platform.rows(takenCoupons)).toHaveLength(before + 1)
    // User 1003 holds the level and got its coupon. User 1001 has none, so the tap leads him to
    // the page where a level is opened.
    await openApp({ route: '/mine/vip/vip', user: 1001, platform })
    await tap(/会员月月券/)
    await answer('confirm')
    expect(route()).toBe('open/index/index')
  })

  test('its zone puts into the cart by the plus alone; all else of a tile opens the product', async () => {
    const platform = await openApp({ route: '/mine/vip/vip', user: 1001 })
    // Adds up quantities instead of counting rows, since a product that is in the cart already may
    // just get a higher quantity.
    const count = () => platform.rows(purchases).reduce((sum, { quantity }) => sum + quantity, 0)
    const before = count()
    await tap(/加入购物车$/)
    await vi.waitFor(() => expect(toast()).toBe('加入购物车成功'))
    expect([count(), route()]).toEqual([before + 1, 'mine/vip/vip'])
    // A tap on the price opens the product, and the sum has to stay where the plus left it.
    await tap(/^VIP￥/)
    expect([count(), route()]).toEqual([before + 1, 'product/detail/detail'])
  })

  test('an order for somebody is his to see and to pay, for twenty minutes', async () => {
    const platform = createPlatform()
    const { id } = orderLevel(platform, 1003, 5202)
    await openApp({ route: `/order/card/index?id=${id}`, user: 1003, platform })
    await sees('秒后订单关闭，请及时付款哦~')
    // Only the time of creation is changed, so the page must conclude from it, on a new visit,
    // that the order can no longer be paid.
    platform.rows(levelOrders)[0]!.createdAt = platform.daysAgo(1)
    navigateTo(`/order/card/index?id=${id}`)
    await sees('已取消')
    expect(seen()).not.toContain('立即支付')
    // To another user the order is not there at all, rather than being shown as somebody else's.
    await openApp({ route: `/order/card/index?id=${id}`, user: 1001, platform })
    await sees('订单不存在')
  })

  test('that is valid is not given up for a lower one; a free week is given once', async () => {
    const platform = await openApp({ route: '/open/index/index', user: 1003 })
    // A copy, because heldBy gives the live row, and comparing that with itself would prove
    // nothing.
    const before = { ...heldBy(platform, 1003) }
    await tap(/开通前请确认/)
    await tap('免费开通')
    await vi.waitFor(() => expect(toast()).toBe('您不能开通低于现在等级会员'))
    // Calling orderLevel directly fails with the same words, so the rule does not depend on the
    // page. Neither try may leave an order behind.
    expect(() => orderLevel(platform, 1003, 5102)).toThrow('您不能开通低于现在等级会员')
    expect(heldBy(platform, 1003)).toEqual(before)
    expect(platform.rows(levelOrders)).toEqual([])

    await openApp({ route: '/topic/card/index', user: 1001, platform })
    await tap('免费领取会员卡')
    await answer('confirm')
    const { expireTime } = heldBy(platform, 1001)!
    await openApp({ route: '/open/index/index', user: 1001, platform })
    await tap(/开通前请确认/)
    // The free week was claimed on the card page, and the page for opening a level offers it again
    // as a renewal. The limit covers both ways, and the unchanged end shows that no days were
    // added.
    await tap('立即续费')
    await vi.waitFor(() => expect(toast()).toBe('您已领取过，每人限领一次'))
    expect(heldBy(platform, 1001)!.expireTime).toBe(expireTime)
  })

  test('is known to all pages, as soon as it is bought and only while it is valid', async () => {
    const levelOf = async (person: ReturnType<typeof ask>) =>
      (await person.get<User>('/api/user/my')).level
    // Kept in a variable, since the level is ordered on this client's platform and the same client
    // has to see it afterwards.
    const customer = ask(1001)
    const others = [await levelOf(ask(1002)), await levelOf(ask(1003))]
    expect([await levelOf(customer), ...others]).toEqual(['', '', 'LV2'])
    orderLevel(customer.platform, 1001, 5101)
    expect(await levelOf(customer)).toBe('LV1')
  })

  test('outlives the day that it was bought on', () => {
    const today = createPlatform()
    orderLevel(today, 1001, 5101)
    // The clone cuts the saved state loose from the running platform. The second platform starts
    // from it with a clock one day, 86,400,000 ms, ahead.
    const saved = structuredClone(today.state())
    const tomorrow = createPlatform({ saved, now: () => Date.now() + 86_400_000 })
    expect(heldBy(tomorrow, 1001)).toMatchObject({ levelGrade: 1 })
  })

  test('is prolonged from its end; another one begins now', () => {
    // Months count from 0, so this is midnight on 1 January, ten days before the end of the level
    // held below.
    const now = new Date(2024, 0, 1).getTime()
    const held = { levelGrade: 1, expireTime: '2024-01-11 00:00:00' }
    const day = 86_400_000
    const level = (grade: number) => ({ id: grade, level: grade, title: '' })
    // The same level adds its 5 days to the 10 that are left, which makes 15. Another level
    // forfeits the 10 and ends after 5. An end that has already passed, or no membership at all,
    // gives 5 days from now as well.
    expect(newEnd(held, level(1), 5, now)).toBe(now + 15 * day)
    expect(newEnd(held, level(2), 5, now)).toBe(now + 5 * day)
    expect(newEnd({ ...held, expireTime: '2023-12-01' }, level(1), 5, now)).toBe(now + 5 * day)
    expect(newEnd(undefined, level(1), 5, now)).toBe(now + 5 * day)
  })
})

test('a card’s holder completes his file; another phone has to be proven first', async () => {
  const platform = await openApp({ route: '/open/info/index', user: 1004 })
  await tap('保存')
  expect(toast()).not.toBe('')
  // Fills the page's data directly instead of typing. The address is left out, so the next save
  // gets as far as asking for it.
  Object.assign(topPage()!.data, {
    name: '陈立',
    idcard: '330106198803072417',
    birthday: '1988-03-07',
  })
  await tap('保存')
  await settled()
  expect(toast()).toBe('请添加地址')

  Object.assign(topPage()!.data, { address: { id: 1, address: '杭州市', house: '文三路 90 号' } })
  // With the address given, what remains is a phone other than the one on file, and the save must
  // ask for a text message code before it goes through.
  await type('输入接收通知的手机号', '13800000091')
  await tap('保存')
  await sees('验证新手机号')
  await type('请输入短信验证码', '123456')
  await tap('绑定并保存')
  await vi.waitFor(() => expect(route()).toBe('open/index/index'))
  // The new phone is stored together with the rest of the file, and address and house are joined
  // into one text with nothing between them.
  expect(platform.rows(people).find(({ id }) => id === 1004)).toMatchObject({
    mobile: '13800000091',
    realName: '陈立',
    address: '杭州市文三路 90 号',
  })
})
