/*
 * Seeds two prize draws with their prizes and past joins, and runs the joining itself. `join`
 * checks that the draw is open and the customer has turns left, picks a prize by weight, stores
 * the row and calls `handOutCoupons`. The prize is thus fixed at joining, while `isDrawn` decides
 * when its coupon may go out. `handOutCoupons` passes over the stored joins and marks with
 * `isHandedOut` those it has served, so it can run again without giving a coupon twice.
 */
import { readDate } from '@/rules/dates'
import { mayJoin, NO_PRIZE, stateOfDraw } from '@/rules/loyalty/draws'
import { OUTSIDE, refuse, table } from '../../table'
import { dateText, type Call, type Platform } from '../../platform'
import { takenCoupons } from './coupons'

export interface KeptDraw {
  id: number
  title: string
  luckType: 1 | 2
  luckTime?: string
  startTime: string
  endTime: string
  frequency: number
}

const MINUTE = 60_000

/**
 * One draw of each kind: 3401 counts as drawn from the start, 3402 only once its `luckTime`, three
 * minutes after seeding, has come.
 */
export const draws = table<KeptDraw>(
  'draws',
  ({ now, daysAgo }) => [
    {
      id: 3401,
      title: '会员日幸运抽奖',
      luckType: 1,
      startTime: daysAgo(3),
      endTime: daysAgo(-10),
      frequency: 3,
    },
    {
      id: 3402,
      title: '整点开奖：春茶礼盒',
      luckType: 2,
      luckTime: dateText(now() + 3 * MINUTE),
      startTime: daysAgo(1),
      endTime: daysAgo(-1),
      frequency: 1,
    },
  ],
  { daily: true },
)

export interface KeptPrize {
  id: number
  drawId: number
  title: string
  pic: string
  type: number
  /** Out of a hundred joins. */
  chance: number
  /** It is sent to the winner. */
  isSend?: boolean
  couponId?: number
}

export const prizes = table<KeptPrize>('prizes', () => {
  const pic = (name: string) => `${OUTSIDE}/static/product/${name}.png`
  const list: [string, string, number, number, Partial<KeptPrize>?][] = [
    ['明前龙井礼盒', 'wrapped-gift_jade', 2, 10, { isSend: true }],
    ['10元通用券', 'ticket_rose', 1, 30, { couponId: 1812 }],
    ['定制马克杯', 'mug_smiling-face_sky', 2, 20, { isSend: true }],
    ['谢谢惠顾', 'fallen-leaf_sand', NO_PRIZE, 40],
  ]
  // Both draws get the same four prizes, with ids from place in the list: 34010 to 34013 and 34020
  // to 34023. Reordering the list changes what the seeded joins won, and an eleventh prize would
  // run into the next draw's ids.
  return [3401, 3402].flatMap((drawId) =>
    list.map(([title, name, type, chance, more], index) => ({
      id: drawId * 10 + index,
      drawId,
      title,
      pic: pic(name),
      type,
      chance,
      ...more,
    })),
  )
})

/** Somebody has joined; what he has won is decided then, and told once it is drawn. */
export interface KeptJoin {
  id: number
  drawId: number
  uid: number
  prizeId: number
  createDate: string
  addressId?: number
  isRedeemed?: boolean
  /** Its coupon is in the winner's hands. */
  isHandedOut?: boolean
}

/**
 * Marked as handed out from the start, so that `handOutCoupons` adds no coupons for these old
 * joins.
 */
export const joins = table<KeptJoin>(
  'drawJoins',
  ({ daysAgo }) =>
    [1003, 1004, 1002, 1003, 1005, 1004, 1002].map((uid, index) => ({
      id: 34_100 + index,
      drawId: 3401,
      uid,
      prizeId: 34_010 + [3, 1, 0, 1, 3, 2, 1][index]!,
      createDate: daysAgo(2),
      isHandedOut: true,
    })),
  { stays: true },
)

export const isDrawn = ({ now }: Pick<Platform, 'now'>, { luckType, luckTime }: KeptDraw) =>
  luckType === 1 || readDate(luckTime).getTime() <= now()

export const prizeOf = ({ rows }: Pick<Platform, 'rows'>, join: KeptJoin): KeptPrize =>
  rows(prizes).find(({ id }) => id === join.prizeId)!

export function join(platform: Platform, draw: KeptDraw, uid: number): KeptJoin {
  const all = platform.rows(joins)
  if (stateOfDraw(draw, platform.now()) !== 'running') refuse('抽奖未开始或已结束')
  const own = all.filter((row) => row.drawId === draw.id && row.uid === uid)
  if (!mayJoin(draw, own.length)) refuse('抽奖次数已用完')
  const offered = platform.rows(prizes).filter(({ drawId }) => drawId === draw.id)
  // Chances are weights against their own sum, so they need not add up to 100. With 10, 30, 20 and
  // 40, a lot of 35 drops to 25, then to -5, and the second prize wins. The last prize stands in
  // if rounding leaves the lot at zero or above.
  let lot = Math.random() * offered.reduce((sum, { chance }) => sum + chance, 0)
  const prize = offered.find(({ chance }) => (lot -= chance) < 0) ?? offered.at(-1)!
  const row = {
    id: platform.newId(),
    drawId: draw.id,
    uid,
    prizeId: prize.id,
    createDate: platform.daysAgo(0),
  }
  // Stored before the hand-out, which finds its work by reading this table.
  all.push(row)
  handOutCoupons(platform)
  return row
}

/** Coupons that were won arrive as soon as their draw is held. */
export function handOutCoupons(platform: Platform): void {
  const { rows, secretId, daysAgo } = platform
  const held = new Set(
    rows(draws)
      .filter((draw) => isDrawn(platform, draw))
      .map(({ id }) => id),
  )
  for (const row of rows(joins)) {
    const couponId = rows(prizes).find(({ id }) => id === row.prizeId)?.couponId
    // Joins for a draw not yet held stay unmarked, so a later call picks them up.
    if (!couponId || row.isHandedOut || !held.has(row.drawId)) continue
    row.isHandedOut = true
    rows(takenCoupons).push({ id: secretId(), uid: row.uid, couponId, takenAt: daysAgo(0) })
  }
}

/** The draw that a call names; the tenant's own one without a name. */
export const drawOf = ({ rows, number }: Call): KeptDraw | undefined => {
  // A zero `luckDrawId` falls through to `id` too.
  const id = number('luckDrawId') || number('id')
  return rows(draws).find((draw) => draw.id === id)
}
