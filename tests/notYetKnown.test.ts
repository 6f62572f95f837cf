/*
 * Checks what happens while something is still unknown: an answer comes late or fails, the user
 * taps ahead, or the app is loaded anew halfway. Faults of the kind slow hold an answer back for
 * LATE milliseconds, and answered lets that time pass where a test needs the late answer in. The
 * tests then look at the page, its data and the requests or rows on the platform, as a wrong guess
 * would mostly show there. Some set page data directly for choices that are not their subject.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import { relatives } from '@server/tables/account/relatives'
import { reservations } from '@server/tables/clinic/reservations'
import { dayAhead } from '@server/tables/clinic/roster'
import { bookingRules } from '@server/tables/clinic/rules'
import { team } from '@server/tables/member/team'
import { stores } from '@server/tables/store/stores'
import { contracts } from '@server/tables/store/contracts'
import { collectionPeriods } from '@server/tables/loyalty/collections'
import { purchases, type KeptPurchase } from '@server/tables/order/purchases'
import { navigateTo, topPage } from '@/kit/pages'
import { setStorage } from '@/utils/request'
import {
  answer,
  asked,
  comeBack,
  fault,
  loadAnew,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  tap,
  tapTwice,
  toast,
  type,
} from './support/app'
import { answered, LATE } from './support/late'
import { draws } from './support/signature'

test('a prepared collection takes no amount before its own is known', async () => {
  const platform = createPlatform()
  const path = '/api/v3/collection/params'
  // The first request fails once; the next fault then makes the second attempt slow, so the page
  // passes through error, waiting and answer in turn.
  fault(platform, { path, kind: 'fail', times: 1 })
  await openApp({ route: '/topic/payment/payment?scene=id%3D71', user: 1001, platform })
  await sees('收款信息没有加载出来')
  expect(screen().queryByLabelText('付款金额')).toBeNull()
  fault(platform, { path, kind: 'slow', ms: LATE })
  await tap('重试')
  await sees('加载中')
  // An amount field shown while loading would let the customer type a sum of his own, though this
  // collection has a fixed one.
  expect(screen().queryByLabelText('付款金额')).toBeNull()
  await sees('青屿茶事·西溪店/周启明')
  // The field appears together with the amount it was prepared with, and is disabled so that 25.00
  // cannot be changed.
  expect(screen().getByLabelText<HTMLInputElement>('付款金额')).toMatchObject({
    value: '25.00',
    disabled: true,
  })
})

test('staff order to the address of their customer, however late it comes', async () => {
  const platform = createPlatform()
  const aside = { id: 900, uid: 1002, productId: 2001, skuId: 200100, quantity: 1, merchantId: 11 }
  // The purchase is put straight into the table, with id 900 to match the ids of the query, so no
  // product page has to be gone through first.
  platform.rows(purchases).push({ ...aside, purchaseType: 1, addType: 2 } as KeptPurchase)
  const query = { ids: 900, orderType: 13, merchantId: 11 }
  await openApp({ route: '/businessProduct/subOrder/subOrder', query, user: 1002, platform })
  await sees('选择顾客')
  fault(platform, { path: '/api/address/noLogin/list', kind: 'slow', ms: LATE })
  // The customer is placed in storage and the page then shown again, as if staff had come back
  // from choosing one. His addresses are slow, so the name is there before they are.
  setStorage(
    'vipParams',
    platform.rows(people).find(({ id }) => id === 1001),
  )
  comeBack()
  await sees('林小满')
  await tap('生成付款码')
  await sees('请出示此码，让顾客扫码付款')
  // The order must have waited for the address. An order sent as soon as the name appeared would
  // carry no addressId.
  expect(asked(platform, '/api/order/save')[0]!.addressId).toBeTruthy()
})

test.each([
  [
    '/product/subOrder/subOrder?ids=6001&merchantId=12',
    1001,
    '/api/address/get/default',
    ['收货地址', '提交订单'],
    'mine/address/address',
    '/api/order/save',
  ],
  [
    '/prescription/Consultation/index?orderId=5029',
    1003,
    '/api/userDrugPeople/list',
    ['急性咽炎', '用药人', '提交'],
    'prescription/drugUsersList/index',
    '/api/userDrugPeople/updateODU',
  ],
])('on %s only the first of two taps that wait goes on', async (...row) => {
  const [page, user, path, buttons, opened, sent] = row
  const platform = await openApp({ route: '/mine/feedback/feedback', user })
  // What both buttons need is held back, so the second tap falls into the time in which the first
  // is still waiting.
  fault(platform, { path, kind: 'slow', ms: LATE })
  navigateTo(page)
  for (const button of buttons) await tap(button)
  // The page opened by the first button shows that its tap went on once the answer came.
  await vi.waitFor(() => expect(route()).toBe(opened))
  await answered()
  await settled()
  // After everything has arrived the route is still the first one and the request of the second
  // button was not sent: one waiting tap must not be followed by another.
  expect([route(), asked(platform, sent)]).toEqual([opened, []])
})

test('a consultation that is left before its people are known keeps the answers of the last time', async () => {
  const platform = await openApp({ route: '/mine/feedback/feedback', user: 1003 })
  // Without the list of people there is no telling whom the answers belong to, so leaving the page
  // must not store them.
  fault(platform, { path: '/api/userDrugPeople/list', kind: 'fail' })
  navigateTo('/prescription/Consultation/index?orderId=5029')
  await tap('急性咽炎')
  await tap('返回')
  await answer('confirm')
  await vi.waitFor(() => expect(route()).toBe('mine/feedback/feedback'))
  // An empty list means that no update was sent at all, and so the stored answers could not be
  // overwritten.
  expect(asked(platform, '/api/userDrugPeople/updateODU')).toEqual([])
})

test('a dentist is not booked without a service because they got lost', async () => {
  const platform = createPlatform()
  const path = '/api/reservation/service/list'
  fault(platform, { path, kind: 'fail' })
  await openApp({ route: '/onlineregistration/appointment/appointment', user: 1001, platform })
  await sees('服务没有加载出来')
  await type('请输入您的姓名', '林小满')
  await type('请输入您的手机号', '13800000001')
  await type('请输入症状描述', '下排牙齿有点挤')
  // The time is set on the page directly, three days ahead of the platform's own clock, as
  // choosing it is not the subject here.
  topPage()!.data.appointmentTime = dayAhead(platform, 3)
  await tap('下一步')
  // Name, phone, symptoms and time are complete, so the missing services are what stops the user,
  // and no confirmation may open.
  expect(toast()).toMatch('服务没有加载出来')
  expect(seen()).not.toContain('确认预约')
  platform.faults.length = 0
  // The same button asks for the services again, and with the fault gone it leads on to the
  // confirmation.
  await tap('下一步')
  await tap('确认预约')
  // The booking carries a service title, so the services fetched late did get into it.
  await vi.waitFor(() => expect(platform.rows(reservations).at(-1)?.serviceTitle).toBeTruthy())
})

test('a contract is signed in the name of whoever was chosen, though the app was loaded anew meanwhile', async () => {
  const query = { merchantId: 12, code: 'shrz0001', title: '入驻条例' }
  const platform = await openApp({ route: '/merchant/merchantContract/index', query, user: 1002 })
  await tap('点击签名')
  await tap('授权人签名')
  await type('请填写授权人姓名', '吴悠')
  await type('请填写授权人身份证号', '33010619901205001x')
  await tap('去签名')
  // The name and number typed before this point must outlive a reload, once before the signature
  // is drawn and once after it.
  await loadAnew()
  await draws(platform)
  await loadAnew()
  await sees('*授权签名')
  await tap('提交')
  await sees('下载合同')
  // The contract is stored under the name typed in the form and not under that of the user who is
  // signed in.
  expect(platform.rows(contracts)[0]!.second?.donor?.name).toBe('吴悠')
})

test('who writes himself down for a contest stands there once, also after a reload', async () => {
  const platform = await openApp({ route: '/match/sign/sign?id=8106&priceId=81061', user: 1001 })
  const { participants } = await import('@server/tables/course/contests')
  // The first opening serves to get a platform; its participants are then cleared so that the
  // count at the end starts from none.
  platform.rows(participants).length = 0
  await openApp({ route: '/match/sign/sign?id=8106&priceId=81061', user: 1001, platform })
  await tap('+ 添加报名人')
  await type('请输入姓名', '林小满')
  await type('请输入手机号', '13800000001')
  await tap('保存')
  await sees('林小满')
  await loadAnew()
  await sees('林小满')
  await settled()
  // The entry is saved on the server and could also be kept by the page; adding both up after the
  // reload would give 2.
  expect(topPage()!.data.people).toHaveLength(1)
})

test('a service that is paid at the store is not paid online because its terms come late', async () => {
  const platform = createPlatform()
  // The existing rules are removed, and each store gets payType 2 for this kind, so whichever
  // store the page picks, payment at the store applies.
  platform.rows(bookingRules).length = 0
  for (const { id: merchantId } of platform.rows(stores))
    platform.rows(bookingRules).push({ merchantId, kind: 2, payType: 2 })
  fault(platform, { path: '/api/rostering/v3/register/getRule', kind: 'slow', ms: LATE })
  await openApp({
    route: '/serviceProject/serviceIndex/serviceIndex?projectId=2109&skuId=210900',
    user: 1001,
    platform,
  })
  await sees('预约人信息')
  // As long as the rule is on its way the page may name no way of paying, as a default could be
  // the wrong one.
  expect(seen()).not.toContain('支付方式')
  // Time and patient are set directly, so the tap on 马上预约 depends on nothing but the late rule.
  topPage()!.data.selectObj = { timeListObj: { id: 1 } }
  topPage()!.data.family = [{ id: 1, name: '林小满' }]
  await tap('马上预约')
  await sees('支付方式到店支付')
})

test('whoever has a card for his money is led to no form for another one', async () => {
  const platform = createPlatform()
  const path = '/api/v3/settlement/info'
  fault(platform, { path, kind: 'slow', ms: LATE })
  await openApp({ route: '/promote/withdrawal/index/index', user: 1004, platform })
  // Not yet knowing the card is not the same as having none, so the invitation to add one must not
  // show.
  expect(seen()).not.toContain('添加银行卡')
  await type('输入提现金额', '20')
  // Tapped while the card is still on its way: the request has to wait for it and then go through.
  await tap('提现', 1)
  await expect.poll(toast).toBe('您的提现申请已受理，请等待平台打款')

  platform.faults.length = 0
  // Now the answer fails outright. The tap has to name that reason and must not send the user to
  // the form for a new card.
  fault(platform, { path, kind: 'fail' })
  await openApp({ route: '/promote/withdrawal/index/index', user: 1004, platform })
  await sees('银行卡没有加载出来')
  await tap('提现', 1)
  expect(toast()).toMatch('银行卡没有加载出来')
})

test('a colleague who has signed in since is found by saving', async () => {
  const platform = await openApp({ route: '/team/add/add?isAdd=1', user: 1005 })
  await type('请输入姓名', '吴悠')
  await type('通过手机号登陆', '13712345678')
  await type('请输入验证码', '1234')
  await type('请输入前端用户手机号', '13712345678')
  await sees('用户进入后，重新保存一下')
  await tap('保存')
  // Nobody with this number exists yet, so the first save cannot bind a user.
  expect(toast()).toBe('请绑定前端用户')
  // Copies the first person under a new id and the number typed above, as if he had signed in
  // meanwhile.
  platform.rows(people).push({ ...platform.rows(people)[0]!, id: 1990, mobile: '13712345678' })
  await loadAnew()
  // After the reload the code alone is typed again; the name and both numbers have to come back
  // from what was kept.
  await type('请输入验证码', '1234')
  await tap('保存')
  await expect.poll(toast).toBe('添加成功')
  expect(platform.rows(team).at(-1)?.uid).toBe(1990)
})

test('two taps in haste take one picture out', async () => {
  await openApp({ route: '/card/imgList/index', user: 1004 })
  await sees('最多9张')
  const count = topPage()!.data.pictures.length
  // Taking out by position is delicate: once the first picture is gone the next one moves to its
  // place, and a second tap would take that too. The count may drop by 1, not by 2.
  await tapTwice('删除第1张图片')
  expect(topPage()!.data.pictures).toHaveLength(count - 1)
})

test('whoever has people, none of them the standard one, chooses his patient from them', async () => {
  const platform = createPlatform()
  // Nobody is marked as standard, so the page cannot choose a patient itself and has to ask.
  for (const person of platform.rows(relatives)) person.isDefault = 0
  await openApp({ route: '/mine/feedback/feedback', user: 1001, platform })
  // Time and store are laid down on the page below before the confirmation opens on top of it.
  topPage()!.data.selectObj = { timeListObj: { id: 1 }, merchant: { id: 15 } }
  navigateTo('/outpatient/confirm/index')
  await sees('请选择就诊的人')
  await tap('添加')
  await tap('+ 新增家庭成员')
  await tap('否')
  await type('请输入真实姓名', '林小禾')
  await type('请输入正确的身份证号码', '330106201805120013')
  await type('用于接收短信，请仔细填写', '13800000009')
  // Birthday, relation and the standard mark are set on the page directly; the new person is not
  // made the standard one either.
  topPage()!.setData({ birthday: '2018-05-12', label: '其他', isDefault: false })
  await tap('确定')
  await vi.waitFor(() => expect(route()).toBe('outpatient/confirm/index'))
  // The person just added has to be chosen on return, although nothing marks him as standard.
  await sees('林小禾')
})

test('a period that was confirmed stays, also where it is the one that the list began with', async () => {
  const platform = createPlatform()
  platform.rows(collectionPeriods).push({ uid: 1002, timeType: 2 })
  // The stored period comes late, so the user's choice is made before it is known.
  fault(platform, { path: '/api/receipt/getDefaultOption', kind: 'slow', ms: LATE })
  await openApp({ route: '/payment/receiveList/receiveList', user: 1002, platform })
  await tap('本日')
  await tap('确定')
  await answered()
  await sees(/本日/)
  // The late answer must not push the confirmed 本日 aside.
  expect(seen()).not.toMatch(/本月/)
  // After another reload the period comes from the server again, so this shows that confirming has
  // also saved it, even though the list already stood on 本日.
  await loadAnew()
  await answered()
  await sees(/本日/)
})
