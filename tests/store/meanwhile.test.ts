/*
 * Checks that a form saved after somebody else has changed the same data keeps both changes. An
 * entry of the table opens a page, lets meanwhile write straight into the platform's rows, makes
 * the user's own edit with typed, and compares what held reads with both. keepsBoth takes the
 * whole table; the tests after it use single entries for harder cases: a lost answer, a record
 * that can't be read, a list grown too long and a second application. Rows are live objects, so
 * what was read before a save can change with it.
 */
import { expect, test, vi } from 'vitest'
import type { Platform } from '@server/platform'
import { returnAddresses } from '@server/tables/store/returnAddresses'
import { stores } from '@server/tables/store/stores'
import { huifuApplications } from '@server/tables/store/huifu'
import { certifications } from '@server/tables/store/certifications'
import { occupations } from '@server/tables/store/occupations'
import { payChannels, splitApplications } from '@server/tables/store/payChannels'
import { topPage } from '@/kit/pages'
import { dialog, fault, loadAnew, tap, toast, toasts, type } from '../support/app'
import { type Form, keepsBoth, openForm } from '../support/meanwhile'

const MANAGER = 1005
const MALL = 11
const TEA_HOUSE = 12
const FACTORY = 13
const PICTURE = 'https://a.test/new.png'

const teaHouse = ({ rows }: Platform) => rows(stores).find(({ id }) => id === TEA_HOUSE)!

const forms = {
  'what a store says of itself': {
    route: '/business/shop/info/index',
    shows: '营业时间',
    meanwhile: (platform) =>
      void Object.assign(teaHouse(platform), { isBusiness: 0, businessTime: '10:00-18:00' }),
    typed: () => type('请输入微信号', 'qingyu'),
    held: teaHouse,
    both: expect.objectContaining({ isBusiness: 0, businessTime: '10:00-18:00', weChat: 'qingyu' }),
  },
  'the introduction of a store': {
    route: '/business/shop/brief/index',
    shows: '详情',
    meanwhile: (platform) => void (teaHouse(platform).editorContent = '<p>新茶</p>'),
    typed: () => type('请填写公司简介', '一间茶馆'),
    held: teaHouse,
    both: expect.objectContaining({ editorContent: '<p>新茶</p>', briefIntroduction: '一间茶馆' }),
  },
  'how a store delivers': {
    route: '/business/shop/ship/index',
    store: MALL,
    shows: '退货信息',
    // The page's data lies in two tables: the colleague changes the return address while the user
    // changes the store's distance, so held reads one value from each.
    meanwhile: ({ rows }) => void (rows(returnAddresses)[0]!.address = '新仓库'),
    typed: () => type('请输入限制发货距离', '30'),
    held: ({ rows }) => [
      rows(stores).find(({ id }) => id === MALL)?.distance,
      rows(returnAddresses)[0]!.address,
    ],
    both: ['30', '新仓库'],
  },
  'pictures of a store': {
    route: '/business/shop/photo/index',
    shows: '宣传视频',
    meanwhile: (platform) => void teaHouse(platform).album!.diagram!.push(PICTURE),
    typed: () => tap('删除视频'),
    held: (platform) => [
      teaHouse(platform).album!.diagram!.includes(PICTURE),
      teaHouse(platform).album!.promotionalVideo,
    ],
    both: [true, undefined],
  },
  'ways of being paid': {
    route: '/auth/paymentSet/index',
    store: MALL,
    shows: '支付宝扫码支付',
    // The value is JSON text, compared by its keys. The colleague leaves wx_scan, alipay and
    // alipay_qr; the user's tap takes out alipay_qr, so the first two must remain.
    meanwhile: ({ rows }) =>
      void (rows(huifuApplications)[0]!.merchantResident.addValueList =
        '{"wx_scan":"","alipay":"","alipay_qr":""}'),
    typed: () => tap('支付宝扫码支付'),
    save: '提交',
    held: ({ rows }) =>
      Object.keys(JSON.parse(rows(huifuApplications)[0]!.merchantResident.addValueList!)),
    both: ['wx_scan', 'alipay'],
  },
  'an account at a payment service': {
    route: '/auth/settleForm/index?settlementId=8003',
    user: MANAGER,
    store: FACTORY,
    shows: '商户简称',
    meanwhile({ rows }) {
      const filed = rows(payChannels).find(({ settlementId }) => settlementId === 8003)!
      // params is JSON kept as a string, so the change is a text replacement. Were the old address
      // not in it, nothing would change and the comparison would fail.
      filed.params = filed.params.replace('文三路 90 号', '文三路 91 号')
    },
    async typed() {
      await type('请填写商户简称', '禾木')
      await tap('下一步')
      await tap('下一步')
    },
    save: '确定修改并提交审核',
    held: ({ rows }) =>
      JSON.parse(rows(payChannels).find(({ settlementId }) => settlementId === 8003)!.params),
    both: expect.objectContaining({
      name: '禾木',
      settlement: expect.objectContaining({ address: '文三路 91 号 6 幢' }),
    }),
  },
  'who somebody is': {
    route: '/auth/personal/index',
    shows: '证件号码',
    meanwhile: ({ rows }) => void (rows(certifications)[3]!.user!.name = '周明'),
    async typed() {
      await type(/证件号码|身份证/, '330106196503220046')
      await tap('同意并认可认证协议')
    },
    save: '提交认证',
    confirms: true,
    held: ({ rows }) => rows(certifications)[3]!.user,
    both: expect.objectContaining({ name: '周明', idNumber: '330106196503220046' }),
  },
  'an application to join': {
    route: '/merchant/occupation/form/index?isEdit=true',
    user: 1003,
    shows: '礼品文创',
    meanwhile: ({ rows }) => void (rows(occupations)[1]!.name = '苏晴'),
    async typed() {
      await type('请输入联系电话', '13900000009')
      topPage()!.setData({ isAgree: true })
    },
    save: '提交申请',
    held: ({ rows }) => rows(occupations)[1],
    both: expect.objectContaining({ name: '苏晴', phone: '13900000009' }),
  },
} satisfies Record<string, Form>
// satisfies checks the entries against Form but keeps their own keys and types, so the tests below
// can name an entry and use its save as a plain string.
keepsBoth(forms)

test('a save whose answer was lost is its user’s: he is asked nothing about it, and can take it back', async () => {
  const form = forms['what a store says of itself']
  const platform = await openForm(form)
  const { phone } = teaHouse(platform)
  // The last number is the one the store began with: taking a change back must go as quietly as
  // making it. It is read beforehand because the row changes in the loop.
  for (const next of ['13900000001', '13900000002', phone!]) {
    fault(platform, { path: '/manage/v3/morvane/merchant', kind: 'lost', times: 1 })
    await type('请输入联系电话', next)
    toasts.length = 0
    await tap('保存')
    await vi.waitFor(() => expect(toasts).toEqual([expect.stringMatching(/网络|失败/)]))
    // The row holds the new number although the user was told of a failure: the write went through
    // and just its answer was lost. No dialog may ask him about his own change.
    expect([dialog(), teaHouse(platform).phone]).toEqual([undefined, next])
  }
})

test('a record that can’t be read after a reload is none the less there, and is not written over', async () => {
  const form = forms['an application to join']
  const platform = await openForm(form)
  await form.typed()
  // Set before the reload, so that the reloaded page meets the 403; it is used up after one
  // request.
  fault(platform, {
    path: '/api/v3/morvane/merchant/occupation',
    kind: 'fail',
    status: 403,
    times: 1,
  })
  await loadAnew()
  // Counted before the save, so that a second application instead of a change to the present one
  // would show.
  const { length } = platform.rows(occupations)
  form.meanwhile(platform)
  topPage()!.setData({ isAgree: true })
  await tap(form.save)
  await vi.waitFor(() => expect(form.held(platform)).toEqual(form.both))
  expect(platform.rows(occupations)).toHaveLength(length)
})

test('pictures of two people that are too many together are not cut off', async () => {
  const platform = await openForm(forms['pictures of a store'])
  const { diagram } = teaHouse(platform).album!
  topPage()!.setData({ diagram: [...diagram!, `${PICTURE}?1`] })
  diagram!.push(PICTURE)
  await tap('保存')
  // With a limit of 5 this needs four pictures to begin with: 4 + 1 + 1 = 6 is refused without
  // losing the colleague's, and after one removal 3 + 1 + 1 = 5 is saved.
  expect([toast(), diagram!.includes(PICTURE)]).toEqual(['品牌形象图最多上传5张', true])
  await tap('删除第1张图片')
  await tap('保存')
  expect(toast()).toBe('保存成功')
  // The user's picture comes before the colleague's. slice(1, -1) leaves out the removed first
  // picture and the colleague's, which was pushed last.
  expect(teaHouse(platform).album!.diagram).toEqual([
    ...diagram!.slice(1, -1),
    `${PICTURE}?1`,
    PICTURE,
  ])
})

test('what a colleague has applied for meanwhile is not applied for anew', async () => {
  const platform = await openForm({
    ...forms['ways of being paid'],
    route: '/auth/applyPay/index?settlementId=8002',
    shows: '结算委托书',
  })
  const application = {
    id: 1,
    settleId: 8002,
    mobile: '13900000001',
    splitLowestRatio: 70,
    state: 0,
  }
  platform.rows(splitApplications).push(application)
  await type(/手机号/, '13900000002')
  await tap('提交')
  // The user is told that the application is in, yet the colleague's row stays the sole one: the
  // number ending in 2 starts no second application.
  expect([toast(), platform.rows(splitApplications)]).toEqual(['分账申请已提交', [application]])
})
