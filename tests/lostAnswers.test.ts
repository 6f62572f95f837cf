/*
 * Checks that a request whose answer got lost can be sent again without doing its work twice. The
 * lost call does act on the server, so the tests compare what the tables hold before it, after it
 * and after the repeat. The other half is the opposite danger: a request that looks the same but
 * is meant anew, because it was undone, was already answered or comes from somebody else, must not
 * be swallowed as a repeat.
 */
import { expect, test } from 'vitest'
import { addresses } from '@server/tables/account/addresses'
import { relatives } from '@server/tables/account/relatives'
import { holdsNumber, registrations } from '@server/tables/clinic/registrations'
import { roster } from '@server/tables/clinic/roster'
import { comments } from '@server/tables/community/comments'
import { fabulous, posts } from '@server/tables/community/posts'
import { joins } from '@server/tables/loyalty/draws'
import { rechargeCards } from '@server/tables/loyalty/rechargeCards'
import { memberships } from '@server/tables/member/memberships'
import { afterSales } from '@server/tables/order/afterSales'
import { orders } from '@server/tables/order/orders'
import { payments } from '@server/tables/order/payments'
import { purchases } from '@server/tables/order/purchases'
import { uploads } from '@server/tables/prescription/uploads'
import { contracts } from '@server/tables/store/contracts'
import { formAnswers } from '@server/tables/store/formAnswers'
import { uploads as drawings } from '@server/tables/uploads'
import type { Platform } from '@server/platform'
import type { Table } from '@server/table'
import { getRequest, postRequest, toggle } from '@/utils/request'
import { fault, openApp, signIn } from './support/app'
import { play } from './support/backstage'

const KEEPER = 1002
const rowsOf =
  <T>(table: Table<T>) =>
  (platform: Platform) =>
    platform.rows(table).length

interface Sent {
  path: string
  /**
   * Called once, before the first send, and the same result is sent both times. It may also change
   * rows to prepare the call, as the split of a parcel and the contract do.
   */
  data: (platform: Platform) => Record<string, unknown>
  /** How many there are of what the call makes. */
  count: (platform: Platform) => number
  user?: number
}

/**
 * A split adds to the list inside order 5012, so the length of the orders table would not show it.
 */
const parcels = ({ rows }: Platform) =>
  rows(orders).find(({ id }) => id === 5012)!.deliverList!.length

/** A number at the clinic that costs nothing. */
function freeNumber(platform: Platform) {
  // All three must hold: no price, a truthy released and a date after today. The slot is searched
  // for instead of being named by id, so the choice follows the dates that the platform holds.
  const free = ({ money, date, released }: { money: number; date: string; released: number }) =>
    !money && released && date > platform.today()
  const { id, merchantId } = platform.rows(roster).find((slot) => slot.expertId && free(slot))!
  return { id, merchantId, name: '林小满', phone: '13800000001' }
}

test.each<Sent>([
  {
    path: '/api/userDrugPeople/newSave',
    data: () => ({ name: '林小禾', tel: '13900001234', idCard: '11010519491231002X' }),
    count: rowsOf(relatives),
  },
  {
    path: '/api/orderdurg/save',
    data: ({ rows }) => ({
      drugImgUrl: '/static/recipe.png',
      addressId: rows(addresses).find(({ uid }) => uid === 1001)!.id,
    }),
    count: rowsOf(uploads),
  },
  {
    path: '/api/v3/custom/form/submit',
    data: () => ({ formId: '7', valueList: [{ fieldId: 1, fieldValue: '想了解包装' }] }),
    count: rowsOf(formAnswers),
  },
  {
    path: '/api/rrLogs/activationCard',
    data: () => ({ cardId: 80010001, cardPW: '246810' }),
    // Cards are there before anybody activates them, so the ones with an owner are counted and not
    // the rows.
    count: ({ rows }) => rows(rechargeCards).filter(({ uid }) => uid).length,
  },
  {
    path: '/api/rostering/v3/create',
    data: freeNumber,
    count: rowsOf(registrations),
  },
  {
    path: '/api/v3/order/deliver/split',
    data({ rows }) {
      const order = rows(orders).find(({ id }) => id === 5012)!
      const [part] = order.deliverList!
      // The first parcel is put into state 1 before the request goes out. The list then asks for a
      // single piece of its first product, which shows as one more entry in deliverList.
      Object.assign(part!, { state: 1 })
      return { id: part!.id, list: [{ id: part!.extendDTOList[0]!.orderProductId, quantity: 1 }] }
    },
    count: parcels,
    user: KEEPER,
  },
  {
    path: '/api/order/weixin/pay',
    data: () => ({ id: 5001 }),
    count: rowsOf(payments),
  },
  {
    path: '/api/v3/activity/multi/joinDraw',
    data: () => ({ luckDrawId: 3401 }),
    count: rowsOf(joins),
  },
  {
    path: '/api/v3/morvane/contract',
    data({ rows }) {
      // The signer's address ends in 5.png and refers to this row, so the drawing has to be there
      // before the contract is sent.
      rows(drawings).push({ id: 5, type: 'image/png', content: '' })
      const signer = 'http://127.0.0.1/static/upload/5.png'
      return { bindId: 12, bindType: 1001, code: 'HT230012', type: 2, signer }
    },
    count: ({ rows }) => rows(contracts).filter(({ second }) => second).length,
    user: KEEPER,
  },
])(
  '$path is done once when its answer was lost, and answers as if nothing had been',
  async ({ path, data, count, user = 1001 }) => {
    const platform = await openApp({ user })
    const sent = data(platform)
    // Counted after data has run, since data may change rows itself, and before anything is sent.
    const before = count(platform)
    // With times at 1 only the first answer is lost; the second send reaches the server and its
    // answer comes back.
    fault(platform, { path, kind: 'lost', times: 1 })
    expect(await postRequest(path, sent)).toMatchObject({ ok: false })
    const again = await postRequest(path, sent)
    expect(again).toMatchObject({ ok: true })
    // A recharge card answers 1 where it has been used already, an order 115 while it is being paid.
    expect(again).not.toMatchObject({ data: 1 })
    expect(again).not.toMatchObject({ data: { code: 115 } })
    // Exactly one more: an unchanged number would mean that the lost call did nothing, two more
    // that the repeat did it again.
    expect(count(platform)).toBe(before + 1)
  },
)

const COMMENT = '/api/v3/fabulous/save'

test('what is said twice counts twice, and each of two people is his own', async () => {
  const platform = await openApp({ user: 1001 })
  const momentsId = platform.rows(posts)[0]!.id
  const comment = () => postRequest(COMMENT, { momentsId, type: 3, content: '谢谢' })
  const before = platform.rows(comments).length
  // The first comment of user 1001 is written but its answer is lost. User 1003 then sends the
  // very same words, which must neither be taken for that repeat nor stand in its way; the next
  // try of 1001 is the repeat and adds no row.
  fault(platform, { path: COMMENT, kind: 'lost', times: 1 })
  await comment()
  signIn(platform, 1003)
  await comment()
  signIn(platform, 1001)
  expect(await comment()).toMatchObject({ ok: true, data: { content: '谢谢' } })
  // User 1001 has had his answer by now, so the same words are new comments, even two at the same
  // moment. That makes four rows: the lost one, that of 1003 and these two.
  await Promise.all([comment(), comment()])
  const written = platform.rows(comments).slice(before)
  expect(written.map(({ uid }) => uid)).toEqual([1001, 1003, 1001, 1001])
})

/** What is asked for, undone once it is found to be there after all, and asked for again. */
interface AskedAgain extends Sent {
  /**
   * Takes back what the lost call made, by requests that a user could send. Its reply has to be
   * ok, and count has to change through it.
   */
  undo: (platform: Platform) => Promise<unknown>
}

const ofLin = <T extends { uid: number }>({ rows }: Platform, table: Table<T>) =>
  rows(table).filter(({ uid }) => uid === 1001)
const levelOfLin = (platform: Platform) => ofLin(platform, memberships)[0]

test.each<AskedAgain>([
  {
    path: '/api/orderRefund/save',
    data({ rows }) {
      const { id: orderId, purchases, products } = rows(orders).find(({ id }) => id === 5023)!
      // One piece of the order's first product. The list of pieces travels as a JSON string inside
      // the data, so it is encoded on its own.
      const piece = { orderProductId: purchases[0]!.id, refundQuantity: 1 }
      return {
        orderId,
        refundType: 1,
        refundReason: 1,
        refundMoney: products[0]!.salePrice,
        jsonStr: JSON.stringify([{ refundProductList: [piece] }]),
      }
    },
    undo: ({ rows }) =>
      getRequest('/api/orderRefund/cancel', { refundId: rows(afterSales).at(-1)!.id }),
    // Rows in other states are left out, so a cancelled refund lowers the number even if its row
    // stays in the table.
    count: ({ rows }) => rows(afterSales).filter(({ refundState }) => refundState === 30).length,
  },
  {
    path: '/api/rostering/v3/create',
    data: freeNumber,
    // Takes two parties: the customer asks for the whole refund, then play lets the staff agree to
    // it. The id is read first because both steps name the registration, and the reply handed back
    // is that of the request.
    async undo(platform) {
      const { id } = ofLin(platform, registrations).at(-1)!
      const reply = await postRequest('/api/orderRefund/whole', { orderId: id })
      play(platform, `挂号${id}`, '同意退号')
      return reply
    },
    // Going by holdsNumber lets a registration that was given back drop out, though its row may
    // remain.
    count: (platform) => ofLin(platform, registrations).filter(holdsNumber).length,
  },
  {
    path: '/api/purchase/cart',
    data: () => ({ productId: 2002, skuId: 200200, quantity: 1, merchantId: 11 }),
    undo: (platform) =>
      postRequest('/api/purchase/deletes', { ids: ofLin(platform, purchases).at(-1)!.id }),
    count: (platform) => ofLin(platform, purchases).length,
  },
  {
    path: '/api/levelStrategy/manualChangeLevel',
    data: () => ({ userId: 1001, strategyId: 5201 }),
    undo: () =>
      postRequest('/api/levelStrategy/manualChangeLevel', { userId: 1001, strategyId: 5102 }),
    // Here the measure is the grade itself and not a number of rows: strategy 5201 sets it, 5102
    // moves it to another one, and the repeat has to bring the first one back.
    count: (platform) => Number(levelOfLin(platform)?.levelGrade),
    user: 1005,
  },
])(
  '$path is done anew when its user has undone what the lost one did',
  async ({ path, data, undo, count, user = 1001 }) => {
    const platform = await openApp({ user })
    const sent = data(platform)
    fault(platform, { path, kind: 'lost', times: 1 })
    expect(await postRequest(path, sent)).toMatchObject({ ok: false })
    // What the lost call left behind is the yardstick. Undoing must lead away from it and the same
    // data sent again must lead back; a server that merely repeated its old answer would pass the
    // check for ok and fail at the last line.
    const done = count(platform)
    expect(await undo(platform)).toMatchObject({ ok: true })
    expect(count(platform)).not.toBe(done)
    expect(await postRequest(path, sent)).toMatchObject({ ok: true })
    expect(count(platform)).toBe(done)
  },
)

test('a level that one customer gets takes no lost one of another’s place', async () => {
  const platform = await openApp({ user: 1005 })
  const path = '/api/levelStrategy/manualChangeLevel'
  // Both customers get the same strategy from the same giver, so the two requests differ in userId
  // alone.
  const give = (userId: number) => postRequest(path, { userId, strategyId: 5201 })
  fault(platform, { path, kind: 'lost', times: 1 })
  await give(1001)
  const end = levelOfLin(platform)?.expireTime
  // This grant comes between the lost one and its repeat. If it made the server forget the lost
  // one, the repeat for 1001 would count as a second grant and could move the end of his level.
  await give(1002)
  await give(1001)
  // Without this check two missing ends would be equal, and the test would pass with no level
  // given at all.
  expect(end).toBeTruthy()
  expect(levelOfLin(platform)?.expireTime).toBe(end)
})

test('a like whose answer was lost is given once, and can be taken back and given anew', async () => {
  const platform = await openApp({ user: 1001 })
  // Searches for a post that user 1001 has not liked, so that the first tap starts from no like.
  const { id: momentsId } = platform
    .rows(posts)
    .find(({ id }) => !ofLin(platform, fabulous).some((like) => like.momentsId === id))!
  const tap = (isLiked: boolean) => toggle(COMMENT, { momentsId, type: 2 }, isLiked)
  const isLiked = () => ofLin(platform, fabulous).some((like) => like.momentsId === momentsId)
  fault(platform, { path: COMMENT, kind: 'lost', times: 1 })
  const held = []
  // Each value is what the page shows at the tap. The lost first tap does give the like, but the
  // page still shows none, so the second one asks for the same and must not take it away. Then it
  // is taken back and given anew: true, true, false, true.
  for (const shown of [false, false, true, false]) {
    await tap(shown)
    held.push(isLiked())
  }
  // Now the lost answer is that of a like being taken back. The like is gone all the same, so the
  // next tap gives a new one and the last removes it: false, true, false.
  fault(platform, { path: COMMENT, kind: 'lost', times: 1 })
  // He finds it taken back, or given, when he looks again.
  for (const shown of [true, false, true]) {
    await tap(shown)
    held.push(isLiked())
  }
  expect(held).toEqual([true, true, false, true, false, true, false])
})
