/*
 * Walks the clinic pages as a user would, through taps and typed text, and checks both what the
 * screen says and which rows the platform holds afterwards. A new platform stands ready before
 * each test, with store 15 as the kept store, so what one test books is not there in the next.
 * Within a test the same platform goes to several `openApp` calls, which lets a later visit find
 * what an earlier one left. The last test skips the pages and asks the server through a client
 * with a platform of its own.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { relatives } from '@server/tables/account/relatives'
import { healthReports } from '@server/tables/clinic/healthReports'
import { registrations } from '@server/tables/clinic/registrations'
import { reservations } from '@server/tables/clinic/reservations'
import { dayAhead } from '@server/tables/clinic/roster'
import { stores } from '@server/tables/store/stores'
import { expectOutcome } from '@/kit/messaging'
import { topPage } from '@/kit/pages'
import { sixMonthsOn } from '@/rules/clinic/roster'
import { keepStore } from '@/utils/merchant'
import { formatTimeComm } from '@/utils/util'
import { ask } from '../server/client'
import { leaveCashier } from '../support/cashier'
import {
  answer,
  comeBack,
  dialog,
  openApp,
  route,
  screen,
  seen,
  sees,
  tap,
  toast,
  type,
} from '../support/app'

let platform: Platform
beforeEach(() => {
  platform = createPlatform()
  keepStore(platform.rows(stores).find(({ id }) => id === 15)!)
})

test('an online registration is made once, paid at the cashier, and held by who has it', async () => {
  await openApp({ route: '/onlineregistration/index/index', user: 1001, platform })
  expectOutcome('subscription', 'refused')
  await sees('许知微主任医师')
  await tap('许知微')
  const day = dayAhead(platform, 1)
  await sees(day)
  // Looks the button up anew at each call, since the page may have been drawn again in between,
  // and passes over covered pages further down the stack. It throws if no section shows the day,
  // hence the `sees(day)` before each use.
  const hour = () =>
    [...document.querySelectorAll<HTMLElement>('.page-frame:not(.covered) section')]
      .find(({ textContent }) => textContent?.includes(day))!
      .querySelector('button')!
  hour().click()
  await sees(/预约费 ?￥50/)
  await tap('立即预约')
  await sees(/预约院区半夏养生.*许知微.*14:00~15:00/)
  await type('请填写预约人姓名', '林小满的妈妈')
  // Eleven digits, yet refused, so length alone does not make a number valid. The toast is about
  // the phone and not the name, which shows that the typed name outlived `comeBack()`.
  await type('请填写预约人电话', '12800000000')
  comeBack()
  await tap('确认预约')
  expect(toast()).toBe('请填写正确的电话号码')
  await type('请填写预约人电话', '13900000008')
  // This click is not awaited, so the next tap can arrive while the first is still at work. The
  // single row expected below proves that the two make one registration.
  screen().getByText('确认预约').click()
  await tap('确认预约')
  await leaveCashier(platform, 'leave')
  await sees('请完成支付')
  // Freezes `performance.now()` at 4000 ms past the present, so the next tap counts as a later one
  // without a real wait. It stands still until `restoreAllMocks`.
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 4000)
  await tap('确认预约')
  await leaveCashier(platform, 'pay')
  vi.restoreAllMocks()
  await answer('confirm')
  await vi.waitFor(() => expect(route()).toBe('onlineregistration/detail/detail'))
  // Rows made during the test are told from the ones the platform starts with by ids above 100000.
  // Matching against a list of one also fixes their count.
  const made = platform.rows(registrations).filter(({ id }) => id > 100_000)
  expect(made).toMatchObject([{ state: 4, patient: { name: '林小满的妈妈' } }])

  topPage()!.back()
  await sees(day)
  hour().click()
  await vi.waitFor(() => expect(dialog()?.content).toBe('你已预约该时间段'))
  await answer('confirm')

  await openApp({
    route: '/onlineregistration/registrationlist/registrationlist',
    user: 1001,
    platform,
  })
  await tap('取消预约')
  await answer('confirm')
  await sees('售后待审核')
  // `made` was filtered before the cancellation, so this relies on the platform changing the row
  // in place.
  expect(made[0]).toMatchObject({ state: 30, refundMoney: '50.00' })
})

test.each([
  ['2025-03-15', '2025-09-15'],
  ['2025-08-31', '2026-02-28'],
  ['2025-12-30', '2026-06-30'],
])('from %s doctors can be looked for until %s', (from, to) => {
  // Six months from 31 August would be 31 February, which has to become 28 February and not run
  // over into March. Noon keeps the date clear of midnight.
  expect(formatTimeComm(sixMonthsOn(new Date(`${from}T12:00`)), 'Y-M-D')).toBe(to)
})

test('a visit to the dentist is asked for at the chosen store, and called off with a reason', async () => {
  await openApp({ route: '/onlineregistration/appointment/appointment', user: 1001, platform })
  await sees(/半夏养生.*牙周护理/)
  // The store changes while the page is open; the reservation must end up at store 11, not at 15
  // where the page began.
  keepStore(platform.rows(stores).find(({ id }) => id === 11)!)
  comeBack()
  await tap('牙齿矫正咨询')
  await tap('下一步')
  expect(toast()).toBe('请输入您的姓名')
  await type('请输入您的姓名', '林小满')
  await type('请输入您的手机号', '123')
  await type('请输入症状描述', '下排牙齿有点挤')
  topPage()!.data.appointmentTime = dayAhead(platform, -1)
  // The first step lets a bad phone and a past day through. Both are checked at 确认预约, the phone
  // first.
  await tap('下一步')
  await tap('确认预约')
  expect(toast()).toBe('请输入正确的手机号码')
  topPage()!.data.phone = '13800000001'
  await tap('确认预约')
  expect(toast()).toBe('预约时间已过，请重新选择')
  topPage()!.data.appointmentTime = dayAhead(platform, 3)
  screen().getByText('确认预约').click()
  await tap('确认预约')
  await vi.waitFor(() => expect(route()).toBe('onlineregistration/appointmentlist/appointmentlist'))
  const made = () => platform.rows(reservations).filter(({ id }) => id > 100_000)
  expect(made()).toMatchObject([{ merchantId: 11, serviceTitle: '牙齿矫正咨询', state: 3 }])

  await tap('取消预约')
  await sees('预约序号')
  // The first is the page's title.
  await tap('取消预约', 1)
  expect(toast()).toBe('请选择取消原因')
  await tap('重复预约')
  // The typed reason wins over the one picked from the list: the row keeps this text.
  await type('其他原因', '想先去看内科')
  await tap('取消预约', 1)
  await answer('confirm')
  await sees('服务已取消')
  expect(made()).toMatchObject([{ state: 8, reason: '想先去看内科' }])
})

test('a health report opens for whom it is about, and for nobody else', async () => {
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
  const search = async (user: number) => {
    await openApp({ route: '/other/diagnosis/index', user, platform })
    await type('请输入手机号查看报告', '13800000001')
    // The spy is set after the page has loaded, so just the search's requests count. The addresses
    // are copied before `mockRestore`, which clears the recorded calls.
    const open = vi.spyOn(globalThis, 'fetch')
    await tap('搜索')
    const asked = open.mock.calls.map(([address]) => String(address))
    open.mockRestore()
    return asked.some((address) => address.includes('/outside/health-report/'))
  }
  expect(await search(1001)).toBe(true)
  expect(await search(1003)).toBe(false)
  expect(toast()).toBe('未检索到检测报告')

  await openApp({ route: '/other/medicalGuide/index', platform })
  await sees('就诊当天')
  expect(seen()).not.toContain('<')
})

test("a report opens for its own number, and for a relative's who bears its name", async () => {
  const customer = ask(1001)
  const { rows, newId } = customer.platform
  const report = { key: 'k', date: '2024-01-05', finding: '' }
  // Report 2 shares its phone with report 1 but bears no name and stays shut; report 3 has the
  // relative's number but a stranger's name. Report 4 opens without a name, as the number is the
  // user's own.
  rows(healthReports).push(
    { ...report, id: 1, phone: '13900000008', name: '王秀兰' },
    { ...report, id: 2, phone: '13900000008' },
    { ...report, id: 3, phone: '13900000077', name: '陌生人' },
    { ...report, id: 4, phone: '13800000001' },
  )
  rows(relatives).push({ id: newId(), uid: 1001, name: '王秀兰', tel: '13900000077' })
  const opened = async (phone: string) =>
    (await customer.get<string[]>('/api/v3/ai/tongue/pdf', { phone })).map((address) =>
      Number(/(\d+)\.pdf$/.exec(address)![1]),
    )
  expect([await opened('13900000008'), await opened('13900000077')]).toEqual([[1], []])
  expect(await opened('13800000001')).toEqual([3971, 4])
})
