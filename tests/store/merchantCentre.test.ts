/*
 * Checks the figures, receipts and profile that a store's keeper sees. The first tests work on the
 * calculations alone; the page tests open the app as a user, act on visible texts and compare the
 * screen with the platform's rows, or the rows with what was typed. What must hold before a page
 * loads, such as a fault or a signed contract, is set on the platform first, and the app is then
 * opened with it. The store comes from the address or from inMerchantId in storage.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { tokens } from '@server/people'
import type { Platform } from '@server/platform'
import { orders } from '@server/tables/order/orders'
import { stateOf } from '@server/tables/order/orderState'
import { accountOf, balanceOfStore, totalsOf } from '@server/steps/store/account'
import { contracts } from '@server/tables/store/contracts'
import { figuresOf, receiptsOf } from '@server/steps/store/receipts'
import { returnAddresses } from '@server/tables/store/returnAddresses'
import { stores } from '@server/tables/store/stores'
import { navigateBack } from '@/kit/pages'
import { periodFields } from '@/composables/store/period'
import type { StoreProfile } from '@/records/storeProfile'
import { pointName } from '@/rules/store/chart'
import { receiptQuery } from '@/rules/store/receipt'
import { yuan } from '@/rules/money'
import { getRequest, postRequest, setStorage } from '@/utils/request'
import { ask } from '../server/client'
import {
  answer,
  beAtNoonInJune,
  dialog,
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
} from '../support/app'
import { play } from '../support/backstage'
import { chooses, picture } from '../support/files'

const TEA = 12
const KEEPER = 1002
const teaHouse = (platform: Platform) => platform.rows(stores).find(({ id }) => id === TEA)!

test('periods, points and receipts in words', () => {
  // The shape of the text decides: a time gives its hour, a year and month the month, a full date
  // the month and day.
  expect(['08:00', '2024-03', '2024-03-15'].map(pointName)).toEqual(['08点', '03月', '03-15'])
  // A timeType of 5 wins over the second argument 8. Without one the second argument comes out as
  // dateType, and startTime and endTime are passed on as start and end.
  expect(periodFields({ period: { timeType: 5 } }, 8)).toEqual({ dateType: 5 })
  const [start, end] = ['2024-03-05', '2024-03-06']
  const period = { startTime: start, endTime: end }
  expect(periodFields({ period }, 0)).toEqual({ dateType: 0, start, end })
  // A balance payment of 0 is left out, and orderType 16 turns into a title in words.
  expect(receiptQuery({ id: 1, orderType: 16, payMoney: '8.00', balancePayMoney: 0 })).toEqual({
    id: 1,
    title: '余额划扣',
    payMoney: '8.00',
  })
})

test('every cent of a store is counted once, and is its own a day after the deal was done', () => {
  const platform = createPlatform()
  for (const id of [11, TEA, 15]) {
    const totals = totalsOf(accountOf(platform, id))
    // The same money is added up in two ways: the account by pending, refunded and settled, the
    // receipts by how they were paid. toBe allows no rounding, so a cent lost or counted twice
    // fails.
    expect(totals.pending + totals.refunded + totals.settled).toBe(totals.money)
    const figures = figuresOf(receiptsOf(platform, [id]), () => true)
    const { actualCollection, balancePayMoney, balanceDeduction } = figures
    expect(actualCollection + balancePayMoney + balanceDeduction).toBe(figures.turnover)
    expect(figures.turnover).toBe(totals.money)
    expect(balanceOfStore(platform, id).pending).toBe(totals.pending)
  }
  const order = platform
    .rows(orders)
    .find((each) => each.merchantId === TEA && stateOf(each, platform) === 3)!
  const state = () => accountOf(platform, TEA).find(({ id }) => id === order.id)!.state
  expect(state()).toBe(1)
  // Parts at 4 and an end of today still give state 1; with the end three days back it becomes 2.
  // state works the account out anew at each call, so it sees these changes to the row.
  for (const part of order.deliverList!) part.state = 4
  order.overTime = platform.daysAgo(0)
  expect(state()).toBe(1)
  order.overTime = platform.daysAgo(3)
  expect(state()).toBe(2)
})

describe('the merchant centre', () => {
  test('counts as on sale what stands so in the list of its products', async () => {
    const { platform, get } = ask(KEEPER)
    platform.rows(tokens)[0]!.business = true
    // Up to 100 products are asked for, because a count over a shorter page could fall behind the
    // centre's figure.
    const about = { merchantId: TEA, limit: 100 }
    const centre = await get<{ productNum: number }>('/manage/v3/morvane/merchant/center', about)
    const { list } = await get<{ list: { state: number }[] }>('/manage/v3/product/page', about)
    expect(centre.productNum).toBe(list.filter(({ state }) => state === 1).length)
  })

  test('reminds its manager of the contract until it is signed, and counts what is to be sent', async () => {
    const platform = createPlatform()
    const route = `/business/index/index?merchantId=${TEA}`
    await openApp({ route, user: KEEPER, platform })
    await sees('请尽快签订入驻合同')
    // White space is stripped first, so that figure and label stand side by side for the pattern.
    // If they are missing, exec gives null and the test stops here.
    const waiting = () => Number(/(\d+)待发货/.exec(seen().replace(/\s/g, ''))![1])
    const before = waiting()
    const contract = platform.rows(contracts).find(({ merchantId }) => merchantId === TEA)!
    contract.second = { by: '周启明', date: '2024-01-01' }
    play(platform, '订单51002', '发货')
    // The contract was signed and the order sent outside this page, so the app is opened again on
    // the same platform to show both.
    await openApp({ route, user: KEEPER, platform })
    await sees('店长 周启明')
    expect(seen()).not.toContain('请尽快签订入驻合同')
    expect(waiting()).toBe(before - 1)
    expect(seen()).toContain(yuan(balanceOfStore(platform, TEA).pending))
  })

  test('counts the rows of the lists that it opens, and what was done there since', async () => {
    await openApp({ route: '/business/index/index?merchantId=11', user: KEEPER })
    await sees('待自提')
    const figure = () => Number(/(\d+)待自提/.exec(seen().replace(/\s/g, ''))![1])
    const before = figure()
    await tap('待自提')
    await sees('提货出库')
    // The figure must equal the rows of the list it opens. One hand-over empties that list, so
    // before is 1 here and the figure ends at 0.
    expect(screen().getAllByText('提货出库')).toHaveLength(before)
    await tap('提货出库')
    await answer('confirm')
    await sees('暂无数据')
    // Going back, not opening anew: the page underneath has to bring its figure up to date by
    // itself.
    navigateBack()
    await settled()
    expect(figure()).toBe(before - 1)
  })

  test('a factory finds what it has to send among the orders made to order', async () => {
    await openApp({ route: '/business/index/index?merchantId=13', user: 1005 })
    await sees('待发货')
    await tap('待发货')
    await sees('发货出库')
    expect(route()).toBe('order/packageListManage/index')
  })

  test('a factory sees the merchants it has brought in, a chip maker what it lacks', async () => {
    await openApp({ route: '/business/index/index?merchantId=13', user: 1005 })
    await sees('我的商家')
    expect(seen()).toContain('芯片采购')
    await openApp({ route: '/business/index/index?merchantId=14', user: 1005 })
    await sees('芯片厂商')
    await expect.poll(() => dialog()?.content).toBe('当前商家没有进行商家认证，请联系管理员认证')
    expect(seen()).not.toContain('入驻合同')
  })

  test('a customer learns nothing of the receipts', async () => {
    await openApp({ route: '/finance/receiveList/receiveList', user: 1001 })
    await sees('您还没有商家身份')
    expect(seen()).not.toContain('订单收款')
  })
})

test('a period counts once it is confirmed, and for every finance page', async () => {
  beAtNoonInJune()
  setStorage('inMerchantId', TEA)
  const platform = await openApp({ route: '/finance/receiveList/receiveList', user: KEEPER })
  await sees('订单收款-来自')
  const asked = () => platform.calls.filter(({ path }) => path === '/api/recipe/order/page')
  await tap('本月')
  await tap('昨日')
  // Two choices but no confirmation yet, so there is still just one request. Once confirmed, the
  // later choice counts: 昨日 is sent as dateType '2'.
  expect(asked()).toHaveLength(1)
  await tap('确定')
  await expect.poll(() => asked().at(-1)!.data).toMatchObject({ dateType: '2', merchantId: '12' })
  // A different finance page: the period it shows was chosen on the first one.
  await openApp({ route: '/finance/statement/index', user: KEEPER, platform })
  await sees('昨日')
})

test('what was found among the settlements is there again after a reload', async () => {
  const route = `/business/settlementSearch/index?merchantId=${TEA}`
  await openApp({ route, user: KEEPER })
  await type('请输入关键词', '龙井')
  expect(seen()).not.toContain('订单编号')
  // requestSubmit raises the form's submit event, which form.submit() would skip. Typing by itself
  // must not have searched.
  screen().getByPlaceholderText<HTMLInputElement>('请输入关键词').form!.requestSubmit()
  await sees('订单编号')
  await loadAnew()
  await sees('订单编号')
})

describe('a store’s profile', () => {
  beforeEach(() => setStorage('inMerchantId', TEA))
  const saves = (platform: Platform) =>
    platform.calls.filter(({ method, path }) => method === 'POST' && path.includes('/merchant'))

  test('two taps save once, and touch only what the form shows', async () => {
    const platform = await openApp({ route: '/business/shop/info/index', user: KEEPER })
    // Cloned because the save changes the live row. lat and lng are set apart since they are
    // compared as numbers afterwards, while the fields in before must come back unchanged, save
    // for the title and label typed here.
    const { lat, lng, ...before } = structuredClone(teaHouse(platform))
    await type('请输入店铺名称', ' ')
    await tap('保存')
    expect(toast()).toBe('请填写商户名称')
    await type('请输入店铺名称', '青屿茶事·新店')
    await tap('标签', 0)
    // A full-width comma and two line breaks lie between the labels; together they must become a
    // single ',' with no empty label.
    await type('请输入标签,可换行添加多个', '手工茶，\n\n可试饮')
    await tap('确定')
    await tapTwice('保存')
    expect(toast()).toBe('保存成功')
    expect(saves(platform)).toHaveLength(1)
    expect(teaHouse(platform)).toMatchObject({
      ...before,
      title: '青屿茶事·新店',
      label: '手工茶,可试饮',
      lat: Number(lat),
      lng: Number(lng),
    })
    await openApp({ route: '/pages/user/user', user: KEEPER, platform })
    await sees('商家中心')
    await sees('青屿茶事·新店')
  })

  test('an address that names its area keeps naming it once', async () => {
    const platform = await openApp({ route: '/business/shop/info/index', user: KEEPER })
    const { address } = teaHouse(platform)
    const info = '/manage/v3/morvane/merchant'
    const reply = await getRequest<StoreProfile>(`${info}/info`, { merchantId: TEA })
    if (!reply.ok) throw new Error('no profile')
    const area = { areaDetail: '浙江省-杭州市-西湖区', district: '330106' }
    // The address is sent as stored, with the district in front, and as the bare street. All three
    // must end as the address that the row had at the start.
    for (const typed of [address, '西湖区文二西路 700 号', '文二西路 700 号']) {
      const sent = { ...reply.data, address: { ...area, address: typed } }
      expect((await postRequest(info, sent)).ok).toBe(true)
      expect(teaHouse(platform).address).toBe(address)
    }
  })

  test('an album is whole without a picture that its keeper took out; a removed film is gone', async () => {
    const platform = await openApp({ route: '/business/shop/photo/index', user: KEEPER })
    const { diagram, environment } = structuredClone(teaHouse(platform))
    await sees('宣传视频')
    fault(platform, { path: '/api/upload', kind: 'fail' })
    chooses(picture())
    await tap('添加品牌图')
    await sees('上传失败')
    await tap('删除视频')
    const places = await screen().findAllByRole('button', { name: /^删除第/ })
    // Indexes start at 0, so diagram.length is the button right behind those of the stored brand
    // pictures: the one of the failed upload.
    places[diagram!.length]!.click()
    await tap('保存')
    await expect.poll(toast).toBe('保存成功')
    expect(teaHouse(platform)).toMatchObject({ diagram, environment })
    expect(teaHouse(platform).album!.promotionalVideo).toBeUndefined()
  })

  test('nobody applies for another settlement account because his own could not be read', async () => {
    const platform = createPlatform()
    fault(platform, { path: '/manage/v3/pay/channel/list', kind: 'fail' })
    await openApp({ route: '/business/shop/manage/index', user: KEEPER, platform })
    await tap('结算账号')
    await expect.poll(toast).toContain('稍后再试')
    expect(route()).toBe('business/shop/manage/index')
    // Empties the platform's own list of faults, so the same tap now gets its answer and may lead
    // on.
    platform.faults.length = 0
    await tap('结算账号')
    await expect.poll(route).toBe('auth/detail/index')
  })

  test('the first delivery settings leave the store selling', async () => {
    const platform = await openApp({ route: '/business/shop/ship/index', user: KEEPER })
    await type('请输入限制发货距离', '30')
    await type('请填写收件人', '仓库')
    await type('请填写联系电话', '0571-80000012')
    await type('请填写退货详细地址', '文二西路 700 号')
    await tap('保存')
    expect(toast()).toBe('保存成功')
    // The distance stays the text '30' as typed, and the save must leave both isGoods and
    // isDistance at 1.
    expect(teaHouse(platform)).toMatchObject({ isGoods: 1, isDistance: 1, distance: '30' })
    expect(platform.rows(returnAddresses).at(-1)).toMatchObject({
      merchantId: TEA,
      contactPhone: '0571-80000012',
    })
  })
})
