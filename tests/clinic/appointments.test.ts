/*
 * Bookings are played through from the choice of store, hour and people to the success page, and
 * checked against the server's appointments, orders and remaining places. The platform is created
 * before the app, so both sides of a test work on the same tables. The small helpers walk the
 * booking page in a fixed order: store, hour, then the confirmation sheet. Other tests step in as
 * the store, fill an hour behind the user's back, cut the line or post to the interface directly.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { appointments } from '@server/tables/clinic/appointments'
import { countNumbers } from '@server/steps/clinic/numbers'
import { dayAhead, roster } from '@server/tables/clinic/roster'
import { stores } from '@server/tables/store/stores'
import { emitAppEvent } from '@/kit/appEvents'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack, navigateTo, topPage } from '@/kit/pages'
import { postRequest } from '@/utils/request'
import { play } from '../support/backstage'
import { leaveCashier } from '../support/cashier'
import {
  answer,
  connect,
  cutOff,
  fault,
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
import { ordersNow } from '../support/orders'

const BOOKING = '/serviceProject/serviceIndex/serviceIndex'

let platform: Platform
beforeEach(() => {
  platform = createPlatform()
})

/**
 * Ids above 100,000 mark what a test has created, so rows that exist from the start have to stay
 * below that.
 */
const made = () => platform.rows(appointments).filter(({ id }) => id > 100_000)
const newOrders = () => ordersNow(platform).filter(({ id }) => id > 100_000)
const storeOf = (id: number) => platform.rows(stores).find((store) => store.id === id)!
/**
 * This looks at the first slot of tomorrow in store 15 that belongs to no single therapist. It is
 * counted anew on each call, so calls before and after a step can be compared.
 */
const placesLeft = () => {
  const slot = platform
    .rows(roster)
    .find(
      (each) => !each.expertId && each.merchantId === 15 && each.date === dayAhead(platform, 1),
    )!
  return countNumbers(platform).leftOf(slot)
}

/**
 * The page for choosing a store is opened, but the choice itself is sent as the event, and then
 * the page is left. The event has to come while the booking page still waits underneath.
 */
async function changeStore(id: number) {
  await tap('更换门店')
  emitAppEvent('productChooseMerchant', storeOf(id))
  topPage()!.back()
  await settled()
}

async function chooseHour(ahead = 1) {
  // A date such as 2024-02-01 appears on the page as 02/01.
  await tap(new RegExp(`${dayAhead(platform, ahead).slice(5).replace('-', '/')}`))
  await tap(/^14:00-15:00/)
}

async function confirmSheet() {
  await tap('马上预约')
  await tap('已经阅读并同意')
  // The button is pressed twice in quick succession, the first time without waiting. Tests that
  // expect a single order or appointment afterwards also prove that the second press books nothing
  // more.
  screen().getByText('确认预约').click()
  await tap('确认预约')
}

async function openBooking(query: string, user = 1001) {
  // The shared platform is handed in, because the helpers above read their rows from it.
  await openApp({ route: `${BOOKING}?${query}`, user, platform })
  expectOutcome('subscription', 'accepted')
  await changeStore(15)
  await sees(/半夏养生·湖滨深夜馆/)
}

test('a massage is booked and paid once; refused by the store, it is booked anew for the same money', async () => {
  const left = placesLeft()
  await openBooking('projectId=2109&skuId=210900')
  await chooseHour()
  await tap('+ 选择医技师')
  await tap('宋小暖')
  await tap('+ 选择家庭成员')
  await tap(/王秀兰/)
  await tap(/^确认选择/)
  await tap('增加')
  await sees(/余额-￥/)
  await confirmSheet()
  // Leaving the cashier keeps the unpaid order, and the place is held for it already.
  await leaveCashier(platform, 'leave')
  await sees('订单已提交，内容不能再修改，请完成支付')
  expect([newOrders().length, placesLeft()]).toEqual([1, left - 1])

  // The clock of performance.now is set four seconds ahead, so code that measures the gap between
  // two presses sees time gone by without the test waiting.
  const later = performance.now() + 4000
  vi.spyOn(performance, 'now').mockReturnValue(later)
  await tap('确认预约')
  await leaveCashier(platform, 'pay')
  await vi.waitFor(() => expect(route()).toBe('serviceProject/success/index'))
  vi.restoreAllMocks()
  // There is still one order: the second confirmation led to the payment of the first one.
  expect(newOrders()).toMatchObject([{ state: 4, merchantId: 15, name: '林小满' }])
  await tap('查看预约详情')
  await sees(/×2.*宋小暖.*林小满.*王秀兰.*预约待确认.*在线支付/)

  play(platform, '王秀兰', '拒绝预约')
  // Hiding and showing the page stands for leaving it and coming back, after which it must know
  // the refusal.
  topPage()!.hide()
  topPage()!.show()
  await sees(/预约失败该时段医技师临时请假.*如需退款/)
  // The refusal gives the place back.
  expect(placesLeft()).toBe(left)
  await tap('重新预约')
  await changeStore(15)
  await sees('x2')
  await chooseHour()
  // No cashier follows this time, because the new appointment uses the service that was already
  // paid for. Quantity and people are taken over from the refused one.
  await confirmSheet()
  await vi.waitFor(() => expect(route()).toBe('serviceProject/success/index'))
  expect(
    made()
      .at(-1)!
      .people.map(({ name }) => name),
  ).toEqual(['林小满', '王秀兰'])
  play(platform, '林小满', '确认预约')
  play(platform, '林小满', '服务完成')
  // One order covers both attempts. The refused appointment has type 2, made together with its
  // order, and the new one type 3, which draws on a service already bought.
  expect(newOrders()).toMatchObject([{ state: 7 }])
  expect(made().map(({ type, isServed }) => [type, isServed])).toEqual([
    [2, undefined],
    [3, true],
  ])
})

test('a service bought long ago is used; cancelled, it can be booked again', async () => {
  await openApp({ route: '/serviceProject/serviceList/serviceList', user: 1003, platform })
  expectOutcome('subscription', 'accepted')
  await sees(/已购项目肩颈舒缓推拿.*x2待使用/)
  await tap('立即预约')
  await changeStore(15)
  await chooseHour()
  await confirmSheet()
  await tap('查看预约详情')
  await sees(/苏雨晴.*预约待确认/)
  // The service was bought earlier, so booking it creates an appointment of type 3 and no order.
  expect(newOrders()).toHaveLength(0)
  expect(made()).toMatchObject([{ type: 3, quantity: 2 }])

  await tap('取消预约')
  // Without a reason the cancellation is held back with a toast; with one, a dialog still asks for
  // confirmation.
  await tap('确认取消')
  expect(toast()).toBe('请填写原因')
  await tap('临时有事')
  await tap('确认取消')
  await answer('confirm')
  await sees('已取消')
  navigateTo('/serviceProject/serviceList/serviceList')
  await sees('已购项目')
})

test('an appointment that the store refused unheard is asked for anew', async () => {
  await openApp({ route: '/serviceProject/serviceList/serviceList', user: 1003, platform })
  expectOutcome('subscription', 'accepted')
  await tap('立即预约')
  await changeStore(15)
  await chooseHour()
  // The appointment reaches the server, but the reply is lost once. That is why the store can
  // refuse it below while the page reports a network failure.
  fault(platform, { path: '/api/rostering/v3/appointment', kind: 'lost', times: 1 })
  await confirmSheet()
  await expect.poll(toast).toBe('网络不给力，请稍后重试')
  play(platform, '苏雨晴', '拒绝预约')
  await tap('确认预约')
  await vi.waitFor(() => expect(route()).toBe('serviceProject/success/index'))
  // Confirming again must not bring back the refused appointment, here 0, but add a second one
  // that is still open, -1.
  expect(made().map(({ isConfirm }) => isConfirm)).toEqual([0, -1])
})

test('an hour that somebody else has taken meanwhile is chosen anew', async () => {
  await openBooking('projectId=2109&skuId=210900')
  await chooseHour()
  const { id: chosen } = topPage()!.data.selectObj.timeListObj
  // The slot is filled on the server after the page has shown it as free, so only the booking
  // itself can notice.
  platform.rows(roster).find(({ id }) => id === chosen)!.taken = 1000
  await confirmSheet()
  await vi.waitFor(() => expect(toast()).toBe('该时段已约满，请重新选择'))
  await vi.waitFor(() => expect(seen()).not.toContain('确认预约信息'))
  // The sheet has closed and the hour is forgotten, so the page asks for one before it opens the
  // sheet again.
  await tap('马上预约')
  expect(toast()).toBe('请选择到店时间')
})

test('a category that was unfolded is so for whoever comes back from one of its services', async () => {
  await openApp({ route: '/serviceProject/serviceList/serviceList', platform })
  await tap('查看更多')
  const services = () => screen().getAllByText('立即预约').length
  const all = services()
  // Any other page would do; what counts is that the list is left and returned to.
  navigateTo('/mine/feedback/feedback')
  navigateBack()
  await settled()
  expect(services()).toBe(all)
})

test('another store has hours, therapists and terms of its own; the chosen day stays', async () => {
  await openBooking('projectId=2109&skuId=210900')
  await chooseHour(2)
  await tap('+ 选择医技师')
  await tap('陆一舟')
  await changeStore(22)
  await sees(/大学城馆.*何未晚.*支付方式到店支付/)
  expect(topPage()!.data).toMatchObject({ searchDate: dayAhead(platform, 2), selectObj: {} })
  // The day survived the change of store but the hour did not, as this toast shows.
  await tap('马上预约')
  expect(toast()).toBe('请选择到店时间')

  // Only the request for hours is cut off. The hours of the former day must vanish, otherwise one
  // of them could be booked for the new date.
  cutOff('/api/rostering/v3/getServiceShiftData')
  await tap(new RegExp(dayAhead(platform, 1).slice(5).replace('-', '/')))
  await sees('时段没有加载出来')
  expect(seen()).not.toContain('14:00-15:00')
  connect(platform)
  await tap('重试')
  await tap(/^15:00-16:00/)
  await confirmSheet()
  // This store is paid on the spot, so the appointment has type 4 and no order is made.
  await vi.waitFor(() => expect(made()).toMatchObject([{ type: 4, merchantId: 22, quantity: 1 }]))
  expect(newOrders()).toHaveLength(0)
})

test('the quantity keeps to what can be bought, and the amount follows it', async () => {
  await openBooking('projectId=2114&skuId=211400')
  await sees('￥0')
  await tap('增加')
  expect(toast()).toBe('非常的抱歉，本产品最多可购买1')
  // At most one can be bought, so a typed 7 falls back to 1 just as the plus button is stopped.
  await type('数量', '7')
  expect(topPage()!.data.initNum).toBe(1)
})

test('a free class leads to its booking and stands on no shelf', async () => {
  await openApp({ route: '/product/list/list?searchTitle=体验', user: 1001, platform })
  expect(seen()).toContain('肩颈舒缓推拿')
  expect(seen()).not.toContain('八段锦')
  navigateTo('/serviceProject/serviceList/serviceList')
  await tap('查看更多')
  await tap(/^八段锦/)
  // The route of a page has no leading slash, hence the slice.
  expect(topPage()).toMatchObject({ route: BOOKING.slice(1), query: { projectId: '2114' } })
})

test('a free class is booked where all else is paid online', async () => {
  await openBooking('projectId=2114&skuId=211400')
  await chooseHour()
  await confirmSheet()
  await vi.waitFor(() => expect(route()).toBe('serviceProject/success/index'))
  // An order is made for a free class too. It goes straight to state 4, the state of a paid one,
  // without the cashier.
  expect(newOrders()).toMatchObject([{ state: 4, money: '0.00' }])
  expect(made()).toMatchObject([{ type: 2 }])
})

test('a place is given to those who may have it', async () => {
  await openApp({ user: 1001, platform })
  const slot = platform
    .rows(roster)
    .find(
      (each) => !each.expertId && each.merchantId === 15 && each.date === dayAhead(platform, 1),
    )!
  // The basic request is valid, and change is spread last so that each case spoils one thing in
  // it.
  const book = async (change: object) => {
    const reply = await postRequest('/api/rostering/v3/appointment', {
      relationId: 2109,
      type: 4,
      date: slot.date,
      shiftId: slot.id,
      merchantId: 15,
      patientIds: [2801],
      ...change,
    })
    return reply.ok ? 'booked' : reply.message
  }
  // The calls are awaited one after the other, and their order matters: the unchanged request has
  // to be booked before the last one can fail. That one lists 2802 first, yet is refused as a
  // whole because 林小满, 2801, already has this slot.
  expect([
    await book({ patientIds: [2804] }),
    await book({ patientIds: [] }),
    await book({ merchantId: 22 }),
    await book({ date: dayAhead(platform, 2) }),
    await book({ professionalId: 2608 }),
    await book({ relationId: 5, type: 3 }),
    await book({}),
    await book({ patientIds: [2802, 2801] }),
  ]).toEqual([
    '预约人不存在，请重新选择',
    '请选择预约人',
    '该时段不在所选门店和日期，请重新选择',
    '该时段不在所选门店和日期，请重新选择',
    '该医技师不在所选门店',
    '该服务已使用或已预约',
    'booked',
    '林小满已预约该时段',
  ])
})
