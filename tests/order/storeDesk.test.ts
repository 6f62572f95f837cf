/*
 * Plays a store keeper at work: shipping, splitting parcels, handing goods over, deciding on
 * refunds and taking money by pay code. Tables of cases try the pure rules first; the other tests
 * open the app on a platform from createPlatform, act on the screen and then look into the
 * platform's rows. Those rows are live objects: a test sets its scene by writing to them, and
 * later reads from the same object what the server has made of it. Changes made after a page has
 * opened therefore stand for events that the page has not heard of yet.
 */
import { waitFor } from '@testing-library/dom'
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { people } from '@server/people'
import type { Platform } from '@server/platform'
import { payCodes } from '@server/tables/loyalty/payCodes'
import { cardUses } from '@server/tables/loyalty/serviceCards'
import { balanceOf } from '@server/tables/loyalty/wallet'
import { afterSales, refunded } from '@server/tables/order/afterSales'
import { orders } from '@server/tables/order/orders'
import { stateOf } from '@server/tables/order/orderState'
import type { AfterSale } from '@/records/afterSale'
import type { Order, Shipment } from '@/records/order'
import type { StoreFigures } from '@/records/storeOrder'
import { navigateBack } from '@/kit/pages'
import { refundHintText, storeRefundSteps } from '@/rules/order/storeAfterSale'
import { getShowOrderBtn, splitProblem, type ShippingRights } from '@/rules/order/storeOrder'
import { getRequest, postRequest, setStorage } from '@/utils/request'
import {
  answer,
  dialog,
  fault,
  openApp,
  route,
  scan,
  screen,
  seen,
  sees,
  settled,
  signIn,
  tap,
  toast,
  type,
} from '../support/app'
import { play } from '../support/backstage'
import { keys } from '../support/keyboard'

const KEEPER = 1002
/**
 * Hands out the row itself, not a copy, so writing to it changes what the server sees. An unknown
 * id gives undefined despite the exclamation mark, and the test then breaks at the first property
 * it reads.
 */
const order = (platform: Platform, id: number) =>
  platform.rows(orders).find((each) => each.id === id)!
const request = (platform: Platform, orderId: number) =>
  platform.rows(afterSales).find((each) => each.orderId === orderId)!
/**
 * Counts the calls to a path whatever came of them, so a call that failed counts as well.
 */
const count = (platform: Platform, path: string) =>
  platform.calls.filter((call) => call.path === path).length

// What may be done

const part = (more: Partial<Shipment>) => ({ productForm: 1, mode: 2, state: 1, ...more })
/**
 * The least rights a case starts from: store 12 is managed, but there is no acting store and no
 * wider power. A case names just what it adds to them.
 */
const nobody: ShippingRights = {
  actingStore: '',
  managedStores: [12],
  isHeadOffice: false,
  isSuperAdmin: false,
}

// The class in isTimely decides whose right counts. With 0 it is the acting store or headquarters,
// with 1 the manager of the parcel's store, with 3 headquarters. Without any rights given, 0 may
// ship and a parcel without a class may not, while a super admin ships even that one. Classes and
// stores come as numbers or as strings, and '0' with '12' has to match like 0 with 12.
test.each<[string, Partial<Shipment>, Partial<ShippingRights> | undefined, boolean]>([
  ['a plain list needs a class', {}, undefined, false],
  ['0 is one', { isTimely: 0 }, undefined, true],
  ['who sees to everything ships all', {}, { isSuperAdmin: true }, true],
  ['his acting store', { isTimely: '0', merchantId: 12 }, { actingStore: '12' }, true],
  ['another store', { isTimely: 0, merchantId: 11 }, { actingStore: 12 }, false],
  ['headquarters for all stores', { isTimely: 0, merchantId: 11 }, { isHeadOffice: true }, true],
  ['its manager alone', { isTimely: 1, merchantId: 11 }, { isHeadOffice: true }, false],
  ['a managed store', { isTimely: 1, merchantId: 12 }, {}, true],
  ['headquarters alone', { isTimely: 3 }, { isHeadOffice: true, actingStore: 12 }, true],
  ['not its manager', { isTimely: 3, merchantId: 12 }, {}, false],
])('who may ship: %s', (_, more, rights, may) => {
  const row = { orderType: 1, deliverList: [part(more)] }
  // Undefined rights are passed on as undefined instead of being filled up from nobody, since a
  // caller without rights is a case of its own.
  expect(getShowOrderBtn('fh', row, rights && { ...nobody, ...rights })).toBe(may)
})

// The lines hold 3 and 2 pieces. Taking 3 and 2 would leave nothing behind and is refused, while 3
// and 0 is fine because the second line stays. 4 is more than the 3 there are, and an empty field
// or '1.5' is no whole number of pieces.
test.each([
  [[3, 2], '拆单数量与当前发货表数量一致'],
  [[3, 0], undefined],
  [[4, 0], '拆出数量不能超过可拆单数'],
  [['', 0], '请输入要拆分的数量'],
  [['1.5', 0], '请输入要拆分的数量'],
])('a split of 3 and 2 pieces into %j', (taken, problem) => {
  const lines = [3, 2].map((deliverQuantity, line) => ({
    deliverQuantity,
    currentQuantity: taken[line]!,
  }))
  expect(splitProblem(lines)).toBe(problem)
})

// State 35 alone does not settle the text: with no way of return chosen the store is told to wait
// for the customer, with way 2 there is nothing to tell.
test.each<[state: number, type: number, way: number | null, text: string]>([
  [40, 1, null, '客户提交的退款申请审核完成，请前往后台进行退款操作'],
  [35, 2, null, '退款申请审核已完成，等待客户选择退货方式'],
  [35, 2, 2, ''],
  [36, 2, 3, '商品已寄回，请确认收货'],
  [39, 3, null, '客户已提交退款申请，去审核'],
  [32, 1, null, '客户提交的退款申请，审核失败'],
  [42, 9, null, '退款失败'],
])('a request in state %i of type %i', (refundState, refundType, refundMethod, text) => {
  expect(refundHintText({ refundState, refundType, refundMethod })).toBe(text)
})

test('the way of a refund ends in its failure until the money is there', () => {
  const steps = (state: number, refundType: number, refundMethod?: number) => {
    const entry = { id: 1, refundState: state, refundType, refundMethod } as AfterSale
    // A reached step gets an exclamation mark, so one string checks the names, the order and the
    // progress together. State 36 of a return yields three marked steps, then two that still lie
    // ahead.
    return storeRefundSteps({ state, orderRefundList: [entry] } as Order)
      .map(({ text, isReached }) => text + (isReached ? '!' : ''))
      .join(' ')
  }
  expect(steps(36, 2, 1)).toBe('待审核! 待寄回! 退货中! 退款中 退款失败')
  expect(steps(43, 1)).toBe('待审核! 退款中! 已退款!')
  expect(steps(32, 1)).toBe('待审核! 审核失败!')
})

// Orders

test('a parcel whose buyer wants his money back says why it stays, before anybody fills in its way', async () => {
  const platform = createPlatform()
  // State 1 is a parcel that has yet to leave. Without it the missing button would prove nothing
  // about the refund.
  order(platform, 5053).deliverList![0]!.state = 1
  await openApp({ route: '/merchant/expressList/index?id=5053', user: KEEPER, platform })
  await sees('商品正在售后处理中，请先处理售后')
  expect(seen()).not.toContain('确认发货')
})

test('an order goes out in two parcels, by express and by courier, each of them once', async () => {
  const platform = createPlatform()
  const kept = order(platform, 5012)
  // The parcel becomes unsent again, without carrier or number, so that the values found at the
  // end can only come from this shipment.
  Object.assign(kept.deliverList![0]!, { state: 1, express: undefined, expressNo: undefined })
  await openApp({ route: '/merchant/expressList/index?id=5012', user: KEEPER, platform })
  await sees('发货单1')
  screen().getByRole('switch').click()
  await settled()
  await type('0', '0')
  await tap('拆单', 1)
  await sees('发货单2')
  // The split has already reached the platform before anything is shipped: each parcel now holds
  // one line of goods.
  expect(kept.deliverList!.map(({ extendDTOList }) => extendDTOList.length)).toEqual([1, 1])

  await tap('确认发货')
  await tap('确定')
  expect(toast()).toBe('请选择快递公司')
  await tap('请选择')
  await tap('四方物流')
  // The tap is not awaited at once, because its scan still needs a result. scan delivers the
  // number, and then the tap can come to its end.
  const scanning = tap('扫描快递单号')
  await scan('SF9001')
  await scanning
  await tap('确定')
  // The first confirmation fails once. The keeper must stay on the page with his entries kept, so
  // that the same two taps succeed the second time without choosing carrier or number again.
  fault(platform, { path: '/api/order/confirm', kind: 'fail', times: 1 })
  await tap('确认')
  expect(route()).toBe('merchant/express')
  await tap('确定')
  await tap('确认')
  expect(toast()).toBe('发货成功')
  expect(kept.deliverList![0]).toMatchObject({ state: 2, express: '四方物流', expressNo: 'SF9001' })
  // One parcel has gone and the other still waits in state 1, which puts the order as a whole in
  // state 3.
  expect([stateOf(kept, platform), kept.deliverList![1]!.state]).toEqual([3, 1])
})

test('what of a bundle is fetched at another store is handed over there, and nothing else of it', async () => {
  const platform = createPlatform()
  const { deliverList } = order(platform, 5041)
  const [parcel] = deliverList!
  const [tea, teapot] = parcel!.extendDTOList
  // The first parcel keeps the tea alone. The teapot moves to a second parcel, copied from the
  // first and then overwritten with its own id, store 12 and mode 1; its goods must point to the
  // new id 9 too.
  parcel!.extendDTOList = [tea!]
  const fetched = { id: 9, mode: 1, state: 1, merchantId: 12, merchantName: '青屿茶事·西溪店' }
  deliverList!.push({ ...parcel!, ...fetched, extendDTOList: [{ ...teapot!, deliverId: 9 }] })
  const keeper = platform.rows(people).find(({ id }) => id === KEEPER)!
  // The keeper is left with store 12, so the tea in the other parcel lies outside what he may see.
  keeper.listMerchant = keeper.listMerchant!.filter(({ id }) => id === 12)

  await openApp({ route: '/merchant/order?tabIndex=3&merchantId=12', user: KEEPER, platform })
  await sees('手绘青瓷茶壶')
  expect(seen()).not.toContain('龙井')
  await tap('订单5041')
  await sees('提货号码')
  await tap('提货出库')
  await answer('confirm')
  expect(toast()).toBe('核销成功')
  expect(deliverList!.map(({ state }) => state)).toEqual([2, 4])
})

test('the list knows what waits; what its buyer wants his money back for stays in the store', async () => {
  const platform = createPlatform()
  await openApp({ route: '/merchant/order?tabIndex=1&merchantId=11', user: KEEPER, platform })
  await sees('发货出库')
  expect(seen()).toContain('苏雨晴')
  // getByText throws when nothing matches, so this line is a check although it has no expect.
  // Further down queryByText is used instead, as it returns null for an absent order.
  screen().getByText('订单5008')
  await tap('售后')
  await sees('已退款')
  await tap('待提货')
  await tap('提货出库')
  await answer('confirm')
  expect(toast()).toBe('核销成功')
  expect(stateOf(order(platform, 5010), platform)).toBe(7)

  // Order 5008 gets a request of its own, modelled on that of 5013, while the list is already
  // open. Choosing the tab again has to drop the order.
  platform.rows(afterSales).push({
    ...request(platform, 5013),
    id: 99,
    orderId: 5008,
    refundState: 30,
    listRefundProduct: [],
  })
  await tap('待发货')
  await sees('发货出库')
  expect(screen().queryByText('订单5008')).toBeNull()
})

test('whoever comes by the menu reads the orders of the store that he acts for', async () => {
  const platform = createPlatform()
  // The route names no store, so the one in storage has to count. It must be there before the app
  // opens.
  setStorage('inMerchantId', 12)
  await openApp({ route: '/merchant/order', user: KEEPER, platform })
  await sees('青屿茶事·西溪店共')
  expect(seen()).not.toContain('旗舰店共')
})

test.each([
  ['whose drug waits for a doctor', { prescription: 20 }],
  ['whose prescription has not passed', { prescription: 27 }],
  ['that was called off', { ending: 8 }],
])('nothing leaves the store of an order %s', async (_, more) => {
  const platform = createPlatform()
  const kept = order(platform, 5002)
  // The drug mark alone holds nothing back: the order can still be shipped when the page first
  // opens. Only what each case adds to it later makes the difference.
  kept.deliverList![0]!.extendDTOList[0]!.isOtc = 1
  const search = '/merchant/search?searchValue=5002'
  await openApp({ route: search, user: 1005, platform })
  await sees('发货出库')
  // A failed reply gives false. That never equals the expected number, so a broken request cannot
  // pass for a lower count.
  const toShip = async () => {
    const reply = await getRequest<StoreFigures>('/api/order/statistics')
    return reply.ok && reply.data.t3
  }
  const before = await toShip()
  Object.assign(kept, more)
  expect(await toShip()).toBe(Number(before) - 1)
  const sent = { id: 5002, mode: 2, express: '四方物流', expressNo: 'SF1' }
  // Asks the server directly, past the screen: hiding the button is not enough, the shipment
  // itself has to be refused and the parcel left in state 1.
  expect((await postRequest('/api/order/confirm', sent)).ok).toBe(false)
  expect(kept.deliverList![0]!.state).toBe(1)
  await openApp({ route: search, user: 1005, platform })
  await sees('总计')
  expect(seen()).not.toContain('发货出库')
})

test('of several parcels none has left once the store reads that one has to stay', async () => {
  const platform = createPlatform()
  const kept = order(platform, 5008)
  const { deliverList } = kept
  const [asked] = deliverList!
  // The copy goes in front of the original, and the request names goods taken from the original. A
  // server that sent parcels off one after another could have changed one before it met the reason
  // to stop, so both must still be in state 1 afterwards.
  deliverList!.unshift({ ...asked!, id: 9 })
  platform.rows(afterSales).push({
    ...request(platform, 5013),
    id: 99,
    orderId: 5008,
    refundState: 30,
    listRefundProduct: [refunded(kept, asked!.extendDTOList[0]!, 1)],
  })
  await openApp({ user: KEEPER, platform })
  const sent = { id: 5008, mode: 2, express: '四方物流', expressNo: 'SF1' }
  expect((await postRequest('/api/order/confirm', sent)).ok).toBe(false)
  expect(deliverList!.map(({ state }) => state)).toEqual([1, 1])
})

test('strangers to a store neither read nor ship its orders', async () => {
  const platform = await openApp({ route: '/merchant/show?id=5007', user: KEEPER })
  await sees('订单不存在')
  // Store 13 is asked for in the address by a keeper who does not belong to it, and no total may
  // appear.
  await openApp({ route: '/merchant/order?merchantId=13', user: KEEPER, platform })
  expect(seen()).not.toContain('总计')
})

// Refunds

test('a return is agreed to, comes back, and then waits for its money', async () => {
  const platform = createPlatform()
  const asked = request(platform, 5013)
  await openApp({ route: `/merchant/refundDetail?id=${asked.id}`, user: KEEPER, platform })
  await tap('售后审核')
  await tap('退货并退款')
  await tap('审核确认')
  await answer('confirm')
  expect(toast()).toBe('操作成功')
  expect(asked).toMatchObject({ refundState: 35, refundType: 2 })
  // Plays the customer's part, who picks a way of return and sends the goods back. The open page
  // knows nothing of it, hence the second openApp.
  Object.assign(asked, { refundState: 36, refundMethod: 1 })

  await openApp({ route: `/merchant/refundDetail?id=${asked.id}`, user: KEEPER, platform })
  await tap('退货确认')
  await tap('退货确认', 2)
  await answer('confirm')
  // Receiving the goods does not release the money: the request goes to 39 and needs a second
  // approval, which brings it to 40, where the payment is left to the back office.
  expect(asked.refundState).toBe(39)
  await tap('售后审核')
  await tap('审核确认')
  await answer('confirm')
  expect(asked.refundState).toBe(40)
  await sees('请您到后台管理页面进行退款支付操作')
})

test('a return that a colleague has decided meanwhile asks for no decision any more', async () => {
  const platform = createPlatform()
  const asked = request(platform, 5013)
  await openApp({ route: `/merchant/refundDetail?id=${asked.id}`, user: KEEPER, platform })
  await tap('售后审核')
  // The page still offers the decision when the request is already refused, so the confirmation
  // meets a state that has moved on. The button has to vanish afterwards.
  asked.refundState = 32
  await tap('审核确认')
  await answer('confirm')
  await waitFor(() => expect(seen()).not.toContain('售后审核'))
})

test('a refusal takes its reason along, whatever signs it holds', async () => {
  const platform = createPlatform()
  const asked = request(platform, 5013)
  await openApp({ route: `/merchant/refundDetail?id=${asked.id}`, user: KEEPER, platform })
  await tap('售后审核')
  await tap('拒绝')
  // The signs & and = separate fields in a form or query string. Sent without encoding, they would
  // cut the reason short.
  await type('请输入审核失败原因', '已拆封&=破损')
  await tap('审核确认')
  await answer('confirm')
  expect(asked).toMatchObject({ refundState: 32, refundFalseRes: '已拆封&=破损' })
})

// The counter

test('codes lead to the goods of an order or to one visit of a service, which is used once', async () => {
  const platform = createPlatform()
  await openApp({ route: '/merchant/write/index?merchantId=11', user: KEEPER, platform })
  const scanned = tap('扫码核销')
  // A scanned code carries HX in front, while the same code is typed below without it. Both have
  // to lead to the order.
  await scan(`HX${order(platform, 5010).code}`)
  await scanned
  await sees('提货号码')
  expect(route()).toBe('merchant/show')
  navigateBack()
  await type('手动输入核销码', order(platform, 5010).code!)
  await tap('查询')
  await sees('提货号码')

  const use = platform.rows(cardUses).find(({ uid, useTime }) => uid === 1001 && !useTime)!
  await openApp({
    route: '/merchant/writeDetail/index',
    query: { code: use.code },
    user: KEEPER,
    platform,
  })
  await tap('确认核销')
  await answer('confirm')
  await sees('核销人员')
  expect(use.useUser).toBe('周启明')
  expect(seen()).not.toContain('确认核销')

  // Makes the same visit unused again but three days past its end. Were useTime left in place, the
  // page would show a used visit rather than an expired one.
  use.useTime = undefined
  use.expireTime = platform.daysAgo(3)
  await openApp({
    route: '/merchant/writeDetail/index',
    query: { code: use.code },
    user: KEEPER,
    platform,
  })
  await sees('已失效')
  expect(seen()).not.toContain('确认核销')
})

test('an expired pay code, or one without an answer, is told of, and the next one is scanned', async () => {
  const platform = await openApp({ route: '/mine/payCode/payCode', user: 1003 })
  // Opening the customer's page is what creates the pay code, so the row has to be awaited before
  // the keeper takes over.
  await waitFor(() => expect(platform.rows(payCodes)).toHaveLength(1))
  const [code] = platform.rows(payCodes)
  const balance = { path: '/api/v3/payment/getBalance', query: { userId: 1003 } }
  signIn(platform, KEEPER)
  // The keeper may not read the customer's balance yet. The same request succeeds below, once he
  // has scanned her code.
  expect((await getRequest(balance.path, balance.query)).ok).toBe(false)

  await openApp({ route: '/merchant/scanPay?scene=old', user: KEEPER, platform })
  await sees('付款码已失效，请顾客刷新后重试')
  const scanAnew = async () => {
    const scanned = tap('重新扫码')
    await scan(`http://localhost/#/merchant/scanPay?scene=${code!.key}`)
    await scanned
  }
  const path = '/api/v3/payment/user/info/scan'
  // One answer gets lost on its way. The code must survive this, for the next scan uses the same
  // key and has to find the customer.
  fault(platform, { path, kind: 'lost', times: 1 })
  await scanAnew()
  await sees('没有读到顾客信息，请重新扫码')
  await settled()
  await scanAnew()
  await sees('苏雨晴')
  expect((await getRequest(balance.path, balance.query)).ok).toBe(true)
  play(platform, '会员码：苏雨晴', '扣款25元')
  expect(platform.rows(orders).at(-1)!.merchantName).toBe('Morvane云平台旗舰店')
})

test('the dashboard shows what waits, and takes money by a pay code once', async () => {
  const platform = createPlatform()
  await openApp({ route: '/mine/payCode/payCode', user: 1003, platform })
  await waitFor(() => expect(platform.rows(payCodes)).toHaveLength(1))
  const [{ key } = { key: '' }] = platform.rows(payCodes)
  await openApp({ route: '/merchant/index', user: KEEPER, platform })
  await sees('经营简报')
  const before = balanceOf(platform, 1003)
  // Takes today's figure from the text of the dashboard, the number before the slash, after
  // removing all white space. If the text is not there, the match is null and the test stops here.
  const takings = () => Number(/([\d.]+)\/[\d.]+今日营业额/.exec(seen().replace(/\s/g, ''))![1])
  const former = takings()
  const scanned = tap('扫一扫')
  await scan(`http://localhost/#/merchant/scanPay?scene=${key}`)
  await scanned
  await sees('苏雨晴')
  await keys('确定')
  expect(toast()).toBe('请输入扣除金额')
  // The confirm key is pressed twice on purpose, and still one deduction may be sent and 25 taken
  // from the wallet.
  await keys('2', '5', '确定', '确定')
  await waitFor(() => expect(dialog()?.content).toBe('成功扣除25元'))
  await answer('confirm')
  expect(count(platform, '/api/v3/payment/deduction')).toBe(1)
  expect(Number(before) - Number(balanceOf(platform, 1003))).toBe(25)
  expect(route()).toBe('merchant/index')
  // The dashboard catches up after the dialog closes, so the figure is awaited. A difference of
  // decimal numbers may be off by a tiny fraction, which is why it is compared as close to 25.
  await waitFor(() => expect(takings() - former).toBeCloseTo(25))

  const { id } = platform.rows(orders).at(-1)!
  const read = () => seen().replace(/ /g, '')
  await openApp({ route: `/merchant/show?id=${id}`, user: KEEPER, platform })
  await sees('支付金额')
  expect(read()).toContain('余额扣除-￥25.00支付金额￥25.00')
  await openApp({ route: `/mine/orderDet/orderDet?id=${id}`, user: 1003, platform })
  await sees('扣款门店')
  // The match collects every paid sum on the page, so the test fails as well when the amount is
  // shown twice.
  expect(read().match(/实付金额￥[\d.]+/g)).toEqual(['实付金额￥25.00'])
  await openApp({ route: '/mine/order/order', user: 1003, platform })
  await sees(platform.rows(orders).at(-1)!.merchantName!)
})
