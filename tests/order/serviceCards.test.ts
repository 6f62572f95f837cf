/*
 * Follows cards of prepaid visits through purchase, use, refund, gift and appointment, and then
 * coupons that are redeemed at the same counter. The helper buys puts a paid order on a new
 * platform and returns its visits as live rows, on which asksRefund, serves and books then act.
 * These three sign in the person they need, so the current user changes with each call and a later
 * request runs as whoever came last. Results are read from stateOf, stateOfUse and the `ok` of
 * replies, or from a page where the page itself matters.
 */
import { answer, openApp, route, seen, sees, signIn, tap, toast } from '../support/app'
import { play } from '../support/backstage'
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import type { Platform } from '@server/platform'
import { stateOfUse } from '@server/steps/loyalty/serviceCards'
import type { Appointment } from '@/records/appointment'
import { splitOff } from '@server/steps/order/deliveries'
import { dispatch } from '@server/steps/order/heldOrder'
import { appointments } from '@server/tables/clinic/appointments'
import { dayAhead, roster } from '@server/tables/clinic/roster'
import { takenCoupons } from '@server/tables/loyalty/coupons'
import { cardUses } from '@server/tables/loyalty/serviceCards'
import { afterSales } from '@server/tables/order/afterSales'
import { orders } from '@server/tables/order/orders'
import { stateOf } from '@server/tables/order/orderState'
import { purchases } from '@server/tables/order/purchases'
import { navigateTo } from '@/kit/pages'
import { getRequest, postRequest } from '@/utils/request'

const BUYER = 1001
const FRIEND = 1004
const KEEPER = 1002
/** Five visits for 498.00, served at the keeper's store 11 among others. */
const CARD = {
  productId: 2111,
  skuId: 211100,
  merchantId: 11,
  purchaseType: 1,
  addType: 1,
} as const

/** Somebody buys such cards and has paid for them. */
async function buys(quantity = 1, ids = '77') {
  const platform = createPlatform()
  // Both lines are put among the purchases each time, and `ids` decides what is ordered: '77' is
  // the card alone, '77,78' adds the chestnuts. They share the store and the quantity of the card.
  const chestnuts = { productId: 2303, skuId: 230300 }
  platform
    .rows(purchases)
    .push(
      { ...CARD, id: 77, uid: BUYER, quantity },
      { ...CARD, ...chestnuts, id: 78, uid: BUYER, quantity },
    )
  await openApp({ platform, user: BUYER })
  const sent = { ids, mode: 1, orderType: 1, merchantId: 11, userName: '林小满' }
  await postRequest('/api/order/save', { ...sent, phone: '13800000001' })
  // The payment is written into the row instead of going through the cashier. Dispatch follows it,
  // and the visits are collected last.
  const order = Object.assign(platform.rows(orders).at(-1)!, { payTime: platform.daysAgo(0) })
  dispatch(platform, order)
  // Visits hang on the line of the card, 77. One card yields five rows and two cards yield ten,
  // which the tests address by position.
  const uses = platform.rows(cardUses).filter(({ orderProductId }) => orderProductId === 77)
  return { platform, order, uses }
}

async function asksRefund(platform: Platform, orderId: number, refundQuantity = 1) {
  signIn(platform, BUYER)
  const pieces = [{ refundProductList: [{ orderProductId: 77, refundQuantity }] }]
  const { ok } = await postRequest('/api/orderRefund/save', {
    orderId,
    refundType: 1,
    refundReason: 1,
    refundMoney: 498 * refundQuantity,
    jsonStr: JSON.stringify(pieces),
  })
  return ok
}
/** The keeper's store serves the visit that this code is for. */
async function serves(platform: Platform, code: string) {
  // The keeper stays signed in afterwards, so a test that goes on as the buyer has to sign in
  // again.
  signIn(platform, KEEPER)
  return (await postRequest('/api/v3/secondary/card/write', { code })).ok
}

test.each([18, 16, 2])(
  'the first visit ends an order of type %i: no money back, and the others are served',
  async (orderType) => {
    const { platform, order, uses } = await buys()
    // A card bought alone makes an order of type 18. The type is overwritten here so that the same
    // purchase can stand for the other kinds as well.
    order.orderType = orderType
    signIn(platform, KEEPER)
    const part = { id: order.id, deliverId: order.deliverList![0]!.id }
    // The delivery of a card cannot simply be confirmed; a code of a visit is required, and the
    // order stays in state 4.
    expect((await postRequest('/manage/v3/order/deliver/confirm', part)).ok).toBe(false)
    expect([toast(), stateOf(order, platform)]).toEqual(['请核销次卡的核销码', 4])

    expect(await serves(platform, uses[0]!.code)).toBe(true)
    // One visit out of five is enough to move the order from 4 to 7, and from then on a refund is
    // refused.
    expect(stateOf(order, platform)).toBe(7)
    expect(await asksRefund(platform, order.id)).toBe(false)
    const isUsed = await getRequest('/api/v3/secondary/card/isVerification', { orderId: order.id })
    expect(isUsed).toMatchObject({ ok: true, data: true })
    // The end of the order does not end the card: the other four codes still work, each once,
    // while the first is refused the second time.
    for (const { code } of uses.slice(1)) expect(await serves(platform, code)).toBe(true)
    expect(await serves(platform, uses[0]!.code)).toBe(false)
  },
)

test('the order of a card leads to its codes, and names none that the store refuses', async () => {
  const { order } = await buys()
  expect(order.orderType).toBe(18)
  navigateTo('/mine/order/order')
  await sees('查看券码')
  // The order has a code of its own, but a card is served by the codes of its visits, so the list
  // must not show that one.
  expect(seen()).not.toContain(order.code)
  await tap('查看券码')
  await sees('肩颈舒缓五次卡')
  expect(route()).toBe('service/secondCard/secondCard')
})

test('goods beside a card are fetched by the code of their order, and then the card is left', async () => {
  const { platform, order } = await buys(1, '77,78')
  navigateTo('/mine/orderDet/orderDet', { id: order.id })
  await sees(`核销码：${order.code}`)
  expect(seen()).toContain('自提点：')
  play(platform, `订单${order.id} `, '核销')
  navigateTo('/mine/order/order')
  // Fetching the goods does not complete the order. It still waits because no visit of the card
  // has been used.
  await sees(`待核销 核销码：${order.code}`)
})

test('codes rest while a refund is asked for and end with it, a friend’s too', async () => {
  const { platform, order, uses } = await buys()
  // A gift is a visit whose uid is the new holder and whose giver is the buyer. Writing both by
  // hand skips the steps of giving.
  Object.assign(uses[4]!, { uid: FRIEND, giver: BUYER })
  expect(await asksRefund(platform, order.id)).toBe(true)
  const request = platform.rows(afterSales).at(-1)!
  // A request that is merely pending already blocks all five codes, the friend's included; a
  // refusal by the store brings them back to state 1.
  for (const { code } of uses) expect(await serves(platform, code)).toBe(false)
  play(platform, `售后${request.id} `, '拒绝')
  expect(uses.map((use) => stateOfUse(platform, use))).toEqual([1, 1, 1, 1, 1])

  await asksRefund(platform, order.id)
  const second = platform.rows(afterSales).at(-1)!
  play(platform, `售后${second.id} `, '同意')
  play(platform, `售后${second.id} `, '付款')
  for (const { code } of uses) expect(await serves(platform, code)).toBe(false)
  // The codes are dead through the refund and not through use, so none of them may carry a time of
  // use.
  expect(uses.some(({ useTime }) => useTime)).toBe(false)
})

/** The buyer books one of his visits for tomorrow, and the store says yes. */
async function books(platform: Platform) {
  signIn(platform, BUYER)
  // Looks for a shift of store 11 tomorrow that belongs to no expert. The roster must hold one, or
  // the next lines fail.
  const slot = platform
    .rows(roster)
    .find(
      (each) => !each.expertId && each.merchantId === 11 && each.date === dayAhead(platform, 1),
    )!
  const { id: shiftId, date, merchantId } = slot
  const asked = { relationId: 77, type: 3, shiftId, date, merchantId, patientIds: 2801 }
  const { ok } = await postRequest('/api/rostering/v3/appointment', asked)
  expect(ok).toBe(true)
  const { id } = platform.rows(appointments).at(-1)!
  play(platform, `预约${id} `, '确认预约')
  // The last step is handed back as a function, so a test can choose its moment and can also
  // expect it to throw.
  return { id, served: () => play(platform, `预约${id} `, '服务完成') }
}

test('an appointment is done by a visit of its own customer on its day, or by the store', async () => {
  const { platform, order, uses } = await buys()
  const { id, served } = await books(platform)
  // Signs in as the buyer each time, since serves leaves the keeper signed in. A failed reply
  // gives false, which toBe does not confuse with state 0.
  const read = async () => {
    signIn(platform, BUYER)
    const reply = await getRequest<Appointment>('/api/rostering/v3/getAppointmentById', { id })
    return reply.ok && reply.data.state
  }
  // Three visits are tried against tomorrow's appointment. The first is the buyer's but used
  // today, the second is used tomorrow but held by the friend, and both leave state 0. The third
  // is the buyer's and used tomorrow, which gives 1.
  Object.assign(uses[1]!, { uid: FRIEND, giver: BUYER })
  expect(await serves(platform, uses[0]!.code)).toBe(true)
  const tomorrow = `${dayAhead(platform, 1)} 12:00:00`
  uses[1]!.useTime = tomorrow
  expect(await read()).toBe(0)
  uses[2]!.useTime = tomorrow
  expect(await read()).toBe(1)

  // With the third visit unused again, the store finishes the appointment itself. That takes a
  // visit from the card: the third one, the first that is both free and still the buyer's.
  uses[2]!.useTime = undefined
  served()
  expect(await read()).toBe(1)
  expect(uses.map(({ useTime }) => !!useTime)).toEqual([true, true, true, false, false])
  expect(stateOf(order, platform)).toBe(7)
})

test('nobody is served by a visit that was given away, or for money that is asked back', async () => {
  const { platform, order, uses } = await buys()
  const { served } = await books(platform)
  // With no visit left to the buyer the store cannot complete the service. Once they are his
  // again, a pending refund blocks it just the same, until it is refused.
  for (const use of uses) Object.assign(use, { uid: FRIEND, giver: BUYER })
  expect(served).toThrow('服务完成')
  for (const use of uses) use.uid = BUYER
  await asksRefund(platform, order.id)
  expect(served).toThrow('服务完成')
  play(platform, `售后${platform.rows(afterSales).at(-1)!.id} `, '拒绝')
  served()
  expect(uses.filter(({ useTime }) => useTime)).toHaveLength(1)
})

test('of two cards one is given back, the other is used', async () => {
  const { platform, order, uses } = await buys(2)
  await asksRefund(platform, order.id)
  const { id } = platform.rows(afterSales).at(-1)!
  play(platform, `售后${id} `, '同意')
  play(platform, `售后${id} `, '付款')
  // The refunded card takes the last five visits, now in state 3, and leaves the first five
  // usable.
  expect(uses.map((use) => stateOfUse(platform, use))).toEqual([1, 1, 1, 1, 1, 3, 3, 3, 3, 3])
  expect(await serves(platform, uses[0]!.code)).toBe(true)
  expect(stateOf(order, platform)).toBe(7)
  expect(await asksRefund(platform, order.id)).toBe(false)
})

test('whichever of her codes a store has served, the card that comes back takes all its visits along', async () => {
  const { platform, order, uses } = await buys(2, '77,78')
  splitOff(platform, order, order.deliverList![0]!, [1])
  // Position 7 lies in the second half of the ten visits, so the card that a store has begun is
  // not the first one.
  expect(await serves(platform, uses[7]!.code)).toBe(true)
  expect(await asksRefund(platform, order.id)).toBe(true)
  // Ten visits less the one served and the five returned leave four: the rest of the card that was
  // begun.
  expect(uses.filter((use) => stateOfUse(platform, use) === 1)).toHaveLength(4)
})

test('beside a card that is used, other goods stay what they are: fetched, or given back', async () => {
  const platform = createPlatform()
  // Two pieces of nuts go with one card here, which buys cannot set up because it gives both lines
  // the same quantity.
  const nuts = { ...CARD, id: 78, productId: 2303, skuId: 230300, uid: BUYER, quantity: 2 }
  platform.rows(purchases).push({ ...CARD, id: 77, uid: BUYER, quantity: 1 }, nuts)
  await openApp({ platform, user: BUYER })
  const sent = { ids: '77,78', mode: 1, orderType: 1, merchantId: 11, userName: '林小满' }
  await postRequest('/api/order/save', { ...sent, phone: '13800000001' })
  const order = platform.rows(orders).at(-1)!
  dispatch(platform, order)
  expect(await serves(platform, platform.rows(cardUses).at(-1)!.code)).toBe(true)

  await openApp({ route: '/merchant/order?tabIndex=3&merchantId=11', user: KEEPER, platform })
  await sees('栗子仁')
  signIn(platform, BUYER)
  const pieces = [{ refundProductList: [{ orderProductId: 78, refundQuantity: 1 }] }]
  const { ok } = await postRequest('/api/orderRefund/save', {
    orderId: order.id,
    refundType: 1,
    refundReason: 1,
    refundMoney: order.products[1]!.salePrice,
    jsonStr: JSON.stringify(pieces),
  })
  expect(ok).toBe(true)
})

test('whoever gets a visit as a gift gets a code of his own', async () => {
  const { platform, uses } = await buys()
  const [use] = uses
  // The old code is copied before the gift, because the row receives a new one; use!.code below
  // already reads the friend's.
  const { code } = use!
  play(platform, code, '转赠')
  signIn(platform, FRIEND)
  expect((await postRequest('/api/v3/secondary/card/give/receive', { id: use!.id })).ok).toBe(true)
  expect(await serves(platform, code)).toBe(false)
  expect(await serves(platform, use!.code)).toBe(true)
})

test('a store verifies codes that are for it, and learns nothing of others', async () => {
  const { platform, uses } = await buys()
  platform.rows(takenCoupons)[0]!.couponId = 1807
  // Reading about a code is tested apart from redeeming it, since a store must not even see the
  // details of what is not for it.
  const detail = async (code: string) => {
    signIn(platform, KEEPER)
    return (await getRequest('/api/v3/secondary/card/writeDetail', { code })).ok
  }
  expect(await detail(uses[1]!.code)).toBe(true)
  uses[1]!.productId = undefined
  uses[1]!.merchantName = '半夏养生·湖滨深夜馆'
  expect(await detail(uses[1]!.code)).toBe(false)
  expect(await serves(platform, uses[1]!.code)).toBe(false)
  expect(await detail('CK1901')).toBe(false)
  expect(toast()).toBe('该核销码不能在您的门店使用')
})

test.each(['CK1902', '1902'])('a coupon is redeemed at the store by %s, once', async (code) => {
  const platform = createPlatform()
  const route = '/merchant/writeDetail/index'
  await openApp({ route, query: { code }, user: KEEPER, platform })
  await sees('全场通用')
  await tap('确认核销')
  await answer('confirm')
  await sees('核销人员')
  expect(seen()).not.toContain('确认核销')
  // The code is spent after the first redemption, so the same store cannot write it off again.
  expect(await serves(platform, code)).toBe(false)
  await openApp({ route: '/merchant/record/index', user: KEEPER, platform })
  await sees('全场通用')
  await openApp({ route: '/mine/coupons/coupons', user: BUYER, platform })
  await sees('已使用(2)')
})

test.each([
  ['taken', 0, FRIEND],
  ['returned', 4, BUYER],
])('the link of a coupon that was %s is worth nothing at the counter', async (_, days, holder) => {
  // The platform reads this variable through a function, so raising it later moves its clock. Four
  // days are 4 × 86,400,000 = 345,600,000 ms, after which the friend can no longer take the gift.
  let now = Date.now()
  const platform = createPlatform({ now: () => now })
  await openApp({ user: BUYER, platform })
  await postRequest('/api/v3/coupon/give/share', { id: 1902 })
  now += days * 86_400_000
  signIn(platform, FRIEND)
  const { ok } = await postRequest('/api/v3/coupon/give/receive', { id: 1902 })
  expect(ok).toBe(holder === FRIEND)
  signIn(platform, 1003)
  const read = await getRequest('/api/coupon/user/info', { id: 1902 })
  // Gathers each run of digits in the reply, whichever field it stands in, and tries it as a
  // coupon code. Customer 1003, who neither gave nor took the coupon, must learn nothing that the
  // counter accepts.
  const told = new Set(JSON.stringify(read).match(/\d+/g))
  // Without this check an empty set would let the loop below pass without testing anything.
  expect(told).toContain('1902')
  for (const id of told) expect(await serves(platform, `CK${id}`)).toBe(false)
  // The coupon lives on under another id and keeps 1902 among its giftIds; only the code made from
  // the new id is honoured.
  const own = platform.rows(takenCoupons).find(({ giftIds }) => giftIds?.includes(1902))!
  expect(own.uid).toBe(holder)
  expect(await serves(platform, `CK${own.id}`)).toBe(true)
})
