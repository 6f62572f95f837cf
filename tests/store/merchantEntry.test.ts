/*
 * Follows a merchant from the application form through refusal and mending to approval, and checks
 * the pages that tell how an application stands. The tests fill the forms by placeholder and
 * button, then look at the rows that the platform has stored. Decisions of the platform's staff
 * are made through review, without a page. Where the agreement is not the subject, the form can be
 * opened on a platform from quiet, which alters the configuration before the app reads it.
 */
import { expect, test, vi } from 'vitest'
import { codes } from '@server/tables/codes'
import { formAnswers } from '@server/tables/store/formAnswers'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import type { Platform } from '@server/platform'
import { configuration } from '@server/tables/config'
import { occupations } from '@server/tables/store/occupations'
import { navigateTo } from '@/kit/pages'
import {
  answer,
  dialog,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  tap,
  toast,
  type,
} from '../support/app'
import { chooses, picture } from '../support/files'

const FORM = '/merchant/occupation/form/index'

/** A platform whose agreement is no matter of this test. */
function quiet(): Platform {
  const platform = createPlatform()
  platform.rows(configuration)[0]!.merchant_settlement_agreement = ''
  return platform
}

/** What the platform's people do with the first application that waits. */
function review(platform: Platform, step: '通过' | '驳回', title: string) {
  // Finds the role by its title and the application by the start of its text, then runs the step.
  // A missing role, row or step throws, so a decision that is not on offer fails the test.
  const role = platform.roles.find((each) => each.title.includes('入驻'))!
  role.rows(platform).find(({ text }) => text.startsWith(title))!.steps[step]!()
}

const field = (placeholder: string) => screen().getByPlaceholderText<HTMLInputElement>(placeholder)

test('the agreement stays open until there was time to read it', async () => {
  // Set up before the app opens, so that the countdown runs on the fake clock. setTimeout stays
  // real, so waits built on it still end.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'performance'] })
  try {
    await openApp({ route: FORM, user: 1001 })
    // A tap before the time is up must not close the agreement: after 9 seconds the label stands
    // at 1s, and after 10 the seconds are gone and the tap counts.
    await tap('我已知晓10s')
    vi.advanceTimersByTime(9000)
    await tap('我已知晓1s')
    vi.advanceTimersByTime(1000)
    await tap('我已知晓')
  } finally {
    vi.useRealTimers()
  }
  expect(seen()).not.toContain('我已知晓')
  expect(screen().getByRole<HTMLInputElement>('checkbox').checked).toBe(true)
})

test('an invited merchant applies, is refused, mends his application and joins', async () => {
  const platform = quiet()
  const scene = JSON.stringify({ userId: 1005, parentCode: 'HM0013', merchantId: 13 })
  platform.rows(codes).push({ key: '77', page: '', scene, userId: 1005 })
  await openApp({ route: FORM, query: { scene: '77' }, user: 1001, platform })
  await sees('推荐码')
  expect([field('请输入推荐人的编码').value, field('请输入推荐人的编码').disabled]).toEqual([
    'HM0013',
    true,
  ])
  // The order is that in which the form checks its fields: a try to send names the first thing
  // missing, and the step supplies it before the next try.
  const steps: [refusal: string, step: () => Promise<void>][] = [
    ['请上传品牌/店铺LOGO', async () => (chooses(picture('logo.png')), tap('上传LOGO'))],
    ['请输入品牌/店铺名称', () => type('请输入品牌/店铺名称', '小满茶铺')],
    ['请阅读并同意《商家入驻协议》', () => tap(/阅读并同意/)],
  ]
  for (const [refusal, step] of steps) {
    await tap('提交申请')
    expect(toast()).toBe(refusal)
    await step()
  }
  await tap('所属行业')
  await tap('确定')
  expect(toast()).toBe('请选择行业')
  await tap('礼品家居')
  await tap('香氛洗护')
  await tap('确定')
  await sees(/所属行业 ?香氛洗护/)
  await tap('提交申请')
  expect(route()).toBe('merchant/occupation/state/index')
  expect(seen()).toContain('审核中')
  const application = platform.rows(occupations).at(-1)!
  // The name was not typed in this test, so the form must have had it ready. The referrer's id,
  // the number 1005 in the scene, is stored as text.
  expect(application).toMatchObject({
    uid: 1001,
    title: '小满茶铺',
    name: '林小满',
    industryId: 9402,
    parentCode: 'HM0013',
    parentUid: '1005',
  })

  review(platform, '驳回', '小满茶铺')
  navigateTo('/merchant/occupation/state/index')
  await sees(/审核失败.*工商登记不一致/)
  await tap('重新提交')
  await sees(/所属行业 ?香氛洗护/)
  await type('请输入联系人姓名', '林满')
  await tap(/阅读并同意/)
  await tap('提交申请')
  // Sending again must change the refused row, not add one: a single row with the same id, back at
  // state 0.
  expect(platform.rows(occupations).filter(({ uid }) => uid === 1001)).toMatchObject([
    { id: application.id, name: '林满', state: 0 },
  ])

  review(platform, '通过', '小满茶铺')
  navigateTo('/merchant/occupation/info/index')
  await sees(/小满茶铺.*香氛洗护.*林满.*进入商家中心/)
  expect(seen()).not.toMatch(/审核|机构全称/)
  expect(platform.rows(people)[0]!.listMerchant).toMatchObject([{ title: '小满茶铺' }])
})

test('who signs in on the form finds the application that he has sent', async () => {
  const platform = quiet()
  // The row is there before anybody signs in; after the sign-in the form must fill from it without
  // leaving the page.
  platform.rows(occupations).push({ id: 99, uid: 1001, title: '小满茶铺', state: 2 })
  await openApp({ route: FORM, platform })
  await type('请输入手机号码', '13800000001')
  await type('请输入短信验证码', '246810')
  await tap(/^已阅读并同意/)
  await tap('登录', 1)
  expect(route()).toBe('merchant/occupation/form/index')
  expect(field('请输入品牌/店铺名称').value).toBe('小满茶铺')
})

test('company names are looked up once the typing pauses', async () => {
  const platform = await openApp({ route: FORM, user: 1001, platform: quiet() })
  for (const text of ['青', '青屿', ' 青屿茶 ']) await type('请输入企业全称', text)
  await sees('杭州青屿茶业有限公司')
  const asked = platform.calls.filter(({ path }) => path.endsWith('/information/list'))
  // Three texts were typed one after another, but a single question goes out, for the last one and
  // with its outer spaces cut off.
  expect(asked.map(({ data }) => data.query)).toEqual(['青屿茶'])
  await tap('杭州青屿茶业有限公司')
  expect(field('请输入企业全称').value).toBe('杭州青屿茶业有限公司')
})

test('a factory leaves its details for the platform to call back', async () => {
  const platform = await openApp({ route: '/pages/index/index' })
  navigateTo('/merchant/occupation/apply/index')
  const steps: [refusal: string, step: () => Promise<void>][] = [
    ['请填写机构全称', () => type('请输入企业全称', '宁波晨屿印务有限公司')],
    ['请填写联系人姓名', () => type('请输入联系人姓名', '赵晨')],
    ['请填写联系人号码', () => type('请输入联系电话', '13700000000')],
    ['请阅读并同意《商家入驻协议》', () => tap(/阅读并同意/)],
  ]
  for (const [refusal, step] of steps) {
    await tap('提交申请')
    expect(toast()).toBe(refusal)
    await step()
  }
  await tap('提交申请')
  expect(dialog()?.content).toBe('信息已成功提交，会有审核人员联系您，请耐心等待')
  await answer('confirm')
  expect(route()).toBe('pages/index/index')
  const { formId, uid, valueList } = platform.rows(formAnswers)[0]!
  // Nobody is signed in, so uid is undefined. The values keep the order of the fields, so index 4
  // below is field 391, the phone.
  expect([formId, uid, valueList.map(({ fieldId }) => fieldId)]).toEqual([
    '10094',
    undefined,
    [387, 388, 389, 390, 391],
  ])
  expect(valueList[4]).toMatchObject({ fieldName: '联系电话', fieldValue: '13700000000' })
})

test('who never applied is led to the form', async () => {
  await openApp({ route: '/merchant/occupation/state/index', user: 1001 })
  await tap('去申请')
  expect(route()).toBe('merchant/occupation/form/index')
})

test('a page says why it shows nothing: loading, failed, or none yet', async () => {
  const platform = createPlatform()
  fault(platform, { path: '/api/v3/morvane/merchant/occupation', kind: 'fail', times: 1 })
  // Not awaited yet, so that the loading text can be seen before the app has settled. The fault
  // holds for one request, so the retry gets a real answer: no application yet.
  const opened = openApp({ route: '/merchant/occupation/state/index', user: 1001, platform })
  await sees('加载中')
  await opened
  await sees('申请结果没有加载出来')
  await tap('重试')
  await sees('您还没有提交入驻申请')
  await tap('去申请')
  expect(route()).toBe('merchant/occupation/form/index')
})
