/*
 * Checks what a patient enters before a consultation: the identity number, the people who take the
 * medicine, and the illnesses. The first two tests call the rules directly, with a fixed day for
 * ages; the others fill in the pages against a fresh platform and compare its rows afterwards.
 * What the consultation form collects is looked up in the kept consultation, not in the address of
 * the next page. The last block hands a case to keepsBoth, where a record changes while somebody
 * is editing it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { relatives } from '@server/tables/account/relatives'
import { configuration } from '@server/tables/config'
import { consultations } from '@server/tables/prescription/consultations'
import { topPage } from '@/kit/pages'
import { readIdentity } from '@/rules/account/identity'
import { diseasesOffered, tag } from '@/rules/prescription/consultation'
import { consultationOf } from '@/utils/consultation'
import {
  answer,
  loadAnew,
  openApp,
  route,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'
import { keepsBoth } from '../support/meanwhile'

let platform: Platform
beforeEach(() => {
  platform = createPlatform()
  platform.rows(configuration)[0]!.prescription_disease = 1
})

/**
 * Months count from zero, so this is 20 May 2024.
 */
const TODAY = new Date(2024, 4, 20)
/**
 * Tries the eleven possible last signs and takes the first that is not refused as mistyped,
 * relying on readIdentity itself. Other refusals pass, because two rows want a number that is well
 * formed and still turned down.
 */
const withSign = (digits: string) =>
  [...'0123456789X']
    .map((sign) => digits + sign)
    .find((id) => {
      const read = readIdentity(id, TODAY)
      return typeof read !== 'string' || read !== '身份证输入错误！'
    })!

// Somebody born on 20 May 2016 turns 8 on the fixed day and is accepted; born a day later, he is
// still 7 and refused. A number of 15 digits gets its century and last sign added: 110105491231002
// becomes 11010519491231002X. 30 February and a birthday in 2099 are refused as well.
test.each([
  ['11010519491231002x', { idCard: '11010519491231002X', birthday: '1949-12-31', sex: '0' }],
  ['110105491231002', { idCard: '11010519491231002X', age: 74 }],
  [withSign('11010520160520003'), { age: 8, sex: '1' }],
  [withSign('11010520160521003'), expect.stringContaining('不得小于8岁')],
  [withSign('11010519340520003'), '身份证异常'],
  ['110105194912310021', '身份证输入错误！'],
  ['110105200002300021', '身份证输入错误'],
  ['110105209912310021', '身份证输入错误'],
  ['1101051949123100', '身份证号共有15位或18位'],
  ['11010519491A310021', '身份证除最后一位外，必须为数字！'],
  ['', '请输入身份证号码'],
])('the number %s tells who somebody is, or is refused', (text, told) => {
  // Wrapped in an object so that one matcher serves both a refusal text and a part of what was
  // read.
  expect({ read: readIdentity(text, TODAY) }).toMatchObject({ read: told })
})

test('the tenant decides which illnesses come first', () => {
  const drugs = ['咽炎,中耳炎', '感冒'].map((label) => ({ number: 1, label }))
  const names = (kind?: number, of = drugs) =>
    diseasesOffered({ kind, drugs: of, partner: [{ name: '高血压', id: 1 }], typed: [tag('痛风')] })
      .map(({ name }) => name)
      .join()
  expect(names()).toBe('高血压,痛风')
  // With 1 the illnesses of the drugs lead, the last drug's ahead of the first one's, followed by
  // the partner's and the typed one.
  expect(names(1)).toBe('感冒,咽炎,中耳炎,高血压,痛风')
  // With 2 the typed one leads, the drugs keep their order and the partner's list is left out.
  // Without drugs even the typed one goes.
  expect(names(2)).toBe('痛风,咽炎,中耳炎,感冒')
  expect(names(2, [])).toBe('')
})

test('nothing is saved of somebody but what the screen shows', async () => {
  await openApp({ route: '/prescription/drugUsers/index?add=1', user: 1004, platform })
  await type('请输入真实姓名', '赵一鸣')
  await type('请输入手机号码', '13800000004')
  await type('请输入身份证号码', '11010519491231002x')
  await sees(/女 \d\d岁/)
  await type('请输入手机号码', '12800000004')
  await loadAnew()
  await tap('保存并使用')
  expect(toast()).toBe('手机号码格式有误')
  // The refusal emptied the field, so the same tap now finds no number at all.
  await tap('保存并使用')
  expect(toast()).toBe('请填写电话')
  await type('请输入手机号码', '13800000005')
  await tap('保存并使用')
  expect(platform.rows(relatives).at(-1)).toMatchObject({
    uid: 1004,
    name: '赵一鸣',
    tel: '13800000005',
    idCard: '11010519491231002X',
    birthday: '1949-12-31',
    label: '本人',
    isDefault: 1,
  })
})

test('the form takes two illnesses of somebody old enough, and hands them on outside the address', async () => {
  const mine = platform.rows(relatives).find(({ uid }) => uid === 1003)!
  const child = { ...mine, id: 901, name: '苏小宝', isDefault: 0 }
  // 1500 days are a little over four years, well under the limit of eight.
  platform.rows(relatives).push({ ...child, birthday: platform.daysAgo(1500).slice(0, 10) })
  await openApp({ route: '/prescription/Consultation/index?orderId=5029', user: 1003, platform })
  await sees(/苏雨晴.*已选择1种药.*急性咽炎.*急性扁桃体炎.*急性上呼吸道感染/)
  await tap('提交')
  expect(toast()).toBe('没有添加病症')
  await tap('急性咽炎')
  await tap('+手动输入')
  await type('请输入您的病症', '鼻窦炎')
  await tap('确认')
  // Two are chosen already, one offered and one typed, so a third is turned down.
  await tap('高血压')
  expect(toast()).toBe('选择不能超过两个')

  await tap('用药人')
  await tap(/^苏小宝/)
  await sees('苏小宝')
  await tap('提交')
  expect(toast()).toContain('不得小于8岁')
  // He is deleted elsewhere: the first of the list takes his place.
  platform.rows(relatives).pop()
  // Hiding and showing the page makes it read the list again, as on a return from elsewhere.
  topPage()!.hide()
  topPage()!.show()
  await settled()
  expect(seen()).not.toContain('苏小宝')
  await tap('提交')
  await vi.waitFor(() => expect(route()).toBe('prescription/dialogue/index'))
  expect(Object.keys(topPage()!.query)).toEqual(['orderId'])
  expect(consultationOf(5029)).toMatchObject({
    uId: mine.id,
    diagnosis: [{ name: '急性咽炎' }, { name: '鼻窦炎', id: '' }],
    txtdrugs: [{ drugName: '阿莫西林胶囊', unit: '盒' }],
  })
  expect(platform.rows(consultations)).toMatchObject([{ orderId: 5029, state: 2 }])
})

test('without a doctor, or with a drug that none can prescribe, nothing is sent', async () => {
  await openApp({ route: '/prescription/Consultation/index?orderId=5060', user: 1003, platform })
  await vi.waitFor(() => expect(toast()).toBe('黄芪饮片药品单位信息不符合规范，暂不支持开方'))
  await tap('气虚乏力')
  await tap('提交')
  expect(toast()).toBe('药品信息错误')

  // The doctor's half of the answer fails while the partner's half succeeds, with its list given
  // as JSON text.
  platform.faults.push({
    path: '/api/userDrugPeople/getPartnerAndDoctor',
    kind: 'answer',
    data: { doctor: { code: 1 }, partner: { code: 0, data: '[]' } },
  })
  await openApp({ route: '/prescription/Consultation/index?orderId=5029', user: 1003, platform })
  await sees('用药人')
  await answer('confirm')
  expect(route()).toBe('pages/index/index')
})

keepsBoth({
  'who takes a medicine': {
    route: '/prescription/drugUsers/index?id=2802',
    user: 1001,
    shows: '关系标签',
    // Changes the person at the platform while the form is open. Saving a new phone number must
    // not bring back the old name or birthday.
    meanwhile: ({ rows }) =>
      void Object.assign(rows(relatives)[1]!, {
        idCard: '330106196503220046',
        birthday: '1965-03-22',
        name: '王兰',
      }),
    typed: () => type('请输入手机号码', '13900000009'),
    save: '确定',
    held: ({ rows }) => rows(relatives)[1],
    both: expect.objectContaining({ name: '王兰', tel: '13900000009', birthday: '1965-03-22' }),
  },
})
