/*
 * Builds malls out of hand-written template blocks and checks what the two mall pages make of
 * them. Most tests replace the template and configuration on a fresh platform, open a page on it
 * and then compare the visible text, the requests that were sent and the query of the page that a
 * link opens. The store in use reaches the pages by several ways, namely storage, the link and the
 * store finder, and many tests settle which of these counts. Late answers, single failures and
 * faked intervals are set up on purpose, so the order of steps inside a test matters.
 */
import { describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { offers, reminders } from '@server/tables/activity/offers'
import { configuration } from '@server/tables/config'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { template } from '@server/tables/mall/template'
import { navigateBack, navigateTo, pageBelow, topPage } from '@/kit/pages'
import type { Block } from '@/records/block'
import type { Config } from '@/records/config'
import { keepStore } from '@/utils/merchant'
import { setStorage } from '@/utils/request'
import { fault, openApp, route, screen, seen, sees, settled, tap, toast } from '../support/app'

const MALL = '/pages/shop/index'

/** A platform whose mall is made of these blocks only. */
function mallOf(blocks: (Partial<Block> | null)[], config: Config = {}) {
  const platform = createPlatform()
  // Defaults come first, so a block can override its state, content or id. A null is passed
  // through as it is, which lets a test put a broken entry into the template.
  const rows = blocks.map((block, index) => block && { state: 0, content: '', id: index, ...block })
  // The rows are replaced inside the existing array, so whoever already holds that table sees the
  // new blocks as well.
  platform.rows(template).splice(0, Infinity, ...(rows as Block[]))
  Object.assign(platform.rows(configuration)[0]!, config)
  return platform
}

/**
 * Gives a block with a visible title and a plain look. Whatever is passed in more wins over these
 * defaults, for example a state of 1 or a larger number.
 */
const titled = (module: string, titleCon: string, more: Partial<Block> = {}) => ({
  module,
  titleCon,
  titleType: 1,
  theme: '1',
  lineNumber: '1',
  number: 4,
  ...more,
})

/**
 * Lists the data of every call to one path in the order they were made, so a test can check both
 * what was asked and how often.
 */
const asked = (platform: ReturnType<typeof createPlatform>, path: string) =>
  platform.calls.filter((call) => call.path === path).map(({ data }) => data)

test("a visitor finds the demo mall's blocks in the order of its template", async () => {
  await openApp({ route: MALL })
  await sees('读一读')
  const titles = ['限时秒杀', '领取会员卡', '整点秒杀', '店长推荐', '搭着买更省', '优选供应商']
  const places = titles.map((title) => seen().indexOf(title))
  expect(places).toEqual(places.toSorted((a, b) => a - b))
  // A missing title would have place -1. As the places are known to be in ascending order, a first
  // place above 0 proves that all six titles were found.
  expect(places[0]).toBeGreaterThan(0)
})

describe('what a template can hold', () => {
  test('broken and odd blocks cost nothing but themselves', async () => {
    const platform = mallOf([
      null,
      { module: 'search_frame', content: 'no settings' },
      { module: 'king_kong_district', content: '{"selectDataKingLength":[[7,null],3]}' },
      { module: 'marketing_plugin', content: '{"selectDataKingLength":5}' },
      { module: 'experts_recommend', content: '[null]' },
      { module: 'homecolumn', content: '{"selectDataKingLength":"none"}' },
      { module: 'material_template' },
      { module: 'merchant_template', titleCon: 'x', content: '{"id":3}' },
      { module: 'ad', contentId: 'nobody' },
      { module: 'of another time' },
      titled('seckill', '秒杀'),
      titled('hot_money', '热卖'),
      titled('special', '专题'),
      titled('coupon', ''),
    ])
    // The rows carry nothing but an id, so the flash sale has to cope with goods that lack every
    // other field and still show its title.
    fault(platform, { path: '/api/activity/list', kind: 'answer', data: [{ id: 1 }, { id: 2 }] })
    fault(platform, { path: '/api/product/list', kind: 'fail' })
    fault(platform, { path: '/api/special/detail', kind: 'refuse' })
    await openApp({ route: MALL, platform })
    await sees('领券更优惠')
    await sees('助农专场')
    await sees('秒杀')
    // The product list fails on every request, so its block stays away with its title, while the
    // blocks before and after it are drawn.
    expect(seen()).not.toContain('热卖')
  })

  test('the first block of a kind speaks for it, except where each has its own', async () => {
    const platform = mallOf([
      titled('seckill', '藏起来的秒杀', { state: 1 }),
      titled('seckill', '第二个秒杀'),
      { module: 'ad', contentId: 51, titleType: 1, titleCon: '首屏', state: 1 },
      titled('p_list', '茶', { contentId: 100 }),
      titled('new_arrivals', '上新'),
      titled('p_list', '礼', { contentId: 300 }),
      titled('p_list', '藏起来的米', { contentId: 400, state: 1 }),
    ])
    await openApp({ route: MALL, platform })
    // 上新 stands between the two lists in the template but comes after both on the page, so the
    // lists are drawn together at the place of the first. The ad shows in spite of its state of 1.
    await sees(/首屏.*茶.*礼.*上新/)
    expect(seen()).not.toContain('秒杀')
    expect(seen()).not.toContain('藏起来')
    expect(asked(platform, '/api/banner')).toEqual([{ groupId: '51' }])
  })

  test('a mall that does not come can be asked for again', async () => {
    const platform = mallOf([titled('coupon', '')])
    fault(platform, { path: '/api/template/getTemplate', kind: 'fail', times: 1 })
    await openApp({ route: MALL, platform })
    await tap('重试')
    expect(seen()).toContain('领券更优惠')
  })

  test('what the tenant has switched off stays away', async () => {
    const blocks = [titled('supplier_premium', '优选供应链'), titled('seckill', '秒杀')]
    const platform = mallOf(blocks, { is_open_supply_chain: 0 })
    await openApp({ route: MALL, platform })
    await sees('秒杀')
    expect(seen()).not.toContain('优选供应链')
    platform.rows(configuration)[0]!.is_open_supply_chain = 1
    // Hiding and showing the page is what makes it notice the changed setting; the row alone does
    // not alter a page that is already drawn.
    topPage()!.hide()
    topPage()!.show()
    await sees('优选供应链')
  })

  test('a block that does not come can be asked for again; the others stay', async () => {
    const platform = mallOf([titled('seckill', '秒杀'), titled('hot_money', '热卖')])
    fault(platform, { path: '/api/product/list', kind: 'fail', times: 1 })
    await openApp({ route: MALL, platform })
    // Only the failed block is left out and a notice offers another try. The failure is set for
    // one request, so the retry succeeds and the notice has to go.
    await sees('部分内容没有加载出来')
    expect(seen()).not.toContain('热卖')
    await tap('重试')
    await sees('热卖')
    expect(seen()).not.toContain('部分内容')
  })

  test('a tenant without a mall shows the member card alone', async () => {
    const about = { only_show_card: '1' }
    // The setting is both in storage and on the platform, so the page finds the same answer
    // whether it looks at the stored copy or asks again.
    setStorage('configRes', JSON.stringify(about))
    const platform = mallOf([titled('coupon', '')], about)
    await openApp({ route: MALL, platform, user: 1003 })
    await sees(/金叶会员.*苏雨晴/)
    // Hiding the mall's blocks would not be enough: the template must not even be requested.
    expect(asked(platform, '/api/template/getTemplate')).toEqual([])
  })
})

describe('the store', () => {
  const goods = titled('hot_money', '热卖')

  test("a small shop's lists name it and the store that it sells from", async () => {
    const platform = mallOf([goods, titled('group', '社区团购')])
    setStorage('smallShop', { id: 16, type: 5, title: '精选小店', merchantDTO: { id: 11 } })
    await openApp({ route: MALL, platform })
    await sees('社区团购')
    // Both lists carry the shop as sid 16 and the store behind it as merchantId 11, taken from
    // merchantDTO. The type tells best sellers, 1, from group offers, 2.
    expect(asked(platform, '/api/shopProduct/list')).toMatchObject([
      { type: '1', attr: 'sell_well', merchantId: '11', sid: '16' },
      { type: '2', merchantId: '11', sid: '16' },
    ])
    expect(asked(platform, '/api/product/list')).toEqual([])
  })

  test('another store chosen on the page above brings its goods, however late the former ones come', async () => {
    const platform = mallOf([goods])
    await openApp({ route: MALL, platform })
    await sees('明前特级龙井')
    // The delay is set once the first list has arrived, so it falls on the next request, the one
    // made after choosing store 12. By the time that answer comes, store 13 has been chosen.
    fault(platform, { path: '/api/product/list', kind: 'slow', ms: 80, times: 1 })

    const choose = async (id: number) => {
      navigateTo('/merchant/nearby/nearby')
      // Does by hand what choosing a store leaves behind: the store is kept, the mall below is
      // told to freshen, and only then does the page close. The flag has to be set before going
      // back, while the mall is still the page below.
      keepStore({ id, type: 1, title: `${id}` })
      pageBelow()?.setData({ freshen: true })
      navigateBack()
      await settled()
    }
    await choose(12)
    await choose(13)
    // Waiting 100 ms outlasts the delay of 80, so the late answer has had its chance to do damage
    // before the checks.
    await new Promise((resolve) => setTimeout(resolve, 100))
    await settled()
    expect(topPage()?.data.merchant.id).toBe(13)
    expect(seen()).not.toContain('明前特级龙井')
  })

  test('with a stored first use the pop-ups show one after the other', async () => {
    const platform = mallOf(
      [
        { module: 'home_pop_up_ads', contentId: 53 },
        { module: 'red_envelopes', contentId: 1806, titleCon: '/envelope.png' },
      ],
      { Index_Store_Confirm: '1' },
    )
    setStorage('first', false)
    await openApp({ route: MALL, platform, user: 1001 })
    await sees('当前门店：Morvane云平台旗舰店')
    // queryByLabelText gives null for a missing element where getByLabelText would throw. The
    // envelope may only appear once the store has been confirmed.
    expect(screen().queryByLabelText('领取红包')).toBeNull()
    await tap('确认')
    await tap('领取红包', 1)
    expect(toast()).toBe('领取成功')
    // The block's contentId is the id of the coupon that the envelope gives, so taking it once
    // leaves exactly one row with 1806.
    expect(platform.rows(takenCoupons).filter(({ couponId }) => couponId === 1806)).toHaveLength(1)
  })
})

describe('the second mall page', () => {
  const SECOND = '/product/index/index'

  test('draws each kind once and names its store in every link', async () => {
    const platform = mallOf([
      titled('hot_money', '热卖', { titleSubtitle: '本周' }),
      titled('coupon', ''),
      { module: 'ad', contentId: 51, titleType: 1, titleCon: '首屏' },
      { module: 'ad', contentId: 52, titleType: 1, titleCon: '次屏' },
      { module: 'homecolumn', contentId: '/a.png,/b.png,/c.png' },
    ])
    await openApp({ route: `${SECOND}?merchantId=12`, platform })
    await sees(/热卖.*首屏.*前 购买了/)
    // The second ad is left out because the first has already spoken for its kind, and this page
    // does not draw the coupon block at all.
    expect(seen()).not.toMatch(/次屏|领券/)
    await tap('热卖')
    expect(topPage()).toMatchObject({
      route: 'product/list/list',
      query: { merchantId: '12', title: '热卖', attr: 'sell_well' },
    })
  })

  test('a store that was picked since counts for more than that of the link', async () => {
    const platform = mallOf([titled('hot_money', '热卖')])
    await openApp({ route: `${SECOND}?merchantId=12`, platform })
    // Waiting for the goods makes sure that the page has settled on store 12 from its link before
    // another one is picked. Only then does 15 in the query show that the later choice wins.
    await sees('热卖')
    navigateTo('/merchant/nearby/nearby')
    await tap('半夏养生·湖滨深夜馆')
    await tap('我知道了')
    await tap('热卖')
    expect(topPage()!.query).toMatchObject({ merchantId: '15' })
  })

  test('a mall that could not be had brings its store along when it is tried again', async () => {
    const platform = mallOf([titled('hot_money', '热卖')])
    // The template and both ways of learning the store fail once. A single 重试 must therefore fetch
    // the store again too, or the link would lack its merchantId.
    const paths = ['template/getTemplate', 'merchant/getIsdefault', 'merchant/detail']
    for (const path of paths) fault(platform, { path: `/api/${path}`, kind: 'fail', times: 1 })
    await openApp({ route: `${SECOND}?merchantId=12`, platform })
    await tap('重试')
    await tap('热卖')
    expect(topPage()!.query).toMatchObject({ merchantId: '12' })
  })

  test('a small shop from the store finder is in the links and in the shared card', async () => {
    const platform = mallOf([titled('seckill', '秒杀'), titled('hot_money', '热卖')])
    await openApp({ route: SECOND, platform, user: 1004 })
    await sees('热卖')
    navigateTo('/merchant/nearby/nearby')
    keepStore({ id: 16, type: 5, title: '精选小店', merchantDTO: { id: 11, title: '', type: 1 } })
    pageBelow()?.setData({ freshen: true })
    navigateBack()
    await settled()
    // These two requests can only come from the refresh, as no small shop was known when the page
    // first opened. Type 3 belongs to the flash sale and type 1 to the best sellers.
    expect(asked(platform, '/api/shopProduct/list')).toMatchObject([{ type: '3' }, { type: '1' }])
    // The card names the small shop in its title, but its path needs both ids: merchantId 11 is
    // the store it sells from and shopId 16 the shop itself.
    expect(await topPage()!.shareCard('share')).toEqual({
      title: '陈立为你推荐精选小店',
      path: `${SECOND}?isShare=true&appId=mvtenant0000001&userId=1004&merchantId=11&shopId=16`,
    })
    await tap('秒杀')
    expect(topPage()?.query).toEqual({ merchantId: '11', shopId: '16' })
  })
})

describe('activities', () => {
  const second = (count: number) => vi.advanceTimersByTimeAsync(count * 1000)

  test('count down to their start, then to their end, by the time of the server', async () => {
    // Only intervals and the performance clock are faked. setTimeout stays real, so waits that
    // rely on it still end without the test moving the time.
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] })
    const platform = mallOf([titled('group', '团购')])
    const row = { id: 1, productId: 2001, productName: '茶', pic: '', money: 9, end: 0, start: 0 }
    // The server's time is three seconds before the start, so the count begins at 00:00:03
    // whatever the clock of the machine running the test says.
    const day = { nowTime: '2024-03-01 10:00:00', startTime: '2024-03-01 10:00:03' }
    fault(platform, {
      path: '/api/activity/list',
      kind: 'answer',
      data: [{ ...row, ...day, endTime: '2024-03-02 10:00:05' }],
    })
    await openApp({ route: MALL, platform })
    await sees('开团提醒')
    expect(seen()).toContain('距开始 00天00:00:03')
    await second(2)
    await sees('距开始 00天00:00:01')
    await second(1)
    // At the start, 10:00:03, the end is one day and two seconds away. The same element has
    // changed its target without a new request being set up here.
    await sees('距结束 01天00:00:02')
    expect(seen()).not.toContain('开团提醒')

    navigateTo('/merchant/nearby/nearby')
    await second(60)
    navigateBack()
    // Sixty seconds passed while another page lay on top. One day and two seconds less a minute is
    // 23:59:02, so the time spent away counts too.
    await sees('距结束 00天23:59:02')
  })

  test('a customer is reminded of a start, and not any more', async () => {
    // The number is raised above the usual four so that more of the offers are drawn, since the
    // test needs one that has not started yet.
    const platform = mallOf([titled('seckill', '秒杀', { number: 20 })])
    await openApp({ route: MALL, platform, user: 1001 })
    await tap('开团提醒')
    expect(toast()).toBe('订阅提醒成功')
    const [reminder] = platform.rows(reminders)
    // The reminder keeps only the id of its offer, so the offer is looked up to prove that the row
    // belongs to a flash sale, type 2.
    const next = platform.rows(offers).find(({ id }) => id === reminder!.offerId)
    expect(next).toMatchObject({ type: 2 })
    await tap('取消提醒')
    expect(platform.rows(reminders)).toEqual([])
    expect(route()).toBe('pages/shop/index')
  })
})

test('a coupon is taken as often as it may be, and no more', async () => {
  const platform = mallOf([{ module: 'coupon' }])
  await openApp({ route: MALL, platform, user: 1004 })
  await tap('立即领取')
  expect(toast()).toBe('领取成功')
  await tap('已领取')
  expect(toast()).toBe('超出优惠券领取限制，无法领取')
  // The second tap is answered with a refusal and leaves no trace: the user still holds one
  // coupon.
  expect(platform.rows(takenCoupons).filter(({ uid }) => uid === 1004)).toHaveLength(1)
})

test('prices for members of certified companies only', async () => {
  const platform = mallOf([titled('hot_money', '热卖')], { is_visible_for_members: 1 })
  await openApp({ route: MALL, platform, user: 1004 })
  await sees('￥会员可见')
  // Checking the label is not enough, since the price could still be printed elsewhere on the
  // page; its digits must not occur at all.
  expect(seen()).not.toContain('268')
})

test('members buy at a price of their own, but bundles at that of everybody', async () => {
  const look = { theme: '2', lineNumber: '2' }
  const blocks = [titled('group_buy', '套装', look), titled('hot_money', '热卖', look)]
  const platform = mallOf(blocks, { is_open_purchase_price: 1 })
  await openApp({ route: MALL, platform, user: 1003 })
  // The bundle has to show exactly 328.00 even for a member, while the tea after it may have any
  // price in digits, as long as it is not hidden.
  await sees(/春日茶席.*￥328\.00起.*热卖.*龙井.*￥\d+/)
})
