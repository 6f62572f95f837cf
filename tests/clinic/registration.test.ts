/*
 * Covers registration with a doctor from the choice of an hour to payment and refund, together
 * with the pages that lead there: departments, home and search. Most of the tests steer the pages
 * through the app and then read the platform's tables, which they also change behind the page's
 * back to make a slot stale, free or full. `chooseTomorrow` brings a test to the form where 立即预约
 * can be tapped, and `mine` tells what was booked. Network faults are set before the tap that is
 * to meet them and lifted with `connect` before the retry.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { DoctorGroup, RosterDay } from '@/records/clinic'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { configuration } from '@server/tables/config'
import { registrations } from '@server/tables/clinic/registrations'
import { dayAhead, roster } from '@server/tables/clinic/roster'
import { stores } from '@server/tables/store/stores'
import { expectOutcome } from '@/kit/messaging'
import { navigateTo, topPage } from '@/kit/pages'
import { keepStore } from '@/utils/merchant'
import { formatTimeCommStr } from '@/utils/util'
import { ask } from '../server/client'
import { play } from '../support/backstage'
import {
  answer,
  comeBack,
  connect,
  consent,
  cutOff,
  dialog,
  fault,
  loadAnew,
  openApp,
  route,
  seen,
  sees,
  settled,
  tap,
  tapTwice,
  toast,
  type,
} from '../support/app'

const SCHEDULE = '/outpatient/appointment/index?doctorId=2601&departmentId=3011'

let platform: Platform
beforeEach(() => {
  platform = createPlatform()
  keepStore(platform.rows(stores).find(({ id }) => id === 15)!)
})

/**
 * Filters anew at each call, so it shows the table as it is now; ids above 100000 belong to rows
 * made during the test.
 */
const mine = () => platform.rows(registrations).filter(({ id }) => id > 100_000)
/**
 * Waits for the hour to appear, then reads the digits after 余 in the page's text: "14:00-15:00余5"
 * gives 5. Without such digits the result is NaN.
 */
const leftAt = async (time: string) => {
  await sees(time)
  return Number(new RegExp(`${time}余(\\d+)`).exec(seen())?.[1])
}

/** Chooses tomorrow's first hour with the doctor, for the user's mother. */
async function chooseTomorrow() {
  // Ends on the registration form with the mother as patient. The number returned is what the hour
  // had left before anything was booked.
  await openApp({ route: SCHEDULE, user: 1001, platform })
  expectOutcome('subscription', 'refused')
  await tap(dayAhead(platform, 1))
  const left = await leftAt('14:00-15:00')
  await tap(/14:00-15:00/)
  await tap(/^预约（余/)
  await tap('更换')
  await tap(/王秀兰/)
  await sees('王秀兰')
  return left
}

test('a number for one’s mother is taken once, paid later, and given back for what was announced', async () => {
  const left = await chooseTomorrow()
  await loadAnew()
  expectOutcome('subscription', 'refused')
  await sees(/预约患者.*王秀兰.*预约科室中医内科.*14:00~15:00.*许知微.*半夏养生.*￥50/)
  // Two taps must leave one row, which the list of one below checks. Giving up the payment does
  // not undo the registration: it stays in state 1 and can be paid from the order list.
  await tapTwice('立即预约')
  await consent('放弃支付')
  await vi.waitFor(() => expect(route()).toBe('outpatient/detail/index'))
  expect(mine()).toMatchObject([
    { state: 1, patient: { name: '王秀兰' }, startTime: `${dayAhead(platform, 1)} 14:00:00` },
  ])

  await openApp({ route: '/outpatient/orderList/orderList', user: 1001, platform })
  await tap('立即付款')
  await consent('确认支付')
  await vi.waitFor(() => expect(route()).toBe('outpatient/detail/index'), { timeout: 3000 })
  await sees('待就诊')
  await tap('退号')
  expect(dialog()!.content).toBe('退号将全额退还50.00元挂号费，是否确认退号')
  // The answer is lost: the next tap finds that the number is on its way back, and asks nothing.
  fault(platform, { path: '/api/orderRefund/whole', kind: 'lost', times: 1 })
  // With this path cut as well, the page cannot read the registration again and goes on offering
  // 退号. `connect` has to come before the second tap, or that one would fail too.
  cutOff('/api/rostering/v3/register/info')
  await answer('confirm')
  await vi.waitFor(() => expect(toast()).toBe('网络不给力，请稍后重试'))
  connect(platform)
  await tap('退号')
  await sees('售后待审核')
  expect(dialog()).toBeUndefined()
  // The refund waits for the clinic's consent, which is played here from backstage; after it the
  // row has state 43 and the full fee as a text with two decimals.
  play(platform, '王秀兰', '同意退号')
  expect(mine()).toMatchObject([{ state: 43, refundMoney: '50.00' }])

  await openApp({ route: SCHEDULE, user: 1001, platform })
  await tap(dayAhead(platform, 1))
  // The refunded number is free again, so the hour has as many left as before the booking.
  expect(await leftAt('14:00-15:00')).toBe(left)
})

test('an answer that is lost makes no second registration; a free number needs no payment', async () => {
  await chooseTomorrow()
  // This fault leaves no row behind, so the second tap must do the whole registration, and the
  // count at the end must be one.
  fault(platform, { path: '/api/rostering/v3/create', kind: 'fail', times: 1 })
  await tap('立即预约')
  await vi.waitFor(() => expect(mine()).toHaveLength(0))
  const { timeListObj } = topPage()!.data.selectObj
  const slot = platform.rows(roster).find(({ id }) => id === timeListObj.id)!
  // The price is changed in the roster after the page has read it. The second tap then succeeds
  // with no payment step, so the roster's price decides and not the one the page was opened with.
  slot.money = 0
  await tap('立即预约')
  await vi.waitFor(() => expect(dialog()?.content).toBe('预约成功'), { timeout: 3000 })
  await answer('confirm')
  await vi.waitFor(() => expect(route()).toBe('outpatient/success/index'))
  await tap('查看挂号详情')
  await sees(/王秀兰.*待就诊/)
  expect(mine()).toHaveLength(1)
})

test('hours belong to the day that they were asked for', async () => {
  await openApp({ route: SCHEDULE, user: 1001, platform })
  await tap(dayAhead(platform, 1))
  await tap(/14:00-15:00/)
  await sees('预约日期')
  const { id: chosen } = topPage()!.data.selectObj.timeListObj
  // Fills the chosen hour while the page is away. On return the choice must be dropped, which
  // shows in 预约日期 being gone.
  platform.rows(roster).find(({ id }) => id === chosen)!.taken = 1000
  comeBack()
  await settled()
  expect(seen()).not.toContain('预约日期')
  // The hours of the next day fail to load. The page must then show neither the hours nor the
  // choice of the day before, since they would pass for those of the new day.
  cutOff('/api/rostering/v3/getShiftData')
  await tap(dayAhead(platform, 2))
  await sees('时段没有加载出来')
  expect(seen()).not.toContain('14:00-15:00')
  expect(seen()).not.toContain('预约日期')
  connect(platform)
  await tap('重试')
  await sees(formatTimeCommStr(dayAhead(platform, 2), 'M月D日'))

  // On this day he sits at another store.
  await tap(dayAhead(platform, 4))
  await sees(/您好！许知微.*旗舰店-中医内科坐诊/)
})

test.each([
  ['full', { taken: 6 }, '该时段已约满，请重新选择'],
  ['not released', { released: 0 }, '该时段还未放号'],
  ['at another store', { merchantId: 11 }, '该时段不在所选院区，请重新选择'],
])('a slot that is %s is refused, and the page can go on', async (_, change, message) => {
  // The slot is altered after it was chosen, so the page still holds it as bookable and the
  // refusal has to come from the server. Altered earlier, it might not be on offer at all.
  await chooseTomorrow()
  const { timeListObj } = topPage()!.data.selectObj
  Object.assign(
    platform.rows(roster).find(({ id }) => id === timeListObj.id)!,
    change,
  )
  await tap('立即预约')
  await vi.waitFor(() => expect(toast()).toBe(message))
  expect(mine()).toHaveLength(0)
})

test('a department that the store lacks leaves its lists empty', async () => {
  await openApp({ route: '/outpatient/index/index?departmentId=999', user: 1001, platform })
  await sees(/暂无排班.*暂无数据/)
  // An empty answer has to end the loading state too, not just leave the lists blank.
  expect(seen()).not.toContain('加载中')
})

test('the home filters by department and day, and begins anew at another store', async () => {
  await openApp({ route: '/outpatient/index/index?departmentId=302', user: 1001, platform })
  await sees(/针灸推拿科默认排序.*今天.*程远山/)
  expect(seen()).not.toContain('许知微')
  await tap('针灸推拿科')
  await tap('中医科')
  await tap('中医妇科')
  await sees('叶青禾')
  // The department filter belongs to the store: after the change it is back at 全部科室, and a doctor
  // found through the old filter is gone.
  keepStore(platform.rows(stores).find(({ id }) => id === 11)!)
  comeBack()
  await sees(/旗舰店全部科室默认排序.*程远山/)
  expect(seen()).not.toContain('叶青禾')
})

test.each([
  ['1', '中医内科', 'outpatient/index/index'],
  [2, '许知微', 'outpatient/appointment/index'],
])('style %s of the departments leads on from %s', async (style, text, next) => {
  // The style may be stored as a text or a number, and both must work. It is set before the page
  // opens, so that the page meets it on loading.
  platform.rows(configuration)[0]!.outpatient_style = style
  await openApp({ route: '/outpatient/department/department', user: 1001, platform })
  await tap(text)
  expect(route()).toBe(next)
})

test('whoever has last been to a shop reads that it has no doctors, and goes on to the clinic', async () => {
  keepStore(platform.rows(stores).find(({ id }) => id === 12)!)
  await openApp({ route: '/outpatient/department/department', user: 1001, platform })
  await sees('青屿茶事·西溪店暂无坐诊科室')
  await tap('更换门店')
  await tap(/^半夏养生·湖滨/)
  // Changing the store keeps the user on the department page, which now fills with the clinic's
  // doctors.
  await tap('我知道了')
  await sees('许知微')
  expect(route()).toBe('outpatient/department/department')
})

test('doctors follow the departments that the network had lost', async () => {
  await openApp({ route: '/outpatient/search/search', user: 1001, platform })
  // Cut before the page is opened, so its first load fails; the doctors must then come with the
  // retry of the departments, without a second action.
  cutOff('/api/v3/unified/tree/list/listDepartment')
  navigateTo('/outpatient/department/department')
  await sees('重试')
  connect(platform)
  await tap('重试')
  await sees('许知微')
})

test('style 3 gives way to the home; the search finds by what a doctor treats', async () => {
  platform.rows(configuration)[0]!.outpatient_style = '3'
  await openApp({ route: '/outpatient/department/department', platform })
  await vi.waitFor(() => expect(route()).toBe('outpatient/index/index'))
  navigateTo('/outpatient/search/search')
  await settled()
  await type('搜索疾病、医生、科室', '颈椎病')
  // The search starts on Enter in the input of the uncovered page. The event is made without
  // `bubbles`, so a plain listener on an element above the input would not hear it.
  document
    .querySelector('.page-frame:not(.covered) input')!
    .dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  await sees('程远山')
  expect(seen()).not.toContain('许知微')
})

test('in the evening a doctor has the numbers that his schedule still offers; his list names whoever sits there', async () => {
  // `setHours` returns the timestamp, so the platform's clock stands at 18:40 today for the whole
  // test, whatever the real hour.
  const evening = new Date().setHours(18, 40, 0, 0)
  const patient = ask(1001, { now: () => evening })
  const today = patient.platform.today()
  const slots = patient.platform.rows(roster)
  const sitting = slots.find(({ date, expertId }) => date === today && expertId === 2602)!
  const { merchantId, departmentId } = sitting
  const asked = { merchantId, dutyDate: today, startDate: today }
  const groups = await patient.get<DoctorGroup[]>('/api/v3/professional/listRostering', asked)
  const doctor = groups.flatMap(({ doctorList }) => doctorList).find((each) => each?.id === 2602)!
  const [day] = await patient.get<RosterDay[]>('/api/rostering/v3/getRosteringDay', {
    startDate: today,
    merchantId,
    professionalId: 2602,
    departmentId: departmentId!,
  })
  // Two endpoints must agree: the numbers received less the surplus are what the day's schedule
  // still offers. With 12 received and a surplus of 4, the remainder would have to be 8.
  expect(Number(doctor.receivedNum) - Number(doctor.surplusNum)).toBe(day!.remainder)

  const listed = await patient.get<{ id: number }[]>('/api/v3/sysUser/getDoctorV2', { merchantId })
  // The roster knows this doctor as 2602, while this list carries the id 7602.
  expect(listed.map(({ id }) => id)).toContain(7602)
})
