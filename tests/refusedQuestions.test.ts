/*
 * Checks what a page still does when one of its questions is refused or answered with nothing. A
 * test makes a platform, lays a fault on a single path, opens a page and goes on as a customer
 * would. A fault without times holds for every call, so asking again doesn't help; with times 1 a
 * second question gets the real answer. Where the fault comes after the first loading, the test is
 * about keeping what is already known. Two tests show the limit: where a price or payment depends
 * on the answer, the page has to stop and say why.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { strategies } from '@server/tables/member/strategies'
import { navigateTo, topPage } from '@/kit/pages'
import { emitAppEvent } from '@/kit/appEvents'
import { stores } from '@server/tables/store/stores'
import { memberNotes } from '@server/tables/member/members'
import { dayAhead } from '@server/tables/clinic/roster'
import type { Platform } from '@server/platform'
import { configuration } from '@server/tables/config'
import { orders } from '@server/tables/order/orders'
import { setStorage } from '@/utils/request'
import {
  asked,
  comeBack,
  dialog,
  fault,
  openApp,
  route,
  seen,
  sees,
  settled,
  tap,
  toast,
} from './support/app'

const MEMBERSHIP = '/api/user/levelDetails'
/**
 * The const assertion keeps the kind a literal, so it still fits fault's parameter after being
 * spread. The message is the one that pages are expected to repeat.
 */
const refused = { kind: 'refuse', message: '暂不开放' } as const
/**
 * Changes the first configuration row in place, so it has to run before the app opens and reads
 * the settings.
 */
const forMembers = (platform: Platform) =>
  Object.assign(platform.rows(configuration)[0]!, { is_visible_for_members: '1' })

// Here the refusal lasts, so the button leads to where somebody goes of whom nothing is on file:
// the form for a new card, for instance, or for a new address. What begin changes is one row's own
// preparation.
test.each<{
  page: string
  user: number
  path: string
  button: string
  opens: string
  begin?: (platform: Platform) => unknown
}>([
  {
    page: 'pages/index/index',
    user: 1001,
    path: '/api/v3/morvane/merchant/occupation',
    button: '品牌商入驻',
    opens: 'merchant/occupation/form/index',
  },
  {
    page: 'promote/withdrawal/index/index',
    user: 1004,
    path: '/api/v3/settlement/info',
    button: '添加银行卡',
    opens: 'promote/withdrawal/bindCard/bindCard',
  },
  {
    page: 'match/sign/sign?id=8106&priceId=81061',
    user: 1001,
    path: '/api/v3/matchParticipant/list',
    button: '+ 添加报名人',
    opens: 'match/form/index',
  },
  {
    page: 'match/sign/sign?id=8106&priceId=81061',
    user: 1003,
    path: MEMBERSHIP,
    button: '+ 添加报名人',
    opens: 'match/userList/userList',
  },
  {
    page: 'promote/infoTwo/infoTwo',
    user: 1004,
    path: '/api/distribution/level',
    button: '免费申请开通',
    opens: 'promote/apply/apply',
  },
  {
    page: 'product/detail/detail?id=2002',
    user: 1003,
    path: '/api/morvaneCompany/info',
    button: '立即认证',
    opens: 'mine/company/company',
    begin: forMembers,
  },
  {
    page: 'product/subOrder/subOrder?ids=6001&merchantId=12',
    user: 1001,
    path: '/api/address/get/default',
    button: '收货地址',
    opens: 'mine/addAddress/addAddress',
  },
])('on $page “$button” leads on though $path is refused', async (row) => {
  const { page, user, path, button, opens, begin } = row
  const platform = createPlatform()
  begin?.(platform)
  fault(platform, { path, ...refused })
  await openApp({ route: `/${page}`, user, platform })
  await tap(button)
  await vi.waitFor(() => expect(route()).toBe(opens))
})

test('a free member card is taken though the platform refuses to say who is a member', async () => {
  // Being told nothing about the membership must not be taken for being a member already, as that
  // would withhold the free card.
  const platform = createPlatform()
  fault(platform, { path: MEMBERSHIP, ...refused })
  await openApp({ route: '/topic/card/index', user: 1001, platform })
  await tap('免费领取会员卡')
  await vi.waitFor(() => expect(dialog()?.content).toBe('会员卡领取成功'))
})

test('a material is sent on though the platform refuses its chain', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/manage/v3/material/statics/valid/share', ...refused })
  setStorage('userInfoB', { id: 1004 })
  await openApp({ route: '/material/content/index?ccode=sc321', user: 1004, platform })
  await tap('一键转发')
  await sees('生成海报')
})

test('a tenant without settings sells, and his customers order packaging', async () => {
  const platform = createPlatform()
  // The call itself succeeds and its data is null, which is not the same as a refusal: code that
  // looks only at success would go on to read settings from nothing.
  fault(platform, { path: '/api/config', kind: 'answer', data: null })
  await openApp({ route: '/order/agree/index?merchantId=13', user: 1001, platform })
  await sees('同意并使用')
  const page = '/product/subOrder/subOrder?ids=6001&merchantId=12&orderType=1'
  await openApp({ route: page, user: 1001, platform })
  const count = platform.rows(orders).length
  // The address has to be loaded before the order is sent. The count was taken before that, so one
  // tap must add exactly one order.
  await sees('文三路 90 号')
  await tap('提交订单')
  await vi.waitFor(() => expect(platform.rows(orders)).toHaveLength(count + 1))
})

test('what costs something waits for the answer, and the page says why it can’t be had', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/api/v3/morvane/order/stages', ...refused })
  await openApp({ route: '/mine/orderDet/orderDet?id=5051', user: 1003, platform })
  await tap('立即付款')
  // The check below is for something absent, which would pass too early if requests were still
  // under way.
  await settled()
  expect(toast()).toBe('暂不开放')
  expect(seen()).not.toContain('在线支付')
})

test('a service that was bought before is booked though its rule of payment is refused', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/api/rostering/v3/register/getRule', ...refused })
  await openApp({ route: '/serviceProject/serviceList/serviceList', user: 1003, platform })
  await tap('立即预约')
  await tap('更换门店')
  // The choice is announced by the event that a store picker would send, with store 15 as its
  // content. The picker is then closed by hand, since the event alone leaves it open.
  emitAppEvent(
    'productChooseMerchant',
    platform.rows(stores).find(({ id }) => id === 15)!,
  )
  topPage()!.back()
  await settled()
  // The button shows month and day with a slash. Cutting off the year and its hyphen leaves a
  // single hyphen to replace, so 06-09 is looked for as 06/09.
  await tap(new RegExp(dayAhead(platform, 1).slice(5).replace('-', '/')))
  await tap(/^14:00-15:00/)
  await tap('马上预约')
  await sees('已经阅读并同意')
})

test('a customer without labels gets his first though there is no record of him', async () => {
  const platform = createPlatform()
  const note = platform.rows(memberNotes).find(({ uid }) => uid === 1001)!
  // This is the platform's own row, so emptying it is what the page will read, and the saved label
  // can be checked on the same object.
  note.characterList = []
  await openApp({ route: '/member/detail/detail?id=1001', user: 1005, platform })
  await sees('新建标签')
  // Laid after the member's page has loaded, so it strikes the label page that opens next. A
  // missing record then has to count as having no labels, and saving must still work.
  fault(platform, { path: '/api/user/info', kind: 'answer', data: null })
  await tap('新建标签')
  await tap('高意向')
  await tap('保存')
  await vi.waitFor(() => expect(note.characterList).toHaveLength(1))
})

// The counterpart of the first table: the refusal happens once, and the customer does have
// something on file. Two rows repeat its cases with another end, the list of addresses instead of
// the form for a new one, and the check of the card instead of its binding.
test.each([
  [
    'product/subOrder/subOrder?ids=6001&merchantId=12',
    1001,
    '/api/address/get/default',
    '收货地址',
    'mine/address/address',
  ],
  ['product/detail/detail?id=2104', 1003, MEMBERSHIP, '立即购买', 'product/detail/detail'],
  [
    'promote/withdrawal/index/index',
    1004,
    '/api/v3/settlement/info',
    '添加银行卡',
    'promote/withdrawal/bindCardCheck/bindCardCheck',
  ],
  [
    'businessProduct/previewDetail/previewDetail?id=2001',
    1005,
    '/manage/program',
    '小程序打开',
    'businessProduct/previewDetail/previewDetail',
  ],
])('on %s %i is led by what is on file, though %s was refused once', async (...row) => {
  const [page, user, path, button, opens] = row
  const platform = createPlatform()
  fault(platform, { path, ...refused, times: 1 })
  await openApp({ route: `/${page}`, user, platform })
  await tap(button)
  await settled()
  // No dialog may be left either, so the early refusal has not been turned into a wrong question
  // or warning.
  expect([route(), dialog()?.content]).toEqual([opens, undefined])
})

test('labels that were not to be had at first are not written over', async () => {
  const platform = createPlatform()
  const note = platform.rows(memberNotes).find(({ uid }) => uid === 1001)!
  // A copy, because the row's list may change when the labels are saved.
  const before = [...note.characterList!]
  fault(platform, { path: '/api/user/info', kind: 'answer', data: null, times: 1 })
  await openApp({ route: '/member/label/label?edit=true&userId=1001', user: 1005, platform })
  await tap('高意向')
  await tap('保存')
  // Saving sends the labels as a whole. Had the page taken the empty answer for no labels, just
  // the new one would be left; instead all earlier ones must remain, plus one.
  await vi.waitFor(() => expect(note.characterList).toHaveLength(before.length + 1))
  expect(note.characterList).toEqual(expect.arrayContaining(before))
})

test('a later refusal takes nothing back that the page knows', async () => {
  const platform = createPlatform()
  platform.rows(strategies).shift()
  await openApp({ route: '/topic/card/index', user: 1001, platform })
  await sees('领取会员')
  // The page has loaded by now and knows its customer. Coming back makes it ask again, and this
  // refusal must not wipe out the first answer: the purchase still goes out, once.
  fault(platform, { path: MEMBERSHIP, ...refused })
  comeBack()
  await tap(/^支付.*元领取会员$/)
  await vi.waitFor(() =>
    expect(asked(platform, '/api/levelStrategy/buyNowStrategy')).toHaveLength(1),
  )

  await openApp({ route: '/promote/info/info', user: 1004, platform })
  await sees('已是合伙人')
  fault(platform, { path: '/api/user/info', ...refused })
  comeBack()
  await tap('已是合伙人')
  // Still known as a partner, he is led to his own page and not to an application.
  expect(route()).toBe('promote/index/index')
})

test('a member signs up for a contest at no other price than hers', async () => {
  const platform = createPlatform()
  fault(platform, { path: MEMBERSHIP, ...refused })
  await openApp({ route: '/match/sign/sign?id=8106&priceId=81061', user: 1003, platform })
  await sees('苏雨晴')
  await tap('提交报名')
  await expect.poll(toast).toBe('暂不开放')
  // The same refusal lets this member add participants in the first table, but here it would
  // decide what she pays. No enlistment may be sent at a price that is merely guessed.
  expect(asked(platform, '/api/v3/enlist/create')).toEqual([])
})

test('settings that the phone has outlast an empty answer', async () => {
  const platform = createPlatform()
  // This first opening gets the real settings and leaves them on the phone. The empty answer comes
  // afterwards, and the deduction on the order page shows that the kept ones are still used.
  await openApp({ user: 1001, platform })
  fault(platform, { path: '/api/config', kind: 'answer', data: null })
  navigateTo('/product/subOrder/subOrder?ids=6001&merchantId=12&orderType=1')
  await sees('-￥128.50')
})
