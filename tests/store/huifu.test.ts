/*
 * Checks the application for payments from both ends: the rules that turn examination states into
 * notes and rights, and the pages on which a merchant files, corrects and extends it. The page
 * tests compare the stored record before and after, since a correction must touch its own section
 * and leave the others alone. `chooses` readies a picture for the next tap that asks for one,
 * `play` gives the verdict of an examiner, and `fault` loses an answer.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { huifuApplications } from '@server/tables/store/huifu'
import type { HuifuRecord } from '@/records/huifu'
import { entryRights, reviewNotes } from '@/rules/store/huifuReview'
import { scenesIn, sceneText } from '@/rules/store/payScenes'
import { offeredScenes } from '@/rules/store/huifuEntry'
import { answer, fault, openApp, route, seen, sees, tap, toast, type } from '../support/app'
import { play } from '../support/backstage'
import { chooses, picture } from '../support/files'

/**
 * The four states stand in the order settlement, pictures, account, WeChat; `undefined` leaves one
 * open. Reasons are laid over the settlement.
 */
const reviewed = (
  [settleStatus, picStatus, accountStatus, wxStat]: (string | undefined)[],
  reasons = {},
): HuifuRecord => ({
  merchantPicList: [],
  merchantResident: { wxStat },
  merchantSettlement: { settleStatus, picStatus, accountStatus, ...reasons },
})

// `1`, `P`, `1` and `S` are the states that give no note. A failure opens its own section together
// with `submit`, a failed account opens the pictures too, and states still under examination open
// nothing.
test.each([
  [['1', 'P', '1', 'S'], [], ''],
  [['1', 'P', '1', undefined], ['资料信息审核中'], ''],
  [['1', 'P', '2', 'S'], ['结算账户审核失败'], 'account pictures submit'],
  [['1', 'W', '1', 'S'], ['图片需补充，请补充后重新审核'], 'pictures submit'],
  [['1', 'P', '1', 'F'], ['微信入驻审核失败'], 'resident submit'],
  [
    ['0', 'I', '0', 'I'],
    ['商户信息审核中', '图片审核中', '结算账户审核中', '微信入驻信息审核中'],
    '',
  ],
])('examinations %s say what they are at, and open what has failed', (states, notes, opened) => {
  const record = reviewed(states)
  expect(reviewNotes(record)).toEqual(notes)
  // `flatMap` drops the empty arrays, which leaves the names of the granted rights in their own
  // order.
  const rights = Object.entries(entryRights(record)).flatMap(([name, has]) => (has ? name : []))
  expect(rights.join(' ')).toBe(opened)
})

test('a reason stands behind its note, and ways that are not on offer stay as they came', () => {
  const record = reviewed(['2', 'R', '1', 'S'], { errorMsg: '名称不符' })
  expect(reviewNotes(record)).toEqual(['商户信息审核失败,名称不符', '图片审核失败'])
  const former = '{"alipay_qr":"","wx_scan":"","wx_lite":{"appid":"wx1"}}'
  const scenes = scenesIn(former, offeredScenes)
  // With nothing switched, the text must come back character for character, so even the order of
  // the keys is kept.
  expect(sceneText(scenes, former)).toBe(former)
  scenes.find(({ key }) => key === 'wx_scan')!.active = false
  // Switching one way off removes its key alone; `wx_lite` keeps its settings.
  expect(JSON.parse(sceneText(scenes, former))).toEqual({
    alipay_qr: '',
    wx_lite: { appid: 'wx1' },
  })
})

const start = { route: '/auth/payment/index', user: 1002 }

test('of 周启明’s application only the pictures are open, and the rest stays as it was', async () => {
  const platform = await openApp({ ...start, query: { settlementId: 8501 } })
  const filed = () => platform.rows(huifuApplications)[0]!
  // The copy keeps the state before the correction, as the stored row itself may be changed.
  const { merchantResident, merchantSettlement } = structuredClone(filed())
  await sees('图片审核失败,门头照片看不清店名，请重新拍摄')
  // The field is locked while the picture further down can still be replaced.
  expect(document.querySelector('input')!.disabled).toBe(true)
  chooses(picture())
  await tap('门头照片')
  await tap('入驻信息')
  await tap('确定修改并提交')
  await answer('confirm')
  expect(route()).toBe('auth/success/index')
  await sees('审核中')

  expect(filed().merchantPicList[3]!.uri).toContain('/upload/')
  expect(filed().merchantResident).toEqual(merchantResident)
  // The reason for the refusal has to be gone after refiling, so it is taken out of what is
  // expected.
  const { picAuditDesc, ...rest } = merchantSettlement
  expect(picAuditDesc).toBeTruthy()
  // Comparing as text is stricter than `toEqual`, as it also minds the order of the keys.
  // `picStatus` keeps its place, since spreading `rest` first sets it there.
  expect(JSON.stringify(filed().merchantSettlement)).toBe(
    JSON.stringify({ ...rest, picStatus: 'I' }),
  )
  await tap('查看详情')
  await sees('图片审核中')
  expect(seen()).not.toContain('确定修改')
  play(platform, '图片', '通过')
  await openApp({ ...start, platform })
  await sees(/审核通过,支付认证已完成/)
  await tap('结算信息')
  await tap('修改结算账户信息')
  await type('请输入银行卡号', '6222 0000')
  await tap('入驻信息')
  await tap('确定修改并提交')
  await answer('confirm')
  // The blanks are gone from the card number. The account goes back to examination with `0`, while
  // the settlement, passed before, stays at `1`.
  expect(filed().merchantSettlement).toMatchObject({
    cardIdMask: '62220000',
    accountStatus: '0',
    settleStatus: '1',
  })
  expect(platform.rows(huifuApplications)).toHaveLength(1)
})

test('a merchant fills the form by his papers, and files once though the answer was lost', async () => {
  const platform = createPlatform()
  // Without a record the page starts a first application instead of showing the seeded one.
  platform.rows(huifuApplications).length = 0
  await openApp({ ...start, platform })
  const photographs = async (caption: string) => {
    chooses(picture())
    await tap(caption)
  }
  await tap('入驻信息')
  expect(toast()).toBe('请上传营业执照')
  // After this choice the first gap named is the phone number and no longer the licence.
  await tap('小微')
  await tap('下一步')
  expect(toast()).toBe('请填写注册手机号')
  await photographs('点击上传营业执照')
  // This appears once the photographed licence has been read; it is where the `20991231` filed at
  // the end comes from.
  await sees('长期')
  for (const caption of ['门头照片', '内景照片（1）', '内景照片（2）']) await photographs(caption)
  await type('请填写商户简称', '青屿')
  for (const name of ['注册手机号', '联系人手机号码', '商户电话'])
    await type(`请填写${name}`, '13800000002')
  await type('请填写联系人姓名', '周启明')
  await type('请填写电子邮箱', 'tea@morvane.test')
  await type('请填写经营地址', '文三路 90 号')
  await tap('下一步')

  await photographs('身份证人像面')
  await photographs('身份证国徽面')
  await type('请填写法人手机号', '13800000002')
  await tap('下一步')
  await photographs('拍照上传银行卡正面照')
  await type('请填写持卡人姓名', '周启明')
  // The bank is read from the picture of the card, as is the card number checked below, which is
  // not typed anywhere.
  await sees('中国工商银行')
  await tap('下一步')

  await sees('北京市')
  await tap('请选择商户种类')
  await tap('个体工商户')
  await tap('微信公众号支付')
  await type('请填写微信公众号appid', 'wx1')
  await tap('提交资料')
  expect(toast()).toBe('请填写微信公众号支付授权目录')
  // A second tap takes the way back, and with it the demand for its directory; only the scan
  // remains in `addValueList`.
  await tap('微信公众号支付')
  await tap('微信扫码支付')
  await tap('提交资料')
  // The call goes out with the confirmation, so the fault is laid just before it. It strikes once:
  // the record is filed, but the page hears of a network error and stays.
  fault(platform, { path: '/api/v3/merchant/settlement/create', kind: 'lost', times: 1 })
  await answer('confirm')
  await expect.poll(toast).toContain('网络')
  expect(platform.rows(huifuApplications)).toHaveLength(1)
  expect(route()).toBe('auth/payment/index')
  await tap('提交资料')
  await answer('confirm')
  await sees('审核中')
  const filed = platform.rows(huifuApplications)
  // Filing again after the lost answer must find the first record and not add a second.
  expect(filed).toHaveLength(1)
  expect(filed[0]).toMatchObject({
    merchantId: 11,
    merchantResident: { addValueList: '{"wx_scan":""}', merType: '5', wxStat: 'I' },
    merchantSettlement: {
      entryMerType: 2,
      bankAcctType: 2,
      merValidDate: '20991231',
      cardIdMask: '6222021202001234567',
      settleStatus: '0',
    },
  })
})

test('scenes are changed on their own; a stranger has none and reads nothing', async () => {
  const platform = await openApp({ route: '/auth/paymentSet/index', user: 1002 })
  const filed = () => platform.rows(huifuApplications)[0]!
  const { merchantSettlement } = structuredClone(filed())
  // This way was switched on before, so the tap removes it; the two others stay as they were.
  await tap('支付宝扫码支付')
  await tap('提交')
  expect(toast()).toBe('提交成功')
  expect(JSON.parse(filed().merchantResident.addValueList!)).toEqual({
    wx_lite: { appid: 'wx7c1e5a09b2d84f63' },
    wx_scan: '',
  })
  // Changing the ways sends the WeChat part back to examination, while the settlement below is
  // untouched.
  expect(filed().merchantResident).toMatchObject({ cityCode: '330100', wxStat: 'I' })
  expect(filed().merchantSettlement).toEqual(merchantSettlement)

  await openApp({ route: '/auth/paymentSet/index', user: 1001, platform })
  await sees('您没有管理的门店')
  // Even with the id of an existing application in the address, a user without a store gets the
  // same message and none of its content.
  await openApp({ ...start, query: { settlementId: 8501 }, user: 1001, platform })
  await sees('您没有管理的门店')
})
