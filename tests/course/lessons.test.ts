/*
 * Plays, locks, unlocks and sells the lessons of a course. A tap on a lesson starts a film, a
 * sound or a text, or asks for a code or a purchase if it is locked. Playback is moved by hand
 * with playTo, and what was heard or seen is then read from the platform's progress rows. The
 * audio player is shared by all pages and outlives them, so it is stopped before each test. Faults
 * and cut connections are set just before the request they should hit.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { codes } from '@server/tables/codes'
import { courseCodes, courseOrders, makeCode } from '@server/tables/course/lessonAccess'
import { entries, lessonProgress } from '@server/tables/course/lessons'
import { memberships } from '@server/tables/member/memberships'
import { payments } from '@server/tables/order/payments'
import { audio, pauseAudio, stopAudio } from '@/kit/audioPlayer'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack, navigateTo, topPage } from '@/kit/pages'
import {
  connect,
  cutOff,
  fault,
  loadAnew,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'
import { played, playTo } from '../support/media'

/** Chapters; the first film and the first sound are free, all else is 39.9 yuan. */
const COURSE = 8403
const open = (user?: number, id = COURSE, platform?: Platform) =>
  openApp({ route: `/course/detail/index?id=${id}`, user, platform })
const lessonCalled = (platform: Platform, title: string) =>
  platform.rows(entries).find((entry) => entry.title === title)!
/**
 * Looks for the lock inside the lesson's own button. A title that isn't on the screen makes
 * getByText throw, so its chapter has to be open first.
 */
const isLocked = (title: string) =>
  !!screen().getByText(title).closest('button')!.querySelector('[alt="未解锁"]')

beforeEach(() => stopAudio())

test('the first free film plays at once, its chapter opens, and the server hears how far it came', async () => {
  const platform = await open(1001)
  await sees('肩颈为什么会紧')
  const film = played()
  expect(film).toBeInstanceOf(HTMLVideoElement)
  playTo(6.001, film)
  playTo(60, film)
  await settled()
  const { id } = lessonCalled(platform, '肩颈为什么会紧')
  const progress = platform.rows(lessonProgress)
  // One row covers both moves: 6.001 is kept as 6 whole seconds, and playing on to 60 doesn't
  // raise it.
  expect(progress).toMatchObject([{ catalogId: id, type: 1, duration: 6, isComplete: true }])
  await tap('肩颈为什么会紧')
  expect(film.paused).toBe(true)
})

test('a sound goes on when its page is gone, and still reports its end', async () => {
  const platform = await open(1001)
  await tap('跟着呼吸放松')
  expect(audio).toMatchObject({ isPlaying: true, track: { singer: '跟着呼吸放松' } })
  playTo(20)
  await settled()
  // Type 2 is the progress of a sound; a film has its own row with type 1.
  const heard = () => platform.rows(lessonProgress).find((row) => row.type === 2)
  expect(heard()).toMatchObject({ duration: 20, isComplete: false })
  await tap('暂停音频')
  await tap('播放音频')
  // Pausing and playing again goes on from second 20.
  expect(played().currentTime).toBe(20)
  await loadAnew()
  // Looked up anew on each try, since the reload replaced the old elements.
  const row = () => screen().getByText('跟着呼吸放松').closest('button')
  await vi.waitFor(() => expect(row()?.ariaCurrent).toBe('true'))
  expect(audio.track?.singer).toBe('跟着呼吸放松')
  navigateBack()
  await settled()
  expect(audio.isPlaying).toBe(true)
  // The page is gone by now, so the report of the end has to come from the player itself.
  playTo(90)
  await settled()
  expect(heard()).toMatchObject({ duration: 90, isComplete: true })
})

test('a film with a sound of its own can be heard instead, from its beginning', async () => {
  const platform = await open(1001, 8401)
  await tap('第四天 投茶三种手法')
  playTo(4)
  await tap('音频模式')
  expect(audio.track?.singer).toBe('第四天 投茶三种手法')
  expect(audio.position).toBe(0)
  const { id } = lessonCalled(platform, '第四天 投茶三种手法')
  const own = platform.rows(lessonProgress).filter(({ catalogId }) => catalogId === id)
  // One lesson keeps two rows, so the film's 4 seconds stay untouched while the sound starts at 0.
  expect(own.map(({ type, duration }) => [type, duration])).toEqual([
    [1, 4],
    [2, 0],
  ])
  await tap('视频模式')
  expect(audio.track).toBeUndefined()
})

test('a locked lesson opens with its code, and with no other; a late answer opens nothing', async () => {
  const platform = await open(1001)
  const locked = lessonCalled(platform, '靠墙天使')
  const other = makeCode(platform, {
    lessonId: COURSE,
    catalogId: lessonCalled(platform, '办公桌前八分钟').id,
  })
  const fitting = makeCode(platform, { lessonId: COURSE, catalogId: locked.id })
  await tap('靠墙天使')
  await sees('您暂无权限观看本视频')
  const film = played()
  const redeem = async (code: string) => {
    await tap('使用兑换码解锁课程')
    await type('请输入兑换码', code)
    await tap('确认')
  }
  await redeem('')
  expect(toast()).toBe('请输入兑换码')
  await redeem('NOPE')
  expect(toast()).toBe('兑换码不正确，请核对后重试')
  await redeem(other.code)
  // The code is valid and is accepted, but it opens the lesson it was made for, not the one that
  // was tapped.
  expect(toast()).toBe('解锁成功')
  await vi.waitFor(() => expect(isLocked('办公桌前八分钟')).toBe(false))
  expect(isLocked('靠墙天使')).toBe(true)
  // Capitals and small letters count the same in a code.
  await redeem(fitting.code.toLowerCase())
  await vi.waitFor(() => expect(isLocked('靠墙天使')).toBe(false))
  expect(played()).not.toBe(film)

  // The question whether a lesson is his is answered after he has gone on to a free one.
  fault(platform, { path: '/api/lesson/isActivate', kind: 'answer', data: true, ms: 40, times: 1 })
  await tap('第二章 再练强')
  await tap('弹力带三式')
  await tap('跟着呼吸放松')
  // 80 ms outlast the delayed answer of 40 ms, so it has surely come when the player is checked.
  await new Promise((resolve) => setTimeout(resolve, 80))
  await settled()
  expect(audio.track?.singer).toBe('跟着呼吸放松')
  // The last request for a film or sound is the one for the free lesson; the late yes asked for
  // nothing more.
  expect(
    platform.calls.filter(({ path }) => path.endsWith('video/info')).at(-1)!.data,
  ).toMatchObject({ catalogId: String(lessonCalled(platform, '跟着呼吸放松').id) })
})

test('granted lessons are claimed with one tap, and wait behind their locks until then', async () => {
  const platform = createPlatform()
  const { id: catalogId } = lessonCalled(platform, '靠墙天使')
  // 1.1 days ahead are 26.4 hours, which reads 1天02时. Minutes and seconds depend on how long the
  // test takes, so the pattern leaves them open.
  makeCode(platform, { lessonId: COURSE, catalogId, uid: 1001, validDate: platform.daysAgo(-1.1) })
  await open(1001, COURSE, platform)
  await sees(/课程解锁权限 限时.*靠墙天使.*限时 1天02时\d\d分\d\d秒.*已有13人解锁/)
  await tap('关闭')
  // Closing the offer doesn't give it up: a tap on the locked lesson brings it back.
  await tap('靠墙天使')
  await sees('课程解锁权限')
  await tap('解锁学习')
  expect(toast()).toBe('解锁成功')
  expect(isLocked('靠墙天使')).toBe(false)
  expect(platform.rows(courseCodes).at(-1)!.usedBy).toBe(1001)
})

test('a course is bought once: a payment given up is taken up again with the same order', async () => {
  // Fakes performance alone. Waiting goes on in real time, while the rest of the buttons ends when
  // the test says so.
  vi.useFakeTimers({ toFake: ['performance'] })
  const platform = await open(1001)
  await sees('￥39.9')
  expectOutcome('payment', 'refused')
  // Clicked twice within the rest, so the second click must not make another order.
  screen().getByText('购买课程').click()
  await tap('购买课程')
  await vi.waitFor(() => expect(platform.rows(payments)[0]!.state).toBe('cancelled'))
  expect(route()).toBe('course/detail/index')
  expectOutcome('payment', 'accepted')
  vi.advanceTimersByTime(3100)
  await tap('购买课程')
  await sees('课程已购买')
  expect(toast()).toBe('课程购买成功')
  expect(platform.rows(courseOrders)).toHaveLength(1)
  // Two payments belong to one order, the one given up and the one made, each of 39.9 yuan in
  // hundredths.
  expect(platform.rows(payments).map(({ state, amount }) => [state, amount])).toEqual([
    ['cancelled', 3990],
    ['paid', 3990],
  ])
  await tap('第二章 再练强')
  expect(isLocked('弹力带三式')).toBe(false)
})

test.each([
  { who: 'a visitor', user: undefined, id: 8402, bar: '购买课程' },
  { who: 'a member', user: 1003, id: 8402, bar: 'VIP免费' },
  { who: 'a member, where members pay', user: 1003, id: COURSE, bar: '购买课程' },
  { who: 'anybody, where it is free', user: 1001, id: 8401, bar: undefined },
])('$who reads how he stands to a course', async ({ user, id, bar }) => {
  await open(user, id)
  await sees('课时')
  await settled()
  // With no bar expected, [[]].flat() gives an empty list; with a text it gives a list of that
  // text.
  expect(['购买课程', 'VIP免费'].filter((text) => seen().includes(text))).toEqual(
    [bar ?? []].flat(),
  )
})

test('a text opens on a page with its title, which a reload keeps; nobody reads one that is locked', async () => {
  const platform = await open(1001, 8401)
  await tap('第六天 一张茶席清单')
  await sees('慢慢读：第六天 一张茶席清单')
  expect(topPage()!.window.title).toBe('七天泡好一杯绿茶第六天 一张茶席清单')
  const { query } = topPage()!
  // Opens the page again from its query alone, so the title has to be recoverable from there.
  await openApp({ route: '/course/content/index', query, user: 1001, platform })
  expect(topPage()!.window.title).toBe('七天泡好一杯绿茶第六天 一张茶席清单')
  // Here cateId holds the id of a lesson. Going to the page directly gets round the list and its
  // locks, so the page has to refuse by itself.
  navigateTo('/course/content/index', { cateId: lessonCalled(platform, '一周训练表').id })
  await sees('您暂无权限学习本节课')
})

test('a printed code opens its course and names who printed it; ten lessons come at a time', async () => {
  const platform = await openApp({ user: 1004 })
  // The query of the page holds just the key K1; the course and the printer have to be looked up
  // in this row, whose scene begins with the course id.
  platform.rows(codes).push({
    key: 'K1',
    page: 'course/detail/index',
    scene: '8402_mvtenant0000001',
    userId: 1004,
  })
  await openApp({ route: '/course/detail/index?scene=K1', user: 1001, platform })
  await sees('立夏 的一道家常菜')
  topPage()!.fire('reachBottom')
  await sees('小雪 的一道家常菜')
  expect(platform.calls.some(({ data }) => data.pid === '1004')).toBe(true)
})

test('without an answer the course can be asked for again, and a lost membership closes it', async () => {
  const platform = await openApp({ user: 1003 })
  cutOff('/api/lesson/detail')
  navigateTo('/course/detail/index?id=8402')
  await sees('课程没有打开')
  connect(platform)
  await tap('重试')
  await sees('VIP免费')
  // The membership ends while the page is open and still says VIP免费, so the right to a lesson has
  // to be asked for at the tap.
  platform.rows(memberships).find(({ uid }) => uid === 1003)!.expireTime = platform.daysAgo(1)
  await tap('雨水 的一道家常菜')
  expect(toast()).toBe('您暂无权限学习本节课')
  pauseAudio()
})
