/*
 * Fills in leads and questionnaires on several pages and compares the rows that reach the company
 * with what was chosen on the screen. Between filling in and sending come the things that could
 * lose or double an answer: a broken connection, a second tap, a reload, a sign-in or another
 * phone number. Dialogs wait for the test to answer them, and the outcome of the phone number
 * request is set before the tap that asks for it. One test calls the answer rules directly.
 */
import { waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import { behaviours } from '@server/tables/material/behaviour'
import { deeds } from '@server/tables/material/deeds'
import { formAnswers } from '@server/tables/store/formAnswers'
import { openPlaceChooser } from '@/composables/placeChooser'
import { expectOutcome } from '@/kit/messaging'
import { navigateBack } from '@/kit/pages'
import { leadField, leadValue, PLACE, questionValue, SOME_OF } from '@/rules/material/answers'
import { currentUser, getStorage, keepUser } from '@/utils/request'
import {
  answer,
  connect,
  cutOff,
  dialog,
  loadAnew,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  signIn,
  tap,
  toast,
  type,
} from '../support/app'

/**
 * Makes a record by field name out of the list, so the order of the fields does not matter. Of two
 * fields with the same name the last would win.
 */
const valuesOf = (answers: { valueList: { fieldName: string; fieldValue?: string }[] }) =>
  Object.fromEntries(answers.valueList.map(({ fieldName, fieldValue }) => [fieldName, fieldValue]))

test('a lead reaches the company once and whole, and a lost connection loses nothing', async () => {
  const platform = await openApp({
    route: '/martial/leaflet/index?ccode=sc2841&userId=1004&parentCode=P1',
    user: 1003,
  })
  await sees('留下需求')
  expect(platform.rows(deeds).at(-1)).toMatchObject({ behavior: 4, type: 7, bindId: '2841' })
  await type('请填写您的姓名', '')
  await tap('立即预约')
  expect(toast()).toBe('请填写您的姓名')

  await type('请填写您的姓名', '苏雨晴')
  // A single choice stays however often it is tapped.
  await tap('茶叶团购')
  await tap('茶叶团购')
  await tap('客户')
  // This choice has a comma in its own text. The list is therefore expected as JSON, where it
  // stays one entry.
  await tap('家人, 朋友')
  await tap('请选择所在地区')
  // The test settles the place chooser itself. Of the address only 浙江省,杭州市,西湖区 is sent; the street
  // is left out.
  openPlaceChooser.value!.settle({
    name: '西溪店',
    address: '浙江省杭州市西湖区文二路1号',
    longitude: 120,
    latitude: 30,
  })
  await settled()

  // The first attempt fails and has to say so. Nothing is typed again after connect, so the lead
  // further down proves that the answers were kept.
  cutOff('/api/v3/custom/form/submit')
  await tap('立即预约')
  await settled()
  expect(toast()).not.toBe('')
  connect(platform)
  const button = screen().getByText('立即预约')
  button.click()
  button.click()
  await settled()
  expect(dialog()?.content).toContain('你的信息已成功提交')
  await answer('confirm')
  expect(platform.rows(formAnswers)).toHaveLength(1)
  const [lead] = platform.rows(formAnswers)
  // The lead belongs to the user who filled it in, 1003, and not to 1004, whose link he followed.
  expect(lead).toMatchObject({ formId: '9100', libraryId: 2841, belongUid: 1003 })
  expect(valuesOf(lead!)).toMatchObject({
    您的姓名: '苏雨晴',
    手机号码: '13800000003',
    想了解: '茶叶团购',
    送给谁: '["客户","家人, 朋友"]',
    所在地区: '浙江省,杭州市,西湖区',
  })
  // The behaviour is reported apart from the lead and may arrive later, hence the wait.
  await waitFor(() =>
    expect(platform.rows(behaviours)).toContainEqual(
      expect.objectContaining({ behaviorType: 15, type: 21, content: '填写表单' }),
    ),
  )
  // Taken before leaving, so the end date has to land on the row of this visit and not on a new
  // one.
  const visit = platform.rows(deeds).at(-1)!
  navigateBack()
  await settled()
  expect(visit.endDate).toBeTruthy()
})

test('another number in a form leaves the one that somebody signs in with', async () => {
  const platform = await openApp({ route: '/leaflet/detail/index?code=sc2844', user: 1003 })
  expectOutcome('phoneNumber', 'accepted')
  await tap('手机号码')
  // The number handed over begins with 139 and can be told from the 138 number of the account,
  // which must stay both in the app and in the platform's table.
  await sees(/手机号码 ?139\d{8}/)
  const known = platform.rows(people).find(({ id }) => id === 1003)
  expect([currentUser()?.mobile, known?.mobile]).toEqual(['13800000003', '13800000003'])
})

test('a form that was sent is empty, though the app is loaded anew, and takes the same number again', async () => {
  const platform = await openApp({ route: '/leaflet/detail/index?code=sc2844' })
  expectOutcome('phoneNumber', 'accepted')
  await type('请填写您的姓名', '小林')
  await tap('手机号码')
  await tap('我要参加')
  expect(platform.rows(formAnswers)).toHaveLength(1)
  await answer('confirm')
  // The placeholder is back, so the sent form has been emptied. The same name and number must then
  // make a second row, and the reload must not bring the sent answers back.
  await sees('请填写手机号码')
  await tap('手机号码')
  await sees(/手机号码 ?139\d{8}/)
  await type('请填写您的姓名', '小林')
  await tap('我要参加')
  expect(platform.rows(formAnswers)).toHaveLength(2)
  await loadAnew()
  await sees('请填写手机号码')
})

test('whoever signs in while he fills a form in finds his number there beside what he has typed', async () => {
  const platform = await openApp({ route: '/martial/leaflet/index?ccode=sc2841' })
  await type('请填写您的姓名', '小林')
  // Puts the user in place while the form stays open. The empty number is filled from him, and the
  // typed name must not be overwritten.
  keepUser(platform.rows(people).find(({ id }) => id === 1003)!)
  await waitFor(() => expect(screen().getByDisplayValue('13800000003')).toBeTruthy())
  expect(screen().getByDisplayValue('小林')).toBeTruthy()
})

test('fields without a control are never required; each place sends its own region', () => {
  const day = { label: '日期', type: 8, required: true, databaseLabel: 1 }
  expect(leadField(day).required).toBe(true)
  // The second argument lists the types that the page can show. Type 8 is not among them, and a
  // required field nobody can fill in would block the form.
  expect(leadField(day, [1, 4, 5]).required).toBe(false)
  const place = { name: 'A', address: '海边小屋', longitude: 1, latitude: 2 }
  const field = { label: '', isPhone: false, required: false, choices: ['甲', '乙'] }
  // No region can be read from this address, so the whole text is sent.
  expect(leadValue({ ...field, type: PLACE }, place)).toBe('海边小屋')
  // A lead lists the choices in the order of the field, 甲 before 乙, whatever was tapped first. A
  // questionnaire keeps the order given and joins with commas, and sends a place as
  // longitude,latitude.
  expect(leadValue({ ...field, type: SOME_OF }, ['乙', '甲'])).toBe('["甲","乙"]')
  expect(questionValue(['乙', '甲'])).toBe('乙,甲')
  expect(questionValue(place)).toBe('1,2')
})

test('a questionnaire is checked, confirmed and sent once', async () => {
  const platform = await openApp({ route: '/wenjuan/wenjuanList/index', user: 1001 })
  await tap('春茶口味小调查')
  await tap('提交问卷')
  expect(toast()).toBe('请填写怎么称呼您')
  const fields = screen().getAllByPlaceholderText('在此输入') as HTMLInputElement[]
  // The text fields share one placeholder, so they are told apart by index. Setting value alone
  // fires no event; the page learns of the text through the input event.
  const write = (index: number, text: string) => {
    fields[index]!.value = text
    fields[index]!.dispatchEvent(new Event('input', { bubbles: true }))
  }
  write(0, '小满')
  write(1, '1234')
  await tap('每天')
  await tap('提交问卷')
  expect(toast()).toBe('请输入11位有效手机号')
  write(1, '13800000001')
  await tap('红茶')
  await tap('绿茶')
  const button = screen().getByText('提交问卷')
  // Both clicks come before the confirmation, yet one answer to the dialog must lead to one row.
  button.click()
  button.click()
  await answer('confirm')
  expect(toast()).toBe('提交成功')
  await waitFor(() => expect(route()).toBe('wenjuan/wenjuanList/index'))
  expect(platform.rows(formAnswers)).toHaveLength(1)
  expect(valuesOf(platform.rows(formAnswers)[0]!)).toMatchObject({ 喜欢哪些茶: '红茶,绿茶' })
})

test("the clinic platform's page takes everybody for a new visitor of its tenant", async () => {
  const platform = createPlatform()
  await openApp({
    platform,
    route: '/share/home/index?appId=mvtenant0000002&userId=1004',
    user: 1001,
  })
  await sees('让每位患者都被记得')
  // User 1001 is signed in when the app opens, but the link names another tenant, so he counts as
  // a visitor there, while the sharer from the link is still remembered.
  expect(currentUser()).toBeUndefined()
  expect(getStorage('pidCode')).toBe('1004')
  await type('请填写您的姓名', '林医生')
  await tap('提交申请')
  expect(toast()).toBe('请填写手机号码')
  expect(seen()).toContain('方便的日期')

  // He has signed in there meanwhile.
  signIn(platform, 1001)
  await loadAnew()
  await sees('提交申请')
  expect(currentUser()?.id).toBe(1001)
})
