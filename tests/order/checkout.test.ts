/*
 * Takes single orders through the checkout page, from a row in the purchase table to the payment
 * and the order the server keeps. openOrder sets the settings, adds a purchase and opens its page;
 * submit taps the one button that saves, pays or, after trouble, asks again. Faults on the
 * platform make calls fail, hang, come late or lose their answer, and the tests then count orders
 * and calls to show that nothing is made twice. The rest covers goods and stores with conditions
 * of their own.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { configuration } from '@server/tables/config'
import { orders } from '@server/tables/order/orders'
import { purchases, type KeptPurchase } from '@server/tables/order/purchases'
import { products } from '@server/tables/product/products'
import { stores } from '@server/tables/store/stores'
import { navigateTo, topPage } from '@/kit/pages'
import { getStorage } from '@/utils/request'
import {
  answer,
  comeBack,
  dialog,
  fault,
  openApp,
  route,
  screen,
  seen,
  sees,
  settled,
  tap,
  toast,
  type,
} from '../support/app'
import { leaveCashier } from '../support/cashier'
import { ordersNow } from '../support/orders'

/**
 * Local time. Noon lies outside the 14:00 to 02:00 in which the late store hands out orders.
 */
const NOON = new Date(2024, 2, 8, 12).getTime()

/** Buys something at once and opens its order. */
async function openOrder(
  row: Partial<KeptPurchase>,
  query: object = {},
  config: object = {},
  platform = createPlatform(),
) {
  // Settings and purchase are in the tables before the app opens, so its first calls already find
  // them.
  Object.assign(platform.rows(configuration)[0]!, config)
  const bought = {
    id: 900,
    uid: 1001,
    quantity: 1,
    merchantId: 11,
    purchaseType: 1,
    addType: 1,
    isDirect: true,
  }
  platform.rows(purchases).push({ ...bought, ...row } as KeptPurchase)
  await openApp({ route: '/pages/user/user', user: 1001, platform })
  // The query comes last and may replace the defaults, or take one away by undefined, as the test
  // without a merchant does.
  navigateTo('/product/subOrder/subOrder', { ids: 900, orderType: 1, merchantId: 11, ...query })
  await settled()
  return platform
}
const tea = { productId: 2002, skuId: 200200 }
const order = (platform: Platform) => ordersNow(platform).at(-1)!
/**
 * What was sent to one path, in order of the calls, so that both the content and the number of
 * calls can be checked.
 */
const sent = (platform: Platform, path: string) =>
  platform.calls.filter((call) => call.path === path).map(({ data }) => data)

/** The button waits three seconds between two orders; nobody does here. */
let clock = 0
beforeEach(() => {
  // Each reading is 5000 ms later than the one before, which is more than the pause the button
  // demands.
  vi.spyOn(performance, 'now').mockImplementation(() => (clock += 5000))
})
const submit = () => tap('提交订单')

describe('an order by mail', () => {
  test('adds freight, takes coupon, points and wallet off, and is paid on the cashier page', async () => {
    const platform = await openOrder(tea)
    await sees('林小满')
    // 59.90 plus 8.00 freight less 10.00 coupon is 57.90; points take 1.83 off, and the wallet
    // covers the remaining 56.07.
    for (const text of [
      '订单金额￥59.90',
      '邮费￥8.00',
      '优惠券-￥10.00',
      '余额-￥56.07',
      '积分抵现-￥1.83',
    ]) {
      expect(seen().replace(/ /g, '')).toContain(text)
    }
    // Switches the wallet off, so that the 56.07 it would have covered is due at the cashier.
    await tap('余额')
    await tap(/^账户余额/)
    await tap('确定')
    await sees('￥56.07')
    await type('给卖家留言...', '放在门口')
    await submit()
    await leaveCashier(platform, 'pay')
    expect(order(platform)).toMatchObject({
      state: 3,
      payMoney: '56.07',
      note: '放在门口',
      payPointMoney: '1.83',
    })
    await sees('支付成功')
    await tap('查看订单')
    expect(route()).toBe('mine/order/order')
  })

  test('that nobody pays stays in the list, and its buyer sees what was due', async () => {
    const platform = await openOrder(tea)
    await tap('余额')
    await tap(/^账户余额/)
    await tap('确定')
    await submit()
    await leaveCashier(platform, 'leave')
    await sees('支付失败，请重新支付')
    expect(seen()).toContain('￥56.07')
    // The order is kept in state 1 with its sum, where a paid one has state 3.
    expect(order(platform)).toMatchObject({ state: 1, payMoney: '56.07' })
  })

  test('is covered by the wallet without a cashier', async () => {
    const platform = await openOrder(tea)
    await submit()
    await sees('支付成功')
    // What the wallet pays is booked apart, which leaves 0.00 to pay.
    expect(order(platform)).toMatchObject({ state: 3, balancePayMoney: '56.07', payMoney: '0.00' })
  })

  test('goes to the address that was chosen last, with its freight', async () => {
    const platform = await openOrder(tea)
    await tap('收货地址')
    await tap('林建国')
    expect(route()).toBe('product/subOrder/subOrder')
    await sees('平江路 18 号')
    await submit()
    expect(order(platform).address).toContain('平江路 18 号')
  })
})

describe('what arrives late', () => {
  test('changes nothing of an order that is being saved', async () => {
    const platform = createPlatform()
    // The call fails for good, so the wallet is unknown when the order is submitted and the page
    // asks before going on without it.
    fault(platform, { path: '/api/rrLogs/extendNew', kind: 'fail' })
    await openOrder(tea, {}, { Is_Open_Point_Order: 0 }, platform)
    fault(platform, { path: '/api/order/save', kind: 'slow', ms: 100 })
    await submit()
    await answer('confirm')
    // Stands for an answer that comes during the 100 ms of saving: it brings a balance and
    // switches the wallet on.
    topPage()!.setData({ userMoney: '128.50', checked: true })
    await vi.waitFor(() => expect(route()).toBe('pages/web-view/web-view'))
    // The payment goes out with the state at the time of the tap, so no balance is taken and the
    // full 57.90 is due.
    expect(sent(platform, '/api/order/weixin/pay')).toMatchObject([{ balance: '0.00' }])
    expect(order(platform)).toMatchObject({ payMoney: '57.90' })
  })

  test('replaces no store that was chosen since', async () => {
    const platform = createPlatform()
    fault(platform, { path: '/api/merchant/getIsdefault', kind: 'slow', ms: 60 })
    await openOrder(tea, { merchantId: undefined }, {}, platform)
    const merchant = platform.rows(stores).find(({ id }) => id === 12)
    // The customer chooses store 12 within the 60 ms in which the default store is still on its
    // way.
    topPage()!.setData({ merchant, 'query.merchantId': 12 })
    comeBack()
    // 80 ms outlast the delay of 60, so the late answer has arrived by the time the page is
    // checked.
    await new Promise((resolve) => setTimeout(resolve, 80))
    await settled()
    expect(seen()).toContain('青屿茶事·西溪店')
  })
})

test('nobody pays more than he has seen: a new price is shown before it is ordered', async () => {
  const platform = await openOrder(tea)
  await sees('￥59.90')
  const before = platform.rows(orders).length
  // The price changes on the server alone; the open page goes on showing 59.90 until the button is
  // tapped.
  platform.rows(products).find(({ id }) => id === 2002)!.skus[0]!.salePrice = '69.90'
  await submit()
  expect(toast()).toBe('商品价格已变化，请确认后重新提交')
  await sees('￥69.90')
  // The first tap just refreshes the page. It takes a second one, with 69.90 in view, to make the
  // order.
  expect(platform.rows(orders)).toHaveLength(before)
  await submit()
  expect(order(platform).money).toBe('69.90')
})

test('what is gone meanwhile stops the order, and the page shows what is left', async () => {
  const platform = await openApp({
    route: '/product/subOrder/subOrder?ids=6001,6002&merchantId=12&orderType=1',
    user: 1001,
  })
  await sees('共3件')
  const count = platform.rows(orders).length
  const rows = platform.rows(purchases)
  // Takes the row out of the table itself, as if it had been deleted elsewhere while the page was
  // open.
  rows.splice(
    rows.findIndex(({ id }) => id === 6001),
    1,
  )
  await submit()
  expect(toast()).toBe('商品信息已变化，请重新确认')
  await sees('共1件')
  expect(seen()).not.toContain('明前特级龙井')
  expect(platform.rows(orders)).toHaveLength(count)
  await submit()
  await leaveCashier(platform, 'pay')
  // The order holds what the page showed at the second tap, not the two ids it was opened with.
  expect(order(platform).purchases.map(({ id }) => id)).toEqual([6002])
})

describe('when the network fails', () => {
  test('an address that got lost is asked for again, in place of a new one', async () => {
    const platform = createPlatform()
    fault(platform, { path: '/api/address/get/default', kind: 'fail' })
    await openOrder(tea, {}, {}, platform)
    await tap('地址没有加载出来，点击重试')
    expect(route()).toBe('product/subOrder/subOrder')
    await submit()
    expect(toast()).toBe('网络不给力，收货地址没有加载出来，请重试')
    // Clearing the list ends a fault that has no limit.
    platform.faults.length = 0
    await submit()
    // The address arrives with this tap and changes the sum, so the order waits for one more tap.
    expect(toast()).toBe('金额有变化，请确认后再提交')
    await submit()
    await sees('支付成功')
    expect(order(platform).address).toContain('文三路 90 号')
  })

  test('a coupon that got lost is counted as soon as it comes; nobody goes without it unasked', async () => {
    const platform = createPlatform()
    fault(platform, { path: '/api/v3/coupon/use', kind: 'lost' })
    await openOrder(tea, {}, {}, platform)
    await sees('优惠券没有加载出来')
    const count = platform.rows(orders).length
    await submit()
    // Missing the coupon would cost the buyer 10.00, so he is asked, and cancelling makes no
    // order.
    await vi.waitFor(() => expect(dialog()?.content).toContain('优惠券没有加载出来'))
    await answer('cancel')
    expect(platform.rows(orders)).toHaveLength(count)
    platform.faults.length = 0
    // This tap fetches the coupon and shows it; only the next one orders, at the lower price.
    await submit()
    await sees('优惠券-￥10.00')
    await submit()
    await sees('支付成功')
    expect(order(platform)).toMatchObject({ discountMoney: '10.00' })
  })

  test('the order is there before the settings are, and a tap on its button is seen', async () => {
    const platform = createPlatform()
    // A silent call neither answers nor fails, so a page that waited for the settings would stay
    // empty.
    fault(platform, { path: '/api/config', kind: 'silent' })
    await openOrder(tea, {}, {}, platform)
    expect(seen()).toContain('商品数量共1件')
    const button = screen().getByText('提交订单')
    await submit()
    expect(button.getAttribute('aria-busy')).toBe('true')
  })

  /** The server hears the call, but its answer is lost. */
  function loseAnswer(path: string) {
    // Keeps the fetch in place at the time of the call and puts it back at the first matching
    // request, so just one answer is lost and a repeated call gets through. Other requests pass
    // unchanged.
    const send = globalThis.fetch
    vi.stubGlobal('fetch', async (address: string, options?: RequestInit) => {
      const reply = await send(address, options)
      if (!address.includes(path)) return reply
      vi.stubGlobal('fetch', send)
      throw new TypeError('network')
    })
  }

  test('an order whose answer was lost is made once', async () => {
    const platform = await openOrder(tea)
    const count = platform.rows(orders).length
    loseAnswer('/api/order/save')
    await submit()
    // The page cannot tell a lost answer from a lost request and says that nothing was submitted,
    // though the server has saved the order. The next tap must find that order instead of adding
    // one.
    expect(toast()).toBe('网络不给力，订单还没有提交，请重试')
    await submit()
    await sees('支付成功')
    expect(platform.rows(orders)).toHaveLength(count + 1)
  })

  test('an order whose payment did not start is held, and paid by the same button', async () => {
    const platform = await openOrder(tea)
    const count = platform.rows(orders).length
    loseAnswer('/api/order/weixin/pay')
    await submit()
    await sees('订单已提交，内容不能再修改，请完成支付')
    // The order exists by now, so its fields are locked; the button stays usable, as the next tap
    // shows.
    expect(screen().getByRole('group')).toHaveProperty('disabled', true)
    await submit()
    await sees('支付成功')
    expect(platform.rows(orders)).toHaveLength(count + 1)
    // The server was asked how the lost payment stands: none began anew.
    expect(sent(platform, '/api/order/weixin/pay')).toHaveLength(1)
    expect(order(platform)).toMatchObject({ state: 3, balancePayMoney: '56.07' })
  })

  test('nobody is told that a payment failed which nobody could ask about', async () => {
    const platform = await openOrder(tea, {}, { is_open_wallet: '', Is_Open_Point_Order: 0 })
    await submit()
    // Set once the cashier is open, so the payment succeeds but the question about it fails. The
    // page must then claim neither success nor failure.
    fault(platform, { path: '/api/order/check', kind: 'fail' })
    await leaveCashier(platform, 'pay')
    await sees('订单已提交，内容不能再修改，请完成支付')
    platform.faults.length = 0
    await submit()
    await sees('支付成功')
    // 59.90 plus 8.00 less 10.00 is paid at the cashier, with nothing from points or wallet.
    expect(order(platform)).toMatchObject({ state: 3, payMoney: '57.90' })
  })

  test('a check that hangs gives way when the buyer comes back again', async () => {
    const platform = await openOrder(tea, {}, { is_open_wallet: '', Is_Open_Point_Order: 0 })
    await submit()
    fault(platform, { path: '/api/order/check', kind: 'silent' })
    await leaveCashier(platform, 'pay')
    // New calls are answered again from here, but the check already sent still hangs. Coming back
    // has to start another one.
    platform.faults.length = 0
    // Fake time is on just around the second return, so 2000 ms pass at once; real timers are back
    // before settled waits.
    vi.useFakeTimers()
    comeBack()
    await vi.advanceTimersByTimeAsync(2000)
    vi.useRealTimers()
    await settled()
    expect(seen()).toContain('支付成功')
  })

  test('an order that does not come can be asked for again', async () => {
    const platform = createPlatform()
    fault(platform, { path: '/api/purchase/list', kind: 'fail', times: 1 })
    await openApp({
      route: '/product/subOrder/subOrder?ids=6001&merchantId=12&orderType=1',
      user: 1001,
      platform,
    })
    expect(seen()).toContain('订单没有加载出来')
    await tap('重试')
    await sees('明前特级龙井')
  })
})

test('whoever fetches his order says who he is, and hears when the store is closed', async () => {
  // Only Date is faked. Timers run on, which the waiting in this test depends on.
  vi.useFakeTimers({ now: NOON, toFake: ['Date'] })
  const platform = await openOrder(
    { ...tea, merchantId: 15, productId: 2102, skuId: 210200 },
    { merchantId: 15 },
  )
  await tap('自提')
  await sees('半夏养生·湖滨深夜馆')
  await type('请填写姓名', '')
  await submit()
  expect(toast()).toBe('请填写提货人和提货电话')
  // The space and the exclamation mark are removed on the way: the order below holds the bare
  // name.
  await type('请填写姓名', '小 满！')
  await submit()
  await vi.waitFor(() =>
    expect(dialog()).toMatchObject({
      content: expect.stringMatching(/14:00-02:00期间提货！$/),
      confirmText: '同意',
    }),
  )
  const count = platform.rows(orders).length
  await answer('cancel')
  expect(platform.rows(orders)).toHaveLength(count)
  await submit()
  await answer('confirm')
  await sees('支付成功')
  // Fetched by the buyer, the order has no freight.
  expect(order(platform)).toMatchObject({ mode: 1, name: '小满', expressFee: undefined })
})

test('goods from abroad ask for the buyer’s papers', async () => {
  const platform = await openOrder({ productId: 2107, skuId: 210700 }, { orderType: 10 })
  await sees('海关规定')
  // Both fields share one placeholder, so they are told apart by their order: name first, then
  // number.
  const [name, number] = screen().getAllByPlaceholderText<HTMLInputElement>('必填')
  const fill = (field: HTMLInputElement, text: string) => {
    field.value = text
    field.dispatchEvent(new Event('input'))
  }
  // The button is tapped before each field is filled, so each refusal appears in turn and the step
  // after it removes its cause.
  for (const [refusal, step] of [
    ['请填写购买人', () => fill(name!, '林小满')],
    ['请填写身份证号码', () => fill(number!, '33010619900307281X')],
  ] as const) {
    await submit()
    expect(toast()).toBe(refusal)
    step()
  }
  await submit()
  await leaveCashier(platform, 'pay')
  expect(order(platform)).toMatchObject({ orderType: 10, mode: 2, state: 3 })
})

test.each([
  [
    'a service',
    { productId: 2109, skuId: 210900 },
    18,
    '使用方式到店',
    { orderType: 18, state: 4, mode: 1 },
  ],
  [
    'online goods',
    { productId: 2405, skuId: 240500 },
    17,
    '仅用于接收商品核销码或核销链接',
    { orderType: 17, state: 4 },
  ],
  [
    'a prescription drug',
    { productId: 2108, skuId: 210800 },
    1,
    '订单中包含处方药',
    { isOtc: 1, state: 20, mode: 3 },
  ],
])('%s', async (_, row, orderType, text, result) => {
  const platform = await openOrder(row, { orderType })
  await vi.waitFor(() => expect(seen().replace(/ /g, '')).toContain(text))
  await submit()
  // If the wallet covers the sum, the page for a finished payment opens directly and there is no
  // cashier to leave.
  if (route() !== 'product/pay/pay') await leaveCashier(platform, 'pay')
  await sees('支付成功')
  expect(order(platform)).toMatchObject(result)
  // State 20 still needs a prescription, so the way to get one is offered there and in no other
  // case.
  expect(seen().includes('去开处方')).toBe(result.state === 20)
})

test('goods with an agreement are ordered once it is accepted', async () => {
  const platform = await openOrder({ productId: 2209, skuId: 220900 })
  await submit()
  await sees('代言人协议')
  await tap('拒绝')
  // Refusing is not remembered, so the next tap brings the agreement up again.
  await submit()
  await tap('同意')
  expect(getStorage('isAgreeXz')).toBe(true)
  // Accepting does not submit by itself; the button has to be tapped once more.
  await submit()
  await sees('支付成功')
  expect(order(platform).state).toBe(3)
})

test('a closed store ends an order where every store has its own prices', async () => {
  const platform = createPlatform()
  platform.rows(configuration)[0]!.Is_Store_Price_Stock = 1
  // Replaces the store's details by an answer that says it is not open for business.
  fault(platform, { path: '/api/merchant/detail', kind: 'answer', data: { id: 12, isBusiness: 0 } })
  await openApp({
    route: '/product/subOrder/subOrder?ids=6001&merchantId=12&orderType=1',
    user: 1001,
    platform,
  })
  expect(toast()).toBe('该门店暂未营业，因各门店价格不同，请重新下单')
  // Elsewhere another store could be chosen, but here the prices would differ, so the button is
  // turned off. The property holds the text 'true', not a boolean.
  expect(screen().getByText('提交订单')).toHaveProperty('ariaDisabled', 'true')
})
