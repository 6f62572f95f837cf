/*
 * Checks that a newcomer who turns out to own an older account is merged into it without losing or
 * doubling anything. The first test calls `mergeAccount` directly, on tables filled by nearly all
 * that the platform serves, and looks for leftovers of the newer id. The others go through
 * `comes`, which logs somebody new in, and then `binds`, whose phone number decides which older
 * account takes over. What they do before `binds` belongs to the newer id; what they read
 * afterwards must belong to the older one.
 */
import { expect, test } from 'vitest'
import { formerAccounts } from '@server/formerAccounts'
import { people, tokens } from '@server/people'
import { mergeAccount } from '@server/steps/account/merging'
import { referrals } from '@server/tables/account/accounts'
import { addresses } from '@server/tables/account/addresses'
import { chatMessages } from '@server/tables/chat'
import { changePoints, pointsOf } from '@server/tables/loyalty/points'
import { memberships } from '@server/tables/member/memberships'
import { orders } from '@server/tables/order/orders'
import { payments, type Payment } from '@server/tables/order/payments'
import { patientName } from '@server/tables/prescription/consultations'
import { purchases } from '@server/tables/order/purchases'
import { products } from '@server/tables/product/products'
import { ask } from './client'
import { prober } from './prober'

const LIN = 1001
const SU = 1003
const CHEN = 1004
const SHEN = 1005

/** Nobody comes back from these. */
const ENDS = ['POST /api/logout', 'POST /api/cancellation', 'POST /backstage']

test.each([SU, SHEN])(
  'all that %i has done is the older account’s from then on, in every table',
  async (who) => {
    const { platform, learn, send } = prober()
    // The token is the id itself as text, so calls can be made in his name.
    platform.rows(tokens).push({ token: `${who}`, uid: who, business: true })
    const done = []
    for (const name of platform.servedNames.filter((name) => !ENDS.includes(name))) {
      const call = await learn(name, who)
      if (call.isDone) done.push(call)
    }
    for (const { name, values } of done) await send(name, who, values)
    // Here the person stands in a name made from his id and not in a `uid`, so the merge has to
    // find that form too.
    platform.rows(chatMessages).push({ id: 1, from: patientName(who), to: 'doctor', text: '您好' })
    // The token's text spells out his id as well, and would be renamed below like any other
    // mention.
    platform.rows(tokens).length = 0

    // He is somebody new, whose id is nothing else's.
    const NEWER = 987_654
    // These have to be the platform's own arrays: the renaming below works on them in place, and
    // the merge must see it.
    const tables = Object.entries(platform.state().rows)
    for (const [, rows] of tables) {
      const text = JSON.stringify(rows)
      // The lookarounds spare longer numbers: 1003 is replaced where it stands alone, but not
      // within 51003 or 10035.
      const renamed = text.replace(new RegExp(`(?<!\\d)${who}(?!\\d)`, 'g'), `${NEWER}`)
      // The array stays the same and its rows become new objects, so a row found before this point
      // is out of date.
      rows.splice(0, Infinity, ...JSON.parse(renamed))
    }
    const thatNameHim = () =>
      tables.filter(([, rows]) => JSON.stringify(rows).includes(`${NEWER}`)).map(([name]) => name)
    // Without this the last check could pass merely because few tables had mentioned him at all.
    expect(thatNameHim().length).toBeGreaterThan(40)

    const person = (id: number) => platform.rows(people).find((each) => each.id === id)!
    // The newer account goes first and the one that stays second. Afterwards just the list of
    // former accounts may still name the newer id.
    mergeAccount(platform, person(NEWER), person(LIN))
    expect(thatNameHim()).toEqual([formerAccounts.name])
  },
)

/** How the messaging platform names a payment. */
const billOf = ({ id, key }: Payment) => ({ package: `prepay_id=${id}`, paySign: key })

const buyer = { mode: 1, merchantId: 11, userName: '苏雨晴', phone: '13800000003' }

/** Somebody who has just come by the messaging platform, and has no phone yet. */
async function comes() {
  const client = ask()
  const { platform, post, send } = client
  const { id } = await post<{ id: number }>('/api/wxapp/login', { openId: 'hers' })
  // Points the client's token at the new account, so that the requests that follow are made as the
  // newcomer.
  Object.assign(
    platform.rows(tokens).find(({ token }) => token === 'known')!,
    { uid: id },
  )
  const { id: productId, skus } = platform.rows(products).find((one) => one.id === 2002)!
  /** Puts a piece aside to buy it at once. */
  const choose = () =>
    post<string>('/api/purchase/direct/buy', {
      productId,
      skuId: skus[0]!.skuId,
      quantity: 1,
      merchantId: 11,
    })
  const order = (ids: string) => send<number>('/api/order/save', { ids, ...buyer })
  // The default number leads to SU's account; the tests that want another older account pass its
  // number.
  const binds = (mobile = '13800000003') => send('/api/bind/mobile', { mobile, code: '1234' })
  return { ...client, id, choose, order, binds }
}

test('an order that is being paid, and one that is being placed, go on when the phone is an older account’s', async () => {
  const { platform, choose, order, binds, send, post } = await comes()
  const { data: placed } = await order(await choose())
  await send('/api/order/weixin/pay', { id: placed })
  // Takes the first row of the table, so no other payment may stand before his.
  const [payment] = platform.rows(payments)
  // Put aside under the newer id but ordered only after the merge, so the row must have moved
  // along.
  const chosen = await choose()
  await binds()

  // Read after the merge, so that points carried over are not mistaken for those the payment
  // brings.
  const before = pointsOf(platform, SU)
  await send('/outside/messaging/pay', billOf(payment!))
  expect(await post('/api/order/check', { id: placed })).toEqual({ isSuccess: true })
  expect(pointsOf(platform, SU)).toBeGreaterThan(before)
  expect(await order(chosen)).toMatchObject({ msg: 'success' })
  expect(platform.rows(orders).slice(-2)).toMatchObject([{ uid: SU }, { uid: SU }])
})

test('a lower level that is paid afterwards takes nobody’s higher one away', async () => {
  const { platform, binds, post, send } = await comes()
  const { id } = await post<{ id: number }>('/api/levelStrategy/buyNowStrategy', {
    strategyId: 5102,
  })
  // The payment is begun while the newcomer holds no level; by the time it is reported, the
  // account is SU's, with level 2.
  await send('/api/order/weixin/pay', { id })
  await binds()
  const [payment] = platform.rows(payments)
  const paid = await send('/outside/messaging/pay', billOf(payment!))
  expect(paid.msg).toBe('您不能开通低于现在等级会员')
  expect(platform.rows(memberships).find(({ uid }) => uid === SU)?.levelGrade).toBe(2)
})

test('points add up, the older default address stays, and a link that is out still counts for her', async () => {
  const { platform, id, binds, send, get } = await comes()
  changePoints(platform, id, 30, { source: 99, sourceStr: '其他', note: '' })
  // Marked as default on purpose: LIN has a default address already, and two of them would meet.
  const home = { name: '小雨', phone: '13900000000', house: '1 号', isDefault: 1 }
  await send('/api/address/save', home)
  const [points, { length }] = [pointsOf(platform, LIN), platform.rows(people)]
  await binds('13800000001')
  expect(pointsOf(platform, LIN)).toBe(points + 30)
  expect(await get('/api/integral/returnIntegral')).toBe(points + 30)
  expect(platform.rows(people)).toHaveLength(length - 1)
  const own = platform.rows(addresses).filter(({ uid }) => uid === LIN)
  // Three addresses and a single default: the 1 that the newcomer's address came with has become
  // 0.
  expect(own.map(({ isDefault }) => isDefault)).toEqual([1, 0, 0])

  // The link still carries the id that the merge did away with; the referral must be written down
  // for LIN.
  await send('/api/mobileLogin', { mobile: '13700000001', code: '1234', parentId: id })
  expect(platform.rows(referrals).at(-1)).toMatchObject({ pid: `${LIN}` })
})

test('what both carts held lies there once, but for what he is just ordering', async () => {
  const { platform, send, get, order, binds } = await comes()
  const inCart = () =>
    get<{ id: number; productId: number; quantity: number }[]>('/api/purchase/list')
  const GOODS = [2002, 2301]
  for (const productId of GOODS) {
    const piece = { productId, skuId: productId * 100, quantity: 1, merchantId: 11 }
    await send('/api/purchase/cart', piece)
    // A copy of the newcomer's row, so that both carts hold the very same goods; only id, owner
    // and quantity differ.
    const known = { ...platform.rows(purchases).at(-1)!, id: productId, uid: SU, quantity: 2 }
    platform.rows(purchases).push(known)
  }
  const [hers] = await inCart()
  await binds()
  // The row's id was read before the merge and must still be good for an order after it.
  expect(await order(`${hers!.id}`)).toMatchObject({ msg: 'success' })
  const quantities = (await inCart()).map((row) => [row.productId, row.quantity])
  // Of 2002 the newcomer's one piece went into the order and SU's 2 are left; of 2301 the carts
  // add up, 1 + 2 = 3. Sorting makes the order of the rows irrelevant.
  expect(quantities.sort()).toEqual([
    [2002, 2],
    [2301, 3],
  ])
})

test('nobody becomes his own promoter, nor earns twice on what he has bought', async () => {
  const { platform, id, choose, order, binds } = await comes()
  // CHEN promotes the newcomer, so once both are one person this row would name him as his own
  // promoter.
  platform.rows(referrals).push({ uid: id, pid: `${CHEN}`, shareCode: '' })
  const { data: placed } = await order(await choose())
  const kept = platform.rows(orders).find((one) => one.id === placed)!
  kept.earners = [
    { uid: id, type: 4, money: 500 },
    { uid: CHEN, type: 1, money: 500 },
  ]
  await binds('13800000004')
  expect(platform.rows(referrals).filter(({ uid }) => uid === CHEN)).toEqual([])
  // Both entries would now be CHEN's. One stays, with the buyer's type 4 and 500, not the 1000 of
  // both together.
  expect(kept.earners).toEqual([{ uid: CHEN, type: 4, money: 500 }])
})

// Each case gives the newer account's level, the days it has left, and what must remain. The
// second shows what CHEN has to begin with: level 1 for 12 more days.
test.each([
  ['a higher one', 2, 30, [2, 30]],
  ['a higher one that has run out', 2, -1, [1, 12]],
  ['the same for longer', 1, 30, [1, 30]],
])(
  'whoever holds a level, and %s in the newer account, keeps the better one',
  async (_, levelGrade, days, [grade, end]) => {
    const { platform, id, binds } = await comes()
    // `daysAgo` with a negative number lies ahead, so 30 days become a date to come, and -1
    // becomes yesterday.
    const expireTime = platform.daysAgo(-days)
    platform.rows(memberships).push({ uid: id, levelGrade, cardNo: '1', expireTime })
    await binds('13800000004')
    const held = platform.rows(memberships).filter(({ uid }) => uid === CHEN)
    // One row must remain, under the older account's card number whichever level wins. Only the
    // day is compared, not the time.
    expect(
      held.map((row) => [row.cardNo, Number(row.levelGrade), row.expireTime.slice(0, 10)]),
    ).toEqual([['MV20230004127', grade, platform.daysAgo(-end!).slice(0, 10)]])
  },
)
