/*
 * Takes people through a contest: signing up, paying, cancelling and checking in at the door. Each
 * test drives the pages by taps and compares the screen with the platform's rows. Payment
 * outcomes, lost answers and decisions made backstage are arranged before the tap that meets them.
 * Buttons that place orders rest after a tap, so repeated taps need the clock moved on. The last
 * tests feed the wording and checking rules directly, and see that edits from two sides both
 * survive.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { contests, enlists, participants } from '@server/tables/course/contests'
import { deeds } from '@server/tables/material/deeds'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack, navigateTo, topPage } from '@/kit/pages'
import type { SignUp } from '@/records/contest'
import { marksOf, problemOf, signUpOrRefundText, signUpText } from '@/rules/course/contests'
import { getRequest, getStorage, postRequest } from '@/utils/request'
import {
  connect,
  consent,
  cutOff,
  fault,
  openApp,
  route,
  routes,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
  toasts,
  type,
} from '../support/app'
import { play } from '../support/backstage'
import { keepsBoth } from '../support/meanwhile'

/** Runs now, and people can still sign up: 39 yuan for one, 99 for three, 19 and 69 for members. */
const FAIR = 8106
const openContest = (user?: number, id = FAIR, platform?: Platform) =>
  openApp({ route: `/match/activityDetail/activityDetail?id=${id}`, user, platform })
/**
 * Goes by the order in which rows were added, not by enlistTime; a test that pushes its own
 * sign-up gets that one back.
 */
const newest = (platform: Platform) => platform.rows(enlists).at(-1)!

/** Buttons that make orders rest for a moment after a tap. */
const afterRest = async (act: () => Promise<void>) => {
  // The clock stands 3100 ms ahead while act runs and is real again afterwards. A later tap in the
  // same test must therefore look further ahead than this one.
  const now = performance.now()
  const later = vi.spyOn(performance, 'now').mockReturnValue(now + 3100)
  await act()
  later.mockRestore()
}

test('two people are signed up, the payment is given up and made later, a third one joins', async () => {
  const platform = await openContest(1001)
  await tap('立即报名')
  await tap('家庭票/3人')
  await sees('￥99.00￥177.00')
  await tap('马上报名')
  await sees('（最多添加3名人员）1人')
  await sees('林小满13800000001')
  await tap('+ 添加报名人')
  await tap('周素琴')
  await tap('确认选择·2人')
  await sees('周素琴')
  // The outcome has to be set before the tap that asks for payment.
  expectOutcome('payment', 'refused')
  await tap('提交报名')
  await vi.waitFor(() => expect(route()).toBe('match/activitys/activity'))
  await sees('待付款')
  await tap(/西溪茶市/)
  expectOutcome('payment', 'accepted')
  await tap('立即付款')
  await sees('当前状态报名成功')
  // Money is kept in hundredths, so 99 yuan are 9900. The ticket is for three although two people
  // were named, which leaves a place to fill later.
  expect(newest(platform)).toMatchObject({ money: 99_00, isSettled: true, personCount: 3 })

  await tap('去添加')
  // Whoever already has a place is not offered again.
  expect(seen()).not.toContain('周素琴')
  await tap('新增报名人')
  await type('请输入姓名', '林小年')
  await type('请输入手机号', '13900000052')
  await tap('女')
  await tap('保存')
  await tap('林小年')
  await tap('确认选择·1人')
  await vi.waitFor(() => expect(route()).toBe('match/activityDet/activityDet'))
  await sees('林小年13900000052')
  // The third person joins the sign-up that is there: its list grows to three people, and no
  // further row appears.
  expect(newest(platform).people).toHaveLength(3)
  expect(platform.rows(enlists)).toHaveLength(3)
})

describe('whoever has not paid until the sign-up closes has no place', () => {
  let platform: Platform
  beforeEach(async () => {
    platform = await openContest(1001)
    // Copies an existing sign-up for its remaining fields, then makes it an unpaid one of this
    // user for the fair.
    const signUp = { ...newest(platform), id: 1, uid: 1001, matchId: FAIR, isSettled: false }
    platform.rows(enlists).push(signUp)
    navigateTo('/match/activityDet/activityDet', { id: 1 })
    // Waits until the page offers payment, so each test starts from a page loaded while that was
    // still possible.
    await sees('立即付款')
  })
  // A tenth of a day puts the end 2.4 hours into the past. The open page isn't told and still
  // shows its old state.
  const close = () =>
    (platform.rows(contests).find(({ id }) => id === FAIR)!.enlistEndTime = platform.daysAgo(0.1))

  test('and nothing to pay', async () => {
    close()
    await tap('立即付款')
    expect(toast()).toBe('报名已截止')
    await sees('当前状态已取消')
    expect(seen()).not.toMatch(/立即付款|取消报名/)
  })

  test('and pays nothing where he was asked before', async () => {
    await tap('立即付款')
    // The order matters: the sign-up closes after the payment was asked for and before it is
    // agreed to, so the refusal has to come when the payment is settled.
    close()
    await consent('确认支付')
    expect([toast(), newest(platform).isSettled]).toEqual(['支付结果请以订单状态为准', false])
    await sees('已取消')
  })
})

test.each([
  { who: 'a member', user: 1003, shown: '￥19.00', due: 19_00 },
  { who: 'one whose membership ran out', user: 1002, shown: '￥39.00', due: 39_00 },
])('$who pays the price on his screen, whatever was stored', async ({ user, shown, due }) => {
  const platform = createPlatform()
  // The answers are stored as JSON text in params; realName and mobile repeat two of them.
  platform.rows(participants).push({
    id: 1,
    uid: 1002,
    realName: '周启明',
    mobile: '13800000002',
    params: JSON.stringify([
      { code: 'name', title: '姓名', value: '周启明' },
      { code: 'phone', title: '手机号', value: '13800000002' },
    ]),
  })
  await openContest(user, FAIR, platform)
  await tap('立即报名')
  await tap('马上报名')
  await sees(`合计：${shown}`)
  expectOutcome('payment', 'accepted')
  await tap('提交报名')
  await sees('报名成功')
  // The stored amount must equal the price shown: 19 yuan are 1900 for the member, 39 yuan are
  // 3900 for the one whose membership has ended.
  expect(newest(platform)).toMatchObject({ uid: user, money: due, isSettled: true })
  // The form has left the stack, so going back can't lead to a sign-up that was already sent.
  expect(routes()).not.toContain('match/sign/sign')
})

test('answers that get lost make no second sign-up; only its order is asked for again', async () => {
  const platform = await openContest(1001)
  navigateTo('/match/sign/sign', { id: FAIR, priceId: FAIR * 10 })
  await sees('林小满')
  const before = platform.rows(enlists).length
  expectOutcome('payment', 'accepted')

  // The server has heard of it, but its answer never came.
  const answers = globalThis.fetch
  // Passes the request on first and throws afterwards, so the row exists while the page sees a
  // failed connection. TypeError is what fetch rejects with in that case.
  vi.stubGlobal('fetch', async (address: string, options?: RequestInit) => {
    const answer = await answers(address, options)
    if (address.includes('/enlist/create')) throw new TypeError('offline')
    return answer
  })
  await tap('提交报名')
  expect(toast()).toContain('网络不给力')
  connect(platform)
  // Creating works again, but asking for the order now fails, which leaves a sign-up known to the
  // page and not yet paid.
  cutOff('/api/v3/enlist/launchCrowd')
  await afterRest(() => tap('提交报名'))
  // Once the page knows its sign-up, the people in it can't be taken out any more.
  expect(document.querySelector<HTMLButtonElement>('[aria-label="删除"]')!.disabled).toBe(true)
  connect(platform)
  const made = () => platform.calls.filter(({ path }) => path === '/api/v3/enlist/create').length
  // Two requests to create, yet one new row at the end: the repeated request was recognised as the
  // same sign-up.
  expect(made()).toBe(2)
  // performance.now() in the argument still gives the real time, as the spy calls through until
  // mockReturnValue is set. The previous tap was made 3100 ms ahead, so 7000 leaves about 3900 ms
  // between the two.
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 7000)
  await tap('提交报名')
  vi.restoreAllMocks()
  await sees('您已成功报名该活动')
  // Still two: this tap asked for the order alone.
  expect(made()).toBe(2)
  expect(platform.rows(enlists)).toHaveLength(before + 1)
})

test('whoever was refused before he heard of his sign-up signs up anew', async () => {
  const platform = await openContest(1001, 8104)
  await tap('立即报名')
  await sees('林小满')
  const [{ fields }] = topPage()!.data.people
  // Fills the empty answers straight in the page's data; ||= leaves those that already have a
  // value.
  for (const field of fields) field.value ||= '330102199001011234'
  // The sign-up is created, but the answer about its order gets lost once, so the page can't tell
  // how things stand.
  fault(platform, { path: '/api/v3/enlist/launchCrowd', kind: 'lost', times: 1 })
  await tap('提交报名')
  await expect.poll(toast).toBe('网络不给力，请稍后重试')
  // The refusal falls between two taps, while the form still holds the old sign-up.
  play(platform, '包装设计大赛', '拒绝')
  await afterRest(() => tap('提交报名'))
  // This tap learns that the old sign-up is void and lets go of it; the next one creates another.
  await expect.poll(toast).toBe('报名已取消，请重新报名')
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 7000)
  await tap('提交报名')
  vi.restoreAllMocks()
  await sees('报名信息提交成功')
})

test('what is free is settled at once; a reviewed one waits, and a refusal says why', async () => {
  const platform = await openContest(1001, 8104)
  await tap('立即报名')
  await sees('林小满')
  expect(seen()).not.toContain('合计')
  await tap('提交报名')
  expect(toast()).toBe('请完善报名人员信息')
  await tap('+ 添加报名人')
  await tap('编辑林小满')
  // Seventeen digits, one short of a full number, so saving is refused.
  await type('请输入身份证号', '33010219900101123')
  await tap('保存')
  expect(toast()).toBe('请填写正确的身份证号码')
  await type('请输入身份证号', '330102199001011234')
  await tap('保存')
  // Two taps undo each other, and one person stays chosen.
  await tap('林小满')
  await tap('林小满')
  await tap('确认选择·1人')
  // The earlier tap failed on missing answers, but the button has to rest after it all the same.
  await afterRest(() => tap('提交报名'))
  await sees('报名信息提交成功')
  play(platform, '包装设计大赛', '拒绝')
  await tap('我报名的活动')
  await tap(/包装设计大赛/)
  await sees('当前状态报名失败')
  await sees('失败原因名额已满，欢迎下次参加')
})

test('a sign-up is cancelled with a reason, and its money goes back', async () => {
  const platform = await openApp({ route: '/match/activitys/activity', user: 1003 })
  await tap(/春茶品鉴会/)
  await tap('取消报名')
  await tap('确认')
  // Without a reason nothing is cancelled, and the dialog stays open for one.
  expect(toast()).toBe('请输入取消原因')
  await type('请输入取消原因', '那天要出差')
  await tap('确认')
  await sees('取消原因那天要出差')
  navigateBack()
  await sees('退款申请')
  play(platform, '春茶品鉴会', '退款')
  // The refund was made backstage, so the open list has to be hidden and shown to load its state
  // again.
  topPage()!.hide()
  topPage()!.show()
  await sees('退款成功')
})

test('a visitor reads a shared contest, is remembered as brought, and signs in to go on', async () => {
  const platform = await openApp({
    route: '/match/activityDetail/activityDetail?id=8101&userId=1004',
  })
  await sees('已报名')
  expect(getStorage('pidCode')).toBe('1004')
  // The sharer is recorded although nobody is signed in; pid holds the id as text.
  expect(platform.rows(deeds).some(({ pid }) => pid === '1004')).toBe(true)
  await tap('收藏')
  expect(route()).toBe('login/applogin/index')
})

test('collecting is undone by the next tap; a card opens the contest and names its sender', async () => {
  const platform = await openContest(1001, 8101)
  const collected = () => platform.rows(deeds).filter(({ behavior }) => behavior === 2).length
  fault(platform, { path: '/api/v3/save', kind: 'lost', times: 1 })
  await tap('收藏')
  await expect.poll(toast).toContain('网络不给力')
  // She doesn't see that it was done, and taps again.
  await tap('收藏')
  // The second tap still asks to collect, as the page never heard of the first. One row remains,
  // so the request names the state that is wanted; a plain toggle would have left none.
  expect(collected()).toBe(1)
  const before = toasts.length
  fault(platform, { path: '/api/v3/save', kind: 'lost', times: 1 })
  await tap('收藏')
  // Counts the toasts, because the new one has the same words as the last and a check of the text
  // would pass at once.
  await expect.poll(() => toasts.length).toBe(before + 1)
  expect(collected()).toBe(0)
  // Back on the page she reads that it was, and collects it anew.
  topPage()!.fire('show')
  await settled()
  await tap('收藏')
  expect(collected()).toBe(1)
  const card = await topPage()!.shareCard('shareTimeline')
  // The path carries the contest, the sender and the code of the share, so whoever opens it can be
  // traced to both.
  expect(card!.path).toMatch(
    /^\/match\/activityDetail\/activityDetail\?id=8101&appId=\w+&userId=1001&parentCode=\w+$/,
  )
})

test.each([
  [8107, '报名结束'],
  [8108, '活动中'],
  [8105, '活动结束'],
  [8109, '报名未开始'],
])('contest %i takes nobody: %s', async (id, text) => {
  await openContest(1001, id)
  await tap(text)
  // The button with this text can be tapped but leads nowhere.
  expect(route()).toBe('match/activityDetail/activityDetail')
})

test('the list of contests goes on page by page, and is as long when somebody comes back', async () => {
  await openApp({ route: '/match/activity/activity', user: 1001 })
  await sees('冬日围炉煮茶')
  expect(seen()).not.toContain('西溪茶市')
  topPage()!.fire('reachBottom')
  await sees('中秋制饼夜')
  await tap('我已报名')
  expect(route()).toBe('match/activitys/activity')
  navigateBack()
  await settled()
  // Nothing asks for the second page again after coming back, so the list must have kept its
  // length.
  expect(seen()).toContain('中秋制饼夜')
})

// At the door

/** 林小满 and his mother have places at the fair. */
async function expected() {
  const platform = createPlatform()
  // The value is empty by default. 性别 is left that way, which is the answer asked for at the door.
  const field = (code: string, title: string, value = '') => ({ code, title, value })
  // People get the ids 11 and 12 from their place in the list. They share a sign-up of user 1001,
  // though the second has a phone of her own.
  platform.rows(enlists).push({
    id: 1,
    uid: 1001,
    matchId: FAIR,
    priceId: FAIR * 10,
    personCount: 3,
    money: 0,
    people: [
      ['林小满', '13800000001'],
      ['周素琴', '13900000051'],
    ].map(([name, phone], index) => ({
      id: 11 + index,
      phone: phone!,
      fields: [field('name', '姓名', name), field('phone', '手机号', phone), field('sex', '性别')],
    })),
    enlistTime: platform.daysAgo(1),
    enlistState: 2,
    isSettled: true,
  })
  return platform
}
const atTheDoor = async (user?: number) => {
  const platform = await expected()
  play(platform, '西溪茶市', '印签到码')
  // The printed code is found among the texts of the backstage roles by the contest's name and the
  // /#/ of its link.
  const { text } = platform.roles
    .flatMap(({ rows }) => rows(platform))
    .find(({ text }) => text.includes('西溪茶市') && text.includes('/#/'))!
  // Splitting at '/#' keeps the slash in front of the route: 'x/#/a/b' gives '/a/b'.
  await openApp({ route: text.split('/#')[1], user, platform })
  return platform
}

test('whoever is known by his own phone answers what is missing and is in', async () => {
  const platform = await atTheDoor(1001)
  await sees('签到人信息林小满13800000001')
  await tap('立即签到')
  expect(toast()).toBe('请填写性别')
  await tap('女')
  await tap('立即签到')
  await sees('签到成功')
  await sees('性别女')
  // A missing isIn counts as false. One person is checked in, not the whole sign-up.
  expect(newest(platform).people.map(({ isIn }) => !!isIn)).toEqual([true, false])
  navigateBack()
  await settled()
  expect(getStorage('signInfo')).toBe('')
  navigateTo('/signIn/login/index', { matchId: FAIR })
  await sees('您已签到')
})

test('who has called his sign-up off is not let in by a page that was open before', async () => {
  const platform = await atTheDoor(1001)
  await sees('签到人信息林小满13800000001')
  // Cancels past the open page, which goes on showing a valid place; the refusal has to come from
  // the server.
  await postRequest('/api/v3/enlist/cancel', { id: newest(platform).id, cancelReason: '没空' })
  await tap('女')
  await tap('立即签到')
  expect(toast()).toBe('报名已取消，不能签到')
  expect(newest(platform).people.some(({ isIn }) => isIn)).toBe(false)
})

test('another phone takes its code by SMS; one that is not expected is led to the sign-up', async () => {
  await atTheDoor()
  await sees('请输入您报名时填写的手机号')
  await type('请输入手机号码', '13900000051')
  await tap('获取验证码')
  await type('请输入短信验证码', '8888')
  await tap('确定')
  await sees('签到人信息周素琴')
  // The phone that let her in can't be changed afterwards.
  expect(screen().getByPlaceholderText<HTMLInputElement>('请输入手机号').disabled).toBe(true)
  navigateTo('/signIn/login/index', { matchId: 8108 })
  await settled()
  await type('请输入手机号码', '13900000051')
  await type('请输入短信验证码', '8888')
  await tap('确定')
  await sees('该手机号未检测到您的报名信息')
  await tap('前往报名')
  expect(topPage()!.query.id).toBe('8108')
})

test('names stay with those whom they concern', async () => {
  const platform = await openApp({ user: 1003, platform: await expected() })
  const look = (query: object) =>
    getRequest('/api/v3/enlist/select', { matchId: FAIR, mobile: '13900000051', ...query })
  // A stranger's question succeeds with no data, so it doesn't give away that this number has a
  // place.
  expect(await look({})).toMatchObject({ ok: true, data: null })
  // 12 is the second person of the sign-up that belongs to 1001, so user 1003 may not check her
  // in.
  expect(await postRequest('/api/v3/enlist/sign/v2', { id: 12, enlistInfos: [] })).toMatchObject({
    ok: false,
  })
  expect(await getRequest('/api/match/enlist/detailV2', { id: 1 })).toMatchObject({ ok: false })
  expect(await getRequest('/api/v3/matchParticipant/info/8252')).toMatchObject({ data: null })
  expect(newest(platform).people.some(({ isIn }) => isIn)).toBe(false)
})

test('nobody checks in too early; without an answer the phone form is there', async () => {
  const platform = await expected()
  Object.assign(
    platform.rows(contests).find(({ id }) => id === FAIR)!,
    {
      startTime: platform.daysAgo(-1),
    },
  )
  await openApp({ route: `/signIn/info/index?matchId=${FAIR}`, user: 1001, platform })
  await sees('亲 您来早啦 活动未开始')
  await tap('我知道了')
  await tap('立即签到')
  // The notice can be dismissed, but that opens no way in.
  expect(newest(platform).people.some(({ isIn }) => isIn)).toBe(false)
  fault(platform, { path: '/api/v3/enlist/select', kind: 'fail' })
  navigateTo('/signIn/login/index', { matchId: FAIR })
  await sees('请输入您报名时填写的手机号')
})

// Words

const signUp = (of: Partial<SignUp>) => ({ id: 1, matchId: 1, pic: '', title: '', ...of })
// States may be numbers or strings, and a refundState of '0' means no refund. The list lets a
// refund take precedence, so state 3 with refund 99 reads 售后中 there, while the page of its own
// goes by the sign-up and reads 报名失败. Without any state both say 已取消.
test.each([
  [{ enlistState: 2, refundState: 41 }, '退款中', '报名成功'],
  [{ enlistState: 2, refundState: '0' }, '报名成功', '报名成功'],
  [{ enlistState: '10', payState: 1 }, '已取消', '已取消'],
  [{ enlistState: 1, payState: '1' }, '待付款', '待付款'],
  [{ enlistState: 3, refundState: 99 }, '售后中', '报名失败'],
  [{}, '已取消', '已取消'],
])('%o reads %s in the list and %s on its own page', (of, listed, alone) => {
  expect([signUpOrRefundText(signUp(of)), signUpText(signUp(of))]).toEqual([listed, alone])
})

test('a sign-up can be open and running at once; answers are checked in their order', () => {
  const times = {
    enlistStartTime: '2024-05-01 00:00:00',
    startTime: '2024-05-02 00:00:00',
    enlistEndTime: '2024-05-03 00:00:00',
    endTime: '2024-05-03 00:00:00',
  }
  // Months count from zero, so 4 is May, and each day is looked at from noon. On the 1st the
  // sign-up is open, on the 2nd the contest runs as well, and by noon on the 3rd both have ended.
  const on = (day: number) => marksOf(times, new Date(2024, 4, day, 12).getTime())
  expect([on(1), on(2), on(3)]).toEqual([['报名中'], ['报名中', '活动中'], ['已结束']])
  const field = (code: string, required: number, value = '') => ({
    code,
    title: code,
    required,
    value,
  })
  // The first problem in field order wins. An optional phone may be empty, but once filled in it
  // has to be right.
  expect(problemOf([field('phone', 0, '123'), field('name', 1)])).toBe('请填写正确的手机号码')
  expect(problemOf([field('name', 1), field('phone', 0, '123')])).toBe('请填写name')
  expect(problemOf([field('cardNo', 0), field('size', 0)])).toBeUndefined()
})

keepsBoth({
  'somebody who takes part': {
    route: ({ rows }) => {
      const params = [
        { title: '姓名', code: 'name', required: 1, value: '林小满' },
        { title: '手机号', code: 'phone', required: 1, value: '13800000001' },
      ]
      rows(participants).push({
        id: 1,
        uid: 1001,
        realName: '林小满',
        mobile: '',
        idNumber: '',
        params: JSON.stringify(params),
      })
      return '/match/form/index?matchId=8101&id=1'
    },
    user: 1001,
    shows: '手机号',
    // Changes the phone inside the stored answers while the form is open, and leaves the name
    // alone.
    meanwhile(platform) {
      const person = platform.rows(participants).find(({ id }) => id === 1)!
      person.params = person.params!.replace('13800000001', '13900000001')
    },
    // The person at the form edits the name alone. After saving, both edits must be there, and
    // mobile, which began empty, has to follow the phone in the answers.
    typed: () => type(/姓名/, '林小禾'),
    held: ({ rows }) => rows(participants).find(({ id }) => id === 1),
    both: expect.objectContaining({ realName: '林小禾', mobile: '13900000001' }),
  },
})
