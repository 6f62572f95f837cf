/*
 * Checks the rules behind ordering as plain functions, with no app and no platform: amounts,
 * delivery ways, kinds of order, delivery times, opening hours, stores and buyers. The cases feed
 * prices, ways and flags both as text and as numbers, because the rules have to take either.
 * Amounts go in as units of money and come out in cents. Times are passed in as fixed dates, so
 * results don't depend on the day of the run.
 */
import { expect, test } from 'vitest'
import { deliveryOf } from '@/rules/delivery'
import {
  buyerProblem,
  sentType,
  storeAdvice,
  storeProblem,
  type Buyer,
} from '@/rules/order/checkout'
import { deliveryDays, isDeliverable } from '@/rules/order/deliverySlots'
import { orderAmounts, pointsFor, type OrderInputs } from '@/rules/order/orderAmounts'
import { closedNotice } from '@/rules/store/opening'

const row = (price: number | string, quantity = 1, more = {}) => ({ price, quantity, ...more })
const coupon = (couponFull: number | string, couponAmount: number | string) => ({
  couponFull,
  couponAmount,
})
/**
 * `ratio` is how many points make one unit of money: at 100, 115 points take 1.15 off, so 10.00
 * leaves 885 cents due. Without it points can't be used.
 */
const points = (held: number, ratio?: number | string) => ({ held, ratio })

// Deductions follow a fixed order: coupon, points, wallet, offline balance. For 30.00 with 500
// points at 100, 3000 - 500 - 1234 from the wallet leaves 1266 for the offline balance, far below
// the 99.00 it holds. Freight counts towards a coupon's threshold: 100 + 8 - 20 gives 8800. With a
// deposit row, 2 × 10.00 is due now and the ordinary row beside it adds to `goods` but not to
// `due`.
test.each<[string, OrderInputs, object]>([
  ['goods and freight', { rows: [row('33.30', 3)], freight: '8' }, { goods: 9990, due: 10790 }],
  [
    'freight helps to reach the coupon',
    { rows: [row(100)], freight: 8, coupon: coupon(100, '20') },
    { coupon: 2000, due: 8800 },
  ],
  [
    'a coupon at its exact threshold',
    { rows: [row(33.3, 3)], coupon: coupon('99.90', 9.9) },
    { due: 9000 },
  ],
  [
    'a coupon that asks for more',
    { rows: [row('99.90', 3)], coupon: coupon(300, 20) },
    { coupon: undefined, due: 29970 },
  ],
  [
    'a coupon above the amount leaves the balances alone',
    { rows: [row(5)], coupon: coupon(0, 8), points: points(500, 100), wallet: 5 },
    { points: 0, wallet: 0, due: 0 },
  ],
  [
    'points to the cent',
    { rows: [row(10)], points: points(115, '100') },
    { points: 115, due: 885 },
  ],
  [
    'more points than needed',
    { rows: [row(10)], points: points(1234, 100) },
    { points: 1000, due: 0 },
  ],
  [
    'points without a rate',
    { rows: [row(10)], points: points(1234) },
    { points: undefined, due: 1000 },
  ],
  [
    'points before the wallet before the offline balance',
    { rows: [row(30)], points: points(500, 100), wallet: '12.34', offline: 99 },
    { points: 500, wallet: 1234, offline: 1266, due: 0 },
  ],
  ['an empty wallet', { rows: [row(30)], wallet: '0.00' }, { wallet: undefined, due: 3000 }],
  [
    'a deposit row beside an ordinary one',
    { rows: [row(30, 2, { payMethod: '2', prepayment: 10 }), row(50)] },
    { goods: 11000, deposit: 2000, due: 2000 },
  ],
  [
    'points and money',
    { rows: [row('9.9', 2, { integral: '250' })] },
    { integral: 500, count: 2, due: 1980 },
  ],
  [
    'points that goods cost cover nothing else',
    { rows: [row('9.9', 1, { integral: 400 })], isPoints: true, points: points(500, 100) },
    { integral: 400, points: 100, due: 890 },
  ],
])('%s', (_, order, amounts) => {
  // Compares just the keys that a case lists. A key listed as undefined is therefore a check of
  // its own: that coupon or balance must not be used at all, which differs from an amount of 0.
  expect(orderAmounts(order)).toMatchObject(amounts)
})

test('what is taken off in points costs whole points, never more than there are', () => {
  // 333 cents at 30 points per unit are 99.9 points and cost 100. Without a rate the answer is 0
  // and not an error.
  expect([pointsFor(1000, '100'), pointsFor(333, 30), pointsFor(500, undefined)]).toEqual([
    1000, 100, 0,
  ])
})

// A way remains open if each row allows it: '[1,2]' beside '[1]' leaves 1, and '["2"]' counts like
// a 2. Some things override the rows: goods with `isOtc` '5' are fixed to 2, an order of type '2'
// is fixed to 1, and a small shop's own ways decide between 2 and 1, with 1 when it says nothing.
test.each<[string, [deliverWay: string | null, more?: object][], object, object]>([
  ['a free choice', [['[1,2]']], {}, { fixedWay: undefined, isJs: false }],
  ['pick-up only', [['[1,2]'], ['[1]']], {}, { fixedWay: 1 }],
  ['mail only', [['[1,2]'], ['["2"]']], {}, { fixedWay: 2 }],
  ['within the city', [['[1,3]']], {}, { fixedWay: undefined, isJs: true }],
  ['from abroad', [['[1,3]', { isOtc: '5' }]], {}, { fixedWay: 2, isJs: false }],
  ['a community’s order', [['[2,3]']], { orderType: '2' }, { fixedWay: 1, isJs: false }],
  ['a small shop that delivers', [['[1,2]']], { shopWays: ['3', 2, 1] }, { fixedWay: 2 }],
  ['a small shop without a word on it', [['[1,2]']], { shopWays: null }, { fixedWay: 1 }],
  ['services', [[null, { productForm: 2 }]], {}, { isFictitious: true }],
])('delivery: %s', (_, rows, seller, delivery) => {
  const all = rows.map(([deliverWay, more]) => ({ deliverWay, ...more }))
  expect(deliveryOf(all, seller)).toMatchObject(delivery)
})

test('an order keeps its kind, is ordinary, or goes within the city', () => {
  const sent = [
    ['5', '5', 3],
    ['5', '5', 1],
    ['18', '18', 2],
    ['3', '3', 1],
    ['20', '20', 1],
  ] as const
  // Type 5 survives only with mode 3 and otherwise becomes 1; 18 becomes 1 as well, while 3 and 20
  // are kept.
  expect(sent.map(([type, asked, mode]) => sentType(type, asked, mode))).toEqual([5, 1, 1, 3, 20])
})

/**
 * A date and time without an offset is read as local time, so the expected hours hold in whatever
 * zone the tests run. 2024 is a leap year, which puts 29 February between the 28th and 1 March.
 */
const at = (time: string) => new Date(`2024-02-28T${time}`)

test('today offers the hours that have not begun, and thirty days follow', () => {
  const slots = (time: string) => deliveryDays(at(time))[0]!.slots
  // An hour that has already begun is left out: at 10:30 the first slot is 11:00-12:00, and at
  // 23:00 the list is empty, though the day itself stays.
  expect([slots('07:10').length, slots('10:30')[0], slots('23:00')]).toEqual([
    15,
    '11:00-12:00',
    [],
  ])
  const days = deliveryDays(at('12:00'))
  expect(days.slice(0, 4).map(({ date, label }) => date + label)).toEqual([
    '2-28（今天）',
    '2-29（明天）',
    '3-1（后天）',
    '3-2（周六）',
  ])
  // Today is one of the thirty days, so index 29 is 29 days after 28 February: 28 March.
  expect([days.length, days[29]!.date]).toEqual([30, '3-28'])
  const times = ['2-28 12:00-13:00', '2-28 13:00-14:00', '2-29 9:00-10:00']
  // At exactly 12:00 the slot from 12:00 counts as begun and is refused, while 13:00 the same day
  // still passes.
  expect(times.map((time) => isDeliverable(time, at('12:00')))).toEqual([false, true, true])
})

test.each([
  ['09:00-21:00', '08:30', '本店暂末营业，请于09:00-21:00期间提货！'],
  ['09:00-21:00', '21:00', undefined],
  ['9：00-21：00', '21:01', '本店已歇业，请于次日9：00-21：00期间提货！'],
  ['14:00-02:00', '01:00', undefined],
  ['14:00-02:00', '12:00', '本店暂末营业，请于14:00-02:00期间提货！'],
  ['全天', '03:00', undefined],
])('hours %s at %s: %s', (hours, time, notice) => {
  // Thirty seconds are added to each time: 21:00:30 still counts as open until 21:00, and 21:01:30
  // does not. Hours that end before they start run past midnight, so 01:00 lies within 14:00-02:00
  // and 12:00 comes before it. Full-width colons are understood and repeated in the notice as they
  // were written.
  expect(closedNotice(hours, at(`${time}:30`))).toBe(notice)
})

test('a store serves an order when it is open and ships', () => {
  const store = { id: 11, title: '', type: 1, isBusiness: '1', isGoods: 1 }
  // For type '5' it is `isDistance` that decides whether it ships, so `isGoods: 0` does no harm
  // here, whereas it rules out the ordinary store.
  const shop = { ...store, type: '5', isGoods: 0, isDistance: 1 }
  const asked = [
    store,
    shop,
    null,
    { ...store, isBusiness: '0' },
    { ...store, isGoods: 0 },
    { ...shop, isDistance: 0 },
  ]
  expect(asked.map(storeProblem)).toEqual([
    undefined,
    undefined,
    '该门店不存在',
    '该门店暂未营业',
    '该门店暂不发货',
    '该门店暂不发货',
  ])
  // These are endings for a message, hence the leading comma; when the buyer is tied to his store
  // there is nothing to advise and the text is empty.
  expect([{}, { Is_Store_Price_Stock: '1' }, { User_Limit_Store: 1 }].map(storeAdvice)).toEqual([
    '，请切换门店',
    '，因各门店价格不同，请重新下单',
    '',
  ])
})

test('the first thing that is wrong with a buyer is named', () => {
  // A buyer without any problem, so that each case below shows the effect of its own change. The
  // identity number ends in a small x, which has to be accepted like a capital one.
  const buyer: Buyer = {
    mode: 1,
    isFictitious: false,
    isCrossBorder: false,
    merchantId: 11,
    userName: '小满',
    phone: '13800000001',
    addressId: 501,
    idcard: '33010619900307281x',
  }
  const abroad = { mode: 2, isCrossBorder: true }
  // What is asked for depends on the mode: a pick-up needs store, name and phone, while mail
  // passes without a name unless the goods come from abroad. The last identity number fails
  // because its month would be 13. For services, neither phone nor store is required.
  const wrong: [Partial<Buyer>, string | undefined][] = [
    [{}, undefined],
    [{ merchantId: undefined }, '请选择提货门店'],
    [{ phone: '' }, '请填写提货人和提货电话'],
    [{ phone: '12800000001' }, '请填写正确的手机号码！'],
    [{ userName: '小满😀' }, '请输入正确提货人姓名'],
    [{ mode: 2, merchantId: '' }, '请选择发货门店'],
    [{ mode: 3, addressId: undefined }, '请选择收货地址'],
    [{ mode: 2, userName: '' }, undefined],
    [{ ...abroad, userName: '' }, '请填写购买人'],
    [{ ...abroad, userName: 'Lin' }, '请输入正确真实姓名（至少2位汉字）'],
    [{ ...abroad, idcard: '' }, '请填写身份证号码'],
    [{ ...abroad, idcard: '330106199013072811' }, '请输入正确的身份证'],
    [{ ...abroad }, undefined],
    [{ isFictitious: true, phone: '', merchantId: undefined }, undefined],
  ]
  expect(wrong.map(([change]) => buyerProblem({ ...buyer, ...change }))).toEqual(
    wrong.map(([, problem]) => problem),
  )
})
