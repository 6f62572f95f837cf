/*
 * Sells membership levels for a number of days. An order made by orderLevel ends in openLevel: at
 * once when the strategy is free, otherwise through the paid hook handed to payable. openLevel
 * marks the order as paid and changes the membership in the same run. Lateness is worked out from
 * createdAt and isn't stored, so whoever asks whether an order is still open has to go through
 * stateOf.
 */
import type { LevelStrategy } from '@/records/member'
import { dateText, readDate } from '@/rules/dates'
import { same } from '@/rules/loose'
import { isMember, newEnd } from '@/rules/member/member'
import { cents } from '@/rules/money'
import type { Platform } from '../../platform'
import { refuse, table } from '../../table'
import { changePoints, pointsRules } from '../loyalty/points'
import { payable } from '../order/payments'
import { levels, memberships } from './memberships'

export interface KeptStrategy extends LevelStrategy {
  /** Id of the level. */
  levelId: number
}

export const strategies = table<KeptStrategy>('strategies', () => [
  { id: 5101, levelId: 51, strategyTitle: '体验7天', day: 7, price: 0, originalPrice: 0 },
  {
    id: 5102,
    levelId: 51,
    strategyTitle: '年卡',
    day: 365,
    price: '99.00',
    originalPrice: '199.00',
  },
  {
    id: 5201,
    levelId: 52,
    strategyTitle: '季卡',
    day: 90,
    price: '128.00',
    originalPrice: '168.00',
  },
  { id: 5202, levelId: 52, strategyTitle: '年卡', day: 365, price: '399.00', originalPrice: 0 },
])

/** A level that somebody buys. */
export interface KeptLevelOrder {
  id: number
  uid: number
  strategyId: number
  createdAt: string
  /** 1 to be paid, 7 paid, 8 called off. */
  state: 1 | 7 | 8
  /** When the bought time begins and ends. */
  range?: { start: string; end: string }
}
export const levelOrders = table<KeptLevelOrder>('levelOrders', () => [], { stays: true })

const OPEN_FOR = 20 * 60_000

export const strategyOf = ({ rows }: Pick<Platform, 'rows'>, id: unknown): KeptStrategy =>
  rows(strategies).find((strategy) => same(strategy.id, id as string)) ?? refuse('请选择开通时长')

/** Nobody pays an order any more that he has left open for too long. */
export function stateOf({ now }: Pick<Platform, 'now'>, order: KeptLevelOrder): 1 | 7 | 8 {
  // Strictly more than 20 minutes: an order made at 10:00:00 is still open at 10:20:00. A paid
  // order stays paid however old it is.
  const isLate = now() - readDate(order.createdAt).getTime() > OPEN_FOR
  return order.state === 1 && isLate ? 8 : order.state
}

/** Nobody gives up a higher level for a lower one, and what is free is given to each person once. */
function refusalOf(platform: Platform, uid: number, strategyId: number): string | undefined {
  const { levelId, price } = strategyOf(platform, strategyId)
  const level = platform.rows(levels).find(({ id }) => id === levelId)
  const held = platform.rows(memberships).find((row) => row.uid === uid)
  // An equal grade passes, so that a member can buy his own level again. An unknown level gives
  // NaN on the right, and the comparison then refuses nothing.
  if (isMember(held, platform.now()) && Number(held!.levelGrade) > Number(level?.level))
    return '您不能开通低于现在等级会员'
  // Counts paid orders only, so a free order still at state 1 doesn't stand in its own way.
  // Strategy 5101 is refused the second time; 5102 has a price and isn't.
  const isGiven = platform
    .rows(levelOrders)
    .some((order) => order.uid === uid && order.strategyId === strategyId && order.state === 7)
  return isGiven && !cents(price) ? '您已领取过，每人限领一次' : undefined
}

/** One order for each customer and strategy; whoever chooses another one has given the former up. */
export function orderLevel(platform: Platform, uid: number, strategyId: number): KeptLevelOrder {
  // Comes before any change, so a refused request leaves his other open orders as they are.
  const refusal = refusalOf(platform, uid, strategyId)
  if (refusal) refuse(refusal)
  const open = platform
    .rows(levelOrders)
    .filter((order) => order.uid === uid && stateOf(platform, order) === 1)
  const known = open.find((order) => order.strategyId === strategyId)
  for (const order of open) if (order !== known) order.state = 8
  // The known order keeps its createdAt: asking again after 15 minutes leaves 5 to pay in, not
  // another 20.
  if (known) return known
  const createdAt = platform.daysAgo(0)
  const order: KeptLevelOrder = { id: platform.newId(), uid, strategyId, createdAt, state: 1 }
  platform.rows(levelOrders).push(order)
  if (!cents(strategyOf(platform, strategyId).price)) openLevel(platform, order)
  return order
}

/** Makes the customer a member, or prolongs what he is; a new level brings its points. */
export function openLevel(platform: Platform, order: KeptLevelOrder): void {
  const { levelId, day } = strategyOf(platform, order.strategyId)
  const level = platform.rows(levels).find(({ id }) => id === levelId)!
  const held = platform.rows(memberships).find(({ uid }) => uid === order.uid)
  // Has to be read before held is overwritten below, which would make the grades equal and drop
  // the points. Only the grade counts, so renewing the same one brings none.
  const isNew = !same(held?.levelGrade, level.level)
  const end = dateText(newEnd(held, level, Number(day), platform.now()))
  order.state = 7
  order.range = { start: platform.daysAgo(0).slice(0, 10), end: end.slice(0, 10) }
  const membership = { levelGrade: level.level, expireTime: end }
  if (held) Object.assign(held, membership)
  else {
    const cardNo = `MV${platform.newId()}`
    platform.rows(memberships).push({ uid: order.uid, cardNo, ...membership })
  }
  const rule = platform
    .rows(pointsRules)
    .find(({ type, state, content }) => type === 127 && same(state, 2) && same(content, levelId))
  if (rule && isNew)
    changePoints(platform, order.uid, rule.fixedGiveIntegral ?? 0, {
      source: 99,
      sourceStr: '会员等级赠送',
      note: level.title,
    })
}

payable<KeptLevelOrder>('order', 'level', {
  find: ({ rows }, id) => rows(levelOrders).find((order) => order.id === id),
  mayPay: ({ uid }, user) => uid === user.id,
  title: () => '会员开通',
  // Goes by the stored state, so a late order still names its price; isOff is what reports it as
  // called off.
  due: (order, _asked, platform) =>
    order.state === 1 ? cents(strategyOf(platform, order.strategyId).price) : 0,
  isOff: (order, platform) => stateOf(platform, order) === 8,
  // Asks the same questions as orderLevel once more, because he may have reached a higher grade
  // since he placed the order.
  lapsed: ({ uid, strategyId }, platform) => refusalOf(platform, uid, strategyId),
  paid: openLevel,
})
