/*
 * Plays group purchases and bargains from the first person to the last against one platform. start
 * gives a test a clock that it can move and one token that passes from person to person, so
 * requests have to follow each other in turn. create opens or joins a party and answers its id,
 * order buys under that id, and pay goes through the cashier. A refused order comes back as its
 * message in place of an id, which the tests compare as text.
 */
import { expect, test } from 'vitest'
import type { Activity } from '@/records/activity'
import type { BargainDetail, GroupDetail } from '@/records/party'
import { tokens } from '@server/people'
import { offers } from '@server/tables/activity/offers'
import { bargainOf } from '@server/tables/activity/bargains'
import { balanceOf, changeWallet } from '@server/tables/loyalty/wallet'
import { orders } from '@server/tables/order/orders'
import { payments } from '@server/tables/order/payments'
import { play } from '../support/backstage'
import { ask } from './client'
import { ordersNow } from '../support/orders'

const HOUR = 3_600_000
const GROUP = 7300
const BARGAIN = 7500
const LIN = 1001
const SU = 1003
const CHEN = 1004
const SHEN = 1005

/** One platform with a clock, and whoever asks it. */
function start() {
  // Noon on 8 March 2024, as months count from 0. The platform reads the time through this
  // variable, so later() takes effect the next time it looks.
  let now = new Date(2024, 2, 8, 12).getTime()
  const client = ask(LIN, { now: () => now })
  const { platform, send, post } = client
  // The client's requests carry this token; changing its uid makes the following ones come from
  // somebody else on the same platform.
  const known = platform.rows(tokens).find(({ token }) => token === 'known')!
  const as = (uid: number) => void (known.uid = uid)

  /** Orders one piece and answers the order's id, or why there is none. */
  async function order(uid: number, offerId: number, aprId: number, wallet = '') {
    as(uid)
    const { productId } = platform.rows(offers).find(({ id }) => id === offerId)!
    const piece = { productId, skuId: productId * 100, quantity: 1, merchantId: 11 }
    const bought = await send<string>('/api/purchase/direct/buy', {
      ...piece,
      aprId,
      activityId: offerId,
    })
    if (bought.code) return bought.msg
    const buyer = { mode: 1, merchantId: 11, userName: '林小满', phone: '13800000001' }
    // An empty wallet spreads nothing, so balancePayMoney is then not sent at all.
    const made = await send<number>('/api/order/save', {
      ids: bought.data,
      ...buyer,
      ...(wallet && { balancePayMoney: wallet }),
    })
    return made.code ? made.msg : made.data
  }
  /** Pays it at the cashier; answers whether it is paid. */
  async function pay(uid: number, id: number | string) {
    as(uid)
    await send('/api/order/weixin/pay', { id, balance: 0 })
    // The latest payment for the order counts, and the cashier is visited only while it is open;
    // otherwise the check below tells how the order stands.
    const payment = platform.rows(payments).findLast(({ target }) => target === id)
    if (payment?.state === 'open')
      await platform.fetch(
        new Request('http://127.0.0.1/outside/cashier', {
          method: 'POST',
          body: new URLSearchParams({
            payment: `${payment.id}`,
            key: payment.key,
            step: 'pay',
          }),
        }),
      )
    return (await post<{ isSuccess: boolean }>('/api/order/check', { id })).isSuccess
  }
  const create = async (uid: number, acpId: number, type: number, superiorId?: number) => {
    as(uid)
    // superiorId names the party to join. Without it a party is opened, or the caller's own one is
    // found again.
    const asked = { acpId, type, ...(superiorId && { superiorId }) }
    return send<number>('/api/activity/createActivityPurchaseRecords', asked)
  }
  const group = async (uid: number, id: number) => {
    as(uid)
    return client.get<GroupDetail | null>('/api/activity/groupDetail', { id })
  }
  return {
    ...client,
    as,
    order,
    pay,
    create,
    group,
    later: (hours: number) => void (now += hours * HOUR),
    stateOf: (id: number | string) => ordersNow(platform).find((each) => each.id === id)?.state,
  }
}

test('three make a group; of two who pay for the last place one gets it, the other pays nothing', async () => {
  const { platform, order, pay, create, group, stateOf } = start()
  const { data: id } = await create(LIN, GROUP, 3)
  expect((await create(LIN, GROUP, 3)).data).toBe(id)
  // Until its founder has paid, the group does not exist for others.
  expect([await group(SU, id), await order(SU, GROUP, id)]).toEqual([null, '该团不存在'])

  const first = await order(LIN, GROUP, id)
  expect(await pay(LIN, first)).toBe(true)
  expect(await order(LIN, GROUP, id)).toBe('您已经在该团中')
  expect(await pay(SU, await order(SU, GROUP, id))).toBe(true)
  expect(await group(SHEN, id)).toMatchObject({ count: 2, aprList: { groupMainP: { state: 0 } } })
  // While the group is short of people its orders cannot be redeemed; the same step succeeds
  // below, once three have paid.
  expect(() => play(platform, `订单${first}`, '核销')).toThrow('nobody can')

  // Both orders are made while one place is free: ordering reserves nothing, the payment that
  // comes first takes the place.
  const [last, late] = [await order(CHEN, GROUP, id), await order(SHEN, GROUP, id)]
  expect([await pay(CHEN, last), await pay(SHEN, late)]).toEqual([true, false])
  expect(await group(CHEN, id)).toMatchObject({
    count: 3,
    orderId: last,
    aprList: { groupMainP: { state: 1 } },
  })
  expect([stateOf(last), stateOf(late)]).toEqual([3, 8])
  expect(await order(SHEN, GROUP, id)).toBe('该团参与人数已满')
  play(platform, `订单${first}`, '核销')
  expect(stateOf(first)).toBe(7)
})

test('a group that runs out gives the money back; who has not paid by then pays no more', async () => {
  const { platform, order, pay, create, group, later, stateOf } = start()
  const { data: id } = await create(LIN, GROUP, 3)
  changeWallet(platform, LIN, 10_000, { logType: 1, note: '充值' })
  // Read after the top-up and before the order, so it is the sum that has to be back at the end.
  const before = balanceOf(platform, LIN)
  const first = await order(LIN, GROUP, id, '49.90')
  await pay(LIN, first)
  // Without this the last check could pass although the wallet had never been charged.
  expect(balanceOf(platform, LIN)).not.toBe(before)
  const late = await order(SU, GROUP, id)
  later(25)
  expect(await pay(SU, late)).toBe(false)
  expect(await group(LIN, id)).toMatchObject({ aprList: { groupMainP: { state: 3 } } })
  expect([balanceOf(platform, LIN), stateOf(first), stateOf(late)]).toEqual([before, 8, 8])
})

test('friends cut a price once each, down to its floor, where its initiator buys one piece', async () => {
  const { platform, get, as, order, create, later } = start()
  const { data: id } = await create(LIN, BARGAIN, 5)
  expect((await create(LIN, BARGAIN, 5)).data).toBe(id)
  const cuts: unknown[] = []
  // Su tries twice and gets the same answer again, so these four calls leave three cuts, one of
  // them the initiator's own.
  for (const friend of [LIN, SU, SU, CHEN]) cuts.push((await create(friend, BARGAIN, 5, id)).data)
  expect(cuts[2]).toBe(cuts[1])
  expect(await order(LIN, BARGAIN, id)).toBe('还没有砍到底价')
  await create(SHEN, BARGAIN, 5, id)
  as(LIN)
  // Shen's cut was the one that reached the floor. Four people have cut by now, but
  // participateCount is 3, as the initiator is not counted.
  expect(await get<BargainDetail>('/api/activity/bargainPriceDetail', { id })).toMatchObject({
    bargainingMoney: '300.00',
    surplusMoney: '0.00',
    participateCount: 3,
    whether: 2,
  })
  expect((await create(1002, BARGAIN, 5, id)).msg).toBe('已经砍到底价了')
  // Only the initiator may buy; for others the bargain does not exist.
  expect(await order(SU, BARGAIN, id)).toBe('该砍价不存在')
  const made = await order(LIN, BARGAIN, id)
  expect(platform.rows(orders).at(-1)).toMatchObject({ id: made, orderType: 7, money: '99.00' })
  expect(await order(LIN, BARGAIN, id)).toContain('已下单')
  // Takes the order away again, so that the next refusal comes from the clock and not from the
  // order already made.
  platform.rows(orders).pop()
  later(25)
  expect(await order(LIN, BARGAIN, id)).toBe('该砍价已过期')
  // Su's repeat and the try after the floor have left nothing behind: Lin, Su, Chen and Shen make
  // four.
  expect(bargainOf(platform, id)?.cuts).toHaveLength(4)
})

test('a group’s and a floor’s price are for nobody else; visitors read what is going on', async () => {
  const { platform, send, post, get, as, order } = start()
  // With aprId 0 the order names no party, so the offer's price is refused.
  for (const offerId of [GROUP, BARGAIN]) expect(await order(SU, offerId, 0)).toMatch(/不存在$/)
  as(0)
  const list = await get<Activity>('/api/activity/detailNew', { id: GROUP, type: 3 })
  expect(list.activityPurchaseRecordListDTO!.length).toBeGreaterThan(20)
  const asked = { acpId: GROUP, type: 3, initOrPart: 1 }
  expect(await get('/api/activity/participationActivity', asked)).toMatchObject({ state: 0 })
  expect(await post('/api/activity/userActivityData', { type: 5 })).toEqual([])
  expect((await send('/api/activity/toPay', { aprId: 1, type: 5 })).code).toBe(0)
  expect(platform.unknownPaths).toEqual([])
})
