/*
 * Takes bookings through their whole life: a clinic number, a massage and a dental visit, with the
 * clinic's side played from backstage. A press on the page is followed by a wait for a text, and
 * the outcome is checked in the platform's rows, where records made during the test are told apart
 * by their ids. Reloads in between check that choices and orders outlast a fresh start of the app.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { appointments } from '@server/tables/clinic/appointments'
import { countNumbers } from '@server/steps/clinic/numbers'
import { registrations } from '@server/tables/clinic/registrations'
import { reservations } from '@server/tables/clinic/reservations'
import { dayAhead, roster } from '@server/tables/clinic/roster'
import { play } from '../support/backstage'
import { callsRest, expectRoute, openApp, picture, platform, press, pressInside } from './support'
import { ordersNow } from '../support/orders'

/**
 * Questions may repeat a label of the page beneath; the last exact match is tapped.
 */
const answer = (page: Page, name: string) =>
  page.getByRole('button', { name, exact: true }).last().tap()

const tomorrow = () => dayAhead(platform, 1)
/**
 * Ids above 100000 mark rows created while the test runs, so prepared rows must stay at or below
 * that number.
 */
const made = <Row extends { id: number }>(rows: Row[]) => rows.filter(({ id }) => id > 100_000)

test('a number for one’s mother: taken, given up, paid later, given back', async () => {
  const page = await openApp({ path: '/outpatient/index/index', signedInAs: 1001 })
  await press(page, /旗舰店/)
  await page.getByText('半夏养生·湖滨深夜馆').first().tap()
  await page.getByLabel('返回').tap()
  await press(page, /许知微/)
  await press(page, tomorrow())
  await press(page, /^14:00-15:00/)
  await picture(page, 'clinic-schedule')
  await press(page, /^预约（余/)
  await press(page, '更换')
  await press(page, /^王秀兰/)
  await page.getByText('就诊信息').waitFor()
  // The confirmation must still name the chosen relative after the app has been loaded anew.
  await page.reload()
  await page.getByText('王秀兰').waitFor()
  await picture(page, 'clinic-confirm')
  await press(page, '立即预约')
  // First a request of the app is refused, then the payment is abandoned; the registration stays
  // behind unpaid.
  await answer(page, '拒绝')
  await answer(page, '放弃支付')
  await page.getByText('待支付').waitFor()
  const [order] = made(platform.rows(registrations))
  const slot = platform.rows(roster).find(({ id }) => id === order!.slotId)!
  // Counted while the unpaid registration still holds its number, so giving it back must raise
  // this by one.
  const left = countNumbers(platform).leftOf(slot)

  await page.evaluate(() => (location.hash = '#/outpatient/orderList/orderList'))
  // Pays the registration that was left open, instead of taking another number.
  await press(page, '立即付款')
  await answer(page, '确认支付')
  await press(page, '退号')
  await page.getByText('退号将全额退还50.00元挂号费').waitFor()
  await answer(page, '继续退号')
  await page.getByText('售后待审核').waitFor()
  play(platform, '王秀兰', '同意退号')
  // An array is matched by length too: paying later must not have created a second registration.
  expect(made(platform.rows(registrations))).toMatchObject([{ state: 43, refundMoney: '50.00' }])
  expect(countNumbers(platform).leftOf(slot)).toBe(left + 1)
})

test('a massage: paid once, refused, booked anew, served; then a visit to the dentist', async () => {
  const page = await openApp({
    path: '/serviceProject/serviceIndex/serviceIndex?projectId=2109&skuId=210900',
    signedInAs: 1001,
  })
  const chooseHour = async () => {
    // The calendar shows month and day with a slash: yyyy-04-09 is cut to 04-09 and becomes 04/09.
    await press(page, new RegExp(tomorrow().slice(5).replace('-', '/')))
    await press(page, /^14:00-15:00/)
  }
  const confirm = async () => {
    await press(page, '马上预约')
    await page.getByRole('checkbox', { name: /已经阅读并同意/ }).tap()
    await callsRest(page)
    // Two quick clicks must count as one booking; the number of orders and appointments at the end
    // would betray a double.
    await page.getByRole('button', { name: '确认预约' }).dblclick()
    await answer(page, '允许')
  }
  await chooseHour()
  await press(page, '+ 选择医技师')
  await press(page, /宋小暖/)
  await press(page, '+ 选择家庭成员')
  await press(page, /^王秀兰/)
  await press(page, /^确认选择/)
  await press(page, '增加')
  await picture(page, 'clinic-booking')
  await confirm()
  await pressInside(page, /支付/)
  await page.getByLabel('返回').tap()
  await press(page, '查看预约详情')
  await page.getByText('预约待确认').waitFor()
  play(platform, '王秀兰', '拒绝预约')

  await page.evaluate(() => (location.hash = '#/serviceProject/orderList/orderList'))
  await press(page, /预约失败/)
  await picture(page, 'clinic-refused')
  await press(page, '重新预约')
  // The second round picks neither therapist nor relative, so the plays that follow look for 林小满
  // and no longer for 王秀兰.
  await chooseHour()
  await confirm()
  await press(page, '查看预约详情')
  play(platform, '林小满', '确认预约')
  play(platform, '林小满', '服务完成')
  // One order but two appointments: the refused one and its successor share a single payment,
  // because booking anew reuses the paid order.
  expect(made(ordersNow(platform))).toMatchObject([{ state: 7 }])
  expect(made(platform.rows(appointments))).toHaveLength(2)

  await page.evaluate(() => (location.hash = '#/onlineregistration/appointment/appointment'))
  await page.getByPlaceholder('请输入您的姓名').fill('林小满')
  await page.getByPlaceholder('请输入您的手机号').fill('13800000001')
  await page.getByPlaceholder('请输入症状描述').fill('洗牙')
  await press(page, /^时间/)
  await answer(page, '确认')
  await press(page, '下一步')
  await page.getByRole('button', { name: '确认预约' }).tap()
  await press(page, '取消预约')
  // The next press has the same label as the last. Waiting for the booking's number makes sure it
  // lands on the page that shows the booking.
  await page.getByText('预约序号').waitFor()
  await press(page, '取消预约')
  await press(page, '临时有事')
  // With a reason picked, the same label now submits the cancellation, which a last question
  // confirms.
  await press(page, '取消预约')
  await answer(page, '确定')
  await page.getByText('服务已取消').waitFor()
  expect(made(platform.rows(reservations))).toMatchObject([{ state: 8, reason: '临时有事' }])
})

test('a booking keeps its store and its order when the phone loads the app anew', async () => {
  const page = await openApp({
    path: '/serviceProject/serviceIndex/serviceIndex?projectId=2109&skuId=210900',
    signedInAs: 1001,
  })
  await press(page, '更换门店')
  const store = page.getByText('Morvane云平台旗舰店')
  await store.waitFor()
  // Reloads in the midst of changing the store; the list must still be usable for the choice.
  await page.reload()
  await store.tap()
  await press(page, new RegExp(tomorrow().slice(5).replace('-', '/')))
  await press(page, /^14:00-15:00/)
  await press(page, '增加')
  await press(page, '马上预约')
  await page.getByRole('checkbox', { name: /已经阅读并同意/ }).tap()
  await callsRest(page)
  await press(page, '确认预约')
  await answer(page, '允许')
  await page.frameLocator('iframe').getByRole('button', { name: /支付/ }).first().waitFor()
  // The order exists but is unpaid. After the reload, going back must lead to that order and not
  // to the booking form, where a second one could be made.
  await page.reload()
  await page.getByLabel('返回').tap()
  await expectRoute(page, 'mine/orderDet/orderDet')
  expect(made(platform.rows(appointments))).toMatchObject([{ merchantId: 11 }])
})
