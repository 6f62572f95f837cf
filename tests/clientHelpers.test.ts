/*
 * Helpers that many pages use are called directly here, and judged by their results, the route,
 * the toast and what they leave in storage. Most tests open the app first, because the helpers
 * work on its current page, user and platform. The ones on figures, roles and opening hours do
 * without it. Server failures are set up with fault, and answers to dialogs and subscriptions are
 * given by the test.
 */
import { expect, test, vi } from 'vitest'
import { fault, openApp, route, toast, answer } from './support/app'
import { switchTenant } from '@/app/tenant'
import { expectOutcome } from '@/kit/messaging'
import { topPage } from '@/kit/pages'
import { unitConverter } from '@/rules/store/figures'
import { checkOpenPermission, getManageUnifiedApp, openApp as open } from '@/utils/appList'
import * as openingHours from '@/utils/empowerment/openingHours'
import * as staff from '@/utils/empowerment/rights'
import { calculate, geocoder, reverseGeocoder } from '@/utils/qqmap'
import {
  getBehavior,
  getCalculateKickback,
  getStorage,
  isShowContactButton,
  jumpMaterialDet,
  limitCompanyPermission,
  saveBehavior,
  saveImageToPhotosAlbum,
  setStorage,
  shareBehaviorSuccess,
} from '@/utils/request'
import * as notices from '@/utils/requestmessage'
import { copyText, downloadFile } from '@/utils/util'

// The share code is passed on only for a brochure and only when asked for. Articles carry their
// code as ccode and have different pages for staff and for others. A kind without a page, such as
// marketing_script, leaves the user where he was.
test.each([
  ['brochure', {}, 'material/pagesDetail/index', { code: 'A1', rootCode: 'brochure' }],
  [
    'brochure',
    { withShareCode: true },
    'material/pagesDetail/index',
    { code: 'A1', rootCode: 'brochure', shareCode: 'S9' },
  ],
  ['video', { withShareCode: true }, 'material/video/index', { code: 'A1', rootCode: 'video' }],
  ['native_content', {}, 'martial/content/index', { ccode: 'A1', rootCode: 'native_content' }],
  [
    'native_content',
    { asStaff: true },
    'material/content/index',
    { ccode: 'A1', rootCode: 'native_content' },
  ],
  ['marketing_script', {}, 'pages/index/index', {}],
])('a material of the kind %s opens its page %o', async (rootCode, options, page, query) => {
  await openApp()
  const isOpen = jumpMaterialDet({ rootCode, code: 'A1', shareCode: 'S9' }, options)
  // The returned flag must be true exactly when the start page was left.
  expect([isOpen, route(), topPage()!.query]).toEqual([page !== 'pages/index/index', page, query])
})

test('a share goes on with a given code, else with one of its own', async () => {
  await openApp({ user: 1001 })
  expect(shareBehaviorSuccess(7, { code: 'C1' })).toBe('C1')
  expect(shareBehaviorSuccess(7)).toMatch(/^\w{6}\d{13}$/)
})

test('following ends when it is done again', async () => {
  await openApp({ user: 1001 })
  const deed = { behavior: 1, type: 11, bindId: 1002 }
  // A failed reply yields plain false, which matches neither expectation below, so a fault cannot
  // pass for not following.
  const follows = async () => (await getBehavior(deed)).ok && (await getBehavior(deed))
  await saveBehavior(deed)
  expect(await follows()).toEqual({ ok: true, data: true })
  // The same call toggles: the second one takes back what the first one set.
  await saveBehavior(deed)
  expect(await follows()).toEqual({ ok: true, data: false })
})

test.each([
  ['an order by mail', notices.distribution, ['order-paid', 'order-shipped', 'refund']],
  [
    'a prescription to be checked',
    () => notices.recipel('1'),
    ['prescription', 'prescription-checked'],
  ],
  ['a prescription', () => notices.recipel('2'), ['prescription', 'order-paid', 'order-shipped']],
  ['points', notices.remindIntegral, ['points']],
  ['a registration', notices.registeredSuccess, ['registered']],
])('the user is asked for the notices on %s', async (_what, ask, asked) => {
  const platform = await openApp()
  expectOutcome('subscription', 'accepted')
  expect(await ask()).toEqual(asked.map((name) => `notice-${name}`))
  expectOutcome('subscription', 'refused')
  // When the list of notices cannot be loaded, the result is an empty list and not an exception,
  // so the caller can carry on.
  fault(platform, { path: '/api/wxmes/querylist', kind: 'fail' })
  expect(await ask()).toEqual([])
})

test('a page asks before it offers something', async () => {
  const platform = await openApp({ user: 1001 })
  expect([isShowContactButton(), await getCalculateKickback(2001)]).toEqual([
    true,
    expect.anything(),
  ])
  switchTenant('mvtenant0000002')
  setStorage('chatService', { type: 1 })
  expect(isShowContactButton()).toBe(false)

  setStorage('inMerchantId', 11)
  expect(await limitCompanyPermission()).toBe(true)
  setStorage('inMerchantId', 14)
  // The call is not awaited yet: it waits for the dialog that the next line confirms, and awaiting
  // it here would block the test.
  const asked = limitCompanyPermission()
  await answer('confirm')
  expect([await asked, route()]).toEqual([false, 'auth/company/company'])
  // When the permission cannot be asked for, the answer is no.
  fault(platform, { path: '/api/v3/morvane/authorize', kind: 'fail' })
  expect(await limitCompanyPermission()).toBe(false)
})

test('the map finds places, keeps the region and knows how far a delivery goes', async () => {
  await openApp()
  expect((await geocoder('广东省深圳市科苑南路'))?.ad_info).toMatchObject({ city: '深圳市' })
  expect(await geocoder('nowhere')).toBeUndefined()
  expect(toast()).toBe('没有找到这个地址')
  // Coordinates may come as text. The region found is kept in storage under the key
  // loctionAddressMap, which has to be spelled this way.
  await reverseGeocoder({ lat: '30.25', lng: '120.16' })
  expect(getStorage('loctionAddressMap')).toMatchObject({ province: '浙江省', city: '杭州市' })

  // The last argument of calculate is the reach in kilometres. The same distance is within 1.001
  // and beyond 1, and the refusal also leaves a toast.
  const from = { lat: 30, lng: 120 }
  const to = { lat: 30.009, lng: 120 }
  // A thousandth of a degree is 111 m: this is 1001 m away.
  expect([await calculate(from, to, 1.001), await calculate(from, to, 1)]).toEqual([true, false])
  expect(toast()).toBe('非常抱歉，您的配送地址超出我们的配送服务范围')
})

test('the tenant switches applications on', async () => {
  await openApp({ user: 1005 })
  await staff.checkToken()
  await getManageUnifiedApp()
  // A name the tenant does not know is closed, just like one not yet switched on. After open the
  // same question about radar is answered with true.
  expect(['card', 'radar', 'nothing'].map(checkOpenPermission)).toEqual([true, false, false])
  await open('radar')
  expect(checkOpenPermission('radar')).toBe(true)
})

test('numbers as finance writes them', () => {
  // The unit follows the size without its sign, so -35000 becomes -3.50万. Exactly 100000000 still
  // counts in 万, and decimals beyond the second are cut or rounded away as in 1.23亿. Below 万 the
  // text stays a number without a unit, also for input given as text; what is not a number, or is
  // empty, gives 0.
  const texts = [123456789, 100000000, 9999, '1234.5678', -35000, 'x', ''].map((value) => {
    const { text, unit, textSplit } = unitConverter(value)
    return [text, unit, textSplit]
  })
  expect(texts).toEqual([
    ['1.23亿', '亿', '123,456,789'],
    ['10000.00万', '万', '100,000,000'],
    [9999, '', '9,999'],
    [1234.5678, '', '1,234.5678'],
    ['-3.50万', '万', '-35,000'],
    [0, '', 0],
    [0, '', 0],
  ])
})

test('what staff may do follows from their roles', () => {
  const roles = [
    { roleName: '市场、销售' },
    { roleName: '市场' },
    { roleName: '客服' },
    { superAdmin: '1', roleName: '客服' },
  ]
  // Sales outranks marketing when a role names both, and a super admin gets the highest value
  // whatever his role is called.
  expect(roles.map(staff.getTypeRole)).toEqual([2, 1, 0, 2])
  expect(staff.judgeIdentity()).toBe(2)
  // With identity '2' stored, the result goes from 2 to 1, so the stored user decides and not the
  // roles above.
  setStorage('userInfoB', { id: 5, identity: '2' })
  expect(staff.judgeIdentity()).toBe(1)
  // A clue of status 2 is shown to its owner only, and the ids match even though one is text and
  // the other a number. Status 5 needs no owner, and status 1 is not shown.
  const clues = [
    { status: 2, belong: { id: '5' } },
    { status: 2, belong: { id: 6 } },
    { status: 5 },
    { status: 1 },
  ]
  expect(clues.map(staff.isShoWReceive)).toEqual([true, false, true, false])
})

test('appointments keep to the opening hours', () => {
  // The clock stands at 15:40 on the last day of January. Two hours later is 17:40, given as the
  // full hour 17:00; four hours later is past closing, so it becomes 09:30 the next day; one hour
  // later is before an opening at 17:30 and moves up to it. The last case goes back two hours
  // across midnight into 29 February of a leap year.
  vi.useFakeTimers({ now: new Date(2024, 0, 31, 15, 40) })
  expect([
    openingHours.getCurrentDateTiemLaterHours(2, 9, 30, 18, 0),
    openingHours.getCurrentDateTiemLaterHours(4, 9, 30, 18, 0),
    openingHours.getCurrentDateTiemLaterHours(1, 17, 30, 22, 0),
    openingHours.getCurrentDateTiemLaterDay(1, true),
    openingHours.getCurrentDateTiemLaterDayss(1, 8),
    openingHours.getCurrentDateTiemFirstHours('2024-03-01 01:30:00', 2),
  ]).toEqual([
    '2024-01-31 17:00',
    '2024-02-01 09:30',
    '2024-01-31 17:30',
    '2024-02-01',
    '2024-02-01 08:00',
    '2024-02-29 23:30',
  ])
})

test('documents download, web addresses open outside, anything else stays shut', async () => {
  await openApp()
  const opened: string[][] = []
  // A plain function is needed, since this is the anchor that was clicked. Instead of navigating,
  // the mock notes the file name, the target and the scheme.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (
    this: HTMLAnchorElement,
  ) {
    opened.push([this.download, this.target, this.getAttribute('href')!.split(':')[0]!])
  })
  vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:file')
  vi.spyOn(URL, 'revokeObjectURL').mockImplementation(() => {})
  // Any address containing lost answers 404, everything else an empty 200.
  vi.stubGlobal(
    'fetch',
    async (address: string) => new Response('', { status: address.includes('lost') ? 404 : 200 }),
  )
  // The name is decoded and the ending may be in capitals. The address with a query after .pdf is
  // opened in a new window instead of being downloaded, and the two script addresses leave no
  // entry, not even the one that ends in .pdf.
  await downloadFile('https://a.test/%E5%90%88%E5%90%8C.PDF')
  await downloadFile('https://a.test/contract.pdf?x=1')
  await downloadFile('javascript:alert(1)')
  await downloadFile('javascript:alert(1)//a.pdf')
  expect(opened).toEqual([
    ['合同.PDF', '', 'blob'],
    ['', '_blank', 'https'],
  ])
  await downloadFile('https://a.test/lost.pdf')
  expect(toast()).toBe('文件加载失败，请重试')
  await saveImageToPhotosAlbum('')
  expect(toast()).toBe('小程序码不存在')
})

test('a text goes to the clipboard, also over plain http', async () => {
  await openApp()
  // Browsers offer navigator.clipboard only in secure contexts, so over plain http copying depends
  // on execCommand. Its result decides between success and the request to copy by hand.
  document.execCommand = (command) => command === 'copy'
  expect(await copyText('123')).toBe(true)
  expect(toast()).toBe('内容已复制')
  document.execCommand = () => false
  expect(await copyText('123', '')).toBe(false)
  expect(toast()).toBe('复制失败，请手动复制')
})
