/*
 * Runs the merchant's home and information pages in the real app against an in-process platform.
 * Rows and faults are put into that platform before `openApp`, because the pages ask for them
 * while they open. Taps then go through the drawn page, and results are read from the page, the
 * phone's storage or the platform's tables.
 */
import { expect, test } from 'vitest'
import { codes } from '@server/tables/codes'
import { createPlatform } from '@server/index'
import { configuration } from '@server/tables/config'
import { certifications } from '@server/tables/store/certifications'
import { stores } from '@server/tables/store/stores'
import { topPage } from '@/kit/pages'
import { getStorage } from '@/utils/request'
import { fault, openApp, route, screen, seen, sees, tap, toast } from '../support/app'

const HOME = '/merchant/merchantDetail/index'

test('a printed code opens the merchant and remembers its maker', async () => {
  const platform = createPlatform()
  const scene = JSON.stringify({ id: 13, userId: 1004 })
  // The key '88' is what the route below passes as `scene`. The row turns it into store 13 and
  // user 1004, and that user ends up in storage as the text '1004'.
  platform.rows(codes).push({ key: '88', page: '', scene, userId: 1004 })
  // Only the first lookup fails, so the page must offer 重试 and repeat the call with the same
  // scene.
  fault(platform, { path: '/api/code/params', kind: 'fail', times: 1 })
  await openApp({ route: HOME, query: { scene: '88' }, platform })
  await tap('重试')
  await sees(/禾木包装制造.*定制包装.*精选推荐.*环境设施/)
  expect(getStorage('pidCode')).toBe('1004')
  await tap('企业资质')
  expect(route()).toBe('login/applogin/index')
})

test('a customer takes a coupon, looks through the goods and shares the merchant', async () => {
  const platform = await openApp({ route: HOME, query: { id: 12 }, user: 1003 })
  await tap('青屿春茶券')
  expect(toast()).toBe('领取成功')
  await tap('青屿春茶券')
  expect(toast()).toBe('超出优惠券领取限制，无法领取')
  await tap('更多商品')
  expect(topPage()!.query).toMatchObject({ merchantId: '12', title: '精选商品' })
  topPage()!.back()
  await tap('茶叶茶具')
  expect(seen()).not.toContain('商务伴手礼盒')
  expect(await topPage()!.shareCard('share')).toMatchObject({
    title: '为您推荐青屿茶事·西溪店',
    path: '/merchant/merchantDetail/index?id=12&userId=1003',
  })
  await tap('分享码')
  await sees('保存小程序码')
  // The id comes from the route and is text by now, while the sharer's id is still a number;
  // `toEqual` would notice a change of either.
  expect(JSON.parse(platform.rows(codes).at(-1)!.scene)).toEqual({ id: '12', userId: 1003 })
})

/**
 * `pictures(3)` gives '/0.png', '/1.png' and '/2.png'.
 */
const pictures = (count: number) => Array.from({ length: count }, (_, index) => `/${index}.png`)

test.each([
  { what: 'an introduction', query: { isInfo: 1 }, title: '品牌介绍', reads: /自有茶园二百亩/ },
  { what: 'a licence', query: { isCredential: 1 }, title: '企业资质', reads: /资质编号：9133/ },
  { what: 'an album', query: { isPhoto: 1 }, title: '企业相册', reads: /品牌形象图宣传视频/ },
])('a merchant shows $what', async ({ query, title, reads }) => {
  const platform = createPlatform()
  Object.assign(
    platform.rows(stores).find(({ id }) => id === 12)!,
    { environment: '[]', album: { diagram: pictures(3), promotionalVideo: 12 } },
  )
  await openApp({ route: '/merchant/info/index', query: { id: 12, ...query }, platform })
  await sees(reads)
  expect(topPage()!.window.title).toBe(title)
})

test('an empty album and a missing licence say so; a film that is switched off leaves nothing', async () => {
  const platform = createPlatform()
  const store = platform.rows(stores).find(({ id }) => id === 12)!
  Object.assign(store, { environment: '', album: undefined })
  platform.rows(certifications)[1]!.company = undefined
  platform.rows(configuration)[0]!.show_merchant_promotional_video = 0
  for (const view of ['isPhoto', 'isCredential']) {
    await openApp({ route: '/merchant/info/index', query: { id: 12, [view]: 1 }, platform })
    await sees('暂无')
  }
  // The film is the album's sole content and is switched off above, yet the page must not call the
  // album empty.
  store.album = { promotionalVideo: 12 }
  await openApp({ route: '/merchant/info/index', query: { id: 12, isPhoto: 1 }, platform })
  expect(screen().queryByText('暂无')).toBeNull()
})
