/*
 * Each test opens a form, changes the same record directly in the platform's tables as a colleague
 * would, and then saves what was typed. The expected outcome is a merge: fields the user did not
 * touch keep the colleague's value, and the user's own edits are stored. The table of forms feeds
 * one shared test for the cases without conflict; the tests after it reuse single entries for
 * conflicts, deletions, limits and lost answers. The order is fixed throughout: the page must have
 * loaded the old record before the tables are changed.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { addresses } from '@server/tables/account/addresses'
import { products } from '@server/tables/product/products'
import { windows } from '@server/tables/product/windows'
import { returnAddresses } from '@server/tables/store/returnAddresses'
import { stores } from '@server/tables/store/stores'
import { staff } from '@server/tables/member/staff'
import { team } from '@server/tables/member/team'
import { memberNotes } from '@server/tables/member/members'
import { contractOfRequest } from '@server/steps/packaging/contract'
import { fileExchanges, packagingRequests } from '@server/tables/packaging/requests'
import { contracts } from '@server/tables/store/contracts'
import type { Quotation } from '@/records/packaging'
import { people } from '@server/people'
import { relatives } from '@server/tables/account/relatives'
import { cards } from '@server/tables/material/cards'
import { huifuApplications } from '@server/tables/store/huifu'
import { companies } from '@server/tables/account/companies'
import { participants } from '@server/tables/course/contests'
import { certifications } from '@server/tables/store/certifications'
import { occupations } from '@server/tables/store/occupations'
import { payChannels, splitApplications } from '@server/tables/store/payChannels'
import { teams } from '@server/tables/community/teams'
import { topPage } from '@/kit/pages'
import { setStorage } from '@/utils/request'
import {
  answer,
  connect,
  cutOff,
  dialog,
  fault,
  openApp,
  screen,
  sees,
  tap,
  toast,
  toasts,
  type,
} from './support/app'

const KEEPER = 1002
const MANAGER = 1005
/** Stores that he keeps with colleagues. */
const MALL = 11
const TEA_HOUSE = 12
const FACTORY = 13
const PICTURE = 'https://a.test/new.png'

/**
 * Finds the live row on each call, so changes made through it reach the server's table and later
 * calls see what a save has written.
 */
const tea = ({ rows }: Platform) => rows(products).find(({ id }) => id === 2001)!
/**
 * A row without a pid is a top-level category; subcategories carry the id of their parent there
 * and are passed over.
 */
const shelf = ({ rows }: Platform) =>
  rows(windows).find(({ merchantId, pid }) => merchantId === TEA_HOUSE && !pid)!
const shelves = ({ rows }: Platform, pid: number) => rows(windows).filter((row) => row.pid === pid)

const teaHouse = ({ rows }: Platform) => rows(stores).find(({ id }) => id === TEA_HOUSE)!

const request = ({ rows }: Platform, id: number) =>
  rows(packagingRequests).find((each) => each.id === id)!
/**
 * The quotation is stored as JSON text, so each call parses a new object. Changing that object has
 * no effect until it is written back to content.
 */
const quotation = (platform: Platform) => JSON.parse(request(platform, 7202).content!) as Quotation

const file = (name: string) => ({ name: `${name}.pdf`, size: 1, path: name })

/**
 * One entry describes a form from opening to the expected record. What is left out takes a
 * default: the keeper as user, the tea house as store, 保存 as the button, and no question to
 * confirm.
 */
interface Form {
  /**
   * A function is used where the address needs an id from the tables, or where a row must be added
   * first. It runs after prepare and before the app opens.
   */
  route: string | ((platform: Platform) => string)
  user?: number
  store?: number
  /**
   * Alters the tables before the page reads them, unlike meanwhile, which runs once the page is
   * open.
   */
  prepare?: (platform: Platform) => void
  /** Stands on the page once its form is filled. */
  shows?: string
  /** What a colleague saves while the page lies open. */
  meanwhile: (platform: Platform) => void
  /** What is typed and chosen there. */
  typed: () => Promise<void>
  save?: string
  /** It asks once more, or says that it is done. */
  confirms?: boolean
  /** What the server holds in the end: both. */
  held: (platform: Platform) => unknown
  both: unknown
}

const forms: Record<string, Form> = {
  'a product': {
    route: '/businessProduct/addProduct/addProduct?id=2001',
    shows: '商品标题',
    // One change sits inside the list of skus and one at the top of the record, so the merge has
    // to reach into nested values and not just compare whole fields.
    meanwhile: (platform) => {
      tea(platform).skus[0]!.salePrice = '300.00'
      tea(platform).freightId = 2
    },
    typed: () => type('请输入商品标题', '明前狮峰'),
    held: (platform) => [
      tea(platform).title,
      tea(platform).skus[0]!.salePrice,
      tea(platform).freightId,
    ],
    both: ['明前狮峰', '300.00', 2],
  },
  'prices and stocks': {
    route: '/businessProduct/specificationSetting/specificationSetting?isEdit=true&id=2001',
    shows: '详细规格',
    // Price and stock belong to the same sku. Saving that sku as a whole would bring the old price
    // back along with the new stock of 7.
    meanwhile: (platform) => void (tea(platform).skus[0]!.salePrice = '300.00'),
    typed: () => type(/的库存$/, '7'),
    save: '完成',
    held: (platform) => [tea(platform).skus[0]!.stock, tea(platform).skus[0]!.salePrice],
    both: [7, '300.00'],
  },
  subcategories: {
    route: (platform) => `/businessProduct/sortChildren/sortChildren?id=${shelf(platform).id}`,
    shows: '添加子分类',
    // The new row is unknown to the open page. A save that treated the page's list as complete
    // would drop it.
    meanwhile: (platform) => {
      const { id, merchantId } = shelf(platform)
      platform.rows(windows).push({ id: 99, pid: id, merchantId, name: '秋茶' })
    },
    typed: () => type('请输入', '春茶'),
    held: (platform) => shelves(platform, shelf(platform).id).map(({ name }) => name),
    both: expect.arrayContaining(['春茶', '秋茶']),
  },
  'a category of a store': {
    // The page gets the category's name through its address, so it starts from the name as it was
    // when the route was built.
    route: (platform) => {
      const { id, name } = shelf(platform)
      return `/businessProduct/editSort/editSort?groupId=${id}&title=${name}`
    },
    shows: '分类名称',
    // void discards the result of the assignment, because meanwhile is declared to return nothing.
    meanwhile: (platform) =>
      void Object.assign(shelf(platform), { icon: 'https://a/b.png', isTop: 1 }),
    typed: () => type('请输入分类名称', '好茶'),
    held: shelf,
    both: expect.objectContaining({ name: '好茶', icon: 'https://a/b.png', isTop: 1 }),
  },
  'an address': {
    route: '/mine/editAddress/editAddress?id=502',
    user: 1001,
    shows: '详细信息',
    // Index 1 has to be the row with id 502 from the route; moving rows in the addresses table
    // would break this entry.
    meanwhile: ({ rows }) => void (rows(addresses)[1]!.house = '新家 1 号'),
    typed: () => type('请填写手机号', '13900000000'),
    save: '确定',
    held: ({ rows }) => rows(addresses)[1],
    both: expect.objectContaining({ house: '新家 1 号', phone: '13900000000' }),
  },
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
    meanwhile: ({ rows }) => void (rows(returnAddresses)[0]!.address = '新仓库'),
    typed: () => type('请输入限制发货距离', '30'),
    // The two values live in different tables, stores and returnAddresses, though one page shows
    // both and one button saves them.
    held: ({ rows }) => [
      rows(stores).find(({ id }) => id === MALL)?.distance,
      rows(returnAddresses)[0]!.address,
    ],
    both: ['30', '新仓库'],
  },
  'a colleague with his roles': {
    route: '/team/add/add?memberId=302',
    user: MANAGER,
    shows: '角色配置',
    // Roles are kept in the team row and the name in the staff row. Saving the name must not send
    // the roles the page loaded earlier.
    meanwhile: ({ rows }) => void (rows(team)[1]!.roleIds = [722]),
    typed: () => type('请输入姓名', '陈立新'),
    held: ({ rows }) => [
      rows(team)[1]!.roleIds,
      rows(staff).find(({ id }) => id === 1004)!.realName,
    ],
    both: [[722], '陈立新'],
  },
  'what staff know of a customer': {
    route: '/member/editInfo/editInfo?id=1001',
    user: MANAGER,
    shows: '已选3个标签',
    // The page shows three labels when it opens and the colleague leaves one. Typing a landline
    // number must not put the other two back.
    meanwhile: ({ rows }) =>
      void Object.assign(rows(memberNotes)[0]!, { remarks: '爱喝红茶', characterList: [6602] }),
    typed: () => type('输入座机号', '0571-88000000'),
    confirms: true,
    held: ({ rows }) => rows(memberNotes)[0],
    both: expect.objectContaining({
      remarks: '爱喝红茶',
      characterList: [6602],
      landline: '0571-88000000',
    }),
  },
  'labels of a customer': {
    route: '/member/label/label?edit=true&userId=1001',
    user: MANAGER,
    shows: '已选标签',
    // Labels merge one by one: the colleague leaves 6602, 6631 and 6603, the tap adds 6622, and
    // all four must be there. They are sorted before the comparison, since their order does not
    // matter.
    meanwhile: ({ rows }) => void (rows(memberNotes)[0]!.characterList = [6602, 6631, 6603]),
    typed: () => tap('待跟进'),
    held: ({ rows }) => rows(memberNotes)[0]!.characterList?.toSorted(),
    both: [6602, 6603, 6622, 6631],
  },
  'a quotation': {
    route: '/order/priceSheet/index?id=7202',
    user: MANAGER,
    store: FACTORY,
    shows: '交付方式',
    // The parsed copy is changed in two places and then written back as text; without the last
    // line the colleague's change would be lost.
    meanwhile(platform) {
      const changed = quotation(platform)
      changed.forms.at(-1)!.deliver!.deliveryDate = '2099-01-01'
      changed.forms[0]!.columnVos[0]!.amount = 1234
      request(platform, 7202).content = JSON.stringify(changed)
    },
    // The typed total is stored as 700.00. It must stand beside the colleague's amount of 1234 in
    // the first row, so neither value is recalculated from the other.
    async typed() {
      await tap('修改总价')
      await type('总价', '700')
    },
    save: '确认生成报价单',
    confirms: true,
    held(platform) {
      const { amount, forms } = quotation(platform)
      return [amount, forms[0]!.columnVos[0]!.amount, forms.at(-1)!.deliver!.deliveryDate]
    },
    both: ['700.00', 1234, '2099-01-01'],
  },
  'terms of a contract': {
    // Asking for the contract while the route is built makes sure there is one to open. The steps
    // below take the last row of the contracts table, so this contract has to be that row.
    route: (platform) =>
      `/order/packageContractEdit/index?code=${contractOfRequest(platform, request(platform, 7203)).code}`,
    user: MANAGER,
    store: FACTORY,
    shows: '签订日期',
    // The terms are replaced by an object with freight alone, and the saved terms must hold that
    // together with the typed date.
    meanwhile: ({ rows }) => void (rows(contracts).at(-1)!.terms = { freight: '需方承担' }),
    typed: () => type('签订日期', '2099-12-01'),
    confirms: true,
    held: ({ rows }) => rows(contracts).at(-1)!.terms,
    both: expect.objectContaining({ freight: '需方承担', date: '2099-12-01' }),
  },
  'files on their way': {
    // The exchange is added here because the page looks for f1 as soon as it opens.
    route({ rows }) {
      rows(fileExchanges).push({ fileId: 'f1', fileList: [file('甲')] })
      return '/other/fileUpload/index?uploadFileId=f1'
    },
    shows: '上传',
    meanwhile: ({ rows }) => void (rows(fileExchanges)[0]!.fileList = [file('甲'), file('乙')]),
    // Nothing is typed: the button that deletes 甲.pdf is itself the save. The page knows of one
    // file, the server has two by then, and 乙.pdf must survive.
    typed: async () => {},
    save: '删除甲.pdf',
    held: ({ rows }) => rows(fileExchanges)[0]!.fileList,
    both: [file('乙')],
  },
  'what somebody says of himself': {
    route: '/mine/userinfo/userinfo',
    user: 1001,
    shows: '昵称',
    meanwhile: ({ rows }) => void (rows(people)[0]!.nickName = '小满'),
    typed: () => type('请输入详细地址', '中山路 1 号'),
    save: '确定',
    held: ({ rows }) => rows(people)[0],
    both: expect.objectContaining({ nickName: '小满', address: '中山路 1 号' }),
  },
  'a relative': {
    route: '/mine/addFamily/addFamily?id=2802',
    user: 1001,
    shows: '成员关系',
    meanwhile: ({ rows }) => void (rows(relatives)[1]!.name = '王兰'),
    typed: () => type('用于接收短信，请仔细填写', '13900000009'),
    save: '确定',
    held: ({ rows }) => rows(relatives)[1],
    both: expect.objectContaining({ name: '王兰', tel: '13900000009' }),
  },
  'who takes a medicine': {
    route: '/prescription/drugUsers/index?id=2802',
    user: 1001,
    shows: '关系标签',
    // The identity number and the birthday change together, since the digits 19650322 in the
    // number are that date. A save that restored only one of them would leave the two in
    // contradiction.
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
  'ways of being paid': {
    route: '/auth/paymentSet/index',
    store: MALL,
    shows: '支付宝扫码支付',
    // The ways of being paid are the keys of an object stored as text. The colleague leaves three,
    // the tap switches off alipay_qr, and the other two remain in their order.
    meanwhile: ({ rows }) =>
      void (rows(huifuApplications)[0]!.merchantResident.addValueList =
        '{"wx_scan":"","alipay":"","alipay_qr":""}'),
    typed: () => tap('支付宝扫码支付'),
    save: '提交',
    held: ({ rows }) =>
      Object.keys(JSON.parse(rows(huifuApplications)[0]!.merchantResident.addValueList!)),
    both: ['wx_scan', 'alipay'],
  },
  'a business card': {
    route: '/card/create/create?isEdit=1',
    user: 1004,
    shows: '服务寄语',
    meanwhile: ({ rows }) => void Object.assign(rows(cards)[0]!, { job: '经理', companyLogo: '' }),
    typed: () => type('请填写微信号', 'chenli'),
    held: ({ rows }) => rows(cards)[0],
    both: expect.objectContaining({ job: '经理', wechat: 'chenli' }),
  },
  'a team of neighbours': {
    route: '/office/createTeam/index?id=8804',
    user: 1001,
    shows: '团队简介',
    meanwhile: ({ rows }) => void (rows(teams)[3]!.description = '江边见'),
    typed: () => type(/请输入团队名称/, '滨江夜跑队'),
    save: '保存修改',
    confirms: true,
    held: ({ rows }) => rows(teams)[3],
    both: expect.objectContaining({ description: '江边见', title: '滨江夜跑队' }),
  },
  'who stands behind a company': {
    route: '/mine/company/company',
    user: 1003,
    // This has to happen before the page opens, so that the form loads with a licence already in
    // it and only the name is left to type.
    prepare: ({ rows }) => void Object.assign(rows(companies)[0]!, { status: 3, license: PICTURE }),
    shows: '企业负责人',
    meanwhile: ({ rows }) => void (rows(companies)[0]!.address = '天目山路 20 号'),
    typed: () => type('请输入企业负责人真实姓名', '苏晴'),
    save: '提交认证',
    confirms: true,
    held: ({ rows }) => rows(companies)[0],
    both: expect.objectContaining({ address: '天目山路 20 号', nickName: '苏晴' }),
  },
  'how a company introduces itself': {
    route: '/auth/companySuccess/success',
    user: MANAGER,
    shows: 'Morvane云平台',
    meanwhile: ({ rows }) => void (rows(companies)[2]!.title = 'Morvane'),
    // The field for the introduction has to be opened by its button before anything can be typed
    // into it.
    async typed() {
      await tap('修改公司简介')
      await type(/简介/, '做茶，也做盒子')
    },
    held: ({ rows }) => rows(companies)[2],
    both: expect.objectContaining({ title: 'Morvane', brief: '做茶，也做盒子' }),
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
      // The agreement is set in the page's data directly instead of by a tap.
      topPage()!.setData({ isAgree: true })
    },
    save: '提交申请',
    held: ({ rows }) => rows(occupations)[1],
    both: expect.objectContaining({ name: '苏晴', phone: '13900000009' }),
  },
  'somebody who takes part': {
    // The answers of a participant are kept as JSON text in params. The row is added here, before
    // the page opens, with the id that the address names.
    route: ({ rows }) => {
      const params = [
        { title: '姓名', code: 'name', required: 1, value: '林小满' },
        { title: '手机号', code: 'phone', required: 1, value: '13800000001' },
      ]
      rows(participants).push({
        id: 1,
        uid: 1001,
        realName: '林小满',
        mobile: '',
        idNumber: '',
        params: JSON.stringify(params),
      })
      return '/match/form/index?matchId=8101&id=1'
    },
    user: 1001,
    shows: '手机号',
    meanwhile(platform) {
      const person = platform.rows(participants).find(({ id }) => id === 1)!
      // The number is replaced inside the text without parsing it. After the save, mobile must be
      // 13900000001, which shows that it is taken from the merged answers and not from those the
      // page had loaded.
      person.params = person.params!.replace('13800000001', '13900000001')
    },
    typed: () => type(/姓名/, '林小禾'),
    held: ({ rows }) => rows(participants).find(({ id }) => id === 1),
    both: expect.objectContaining({ realName: '林小禾', mobile: '13900000001' }),
  },
  'an account at a payment service': {
    route: '/auth/settleForm/index?settlementId=8003',
    user: MANAGER,
    store: FACTORY,
    shows: '商户简称',
    meanwhile({ rows }) {
      const filed = rows(payChannels).find(({ settlementId }) => settlementId === 8003)!
      // Only part of the address is replaced, so the expected value still ends with the 6 幢 it had
      // before.
      filed.params = filed.params.replace('文三路 90 号', '文三路 91 号')
    },
    async typed() {
      await type('请填写商户简称', '禾木')
      // The button that saves is reached after two further steps of the form.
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
  'pictures of a store': {
    route: '/business/shop/photo/index',
    shows: '宣传视频',
    // The picture is added to the album the server holds, while the page deletes the video of the
    // same album. Writing the album back as a whole would lose the picture.
    meanwhile: (platform) => void teaHouse(platform).album!.diagram!.push(PICTURE),
    typed: () => tap('删除视频'),
    held: (platform) => [
      teaHouse(platform).album!.diagram!.includes(PICTURE),
      teaHouse(platform).album!.promotionalVideo,
    ],
    both: [true, undefined],
  },
}

/**
 * Each call builds its own platform, so entries can not influence one another. Tables and stored
 * shop are set before the app opens, because the page reads them while loading. Waiting for the
 * expected text afterwards is essential: a colleague's change made too early would simply be
 * loaded with the record, and the test would prove nothing.
 */
const open = async ({ route, user = KEEPER, store = TEA_HOUSE, prepare, shows }: Form) => {
  const platform = createPlatform()
  prepare?.(platform)
  setStorage('inMerchantId', store)
  await openApp({ route: typeof route === 'string' ? route : route(platform), user, platform })
  if (shows) await sees(shows)
  return platform
}

test.each(Object.entries(forms))(
  '%s: what a colleague has changed meanwhile stays, as does what was typed',
  async (_, form) => {
    const { meanwhile, typed, save = '保存', confirms, held, both } = form
    const platform = await open(form)
    meanwhile(platform)
    await typed()
    await tap(save)
    if (confirms) await answer('confirm')
    // The record and the dialog are compared together: since the two people changed different
    // fields, no question about a conflict may be left open.
    expect([held(platform), dialog()]).toEqual([both, undefined])
  },
)

test('where both have changed a field its user decides, once', async () => {
  const form = forms['prices and stocks']!
  // Each answer gets a fresh platform. Confirming stores the user's 280 as 280.00, cancelling
  // keeps the colleague's 300.00, and either way the save goes through without a second question.
  for (const [button, price] of [
    ['confirm', '280.00'],
    ['cancel', '300.00'],
  ] as const) {
    const platform = await open(form)
    form.meanwhile(platform)
    await type(/的销售价$/, '280')
    await tap('完成')
    expect(dialog()).toMatchObject({
      title: '50g|单罐 销售价',
      content: '期间已变为“300.00”，您填写的是“280”',
    })
    await answer(button)
    expect([toast(), tea(platform).skus[0]!.salePrice]).toEqual(['修改成功', price])
  }
})

test('who has changed a specification that was deleted meanwhile is told', async () => {
  const platform = await open(forms['prices and stocks']!)
  // Both specifications are remembered before the first is removed, because the checks below need
  // the id and price of each.
  const [gone, next] = tea(platform).skus
  tea(platform).skus.shift()
  await type(/的销售价$/, '280')
  await tap('完成')
  const told = { title: '50g|单罐', content: '期间已被删除，您对它的修改不会保存' }
  expect(dialog()).toMatchObject(told)
  await answer('confirm')
  // No toast means that nothing was reported as saved; the deleted specification has also left the
  // page.
  expect([toasts, screen().queryByText('50g|单罐')]).toEqual([[], null])

  // The deleted specification returns on the server, but the page no longer shows it. The price
  // field found first is now that of the next one, so 290 belongs there, and the returned one must
  // be neither changed nor removed.
  tea(platform).skus.push(gone!)
  await type(/的销售价$/, '290')
  await tap('完成')
  const prices = tea(platform).skus.map(({ skuId, salePrice }) => [skuId, salePrice])
  expect(prices).toContainEqual([next!.skuId, '290.00'])
  expect(prices).toContainEqual([gone!.skuId, gone!.salePrice])
})

test('a save whose answer was lost is its user’s: he is asked nothing about it, and can take it back', async () => {
  const form = forms['what a store says of itself']!
  const platform = await open(form)
  const { phone } = teaHouse(platform)
  // The last value is the number the page loaded at the start. Compared with that alone it would
  // look unchanged and the save would leave 13900000002 in place, so the page also has to remember
  // what it sent itself.
  for (const next of ['13900000001', '13900000002', phone!]) {
    // The save reaches the server and only its answer is lost, which is why the new number is
    // found there although the user sees a failure.
    fault(platform, { path: '/manage/v3/morvane/merchant', kind: 'lost', times: 1 })
    await type('请输入联系电话', next)
    // Cleared in every round, so the error awaited below belongs to this save and not to the one
    // before.
    toasts.length = 0
    await tap('保存')
    await vi.waitFor(() => expect(toasts).toEqual([expect.stringMatching(/网络|失败/)]))
    expect([dialog(), teaHouse(platform).phone]).toEqual([undefined, next])
  }
})

test('what was deleted meanwhile is not saved', async () => {
  const platform = await open(forms['a product']!)
  // The row stays in the table and is only marked as deleted, so the test can still check that its
  // title was not overwritten.
  Object.assign(tea(platform), { deletedFrom: 1, state: 2 })
  await type('请输入商品标题', '明前狮峰')
  await tap('保存')
  expect([toast(), tea(platform).title]).toEqual([
    '商品已被删除',
    expect.not.stringContaining('狮峰'),
  ])
})

test('pictures of two people that are too many together are not cut off', async () => {
  const platform = await open(forms['pictures of a store']!)
  const { diagram } = teaHouse(platform).album!
  // The page gets a copy with one picture more, and the next line adds another to the server's own
  // list. With at most five allowed, the user's list alone still fits, but the merged one has six
  // and must be refused instead of shortened.
  topPage()!.setData({ diagram: [...diagram!, `${PICTURE}?1`] })
  diagram!.push(PICTURE)
  await tap('保存')
  expect([toast(), diagram!.includes(PICTURE)]).toEqual(['品牌形象图最多上传5张', true])
  await tap('删除第1张图片')
  await tap('保存')
  expect(toast()).toBe('保存成功')
  // The remembered list still has the deleted picture first and the colleague's last; slice(1, -1)
  // takes both off. The user's new picture is expected ahead of the colleague's.
  expect(teaHouse(platform).album!.diagram).toEqual([
    ...diagram!.slice(1, -1),
    `${PICTURE}?1`,
    PICTURE,
  ])
})

test('what a colleague has applied for meanwhile is not applied for anew', async () => {
  // The entry supplies the shop, while its route and awaited text are replaced to open another
  // page.
  const platform = await open({
    ...forms['ways of being paid']!,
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
  // Added after the page has loaded, so the page can learn of it only when it submits. The table
  // must still hold this one application with its own number, not the 13900000002 typed
  // afterwards.
  platform.rows(splitApplications).push(application)
  await type(/手机号/, '13900000002')
  await tap('提交')
  expect([toast(), platform.rows(splitApplications)]).toEqual(['分账申请已提交', [application]])
})

test('without an answer about the record nothing is sent, and its user reads so', async () => {
  const platform = await open(forms['a product']!)
  // The page has loaded by now, so this cuts off the second reading of the record that comes
  // before a save. Without it the page can not tell what a colleague changed and must send
  // nothing.
  cutOff('/manage/v3/product/detail')
  await type('请输入商品标题', '明前狮峰')
  await tap('保存')
  expect(toast()).toMatch(/网络|失败/)
  connect(platform)
  expect(tea(platform).title).not.toBe('明前狮峰')
  // The typed title is still in the form, so saving again is enough once the connection is back.
  await tap('保存')
  expect([toast(), tea(platform).title]).toEqual(['修改成功', '明前狮峰'])
})

test('a subcategory whose answer was lost is there once', async () => {
  const form = forms['subcategories']!
  const platform = await open(form)
  // Kept before the spy takes its place; calling platform.fetch inside the mock would call the
  // mock again without end.
  const serve = platform.fetch
  const sent = '/manage/v3/merchant/product/category/child'
  vi.spyOn(platform, 'fetch').mockImplementation(async (request) => {
    const reply = await serve(request)
    // The server has handled the request by this point, so the subcategory exists even when the
    // error follows. The toast of the first failure serves as the switch that lets the second
    // answer through.
    if (new URL(request.url).pathname !== sent || toast()) return reply
    throw new TypeError('offline')
  })
  await tap('+添加子分类')
  // All the fields share one placeholder, and the one just added is the last.
  const added = screen().getAllByPlaceholderText<HTMLInputElement>('请输入').at(-1)!
  added.value = '春茶'
  added.dispatchEvent(new Event('input', { bubbles: true }))
  await tap('保存')
  expect(toast()).toMatch(/网络|失败/)
  await tap('保存')
  const names = shelves(platform, shelf(platform).id).map(({ name }) => name)
  // The second save must recognise the row that the first one created; sending it as new again
  // would give two of the same name.
  expect([toast(), names.filter((name) => name === '春茶')]).toEqual(['保存成功', ['春茶']])
})
