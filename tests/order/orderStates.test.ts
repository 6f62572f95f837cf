/*
 * Pins the order and refund rules against tables of cases, calling them directly without opening
 * the app. Small builders make an order or a refund request with defaults, and each case overrides
 * just what it is about. Open steps and progress are flattened into strings in which ✓ marks a
 * reached stage, so a single comparison covers wording, order and reach. The later cases work out
 * refund sums, given in yuan and expected in cents, and group the refundable pieces by shipment.
 */
import { describe, expect, test } from 'vitest'
import type { AfterSale } from '@/records/afterSale'
import type { Order } from '@/records/order'
import {
  refundHintText,
  refundNotice,
  refundProgress,
  refundSteps,
  requestSteps,
} from '@/rules/order/afterSale'
import { allowedSteps, isPartlyPaid, progressOf, specsOf } from '@/rules/order/order'
import { openToRefund, refundAmount, refundGroups } from '@/rules/order/refund'

/**
 * The spread comes last, so whatever a case passes replaces the default whole, including
 * `products`. The three sums all start at 100.00, which the refund cases further down count on.
 */
const order = (more: Partial<Order> = {}): Order => ({
  id: 1,
  state: 3,
  stateName: '待发货',
  orderType: 1,
  mode: 2,
  createDate: '',
  money: '100.00',
  actualMoney: '100.00',
  payMoney: '100.00',
  merchantId: 11,
  products: [{ id: 1, title: '茶', pic: '', quantity: 1, salePrice: 100, productForm: 1 }],
  ...more,
})

/** The steps that are open, and "progress | what is reached of it". */
const summary = (more: Partial<Order>, isCardUsed?: boolean) => {
  const of = order(more)
  // `Object.entries` keeps the order in which `allowedSteps` writes its keys, so the expected
  // strings fix that order too: "askRefund rate" would fail where "rate askRefund" is expected.
  const open = Object.entries(allowedSteps(of, isCardUsed)).flatMap(([name, is]) =>
    is ? name : [],
  )
  const reached = progressOf(of).map(({ text, isReached }) => text + (isReached ? '✓' : ''))
  return [open.join(' '), reached.join(' ')]
}

// The columns are the name, the overrides, the open steps and the progress. An empty progress
// means that `progressOf` gives no stages, as for states 8 and 30. `orderType` comes both as a
// number and as text, so the rules have to take '28' as well as 18.
test.each<[string, Partial<Order>, string, string]>([
  ['unpaid', { state: 1, stateName: '待付款' }, 'cancel pay', '待付款✓ 待发货 待收货 已完成'],
  ['paid', { isReminder: '1' }, 'remind askRefund askService', '待付款✓ 待发货✓ 待收货 已完成'],
  ['to be picked up', { state: 4, mode: 1 }, 'askRefund', '待付款✓ 待自提✓ 已自提'],
  ['on its way', { state: 5 }, 'receive askRefund', '待付款✓ 待发货✓ 待收货✓ 已完成'],
  [
    'completed',
    { state: 7, isEvaluate: 0 },
    'rate askRefund shopOn',
    '待付款✓ 待发货✓ 待收货✓ 已完成✓',
  ],
  ['cancelled', { state: 8 }, 'delete shopOn', ''],
  ['being refunded', { state: 30 }, 'shopOn', ''],
  [
    'without its prescription',
    { state: 22, stateName: '开方失败', isOtc: 1 },
    'prescribe askRefund',
    '待付款✓ 开处方✓ 开方失败✓ 重新开方 待发货 待收货 已完成',
  ],
  [
    'of a group',
    { orderType: 4, groupId: 9 },
    'showGroup askService',
    '待付款✓ 待发货✓ 待收货 已完成',
  ],
  ['of packaging', { orderType: '28', state: 7 }, 'shopOn', '待付款✓ 待发货✓ 待收货✓ 已完成✓'],
  ['of a service', { orderType: 18, state: 4, mode: 1 }, 'askRefund', '待付款✓ 待核销✓ 已完成'],
])('an order %s', (_, more, open, progress) => {
  expect(summary(more)).toEqual([open, progress])
})

test('a used service card ends the way to a refund', () => {
  // Only the open steps are compared here. With `isCardUsed` true, `showCards` is offered and
  // `askRefund` is missing.
  expect(summary({ orderType: 18, state: 7 }, true)[0]).toBe('showCards shopOn')
})

// Further payments need something paid, something still owed and an order that is still running.
// In the third row the goods at 0.7 and the fee of '0.1' make exactly the 0.8 paid, so nothing is
// owed. The fee is text, which a bare + would join on, and as floating-point numbers the two add
// up to 0.7999999999999999.
test.each<[Partial<Order>, boolean]>([
  [{ actualMoney: '33.10', money: '99.30' }, true],
  [{ actualMoney: 0 }, false],
  [{ money: 0.7, expressFee: '0.1', actualMoney: 0.8 }, false],
  [{ actualMoney: 50, state: 8 }, false],
  [{ actualMoney: 50, state: 40 }, false],
  [{ actualMoney: 50, orderType: 1 }, false],
])('a deposit order with %j takes further payments: %s', (more, expected) => {
  // `more` follows the 22, so the last case can turn the order back into type 1 and expect false.
  expect(isPartlyPaid(order({ orderType: 22, ...more }))).toBe(expected)
})

// Values may come from a list, from JSON text or from a plain string. Blank values and null
// entries drop out, and text that is no valid JSON gives an empty list instead of throwing.
// Entities are decoded once only: `&amp;lt;` becomes `&lt;` and not `<`, while an unknown one such
// as `&other;` stays as it is.
test.each([
  [{ propertiesList: [{ value: '大' }, { value: '' }] }, ['大']],
  [{ specs: '[{"value":"红"},null]' }, ['红']],
  [
    { propertiesList: [{ value: '&lt;5kg&nbsp;A&amp;lt;B &other;' }] },
    ['<5kg\u00a0A&lt;B &other;'],
  ],
  [{ specs: 'DEFAULT_SKU' }, []],
  [{ specs: '[{broken' }, []],
  [{ properties: '500个/箱' }, ['500个/箱']],
  [{}, []],
])('a specification %j reads %j', (row, values) => {
  expect(specsOf(row as object)).toEqual(values)
})

/**
 * The time fields hold words instead of dates, so an expected text ending in "approved" proves
 * that the rule picked `refundGoodReviewTime` and not one of its neighbours.
 */
const entry = (refundState: number, refundType = 1, refundMethod?: number): AfterSale => ({
  id: 1,
  refundState,
  refundType,
  refundMethod,
  refundMoney: 10,
  refundReviewTime: 'reviewed',
  refundGoodReviewTime: 'approved',
  refundOverTime: 'over',
  expressTime: 'sent',
  receiveTime: 'received',
  createDat: 'asked',
})

// For `refundType` 2 the return method shapes the path. In state 35 a request without a method
// offers `chooseWay`, and one with method 1 offers `send`. In state 36 methods 2 and 3 go without
// the stage 待寄回 that method 1 has.
describe('a request for a refund', () => {
  /** The same state reads differently below an item, above the order, and on its own page. */
  test.each<[AfterSale, item: string, above: string, steps: string, latest: string, open: string]>([
    [
      entry(30),
      '您已提交退款申请，等待审核中',
      '您已提交退款申请，等待审核中 asked',
      '待审核✓ 退款中 已退款',
      '您已提交退款申请，等待审核中',
      'withdraw',
    ],
    [
      entry(32),
      '您提交的退款申请，审核失败，请联系商家',
      '您提交的退款申请，审核失败，请联系商家 over',
      '待审核✓ 审核失败✓',
      '您提交的退款申请，审核失败 over',
      '',
    ],
    [
      entry(40),
      '您提交的退款申请审核完成，等待卖家退款中',
      '您已提交退款申请，等待审核中 asked',
      '待审核✓ 退款中✓ 已退款',
      '您提交的退款申请审核完成，等待卖家退款中 approved',
      'withdraw',
    ],
    [entry(42), '退款失败', '退款失败', '待审核✓ 退款中✓ 退款失败✓', '退款失败', ''],
    [entry(43), '退款完成', '退款完成 over', '待审核✓ 退款中✓ 已退款✓', '退款成功 over', ''],
    [entry(49), '已取消售后', '', '待审核✓ 已取消售后✓', '已取消售后 over', ''],
    [
      entry(35, 2),
      '您提交的退款申请审核完成,请选择退货方式',
      '您提交的退款申请审核完成,请选择退货方式 approved',
      '待审核✓ 退款中 已退款',
      '您提交的退款申请审核完成,请选择退货方式 approved',
      'chooseWay withdraw',
    ],
    [
      entry(35, 2, 1),
      '您提交的退款申请审核完成，请填写物流信息',
      '您提交的退款申请审核完成，请填写物流信息 approved',
      '待审核✓ 待寄回✓ 退货中 退款中 已退款',
      '您提交的退款申请审核完成，请填写物流信息 approved',
      'send withdraw',
    ],
    [
      entry(36, 2, 1),
      '商品已寄回，等待卖家确认收货',
      '商品已寄回，等待卖家确认收货 sent',
      '待审核✓ 待寄回✓ 退货中✓ 退款中 已退款',
      '商品已寄回，等待卖家确认收货 sent',
      'withdraw',
    ],
    [
      entry(36, 2, 2),
      '您提交的退款申请审核完成，请您把商品送回门店',
      '您提交的退款申请审核完成，请您把商品送回门店 approved',
      '待审核✓ 退货中✓ 退款中 已退款',
      '您提交的退款申请审核完成，请您把商品送回门店 approved',
      'withdraw',
    ],
    [
      entry(36, 2, 3),
      '商品已寄回，等待卖家确认收货',
      '商品已寄回，等待卖家确认收货 approved',
      '待审核✓ 退货中✓ 退款中 已退款',
      '商品已寄回，等待卖家确认收货 approved',
      'withdraw',
    ],
    [
      entry(39, 2, 1),
      '您寄回的商品卖家已接收，等待卖家退款中',
      '您寄回的商品卖家已接收，等待卖家退款中 received',
      '待审核✓ 待寄回✓ 退货中✓ 退款中✓ 已退款',
      '您寄回的商品卖家已接收，等待卖家退款中 received',
      'withdraw',
    ],
  ])('%j', (request, item, above, steps, latest, open) => {
    const { refundType } = request
    const notice = refundNotice(order({ orderRefundList: [request] }))
    // The first entry of `refundProgress` counts as the latest one.
    const [newest] = refundProgress(request, refundType)
    const can = Object.entries(requestSteps(request, refundType)).flatMap(([name, is]) =>
      is ? name : [],
    )
    // Missing parts are dropped, so a request without a notice, as in state 49, reads as an empty
    // string and not as "undefined".
    const read = (...parts: (string | undefined)[]) => parts.filter(Boolean).join(' ')
    expect([
      refundHintText(request),
      read(notice?.text, notice?.note),
      refundSteps(request, refundType)
        .map(({ text, isReached }) => text + (isReached ? '✓' : ''))
        .join(' '),
      read(newest?.text, newest?.time),
      can.join(' '),
    ]).toEqual([item, above, steps, latest, open])
  })

  // The `$` ties the reason to the end of the text. Both the word for the request and the label
  // before the reason change with `refundType`.
  test('says why it was refused, where a reason was given', () => {
    const refundFalseRes = '已拆封'
    expect(refundHintText({ ...entry(32), refundFalseRes })).toMatch(/请联系商家；原因：已拆封$/)
    expect(refundHintText({ ...entry(32, 2), refundFalseRes })).toMatch(
      /退货申请，审核失败，请联系商家；失败原因：已拆封$/,
    )
  })
})

const former = (refundMoney: number, refundState: number) => ({
  ...entry(refundState),
  refundMoney,
})

test.each<[string, Partial<Order>, [money: number | string, quantity: number][], number]>([
  [
    'without anything held back',
    {},
    [
      ['33.30', 2],
      [0.1, 1],
    ],
    6670,
  ],
  ['for everything, less the coupon', { difference: 10 }, [[100, 1]], 9000],
  ['that leaves enough for the coupon', { difference: 10 }, [[90, 1]], 9000],
  ['that eats into the coupon', { difference: 10 }, [[95, 1]], 8500],
  ['after another one', { difference: 10, orderRefundList: [former(50, 43)] }, [[50, 1]], 4000],
  [
    'of pieces that cost less than the coupon',
    { difference: 40, orderRefundList: [former(40, 43)] },
    [[30, 1]],
    2000,
  ],
  [
    'after others that came to nothing',
    { difference: 10, orderRefundList: [former(50, 32), former(50, 49), former(50, 42)] },
    [[50, 1]],
    5000,
  ],
])('a refund %s', (_, more, pieces, expected) => {
  const chosen = pieces.map(([money, refundQuantity]) => ({ money, refundQuantity }))
  expect(refundAmount(order(more), chosen).money).toBe(expected)
})

test('a refund names its pieces shipment by shipment, and leaves out what was refunded', () => {
  // Two pieces were delivered at 10.05 each. A `refundStock` of 2 therefore means that none is
  // left to refund.
  const item = (orderProductId: number, deliverId: number, refundStock = 0) => ({
    productId: orderProductId,
    productName: '',
    pic: '',
    money: '10.05',
    deliverQuantity: 2,
    shouldQuantity: 2,
    refundStock,
    orderProductId,
    deliverId,
  })
  const shipment = (
    id: number,
    isRefundStock: number,
    ...extendDTOList: ReturnType<typeof item>[]
  ) => ({
    id,
    orderId: 1,
    state: 4,
    mode: 2,
    isRefundStock,
    extendDTOList,
  })
  // Item 2 drops out because both its pieces are refunded, and shipment 8 because its
  // `isRefundStock` is 0.
  const open = openToRefund([
    shipment(7, 1, item(1, 7), item(2, 7, 2), item(3, 7)),
    shipment(8, 0, item(4, 8)),
    shipment(9, 1, item(5, 9)),
  ])
  const chosen = open.flatMap(({ items }) => items).map((each) => ({ ...each, refundQuantity: 2 }))
  // The groups are rebuilt from the `deliverId` of each item, since the list was flattened before.
  // Shipment 7 comes to 2 × 10.05 for each of two items, so '40.20', as text with two decimals.
  expect(
    refundGroups(chosen).map(({ deliverId, refundMoney, refundProductList }) => [
      deliverId,
      refundMoney,
      refundProductList.map(({ orderProductId }) => orderProductId),
    ]),
  ).toEqual([
    [7, '40.20', [1, 3]],
    [9, '20.10', [5]],
  ])
})
