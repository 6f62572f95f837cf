/*
 * Follows packaging and chip orders through contract, bank transfer, instalments and cancellation,
 * from both the buyer's and the factory's side. A test acts through the screen or sends a request,
 * then reads the rows of the same platform object, which is the state shared between the sides
 * when openApp is called again for another user. Faults, direct changes to rows and play(), which
 * acts for the back office, are slipped between two steps, so the order of the steps is what is
 * being tested.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { orderOfRequest } from '@server/steps/packaging/orders'
import { addresses } from '@server/tables/account/addresses'
import { orders } from '@server/tables/order/orders'
import { stateOf } from '@server/tables/order/orderState'
import { packagingRequests } from '@server/tables/packaging/requests'
import { transfers } from '@server/tables/packaging/transfers'
import type { Order } from '@/records/order'
import { topPage } from '@/kit/pages'
import { cents, yuan } from '@/rules/money'
import { chipContract, isUntouched } from '@/rules/packaging/orders'
import { chipsTotal } from '@/rules/packaging/quotation'
import { getRequest, postRequest } from '@/utils/request'
import {
  answer,
  fault,
  openApp,
  route,
  routes,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'
import { play } from '../support/backstage'
import { chooses, picture } from '../support/files'

const BUYER = 1003
const MAKER = 1005
const OFFICE = '/api/v3/morvane/order/office'

/**
 * `params` is a JSON string in the record, so the flag has to be serialised. It is set after the
 * spread and replaces any params in `more`, which is how orderWith(order, 0) turns the same order
 * into one without a contract.
 */
const orderWith = (more: Partial<Order>, isContract: 0 | 1 = 1) =>
  ({ ...more, params: JSON.stringify({ isContract }) }) as Order

test.each<[toType: number | undefined, buyer: string, seller: string]>([
  [undefined, '请等待商家制定合同 signs', '请尽快签订合同 signs'],
  [0, '请等待商家制定合同', '请尽快签订合同 signs'],
  [1, '请尽快签订合同 signs', '请等待客户签订合同 reads'],
  [2, '已签订合同 reads', '已签订合同 reads'],
])('with %s signatures each side reads what it has to do', (toType, buyer, seller) => {
  // An undefined toType stands for an order that has no contract yet, which differs from a
  // contract with toType 0: in the first case the seller's text stays, but the buyer gains a
  // button to sign.
  const order = orderWith({ contract: toType === undefined ? undefined : { toType } })
  const told = (side: 'buyer' | 'seller') => {
    // Folds the note and the two flags into one string, and filter(Boolean) drops a flag that is
    // off. A buyer at toType 1 thus gives "请尽快签订合同 signs", without "reads".
    const { note, signs, reads } = chipContract(order, side)!
    return [note, signs && 'signs', reads && 'reads'].filter(Boolean).join(' ')
  }
  expect([told('buyer'), told('seller')]).toEqual([buyer, seller])
  expect(chipContract(orderWith(order, 0), 'buyer')).toBeUndefined()
  // A cancelled order shows its contract only if both sides had signed, toType 2; before that
  // there is nothing left to sign or read.
  const cancelled = { ...order, state: 8 }
  expect(!!chipContract(cancelled, 'seller')).toBe(toType === 2)
})

test('chips cost 0.408 apiece; only an order that nothing was paid of offers its payment', () => {
  // Totals are rounded to cents: 1 × 0.408 = 0.408 gives 0.41, 3 × 0.408 = 1.224 gives 1.22, and
  // 1234 × 0.408 = 503.472 gives 503.47.
  expect([0, 1, 3, 25, 1234].map(chipsTotal)).toEqual(['0.00', '0.41', '1.22', '10.20', '503.47'])
  // Zero counts as nothing paid both as text and as a number, while a missing actualMoney does
  // not: an unknown sum must not offer the payment.
  const states = ['0.00', 0, '10.00', undefined].map((actualMoney) =>
    isUntouched({ state: 1, actualMoney } as Order),
  )
  expect(states).toEqual([true, true, false, false])
})

test('a part is paid by bank transfer: until the platform has looked at it, it is paid no other way', async () => {
  const platform = createPlatform()
  await openApp({ route: '/order/packageList/index', user: BUYER, platform })
  await sees('总金额')
  await tap('订单5051')
  await tap(/^支付 ￥/)
  await tap('对公转账')
  await sees(/开户行招商银行杭州滨江支行.*转账金额¥/)
  // The row exists once the page shows the account. The same object is kept to the end of the
  // test, where its state is seen to go from open to sent to booked.
  const [transfer] = platform.rows(transfers)
  await type('请填写企业全称', '晴川文化有限公司')
  await type('请填写联系电话', '12800000003')
  await tap('提交')
  expect(toast()).toBe('请填写正确的手机号')
  await type('请填写联系电话', '13800000003')
  await tap('提交')
  expect(toast()).toBe('请上传付款回执')
  chooses(picture())
  await tap('点击上传')
  // Set after the page has loaded its account from this path, so the one failure hits the
  // submission. The page must stay where it is with the row still open, and the second tap goes
  // through.
  fault(platform, { path: OFFICE, kind: 'fail', times: 1 })
  await tap('提交')
  expect([route(), transfer!.state]).toEqual(['order/offlinePayment/index', 'open'])
  await tap('提交')
  await answer('confirm')
  expect([route(), transfer!.state]).toEqual(['mine/orderDet/orderDet', 'sent'])

  await sees('转账回执审核中')
  await tap(/^支付 ￥/)
  await tap('在线支付')
  expect(toast()).toBe('转账回执正在审核中，请勿重复付款')
  // Booking the transfer settles the first instalment and leaves the second due, hence the stages
  // [2, 1] below.
  play(platform, '订单5051', '确认到账')
  const order = platform.rows(orders).find(({ id }) => id === 5051)!
  expect([
    order.stages!.map(({ state }) => state),
    stateOf(order, platform),
    transfer!.state,
  ]).toEqual([[2, 1], 3, 'booked'])
})

test('a receipt for what was paid online meanwhile is refused; one without its money says why', async () => {
  const platform = createPlatform()
  const order = platform.rows(orders).find(({ id }) => id === 5051)!
  // Leaves in the row what an online payment would: the first unpaid instalment becomes 2 and its
  // sum is added to actualMoney, counted in cents to keep floating point out. The order has two
  // instalments, so a third call would find no stage and throw.
  const payOnline = () => {
    const stage = order.stages!.find(({ state }) => state !== 2)!
    Object.assign(stage, { state: 2 })
    order.actualMoney = yuan(cents(order.actualMoney) + cents(stage.payAmount))
  }
  // Fills in the whole receipt but does not submit it, so that the caller can let a payment happen
  // in between. It returns the newest transfer row, which is the one the page has just been given.
  const transferred = async () => {
    const query = { orderId: 5051, merchantId: 13 }
    await openApp({ route: '/order/offlinePayment/index', query, user: BUYER, platform })
    await type('请填写企业全称', '晴川文化有限公司')
    await type('请填写联系电话', '13800000003')
    chooses(picture())
    await tap('点击上传')
    return platform.rows(transfers).at(-1)!
  }
  const first = await transferred()
  payOnline()
  await tap('提交')
  expect([toast(), first.state]).toEqual(['本期款项已在线支付，如已转账请联系客服', 'open'])

  // The first row was opened before the instalment was paid online; what is due now is another one
  // and needs a row of its own.
  const second = await transferred()
  expect(second).not.toBe(first)
  await tap('提交')
  play(platform, '订单5051', '未到账')
  await openApp({ route: '/mine/orderDet/orderDet?id=5051', user: BUYER, platform })
  await sees('转账回执未通过审核：未查询到该笔款项')

  await transferred()
  await tap('提交')
  const [sent] = platform.rows(transfers).slice(-1)
  // This time the payment comes after the receipt was sent. The back office must then fail to book
  // it, and the row has to stay at sent instead of being half changed.
  payOnline()
  expect(() => play(platform, '订单5051', '确认到账')).toThrow('订单已变动')
  expect(sent!.state).toBe('sent')
})

test('a receipt for an order that was cancelled meanwhile is refused', async () => {
  const platform = await openApp({ user: BUYER })
  // Asking for the account opens the transfer row whose id the receipt must name. It has to happen
  // before the cancellation, so that the refusal below concerns a transfer that was valid when it
  // was opened.
  const reply = await getRequest<{ id: number }>(OFFICE, { orderId: 5051 })
  await postRequest('/api/order/cancel', { id: 5051 })
  const sent = { title: '晴川文化有限公司', phone: '13800000003', receipt: 'https://a.test/b.png' }
  expect((await postRequest(OFFICE, { ...sent, id: reply.ok && reply.data.id })).ok).toBe(false)
  expect(toast()).toBe('订单已取消，如已转账请联系客服')
  expect(platform.rows(transfers).map(({ state }) => state)).toEqual(['open'])

  await openApp({ route: '/mine/orderDet/orderDet?id=5051', user: BUYER, platform })
  await sees('订单状态已取消')
  // A check that text is absent passes too early on a page that is still loading, so everything
  // under way is awaited first.
  await settled()
  expect(seen()).not.toMatch(/待付金额|待支付/)
})

test('an order that was cancelled asks nobody to sign its contract any more', async () => {
  const platform = await openApp({ user: BUYER })
  const { id } = platform
    .rows(orders)
    .find((each) => each.uid === BUYER && each.chipContract === 0)!
  // Fetched while the order still stands, because the code is needed afterwards to sign as the
  // factory. That request is posted directly, past any button the page might hide.
  const contract = await getRequest<{ code: string }>('/api/v3/morvane/contract/order', {
    orderId: id,
  })
  await postRequest('/api/order/cancel', { id })
  await openApp({ route: `/mine/orderDet/orderDet?id=${id}`, user: BUYER, platform })
  await sees('订单状态已取消')
  await settled()
  expect(seen()).not.toContain('订单合同')

  await openApp({ user: MAKER, platform })
  const code = contract.ok && contract.data.code
  await postRequest('/api/v3/morvane/contract', { code, type: 1 })
  expect(toast()).toBe('订单已取消，无需签订合同')
})

test('each thing of an order costs what it was quoted at', () => {
  const platform = createPlatform()
  // Calls the step itself, without a page, and then reads the order that it has appended to the
  // table.
  orderOfRequest(
    platform,
    platform.rows(packagingRequests).find(({ id }) => id === 7204)!,
  )
  const { money, products } = platform.rows(orders).at(-1)!
  expect([money, ...products.map((line) => line.salePrice)]).toEqual(['2695.00', '3.95', '3.60'])
})

test('chips are paid in instalments that come to their price', async () => {
  const platform = createPlatform()
  platform.rows(addresses).push({ ...platform.rows(addresses)[0]!, id: 504, uid: MAKER })
  await openApp({ user: MAKER, platform })
  // The amount of 0.04 in each stage is deliberately wrong: the stored sums must come from price
  // and rates. For 1000 chips the price is 408.00, so rates of 30 and 70 give 122.40 and 285.60.
  const buy = (...rates: number[]) =>
    postRequest<number>('/api/v3/morvane/order/chip/order', {
      formOrderId: 5007,
      addressId: 504,
      deliver: {
        deliveryDate: '2033-03-01',
        type: 2,
        stages: rates.map((rate) => ({ rate, payDate: '2033-03-01', amount: 0.04 })),
      },
      productList: [{ quantity: 1000 }],
    })
  // These rates add up to 0.01, 0 and 120. Instalments are accepted only if they cover the whole
  // price, as 30 and 70 do.
  for (const rates of [[0.01], [], [60, 60]]) expect((await buy(...rates)).ok).toBe(false)
  expect((await buy(30, 70)).ok).toBe(true)
  expect(platform.rows(orders).at(-1)!.stages).toEqual([
    { state: 1, payAmount: '122.40' },
    { state: 1, payAmount: '285.60' },
  ])
})

test('without the account nothing is filled in for nothing', async () => {
  const platform = createPlatform()
  // One failure is enough for the first load; the retry gets through. Until the account is there,
  // the form must not offer to submit.
  fault(platform, { path: '/api/v3/morvane/order/office', kind: 'fail', times: 1 })
  const query = { orderId: 5051, merchantId: 13 }
  await openApp({ route: '/order/offlinePayment/index', query, user: BUYER, platform })
  await sees('汇款信息没有加载出来')
  expect(seen()).not.toContain('提交')
  await tap('重试')
  await sees('第二步')
})

test('the factory buys the chips for an order once, and follows what it has bought', async () => {
  const platform = createPlatform()
  const count = platform.rows(orders).length
  platform
    .rows(addresses)
    .push({ ...platform.rows(addresses)[0]!, id: 504, uid: MAKER, name: '收货处' })
  await openApp({ route: '/order/packageListManage/index?state=3', user: MAKER, platform })
  await tap('采购芯片')
  await sees('￥204.00')
  const buy = async () => tap('提交芯片采购订单')
  // The field starts with a count that costs ￥204.00, which is 500 × 0.408; 250 chips come to
  // ￥102.00. The messages then appear one at a time, in the order count, address, date.
  await type('数量', '')
  await buy()
  expect(toast()).toBe('请填写芯片数量')
  await type('数量', '250')
  await sees('￥102.00')
  await buy()
  expect(toast()).toBe('请选择收货地址')
  await tap('授权微信地址')
  await tap('收货处')
  await buy()
  expect(toast()).toBe('请选择交货日期')
  await tap('修改', 1)
  Object.assign(topPage()!.data.deliver, { deliveryDate: '2033-03-01' })
  await tap('保存')

  // Puts the clock under the test's control: it jumps before the second attempt and stands still
  // between the second and the third. Three taps, the first of which fails, must still leave
  // exactly one new order.
  vi.spyOn(performance, 'now').mockReturnValue(100_000)
  const path = '/api/v3/morvane/order/chip/order'
  fault(platform, { path, kind: 'fail', times: 1 })
  await buy()
  vi.spyOn(performance, 'now').mockReturnValue(200_000)
  await buy()
  await buy()
  expect(platform.rows(orders)).toHaveLength(count + 1)
  const order = platform.rows(orders).at(-1)!
  expect(order).toMatchObject({ money: '102.00', shopId: 13, merchantId: 11, chipsFor: 5007 })
  await vi.waitFor(() => expect(route()).toBe('mine/orderDet/orderDet'))
  // The purchase page is gone from the stack, so going back from the new order leads to the list
  // and not to a form that was already sent.
  expect(routes()).toEqual(['order/packageListManage/index', 'mine/orderDet/orderDet'])
  await sees('￥102.00')

  // Whoever else keeps the factory sees it too; a stranger doesn't.
  await openApp({ route: '/order/packageList/index?formMerchantId=13', user: MAKER, platform })
  await sees('芯片')
  expect(seen()).toMatch(/请等待商家制定合同.*立即付款/)
  await openApp({ route: '/order/purchaseChip/index?id=5007', user: 1002, platform })
  await sees('订单不存在')
})

test('chips for an order that names no quantity cost nothing yet', async () => {
  const platform = createPlatform()
  const data = { id: 5007, products: [{ title: '茶叶罐', quantity: null }] }
  // The answer replaces the server's own, which is why user 1002 gets to see the order 5007 here,
  // though the test above shows that it is withheld from him. A null quantity must count as 0, not
  // break the total.
  fault(platform, { path: '/api/order/detail', kind: 'answer', data })
  await openApp({ route: '/order/purchaseChip/index?id=5007', user: 1002, platform })
  await sees('总价￥0')
})
