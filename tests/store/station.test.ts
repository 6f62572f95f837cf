/*
 * Takes an application for a station through its four steps, to the platform's approval and the
 * store that customers then see, and checks the consent by code that precedes the payment form.
 * `cutOff` and `connect` swap the network under the running app, so the form keeps its state
 * between two tries.
 */
import { expect, test } from 'vitest'
import { stations } from '@server/tables/store/stations'
import { stores } from '@server/tables/store/stores'
import { topPage } from '@/kit/pages'
import { validUntil } from '@/rules/store/papers'
import { stationRegions } from '@/rules/store/station'
import { namesOf } from '@/rules/store/lakalaEntry'
import { cutOff, connect, openApp, route, seen, sees, tap, toast, type } from '../support/app'
import { play } from '../support/backstage'
import { chooses, picture } from '../support/files'

test('regions and days read as people say them', () => {
  const names = (...codes: string[]) => namesOf(stationRegions(), codes).join(' ')
  expect(names('0042', '4211')).toBe('湖北省 襄阳市')
  // Codes go from province to city. 北京市 is both, so its two codes give the same name twice.
  expect(names('0011', '1100')).toBe('北京市 北京市')
  // The last day of 2099 stands for no end and reads 长期; a time of day is cut off.
  expect(['2099-12-31', '2030-01-05 00:00:00', ''].map(validUntil)).toEqual([
    '长期',
    '2030-01-05',
    '',
  ])
})

test('苏雨晴 applies with a station, once, and customers see it when it has passed', async () => {
  const start = { route: '/auth/merchant/index', user: 1003 }
  const platform = await openApp(start)
  const photographs = async (caption: string) => {
    chooses(picture())
    await tap(caption)
  }
  await photographs('驿站LOGO')
  topPage()!.setData({ businessTime: '09:00-21:00' })
  await type('请填写驿站名称', '晴川驿站')
  await type('请填写会员编号', '123456')
  await tap('下一步')
  expect(toast()).toBe('请输入正确的会员编号')
  await type('请填写会员编号', '1234567')
  await type('请填写手机号码', '13800000003')
  await tap('下一步')
  await tap('有')
  await photographs('点击上传营业执照')
  await sees('长期')
  topPage()!.setData({ addIds: ['0033', '3301'], addressDetails: '文三路 90 号' })
  await sees('浙江省 杭州市')
  await tap('下一步')
  await photographs('身份证人像面')
  await photographs('身份证国徽面')
  await tap('下一步')
  await photographs('点击上传银行卡')
  await tap('请选择开户银行')
  await tap('招商银行')
  await type('请输入银行卡号', '6222 02')
  await type('请输入户主名称', '苏雨晴')
  await type('请输入银行绑定手机号', '13800000003')

  // The first try is lost on the way. The second must succeed from the same filled form and leave
  // a single row.
  cutOff('/api/v3/settlement/create')
  await tap('提交认证')
  connect(platform)
  await tap('提交认证')
  expect(toast()).toBe('信息保存成功，请耐心等待审核')
  // The blank in '6222 02' is gone, and the page's 长期 is stored as its date, 2099-12-31.
  expect(platform.rows(stations)).toMatchObject([
    { uid: 1003, state: 0, account: { cardNo: '622202', socialCreditCodeExpires: '2099-12-31' } },
  ])
  const isOpen = () => platform.rows(stores).some(({ title }) => title === '晴川驿站')
  expect(isOpen()).toBe(false)
  // The store doesn't exist until the station passes; `isOpen` reads the table anew at each call.
  play(platform, '晴川', '通过')
  expect(isOpen()).toBe(true)

  await openApp({ ...start, platform })
  await sees('审核成功')
  for (let step = 0; step < 3; step++) await tap('下一步')
  await sees('银行卡')
  expect(seen()).not.toContain('提交认证')
  await openApp({ ...start, query: { isEdit: 1 }, platform })
  await sees('编辑')
  for (let step = 0; step < 3; step++) await tap('下一步')
  await sees('确定修改并提交认证')
})

test('a merchant agrees by a code before the payment form opens', async () => {
  await openApp({ route: '/auth/appletAuth/index', user: 1002 })
  // Eleven digits are not enough: 12800000002 is refused, 13800000002 passes below.
  await type('请填写入网商户手机号', '12800000002')
  await tap('获取验证码')
  expect(toast()).toBe('请输入11位有效手机号')
  await type('请填写验证码', '12')
  await tap('确认授权')
  expect(toast()).toBe('请勾选协议')
  await tap('我已阅读并同意')
  // The agreement is ticked now, but phone and code are still the wrong ones, so the page must
  // stay.
  await tap('确认授权')
  expect(route()).toBe('auth/appletAuth/index')
  topPage()!.setData({ mobile: '13800000002', code: '123456' })
  await tap('获取验证码')
  expect(toast()).toBe('验证码获取成功')
  await tap('确认授权')
  expect(route()).toBe('auth/payment/index')
})
