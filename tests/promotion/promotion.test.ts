/*
 * Follows the promoter programme from a scanned poster to the payout, for the most part by opening
 * pages against a simulated platform and reading what they show. A test puts its rows into the
 * platform's tables before the page opens, acts as the customer would, then checks the page, the
 * tables or both. Passing the same platform to openApp again makes a later visit that finds what
 * the earlier one left. The back office's part is played by play, which accepts or refuses what
 * was asked for. Amounts typed on a page are yuan, while the tables count in hundredths, so 20
 * typed is 20_00 kept.
 */
import { ask } from '../server/client'
import {
  answer,
  beAtNoonInJune,
  fault,
  openApp,
  route,
  routes,
  seen,
  sees,
  tap,
  toast,
  type,
} from '../support/app'
import { play } from '../support/backstage'
import { chooses, picture } from '../support/files'
import { describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import { earningsOf } from '@server/steps/promotion/books'
import { figuresOf } from '@server/steps/promotion/officers'
import { withdrawable } from '@server/steps/promotion/withdrawals'
import { referrals } from '@server/tables/account/accounts'
import { codes } from '@server/tables/codes'
import { purchases, type KeptPurchase } from '@server/tables/order/purchases'
import { distribution } from '@server/tables/promotion/distribution'
import { officers } from '@server/tables/promotion/officers'
import { settlementCards, withdrawals } from '@server/tables/promotion/withdrawals'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack, navigateTo, topPage } from '@/kit/pages'
import { yuan } from '@/rules/money'
import { saleTabs, thresholdOf, withdrawalProblem } from '@/rules/promotion/promotion'
import { addressParts, cardState, isCardGood } from '@/rules/promotion/settlement'
import { getStorage, setStorage } from '@/utils/request'

test('the programme’s rules', () => {
  // 500 less 32.09 leaves 467.91, and 32.09 of 500 is 6.418 percent, given as 6. The value reached
  // may come as text, as here, or as a number, as in the next case.
  expect(
    thresholdOf({ distributionType: 1, distributionValue: 500, userValue: '32.09' }),
  ).toMatchObject({ left: 467.91, percent: 6 })
  expect(thresholdOf({ distributionType: 1, distributionValue: 500, userValue: 120 })!.left).toBe(
    380,
  )
  // Type 0 sets no threshold, which is told by undefined and not by a threshold of nothing.
  expect(thresholdOf({ distributionType: 0 })).toBeUndefined()
  const names = (method: string) =>
    saleTabs({ salesStatisticsMethod: method }).map(({ name }) => name)
  // 全部 leads in both cases. The 9 adds no tab, and an empty setting falls back to 直推 and 分销商
  // instead of leaving 全部 alone.
  expect(names('2,3,9')).toEqual(['全部', '分销商', '间推'])
  expect(names('')).toEqual(['全部', '直推', '分销商'])
  const problem = (amount: string) => withdrawalProblem(amount, { able: '35.50', least: 10 })
  // Empty, zero, a third decimal and a trailing unit all count as no amount, so they share one
  // message and never reach the comparison with the limits.
  expect(['', '0.00', '1.234', '12元'].map(problem)).toEqual(Array(4).fill('请输入提现金额'))
  expect(problem('35.51')).toBe('提现金额不能大于可提金额')
  expect(problem('9.99')).toBe('提现金额不能低于最小提现金额')
  // The upper limit is inclusive, and compared as an amount and not as text: 35.5 equals the 35.50
  // that can be had and passes, while 35.51 is one hundredth too much.
  expect(problem('35.5')).toBeUndefined()
  const card = { channelList: [{ state: 1, settlementState: 0, errMsg: '待银行确认' }] }
  // The same card, with state 1 and settlementState 0, is good for '1' but not for '3', so the
  // first argument decides which test the card has to pass. A missing card is not good.
  expect([isCardGood('3', card), isCardGood('1', card), isCardGood('', undefined)]).toEqual([
    false,
    true,
    false,
  ])
  expect(cardState(card)).toBe('待银行确认')
  // The cut falls behind the second space. The area keeps its trailing space, and the detail keeps
  // the space it has inside, so the two joined give the address back unchanged.
  expect(addressParts('浙江省 杭州市 文三路 90号')).toEqual({
    areaText: '浙江省 杭州市 ',
    detail: '文三路 90号',
  })
})

test('whoever scans a promoter’s poster comes to his company, and by him', async () => {
  const platform = createPlatform()
  const scene = JSON.stringify({ userId: 1004, appId: 'mvtenant0000002' })
  // The page's query carries just the key 77. Promoter and tenant stand in the row's scene, so
  // they can reach the storage only by looking the key up.
  platform.rows(codes).push({ key: '77', page: '', scene, userId: 1004 })
  await openApp({ route: '/pages/index/index', query: { scene: '77' }, platform })
  expect([getStorage('pidCode'), getStorage('appId')]).toEqual(['1004', 'mvtenant0000002'])
  await openApp({ route: '/pages/index/index?userId=1003', platform })
  // The second visit names 1003, but the promoter noted first is kept.
  expect(getStorage('pidCode')).toBe('1004')
})

describe('by whom a customer came is noted once he is somebody', () => {
  test('when a poster’s reader signs in by the messaging platform', async () => {
    // No user is given, so there is no account yet to which promoter 1004 could be noted. His id
    // has to outlast the way through the sign-in pages.
    const platform = await openApp({
      route: '/product/detail/detail?id=2002&isShare=true&userId=1004',
    })
    navigateTo('/login/applogin/index')
    await tap(/^已阅读并同意/)
    expectOutcome('signIn', 'accepted')
    await tap('微信登录')
    await type('请输入手机号码', '13700000009')
    await type('请输入短信验证码', '123456')
    await tap('绑定')
    const { id: uid } = platform.rows(people).find(({ mobile }) => mobile === '13700000009')!
    // The account is found by the phone number it was just bound to. The link's 1004 arrives as
    // text in pid, while uid is the row's own id.
    expect(platform.rows(referrals)).toContainEqual({ uid, pid: '1004', shareCode: '' })
  })

  test.each([1004, 1003])('when a visitor of the small shop of %i orders', async (userId) => {
    const platform = createPlatform()
    // The order page below is opened with ids 900, so this purchase has to be in the table before
    // it. 1001 is the buyer, and 11 is the shop that he visits.
    const wanted = { id: 900, uid: 1001, productId: 2002, skuId: 200200, quantity: 1 }
    const bought = { ...wanted, merchantId: 11, purchaseType: 1, addType: 1 }
    platform.rows(purchases).push(bought as KeptPurchase)
    // Who is noted already stays.
    if (userId === 1003) platform.rows(referrals).push({ uid: 1001, pid: '1004', shareCode: '' })
    const query = { isShare: true, userId, shopId: 11, merchantId: 11 }
    await openApp({ route: '/mine/shop/shop', query, user: 1001, platform })
    navigateTo('/product/subOrder/subOrder', { ids: 900, orderType: 1, merchantId: 11 })
    await sees('余额-￥56.07')
    await tap('提交订单')
    await sees('支付成功')
    const own = platform.rows(referrals).filter(({ uid }) => uid === 1001)
    // Both runs end with the same single entry. In the first the order writes it; in the second it
    // was there before, and the visit to 1003's shop neither replaces it nor adds another.
    expect(own.map(({ pid }) => pid)).toEqual(['1004'])
  })
})

describe('becoming a promoter', () => {
  test('林小满 applies once and is accepted', async () => {
    const platform = await openApp({ route: '/promote/info/info', user: 1001 })
    await vi.waitFor(() => expect(document.querySelector('[aria-busy]')).toBeNull())
    await tap('免费申请开通')
    await sees('推荐用户注册数')
    await type('请填写地址', '杭州')
    await tap(/^申请成为/)
    // The first attempt has the address but not the consent, and is stopped with this message. The
    // same button goes through once the consent is tapped.
    expect(toast()).toBe('请阅读并同意合伙人用户协议')
    await tap('我已阅读并了解')
    await tap(/^申请成为/)
    expect(route()).toBe('promote/status/status')
    play(platform, '林小满', '通过')
    await openApp({ route: '/promote/index/index', user: 1001, platform })
    await sees('金牌推广员')
  })

  test('a promoter applies for the next grade, and stays one while he waits for it', async () => {
    const start = { route: '/promote/infoTwo/infoTwo', user: 1004 }
    const platform = await openApp(start)
    await vi.waitFor(() => expect(document.querySelector('[aria-busy]')).toBeNull())
    await tap('免费申请开通')
    await type('请填写地址', '杭州')
    await tap('我已阅读并了解')
    await tap(/^申请成为/)
    expect(route()).toBe('promote/status/status')
    await openApp({ ...start, platform })
    await vi.waitFor(() => expect(document.querySelector('[aria-busy]')).toBeNull())
    // The first application is still waiting, so the button that led to the form before now leads
    // to its status, and no second application can be filled in.
    await tap('免费申请开通')
    expect(route()).toBe('promote/status/status')
    await openApp({ route: '/promote/index/index', user: 1004, platform })
    // Waiting must not cost the grade already held: the promoter's own page still opens for 1004
    // and names it. Only after the back office agrees does the application page call him a
    // partner.
    await sees('金牌推广员')
    play(platform, '陈立 申请成为合伙人', '通过')
    await openApp({ ...start, platform })
    await sees('已是合伙人')
  })

  test('who was invited isn’t asked by whom', async () => {
    const platform = createPlatform()
    platform.rows(distribution)[0]!.distributionNeedParam = '4'
    // With the referral on file the application goes through on the consent alone. Nothing is
    // typed into the form, so a question about the inviter would hold it back here.
    platform.rows(referrals).push({ uid: 1001, pid: '1004', shareCode: '' })
    await openApp({ route: '/promote/apply/apply', user: 1001, platform })
    await tap('我已阅读并了解')
    await tap(/^申请成为/)
    expect(route()).toBe('promote/status/status')
    await openApp({ route: '/promote/team/team', user: 1001, platform })
    play(platform, '林小满', '通过')
    await openApp({ route: '/promote/team/team', user: 1001, platform })
    await sees('推荐人 陈立')
  })

  test('nobody fills in a form that doesn’t know him', async () => {
    const platform = createPlatform()
    // The failure lasts for one call, so the page first has to admit that it knows nothing, and
    // the retry then finds the profile with its phone number.
    fault(platform, { path: '/api/user/info', kind: 'fail', times: 1 })
    await openApp({ route: '/promote/apply/apply', user: 1001, platform })
    await sees('申请信息没有加载出来')
    await tap('重试')
    await sees('13800000001')
  })

  test('a partner who is invited once more is led home', async () => {
    await openApp({ route: '/promote/apply/apply?userId=1003', user: 1004 })
    await answer('confirm')
    expect(route()).toBe('pages/index/index')
  })

  test('without a form only where the programme takes everybody, and through its review', async () => {
    const { platform, send, get } = ask(1001)
    // The body claims distributionApply 0 both times. The first call is refused all the same,
    // which shows that the platform goes by its own setting and not by what the caller sends.
    const applied = () => send('/api/distribution/applymap', { distributionApply: 0 })
    const state = async () => (await get<{ state: number }>('/api/distribution/info')).state
    expect([(await applied()).code, await state()]).toEqual([500, 0])
    platform.rows(distribution)[0]!.distributionApply = 0
    // State 1 is an application that waits for its review. Leaving out the form does not leave out
    // the decision.
    expect([(await applied()).code, await state()]).toEqual([0, 1])
  })
})

describe('money on its way out', () => {
  // Without a message of its own the loss is told in the app's words; a gateway that sends one is
  // quoted.
  test.each([
    { loses: 'the network', told: '网络不给力，请稍后重试' },
    { loses: 'a gateway', message: '服务繁忙', told: '服务繁忙' },
  ])(
    'it leaves once, though $loses loses the answer, and comes back when it is refused',
    async ({ message, told }) => {
      const platform = await openApp({ route: '/promote/withdrawal/index/index', user: 1004 })
      const before = withdrawable(platform, 1004)
      // Read afresh at every use, and limited to state 1, so a refused withdrawal no longer
      // counts.
      const rows = () =>
        platform.rows(withdrawals).filter(({ uid, state }) => uid === 1004 && state === 1)
      await sees(`可提现金额 ${yuan(before)}元`)
      await type('输入提现金额', '20')
      // The request has arrived, but its answer is lost.
      fault(platform, { path: '/api/withdraw', kind: 'lost', message, times: 1 })
      await tap('提现', 1)
      await expect.poll(toast).toBe(told)
      // The customer can't know that the first request arrived, so he asks again. The repeat has
      // to be recognised as the same withdrawal and answered with success, and a third tap must
      // not add one either: three taps, one row.
      await tap('提现', 1)
      await expect.poll(toast).toBe('您的提现申请已受理，请等待平台打款')
      await tap('提现', 1)
      expect(rows()).toHaveLength(1)
      expect(withdrawable(platform, 1004)).toBe(before - 20_00)
      play(platform, '陈立 提现', '拒绝')
      // Refusing gives back the whole 20_00, so the amount that can be had is exactly what it was
      // before the first tap.
      expect(withdrawable(platform, 1004)).toBe(before)
      navigateTo('/promote/withdrawal/record/record')
      await sees('失败原因：银行卡信息与实名信息不符')
    },
  )

  test('whoever comes back from a withdrawal reads what is left', async () => {
    const platform = await openApp({ route: '/promote/index/index', user: 1004 })
    const before = withdrawable(platform, 1004)
    await sees(`${yuan(before)}可提现`)
    await tap('立即提现')
    // Card and balance have to be loaded before the amount is typed, as the check of the amount
    // needs both.
    await sees(/尾号.*可提现金额 \d/)
    await type('输入提现金额', '20')
    await tap('提现', 1)
    await expect.poll(toast).toBe('您的提现申请已受理，请等待平台打款')
    // Goes back to the first page, which was opened before the withdrawal and still holds the old
    // amount. It has to ask again when it is shown, or the last expectation fails.
    while (routes().length > 1) navigateBack()
    await sees(`${yuan(before - 20_00)}可提现`)
  })

  test.each([
    ['/promote/withdrawal/index/index', 1004, '/api/withdraw'],
    ['/promote/withdrawal/indexBusiness/index', 1002, '/manage/v3/morvane/account/withdraw'],
  ])('on %s what was sent back unheard is asked for anew', async (start, user, path) => {
    // Needed by the store's page, which pays out for store 12; the promoter's run merely has it
    // lying in the storage.
    setStorage('inMerchantId', 12)
    const platform = await openApp({ route: start, user })
    await sees(/尾号.*可提现金额 \d/)
    await type('输入提现金额', '20')
    fault(platform, { path, kind: 'lost', times: 1 })
    await tap('提现', 1)
    await expect.poll(toast).toBe('网络不给力，请稍后重试')
    // The answer was lost but the request arrived, so the row is already there. Setting its state
    // to 3 plays the refusal of which the page has not heard.
    const first = platform.rows(withdrawals).at(-1)!
    first.state = 3
    await tap('提现', 1)
    await expect.poll(toast).toBe('您的提现申请已受理，请等待平台打款')
    const second = platform.rows(withdrawals).at(-1)
    expect(second).toMatchObject({ money: first.money, state: 1 })
    // Repeating a lost request normally finds the first withdrawal again. Once that has been sent
    // back, the repeat must make a new row of the same amount, not revive the old one, which the
    // state alone would not reveal.
    expect(second).not.toBe(first)
  })

  test('without a card nothing leaves', async () => {
    const platform = createPlatform()
    // Empties the table in place, so the amount of 20 is fine and the missing card is the one
    // thing that stops the withdrawal.
    platform.rows(settlementCards).length = 0
    await openApp({ route: '/promote/withdrawal/index/index', user: 1004, platform })
    await sees('添加银行卡')
    await type('输入提现金额', '20')
    await tap('提现', 1)
    expect(toast()).toBe('请先添加正确的银行卡信息')
  })

  test('a store takes out what is its own', async () => {
    setStorage('inMerchantId', 12)
    const platform = await openApp({
      route: '/promote/withdrawal/indexBusiness/index',
      user: 1002,
    })
    await sees('尾号8888')
    await tap('全部提现')
    await tap('提现', 1)
    expect(toast()).toBe('您的提现申请已受理，请等待平台打款')
    // The row names store 12, taken from the merchant in the storage, so the money comes from the
    // store's account and not from the user's own.
    expect(platform.rows(withdrawals).at(-1)).toMatchObject({ storeId: 12, state: 1 })
  })
})

test('whoever recommends the brand is an officer from then on, and his share counts', async () => {
  const platform = await openApp({ route: '/promote/recommend/index', user: 1001 })
  expectOutcome('card', 'accepted')
  await tap('邀请微信好友')
  // Looked up at each call, because the row does not exist until the card has been sent.
  const officer = () => platform.rows(officers).find(({ uid }) => uid === 1001)
  await expect.poll(officer).toBeDefined()
  const shares = () => figuresOf(platform, officer()!).share
  // The share is counted some time after the officer is entered, hence more patience than the
  // second that poll grants by default.
  await expect.poll(shares, { timeout: 3000 }).toBe(1)
})

test('the income of a period begins and ends with its days', async () => {
  const platform = createPlatform()
  // Pairs of days on either side of a limit: 6 and 7 for the week, 29 and 30 for the month.
  // Earnings beyond these six are moved 400 days back, out of every period. With fewer than six
  // earnings the outer limit would go unchecked.
  const days = [0, 1, 6, 7, 29, 30]
  const earned = earningsOf(platform, 1004)
  for (const [place, { order }] of earned.entries())
    order.createDate = platform.daysAgo(days[place] ?? 400)
  await openApp({ route: '/promote/settleDetail/settleDetail', user: 1004, platform })
  // The filter's button bears the name of the present choice, so opening it again means tapping
  // whatever was chosen last.
  let chosen = '全部'
  const shown = async (period: string) => {
    await tap(chosen)
    await tap(period)
    chosen = period
    return days.filter((day) => seen().includes(platform.daysAgo(day).slice(0, 10)))
  }
  expect(await shown('今天')).toEqual([0])
  expect(await shown('昨天')).toEqual([1])
  // Today counts as the first of the seven days, so the day 6 days ago is the last one in and 7 is
  // out. By the same count the thirty days end at 29.
  expect(await shown('近7天')).toEqual([0, 1, 6])
  expect(await shown('近30天')).toEqual([0, 1, 6, 7, 29])
})

test('a promoter notes what he knows of a customer of his', async () => {
  const platform = await openApp({
    route: '/promote/teamList/teamList?tab=0&IS_secondary_members=1',
    user: 1004,
  })
  await type('搜索客户昵称/手机', '晚晴天')
  // One note button left means that the search has narrowed the list to this customer, so the tap
  // below can't hit another one's.
  await vi.waitFor(() => expect(seen().match(/备注/g)).toHaveLength(1))
  await tap('备注')
  await type('输入备注内容', '爱喝岩茶')
  // The test leaves the field by an event of its own, and then expects the note among the page's
  // text.
  document
    .querySelector<HTMLInputElement>('[placeholder="输入备注内容"]')!
    .dispatchEvent(new Event('blur'))
  await sees('爱喝岩茶')
  // Where the customer came from, and what he has last looked at.
  await sees(/微信好友\s*\d{4}-\S+ \S+ 浏览了《.+》/)
  const reader = platform.rows(people).find(({ id }) => id === 1004)!
  expect(reader.isDistriUser).toBe(2)
})

test('the bank of a card is read from its photo', async () => {
  await openApp({ route: '/promote/withdrawal/bindCard/bindCard?isEnd=true', user: 1004 })
  // Jumps straight to the step with the photo, without filling in the one before. The picture has
  // to be ready before the tap that asks for it.
  topPage()!.setData({ step: 1 })
  chooses(picture())
  await tap('上传储蓄银行卡正面照')
  // The code is text and keeps its leading zero, which a number would lose.
  await vi.waitFor(() => expect(topPage()!.data.bankCode).toBe('01020000'))
})

test.each(['team', 'person'])(
  'only who works for the company reads how its %s results are, others why not',
  async (page) => {
    beAtNoonInJune()
    // Hides the imported route helper inside this test; here it is the address to open.
    const route = `/promote/performance/${page}/index`
    await openApp({ route, user: 1001 })
    await sees('您还没有商家身份')
    // Having no role there is neither an empty result nor a failure, so the page must offer
    // neither the text for no results nor a retry.
    expect(seen()).not.toMatch(/暂无业绩|重试/)
    await openApp({ route, user: 1005 })
    await sees('较上月增长')
  },
)

test('a withdrawal in the ledger has no number', async () => {
  const platform = createPlatform()
  const asked = { id: 1, uid: 1004, money: 10_00, state: 1, time: platform.daysAgo(0) }
  platform.rows(withdrawals).push(asked)
  await openApp({ route: '/promote/withdrawal/income/income', user: 1004, platform })
  await sees('NO：')
  await sees('提现')
  // The row has no number to show. The pattern would match if its time, which begins with a
  // four-digit year, had slipped into that place.
  expect(seen()).not.toMatch(/NO：\s*\d{4}-/)
})

// The last column is the sorting expected after the period has changed: the personal page keeps
// the one chosen, while the other two return to 默认.
test.each([
  ['personal', '销售', '销售'],
  ['team', '业绩', '默认'],
  ['person', '业绩', '默认'],
])('another period of the %s results sorted by %s leaves them by %s', async (page, field, left) => {
  await openApp({ route: `/promote/performance/${page}/index`, user: 1005 })
  await tap(new RegExp(`^${field}`))
  await tap('本月')
  await tap('今年')
  await sees('今年')
  expect(document.querySelector('nav [aria-pressed="true"]')?.textContent).toContain(left)
})
