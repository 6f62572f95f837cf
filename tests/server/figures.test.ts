/*
 * Checks that figures shown to people follow from what others did: purchases, sales, learners,
 * appointments and rewards. The tests mostly read a figure, act through the API or the tables, and
 * read it again, so they compare differences and do not depend on the starting records. Purchases
 * share one helper that goes from choosing a product to a booked payment.
 */
import { expect, test } from 'vitest'
import type { Activity } from '@/records/activity'
import type { Lesson } from '@/records/lesson'
import { sellerOf, soldIn } from '@server/steps/promotion/sales'
import { carers } from '@server/tables/clinic/experts'
import { dayAhead, roster } from '@server/tables/clinic/roster'
import { pointsOf } from '@server/tables/loyalty/points'
import { book, payments } from '@server/tables/order/payments'
import { formAnswers } from '@server/tables/store/formAnswers'
import { ask } from './client'

const LIN = expect.stringMatching(/lin.png$/)

type Person = ReturnType<typeof ask>

/**
 * Runs in a fixed order, since each step needs the id from the one before. `what` must name the
 * product and may replace the quantity or the merchant of the piece, but the saved order is always
 * for merchant 11.
 */
async function buy({ platform, post, send }: Person, what: object) {
  const piece = { quantity: 1, merchantId: 11, ...what }
  const ids = await post<string>('/api/purchase/direct/buy', piece)
  const described = { ids, merchantId: 11, mode: 1, userName: '林小满', phone: '13800000001' }
  const id = await post<number>('/api/order/save', described)
  await send('/api/order/v2/weixin/pay', { id })
  // Paying leaves the new payment as the last row, and booking it stands in for the payment
  // provider's confirmation. Nothing may add another payment in between.
  book(platform, platform.rows(payments).at(-1)!)
}

test('what somebody buys is told on the pages of the shop, a medicine excepted', async () => {
  const customer = ask(1001)
  const latest = () => customer.get<{ productName: string }[]>('/api/product/buyDynamic')
  await buy(customer, { productId: 2010, skuId: 201000 })
  const [first, ...others] = await latest()
  expect(first).toMatchObject({
    avatar: LIN,
    time: '刚刚',
    productName: expect.stringMatching('壶'),
  })
  expect(others.map(({ productName }) => productName).join()).not.toContain('阿莫西林')
})

test('whoever buys at an activity is the first of its buyers', async () => {
  const customer = ask(1001)
  const offer = () => customer.get<Activity>('/api/activity/detail', { id: 7200 })
  const before = await offer()
  await buy(customer, { productId: 2007, skuId: before.skuId, activityId: 7200 })
  const after = await offer()
  // Both counts are converted first, because a count that came as text would be joined: '12' + 1
  // is '121'.
  expect(Number(after.payQuantity)).toBe(Number(before.payQuantity) + 1)
  // The newest buyer comes first and at most three of the earlier ones follow, so the list never
  // grows beyond four.
  expect(after.dtoList).toEqual([{ avatar: LIN }, ...before.dtoList!.slice(0, 3)])
})

test('what a customer buys is a sale of the colleague who advises him', async () => {
  const adviser = ask(1005)
  const { platform, get } = adviser
  const sales = () =>
    get<object[]>('/api/v3/distribution/commission/achievementList', { limit: 99 })
  const before = (await sales()).length
  // Looks for an order credited to somebody else, because one that is already the adviser's could
  // not add to his list.
  const [sold] = soldIn(platform).filter((order) => sellerOf(platform, order).uid !== 1005)
  // Put at the front, so that this adviser comes before any other carer already listed for the
  // customer.
  platform.rows(carers).unshift({ uid: sold!.uid, advisorId: 1005 })
  // Not exactly one more: the customer may have several orders, and all of them can move to the
  // adviser.
  expect((await sales()).length).toBeGreaterThan(before)
})

test('a course counts whoever begins it, once', async () => {
  const { get, post } = ask(1001)
  const learners = async () => {
    const { list } = await get<{ list: Lesson[] }>('/api/lesson/list')
    return Number(list.find(({ id }) => id === 8401)!.virtualSales)
  }
  const before = await learners()
  // Both chapters belong to course 8401, so the count must rise by one for the learner and not by
  // two.
  for (const catalogId of [840_101, 840_102])
    await post('/api/lesson/play/progress', { catalogId, type: 1, duration: 3 })
  expect(await learners()).toBe(before + 1)
  const opened = await get('/api/lesson/detail', { id: 8401 })
  // The detail page has to agree with the list, which is where the number was read before.
  expect(opened).toMatchObject({ virtualSales: before + 1, catalogTotal: 6 })
})

test('a doctor’s appointments count whoever has a number', async () => {
  const { platform, get, post } = ask(1001)
  const booked = async () =>
    (await get<{ registerNum: number }>('/api/v3/professional/getInfo', { id: 2604 })).registerNum
  const before = await booked()
  // Only a slot from the next day on that nobody has taken can be booked here.
  const slot = platform
    .rows(roster)
    .find((each) => each.expertId === 2604 && each.date >= dayAhead(platform, 1) && !each.taken)!
  const patient = { name: '林小满', phone: '13800000001' }
  await post('/api/rostering/v3/create', {
    id: slot.id,
    merchantId: slot.merchantId,
    ...patient,
  })
  expect(await booked()).toBe(before + 1)
})

test('an officer of the brand is rewarded for whom he brings, whose form is a lead of his', async () => {
  const { platform, get, post } = ask(1001)
  const path = '/api/v3/brand/recommend/officer'
  await post(`${path}/add`)
  // Read after joining, so that points given for joining itself would not be mistaken for the
  // reward.
  const points = pointsOf(platform, 1001)
  await post('/api/wxapp/login', { openId: 'without a phone', pid: 1001 })
  const customer = { mobile: '13911112222', code: '1234', pid: 1001 }
  const { id: uid } = await post<{ id: number }>('/api/mobileLogin', customer)
  // Of the three sign-ins that name the officer, the one without a phone and this repeated one
  // bring nothing. Only the first with a number counts, hence 5 points and not 10 or 15.
  await post('/api/mobileLogin', customer)
  // The form is filled in by the customer just brought, and that link alone makes it the officer's
  // single lead, shown as `niche: 1`.
  platform.rows(formAnswers).push({ id: 1, formId: '1', uid, valueList: [] })
  expect(await get(`${path}/reward`)).toMatchObject({ integral: 5 })
  expect(pointsOf(platform, 1001)).toBe(points + 5)
  expect(await get(`${path}/myRank`)).toMatchObject({ niche: 1 })
})
