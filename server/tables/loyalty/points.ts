import type { Loose } from '@/records/loose'
import { dateText, type Platform } from '../../platform'
import { table } from '../../table'

/** What a change is called that undoes another one: points that were spent come back, given ones go. */
export const POINTS_BACK = '订单退回'
export const REWARD_BACK = '订单退款扣回'

/** One change of a customer's points. */
export interface PointsChange {
  id: number
  uid: number
  /** What caused it: 1 the daily sign-in, 2 an order, 20 a coupon, 99 anything else. */
  source: number
  sourceStr: string
  note: string
  createDate: string
  integralChange: number
}

export const pointsChanges = table<PointsChange>(
  'pointsChanges',
  (platform) => {
    const ledgers: [uid: number, changes: [daysAgo: number, source: number, change: number][]][] = [
      // prettier-ignore
      [1001, [[33, 2, 268], [20, 20, -100], [2, 1, 5], [1, 1, 10]]],
      // prettier-ignore
      [1003, [[60, 2, 1280], [12, 2, 356], [1, 1, 5]]],
      [1004, [[45, 2, 420]]],
    ]
    return ledgers.flatMap(([uid, changes]) =>
      changes.map(([daysAgo, source, integralChange], index) => ({
        id: uid * 100 + index,
        uid,
        source,
        sourceStr: { 1: '每日签到', 2: '订单赠送', 20: '兑换优惠券' }[source] ?? '其他',
        note: source === 1 ? '每日签到' : '',
        createDate: platform.daysAgo(daysAgo),
        integralChange,
      })),
    )
  },
  { stays: true },
)

/** Somebody's changes, each with what he had after it: below zero where spent points went back. */
export function pointsLedger({ rows }: Pick<Platform, 'rows'>, uid?: number) {
  let integralAfter = 0
  return rows(pointsChanges)
    .filter((change) => change.uid === uid)
    .map((change) => ({ ...change, integralAfter: (integralAfter += change.integralChange) }))
}

/** What somebody can spend. */
export const pointsOf = (platform: Pick<Platform, 'rows'>, uid?: number): number =>
  Math.max(0, pointsLedger(platform, uid).at(-1)?.integralAfter ?? 0)

/** Gives points, or takes them when `integralChange` is below zero. */
export function changePoints(
  platform: Platform,
  uid: number,
  integralChange: number,
  what: Pick<PointsChange, 'source' | 'sourceStr' | 'note'>,
): void {
  platform.rows(pointsChanges).push({
    id: platform.newId(),
    uid,
    createDate: dateText(platform.now()),
    integralChange,
    ...what,
  })
}

/** How a tenant gives points; a rule counts while its state is 2. */
export interface PointsRule {
  /** 1 the daily sign-in, 2 orders, 127 reaching a member level. */
  type: number
  state: Loose
  /** 1: the same amount each later day; else it grows with each day in a row. */
  giveMode?: Loose
  firstGiveIntegral?: number
  fixedGiveIntegral?: number
  /** What each further day in a row adds, `maxFrequency` times at most. */
  superpositionIntegral?: number
  maxFrequency?: number
  /** Points for each yuan spent. */
  proportionGiftsOrders?: Loose
  /** The member level of a rule of type 127. */
  content?: Loose
}

export const pointsRules = table<PointsRule>('pointsRules', () => [
  {
    type: 1,
    state: '2',
    giveMode: 2,
    firstGiveIntegral: 5,
    superpositionIntegral: 5,
    maxFrequency: 6,
  },
  { type: 2, state: 2, proportionGiftsOrders: '1' },
  { type: 127, state: 2, content: 52, fixedGiveIntegral: 200 },
  { type: 7, state: 1, giveMode: 1, firstGiveIntegral: 50, fixedGiveIntegral: 50 },
])
