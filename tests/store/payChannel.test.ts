/*
 * Follows a store's application for a payment channel from form to approval, and checks what is
 * filed in the platform's tables. Where a test names the store, it does so by `inMerchantId` in
 * storage before the page opens. Drafts live beyond one opening, and `play` gives the platform's
 * verdict between two openings of the detail page.
 */
import { expect, test } from 'vitest'
import { payChannels, splitApplications } from '@server/tables/store/payChannels'
import { navigateTo, topPage } from '@/kit/pages'
import { emptyForm, entryOf, lakalaForm } from '@/rules/store/lakalaEntry'
import { setStorage } from '@/utils/request'
import { answer, openApp, route, seen, sees, tap, toast, type } from '../support/app'
import { play } from '../support/backstage'
import { chooses, picture } from '../support/files'

test('a private person is filed under his own name, without papers of a company', () => {
  const form = {
    ...emptyForm(),
    merchantName: '某公司',
    legalCertName: '沈知行',
    cardNo: '6222 02',
  }
  const lists = { areas: [], bankAreas: [], categories: [] }
  // `haveLicenseNo` 2 files a private person: '某公司' gives way to the name on his papers, '6222 02'
  // loses its blank, and the licence picture is dropped.
  const entry = entryOf({ ...form, haveLicenseNo: 2, licensePic: 'a.png' })
  expect(entry.settlement).toMatchObject({ merchantName: '沈知行', cardNo: '622202' })
  expect(entry.settlement).not.toHaveProperty('legalPerson')
  expect(entry.attachFile).not.toHaveProperty('licensePic')
  expect(lakalaForm(entry, lists)).toMatchObject({ haveLicenseNo: 2, zhiPicUrls: [], mcc: null })
})

test('沈知行 applies for a store, goes on where he was, and gets his channel', async () => {
  const start = { route: '/auth/settleForm/index', user: 1005 }
  setStorage('inMerchantId', 14)
  const platform = await openApp(start)
  await tap('我准备好了')
  await type('请填写商户简称', '微芯')
  await type('请填写联系人手机号', '13800000005')
  await type('请填写邮箱', 'chip@morvane.test')
  await tap('下一步')
  await tap('个人')
  await sees('一般类/百货商店')

  // The next user of this phone finds nothing of it.
  await openApp({ ...start, user: 1002, platform })
  await tap('我准备好了')
  // Nothing here clears the storage in between, and the draft is back for its owner below, so it
  // must be kept apart by person.
  expect(topPage()!.data).toMatchObject({ name: '', phone: '' })
  setStorage('inMerchantId', 14)
  await openApp({ ...start, platform })
  await tap('我准备好了')
  await sees('一般类/百货商店')
  chooses(picture())
  await tap('身份证人像面')
  await sees('330106')
  chooses(picture())
  await tap('身份证国徽面')
  await sees('有效期限长期')
  topPage()!.setData({
    cityAddress: '浙江省 杭州市 ',
    cityIds: ['330000', '330100'],
    address: '文三路 90 号',
    lat: '30.2',
    lng: '120.1',
  })
  await tap('下一步')
  expect(toast()).toBe('开户许可协议不能为空')
  topPage()!.setData({ zhiPicUrls: ['https://a.test/signed.png'] })
  await tap('下一步')

  await tap('请选择开户银行')
  // A bank branch can be looked for only within a region, so the same tap works after province and
  // city are chosen.
  expect(toast()).toBe('请选择银行所在地区')
  await tap('请选择省')
  await type('输入关键词搜索', '浙江')
  await tap('浙江省')
  await tap('请选择地区')
  await tap('杭州市')
  await tap('请选择开户银行')
  await type('输入关键词搜索', '招商银行杭州西湖')
  await tap('招商银行杭州西湖区支行')
  chooses(picture())
  await tap('拍照上传银行卡信息')
  await type('请输入户主名称', '沈知行')
  await type('请输入预留手机号', '13800000005')
  await tap('提交审核')
  expect(toast()).toBe('信息保存成功，请耐心等待审核')
  const filed = platform.rows(payChannels).filter(({ merchantId }) => merchantId === 14)
  // The pattern has one element, and an array must match in length too, so exactly one application
  // exists for store 14.
  expect(filed).toMatchObject([{ settleStatus: 0 }])
  // The card number was never typed: it came with the photograph of the card.
  expect(JSON.parse(filed[0]!.params).settlement).toMatchObject({
    bankName: '招商银行杭州西湖区支行',
    cardNo: '6222021202001234567',
  })

  const query = { settlementId: filed[0]!.settlementId }
  await openApp({ route: '/auth/detail/index', query, user: 1005, platform })
  await sees('商户资料审核中~')
  expect(seen()).not.toContain('费率')
  // 微芯 is the short name typed at the start. The page is opened again afterwards to read the
  // verdict.
  play(platform, '微芯', '通过')
  await openApp({ route: '/auth/detail/index', query, user: 1005, platform })
  await sees('费率 0.6%')
  await tap('开通分账')
  await sees('70%')
  await type('请填写联系电话', '13800000005')
  await tap('提交')
  expect(platform.rows(splitApplications)).toMatchObject([{ splitLowestRatio: 70, state: 0 }])
})

test('a channel names every way in which it takes payments', async () => {
  setStorage('inMerchantId', 11)
  const query = { settlementId: 8501, id: 8501 }
  await openApp({ route: '/auth/detail/index', query, user: 1005 })
  await sees('微信扫码支付、支付宝扫码支付')
})

test('a refused application says why and can be looked at again', async () => {
  // Here `id` is the word 'null' as text, and the refusal must show all the same.
  const query = { settlementId: 8003, id: 'null' }
  setStorage('inMerchantId', 13)
  await openApp({ route: '/auth/detail/index', query, user: 1005 })
  await sees('审核失败：收银台照片不清晰，请重新拍摄')
  await tap('复议提交')
  await answer('confirm')
  await sees('商户资料审核中~')
  await tap('查看详情')
  expect(route()).toBe('auth/settleForm/index')
  await sees('进件审核中，请耐心等待')
})

test('what was filed can be read', async () => {
  await openApp({ route: '/auth/settleInfo/index', query: { supplierId: 12 }, user: 1002 })
  await sees('浙江省杭州市西湖区')
  await sees('一般类/百货商店')
  await sees(/有效期限 ?长期/)
  await tap('修改')
  await sees('审核成功')
  expect(route()).toBe('auth/settleForm/index')

  // The papers of a store that he doesn't keep stay closed.
  navigateTo('/auth/detail/index', { settlementId: 8003 })
  await sees('暂无支付渠道')
})
