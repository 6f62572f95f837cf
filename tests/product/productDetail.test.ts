/*
 * Drives the product page and the bundle page through the whole app against a platform whose
 * tables are plain arrays. A test prepares rows, stored values or faults, opens a route with
 * openApp, taps by visible label and then checks the screen, the route, the storage or the rows.
 * What is set before openApp shapes the first answers, while a row changed later shows up in
 * requests answered after that. Signed-in users are given by number, and the same numbers reappear
 * as uid in the rows and as sharer ids in links.
 */
import { waitFor } from '@testing-library/dom'
import { describe, expect, test } from 'vitest'
import { referrals } from '@server/tables/account/accounts'
import { codes } from '@server/tables/codes'
import { shares } from '@server/tables/material/deeds'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { configuration } from '@server/tables/config'
import { memberships } from '@server/tables/member/memberships'
import { purchases } from '@server/tables/order/purchases'
import { bundles } from '@server/tables/product/bundles'
import { favourites } from '@server/tables/product/noted'
import { products } from '@server/tables/product/products'
import { shopGoods } from '@server/tables/promotion/shopGoods'
import { stores } from '@server/tables/store/stores'
import { navigateBack, navigateTo, topPage } from '@/kit/pages'
import type { Config } from '@/records/config'
import { keepStore } from '@/utils/merchant'
import { currentTenant, getStorage, setStorage } from '@/utils/request'
import {
  answer,
  asked,
  dialog,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  signIn,
  tap,
  toast,
} from '../support/app'

const DETAIL = '/product/detail/detail'
const BUNDLE = '/product/mergeDetail/detail'
const TEA = 2001

/**
 * Merges the settings into the first configuration row in place. It has to run before openApp gets
 * the platform, so that the app starts with these settings already there.
 */
function platformWith(config: Config): Platform {
  const platform = createPlatform()
  Object.assign(platform.rows(configuration)[0]!, config)
  return platform
}
/**
 * Mutates the stored row itself, so answers read from it afterwards carry the changes. An id
 * without a row makes Object.assign throw on undefined, which stops the test at once.
 */
const change = (platform: Platform, id: number, changes: object) =>
  Object.assign(
    platform.rows(products).find((product) => product.id === id)!,
    changes,
  )

// The last column tells whether tapping 加入购物车 opens the chooser. Each pattern ends in $ because
// the bar is the last text on the screen. Off the shelf the cart button is still drawn, yet a tap
// on it must open no dialog.
test.each([
  ['on sale', {}, /加入购物车 立即购买$/, true],
  ['a prescription drug', { isOtc: '1' }, /加入购物车 预约下单$/, true],
  ['off the shelf', { state: 2 }, /商品已经下架.*加入购物车 已下架$/, false],
])('the bar of a product that is %s', async (_, changes, bar, opens) => {
  const platform = createPlatform()
  change(platform, TEA, changes)
  await openApp({ route: `${DETAIL}?id=${TEA}`, platform })
  await sees(bar)
  await tap('加入购物车')
  expect(screen().queryAllByRole('dialog').length).toBe(opens ? 1 : 0)
})

test('a sold-out product cannot be bought', async () => {
  await openApp({ route: `${DETAIL}?id=2006` })
  await sees(/您来晚了，商品已售罄.*加入购物车 ?已售罄 ?立即购买$/)
  // The taps are awaited one after the other, so the single check below covers what both buttons
  // have led to.
  for (const name of ['加入购物车', '立即购买']) await tap(name)
  expect(screen().queryByRole('dialog')).toBeNull()
})

test('the chosen SKU is the page’s own; what goes into the cart is counted at once', async () => {
  const platform = await openApp({ route: `${DETAIL}?id=${TEA}`, user: 1001 })
  await sees('268.00')
  await tap('加入购物车')
  await tap('125g')
  // The bar of the page and the open sheet carry the same label, and the 1 aims at the second
  // match, the one in the sheet.
  await tap('加入购物车', 1)
  // The sheet's choice must have reached the page: its price, its saving and the line 已选 now
  // belong to 125g instead of the SKU that cost 268.00.
  await sees(/578\.00.*立省￥30\.00.*已选125g \/ 单罐/)
  // This customer starts with 8 pieces in the cart, so one more has to make the button read 9
  // without the page being opened again.
  expect(screen().getByRole('button', { name: /^购物车/ }).textContent).toContain('9')

  // With a mark that turns round on every tap, three taps end opposite to the start. The product
  // is therefore marked at first, and the taps remove, add and remove it.
  await tap('收藏')
  await tap('收藏')
  await tap('收藏')
  const marked = platform.rows(favourites).filter(({ uid }) => uid === 1001)
  expect(marked.some(({ productId }) => productId === TEA)).toBe(false)
})

describe('members', () => {
  test.each([
    [1001, '成为会员后查看更多详情', '成为会员', 'mine/company/company'],
    [1004, '认证后查看更多详情', '立即认证', 'mine/company/company'],
  ])('%i sees neither prices nor details that are for others', async (user, text, button, to) => {
    // The setting is the string '1'. Both customers end up on the same page, but the text and the
    // button differ, so the table keeps the two reasons for hiding details apart.
    const platform = platformWith({ is_visible_for_members: '1' })
    await openApp({ route: `${DETAIL}?id=${TEA}`, platform, user })
    await sees(text)
    expect(seen()).toContain('会员可见')
    // ￥\d looks for an amount rather than for the currency sign alone, so a price hidden behind
    // 会员可见 passes while a leaked figure fails.
    expect(seen()).not.toMatch(/立即购买|图文详情|￥\d/)
    await tap(button)
    expect(route()).toBe(to)
  })

  test('without an end to their membership see nothing that is for members only', async () => {
    const platform = platformWith({ is_visible_for_members: '1' })
    const membership = platform.rows(memberships).find(({ uid }) => uid === 1003)!
    // An empty expireTime must not be read as a membership without end: customer 1003 is then
    // treated like somebody who is no member.
    Object.assign(membership, { expireTime: '' })
    await openApp({ route: `${DETAIL}?id=${TEA}`, platform, user: 1003 })
    await sees('成为会员后查看更多详情')
    expect(seen()).toContain('会员可见')
  })

  test('who holds one of a product’s levels can buy it, others are told which', async () => {
    const platform = await openApp({ route: `${DETAIL}?id=2104`, user: 1001 })
    await sees('人参')
    screen().getByText('立即购买').click()
    await settled()
    // The refusal names both levels that would do, joined by 或, and confirming it leads to the
    // page where a membership is to be had.
    expect(dialog()?.content).toBe('该产品为会员产品，请先成为（银叶会员或金叶会员）会员')
    await answer('confirm')
    expect(route()).toBe('mine/vip/vip')
    topPage()!.back()
    signIn(platform, 1003)
    // He is known for a member even when the levels could not be had at first.
    fault(platform, { path: '/api/levelStrategy/userLevelList', kind: 'fail', times: 1 })
    // A new page is opened after the change of user and after the fault is set, so its own request
    // for the levels is the one that fails. With times at 1 a later request gets through.
    navigateTo(`${DETAIL}?id=2104`)
    await sees('人参')
    await tap('立即购买')
    expect(screen().getByRole('dialog')).toBeTruthy()
  })
})

describe('the store', () => {
  test('of a signed-in customer prices what he sees, and the page below follows', async () => {
    const platform = await openApp({ route: `${DETAIL}?id=${TEA}`, user: 1001 })
    await sees('明前特级龙井')
    // The reference is taken before navigateTo, because topPage() gives the new page afterwards.
    const below = topPage()!
    // Cleared by hand, so that finding it true at the end proves that the page opened above has
    // set it.
    below.data.freshen = false
    keepStore(platform.rows(stores).find(({ id }) => id === 12)!)
    navigateTo(`${DETAIL}?id=2002`)
    await sees(/当前门店青屿茶事·西溪店/)
    expect(asked(platform, '/api/product/detail').at(-1)).toMatchObject({ merchantId: '12' })
    expect(below.data.freshen).toBe(true)
  })

  test('that pins the customer wins over his link, however late the answer for the other comes', async () => {
    const platform = createPlatform()
    // Slows the first detail request alone. The link asks for store 11 and the pin for store 15,
    // so the answer for the pinned store overtakes the other one.
    fault(platform, { path: '/api/product/detail', kind: 'slow', ms: 60, times: 1 })
    setStorage('user_merchantId', 15)
    await openApp({ route: `${DETAIL}?id=2109&merchantId=11`, platform, user: 1001 })
    await sees('当前门店半夏养生·湖滨深夜馆')
    // The page has already drawn the pinned store's answer. If the slow answer, read from the
    // changed row, were still accepted, the new title would appear and give it away.
    change(platform, 2109, { title: '别的门店' })
    await waitFor(() => expect(asked(platform, '/api/product/detail').length).toBe(2))
    await settled()
    expect(seen()).not.toContain('别的门店')
  })

  test('that pins the customer is the one that he buys from', async () => {
    setStorage('user_merchantId', 15)
    const platform = await openApp({ route: `${DETAIL}?id=2302&merchantId=12`, user: 1001 })
    await sees('当前门店半夏养生·湖滨深夜馆')
    await tap('加入购物车')
    await tap('加入购物车', 1)
    // The link names store 12 and the stored pin 15, and the purchase has to carry 15: showing the
    // right store is not enough if another one gets the order.
    expect(platform.rows(purchases).at(-1)).toMatchObject({ productId: 2302, merchantId: 15 })
  })
})

test('a store that the customer picks sells what he comes back to as well', async () => {
  await openApp({ route: `${BUNDLE}?id=3003`, user: 1001 })
  await sees('当前门店Morvane云平台旗舰店')
  // Opens one of the goods inside the bundle, so the store is picked from a page that lies above
  // the bundle page.
  await tap(/菊花枸杞/)
  navigateTo('/merchant/nearby/nearby', { isChoose: true })
  await tap('青屿茶事·良渚店')
  await sees('当前门店青屿茶事·良渚店')
  navigateBack()
  // Going back must show the new store on the bundle page as well, although it was opened and
  // drawn with the former one.
  await sees(/套餐内容.*当前门店青屿茶事·良渚店/)
  expect(getStorage('MERCHANT').title).toBe('青屿茶事·良渚店')
})

test('a small shop that the customer picks earns by what he buys there', async () => {
  const platform = await openApp({ route: `${DETAIL}?id=2301`, user: 1001 })
  await sees('黄油曲奇')
  navigateTo('/merchant/nearby/nearby', { isChoose: true })
  await tap('陈立的精选小店')
  await tap('加入购物车')
  await tap('加入购物车', 1)
  // A small shop does not sell by itself: its purchases name the store behind it, 11, as
  // merchantId and keep the shop, 16, beside it as shopId.
  expect(platform.rows(purchases).at(-1)).toMatchObject({ merchantId: 11, shopId: 16 })
})

test('a product that cannot be read can be asked for again', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/api/product/detail', kind: 'fail', times: 1 })
  await openApp({ route: `${DETAIL}?id=${TEA}`, platform })
  // The fault is used up by the first request, so the retry gets a proper answer and the page
  // needs no second opening.
  await tap('重试')
  expect(seen()).toContain('明前特级龙井')
})

describe('sharing', () => {
  test('a code leads others to the product, the store and the one who shared it', async () => {
    const platform = await openApp({ route: `${DETAIL}?id=${TEA}`, user: 1004 })
    setStorage('userInfos', { ...getStorage<object>('userInfos'), merchantId: 15 })
    // A store of type 5 has its seller in merchantDTO. That is where mid 11 comes from in the
    // scene below, while sid 16 is the id of the shop itself and umid 15 comes from the user's
    // stored info.
    keepStore({
      id: 16,
      title: '',
      type: 5,
      merchantDTO: { id: 11, title: '', type: 1 },
    })
    await sees('明前特级龙井')
    screen().getByRole('button', { name: '分享' }).click()
    await settled()
    expect(screen().getByRole('dialog', { name: '分享到' }).textContent).toContain('生成海报')
    const code = platform.rows(codes).at(-1)!
    expect(code.page).toBe('product/detail/detail')
    const scene = JSON.parse(code.scene)
    // Comparing entries instead of objects checks the order of the keys too, and that poid is a
    // string while the store ids are numbers.
    expect(Object.entries(scene)).toEqual([
      ['poid', String(TEA)],
      ['mid', 11],
      ['sid', 16],
      ['umid', 15],
      ['appId', currentTenant()],
      ['parentCode', expect.any(String)],
    ])

    // Emptying the storage turns the next visit into that of another customer, so pidCode and
    // user_merchantId can come from nothing but the scanned code.
    localStorage.clear()
    signIn(platform, 1001)
    navigateTo(`${DETAIL}?scene=${code.key}`)
    await waitFor(() => expect(topPage()!.data.query.id).toBe(String(TEA)))
    expect([getStorage('pidCode'), getStorage('user_merchantId')]).toEqual(['1004', '15'])
    const referral = { uid: 1001, pid: '1004', shareCode: scene.parentCode }
    // The referral is written by a request of its own after the page has its query, hence the
    // waiting. Its shareCode must equal the parentCode in the scene.
    await waitFor(() => expect(platform.rows(referrals).at(-1)).toMatchObject(referral))
    expect(topPage()!.data.query).toMatchObject({ id: String(TEA), shopId: '16' })
  })

  // In the first case the code exists but its scene is not readable as a record, in the second no
  // row has the key k1. The id in the link has to suffice in both.
  test.each([
    ['no record', 'poid 2001'],
    ['no code', undefined],
  ])('a link whose code holds %s still opens its product', async (_, scene) => {
    const platform = createPlatform()
    if (scene) platform.rows(codes).push({ key: 'k1', page: '', scene })
    await openApp({ route: `${DETAIL}?id=${TEA}&scene=k1`, platform })
    await waitFor(() => expect(seen()).toContain('明前特级龙井'))
  })

  // The two pages write their scenes differently, as JSON or as pairs closed by an underscore. The
  // routes carry no id, so nothing can be shown until the retry has read the code.
  test.each([
    [DETAIL, `{"poid":${TEA}}`, '明前特级龙井'],
    [BUNDLE, 'poid=3001_', '套餐内容'],
  ])('a code that could not be read at first opens %s all the same', async (page, scene, text) => {
    const platform = createPlatform()
    platform.rows(codes).push({ key: 'k1', page: '', scene })
    fault(platform, { path: '/api/code/params', kind: 'fail', times: 1 })
    await openApp({ route: `${page}?scene=k1`, platform })
    await tap('重试')
    await waitFor(() => expect(seen()).toContain(text))
  })

  test('cards carry tenant, sharer and store; nobody becomes his own sharer', async () => {
    const platform = await openApp({
      route: `${DETAIL}?id=${TEA}&isShare=true&userId=1004`,
      user: 1004,
    })
    await sees('明前特级龙井')
    // The link names 1004 as the sharer and 1004 is also the one who opens it, so no sharer may be
    // kept.
    expect(getStorage('pidCode')).toBe('')
    keepStore(platform.rows(stores).find(({ id }) => id === 12)!)
    // Replaces the query of the incoming link, so that its isShare and userId are not there when
    // the card is built.
    topPage()!.data.query = { id: String(TEA) }
    const chat = await topPage()!.shareCard('share')
    const sender = `appId=${currentTenant()}&userId=1004`
    // Left open at the end because the value of parentCode is not fixed. The card for the timeline
    // below carries neither store nor parentCode.
    expect(chat!.path).toMatch(
      new RegExp(
        `^/product/detail/detail\\?id=2001&isShare=true&${sender}&merchantId=12&parentCode=`,
      ),
    )
    const timeline = await topPage()!.shareCard('shareTimeline')
    expect(timeline!.query).toBe(`id=2001&isShareTimeline=true&${sender}`)
    await settled()
    // An array given to toMatchObject must match in length too: two cards were made, yet exactly
    // one share is on record.
    expect(platform.rows(shares)).toMatchObject([
      { uid: 1004, what: { type: '2', bindId: '2001' } },
    ])
  })

  test('a promoter puts the product into his small shop and goes there', async () => {
    const platform = await openApp({ route: `${DETAIL}?id=${TEA}`, user: 1004 })
    // The tea costs 268.00, so 13.40 is 5 percent of the price and 8.04 is 3 percent.
    await sees(/预计分销收益￥13\.40预计小店服务费￥8\.04/)
    await tap('添加到小店')
    expect(platform.rows(shopGoods).at(-1)).toEqual({ shopId: 16, productId: TEA, type: 1 })
    await tap('我的小店')
    expect(topPage()).toMatchObject({
      route: 'mine/shop/shop',
      query: { merchantId: '11', shopId: '16' },
    })
    // At most nine characters may stand between heading and title, which makes the new product the
    // first one under 店长推荐.
    await sees(/店长推荐.{0,9}明前特级龙井/)
    navigateBack()
    await settled()
    // Back on the product page the entry is hidden by a class and not taken out, which is why
    // getByText still finds it.
    expect(screen().getByText('我的小店').closest('.invisible')).toBeTruthy()
  })
})

describe('a bundle', () => {
  test('shows three of what it holds until the customer wants more, and is bought by tier', async () => {
    const platform = await openApp({
      route: `${BUNDLE}?id=3003&isShare=true&userId=1004`,
      user: 1001,
    })
    await sees(/179\.00-199\.00/)
    // Counts the texts that begin with × and a digit, the quantity beside each of the goods shown.
    const rows = () => screen().getAllByText(/^×\d/).length
    expect(rows()).toBe(3)
    await tap(/^查看更多/)
    expect(rows()).toBe(5)
    // Having come by a shared link leaves exactly one record, which names the sharer and keeps the
    // full path with its query.
    expect(asked(platform, '/api/browse')).toMatchObject([
      {
        bindId: '3003',
        shareType: '1',
        uid: '1004',
        page: '/product/mergeDetail/detail?id=3003&isShare=true&userId=1004',
      },
    ])
    await tap('我要推广')
    expect(route()).toBe('promote/apply/apply')
    topPage()!.back()
    await tap('马上抢')
    await tap('礼盒装')
    await tap('马上抢', 1)
    // The chosen tier reaches the order page through the storage under mergeProduct, so both the
    // route and the stored title are checked.
    expect([route(), getStorage('mergeProduct').title]).toEqual([
      'product/subMerge/subOrder',
      '礼盒装',
    ])
  })

  test('asks for a phone before it is bought, and its code names bundle and store', async () => {
    const platform = await openApp({ route: `${BUNDLE}?id=3001` })
    await sees('套餐内容')
    await tap('马上抢')
    await sees('更多服务')
    signIn(platform, 1003)
    keepStore(platform.rows(stores).find(({ id }) => id === 12)!)
    await tap('分享')
    const { scene, key } = platform.rows(codes).at(-1)!
    // A bundle's scene is a string joined by underscores, with the tenant last and without a key.
    // Opening the page by the code alone must turn poid and mid back into id and merchantId.
    expect(scene).toBe(`poid=3001_mid=12_${currentTenant()}`)
    navigateTo(`${BUNDLE}?scene=${key}`)
    await settled()
    expect(topPage()!.data.query).toMatchObject({ id: '3001', merchantId: '12' })
  })

  test('costs its members what it costs everybody', async () => {
    await openApp({
      route: `${BUNDLE}?id=3003`,
      user: 1001,
      platform: platformWith({ show_membership_price: 1 }),
    })
    await sees(/179\.00-199\.00/)
    // 170.05 is 179.00 less 5 percent. With the setting for membership prices switched on, such a
    // figure must still not appear on a bundle.
    expect(seen()).not.toContain('170.05')
  })

  test('without a price cannot be ordered', async () => {
    const platform = createPlatform()
    Object.assign(platform.rows(bundles)[0]!, { priceList: [] })
    await openApp({ route: `${BUNDLE}?id=3001`, platform, user: 1003 })
    await tap('马上抢')
    // The first tap opens the sheet even without any tier, and it is the second one, inside the
    // sheet, that is refused with a message and leaves the route as it was.
    await tap('马上抢', 1)
    expect(route()).toBe('product/mergeDetail/detail')
    expect(toast()).toBe('库存不足')
  })

  test.each([
    [{ quantity: 0 }, /商品已售罄.*已售罄马上抢$/],
    [{ quantity: 5, state: 2 }, /商品已经下架.*已下架$/],
  ])('that cannot be had says why: %o', async (changes, bar) => {
    const platform = createPlatform()
    Object.assign(platform.rows(bundles)[0]!, changes)
    await openApp({ route: `${BUNDLE}?id=3001`, platform })
    await waitFor(() => expect(seen()).toMatch(bar))
  })
})
