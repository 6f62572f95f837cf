import { same } from '@/rules/loose'
import { cents } from '@/rules/money'
import type { Platform } from '../../platform'
import { changePoints, pointsRules, REWARD_BACK } from '../../tables/loyalty/points'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'

/** A payment has arrived, in cents: it brings the points that the tenant's rules promise. */
export function rewardPayment(platform: Platform, order: KeptOrder, paid: number): void {
  const { uid, id, reward } = order
  const rule = platform.rows(pointsRules).find(({ type, state }) => type === 2 && same(state, 2))
  const money = paid + (reward ? 0 : cents(order.offlinePaymentMoney))
  if (!rule || !money) return
  const isFirst = !platform
    .rows(orders)
    .some((other) => other !== order && other.uid === uid && other.payTime)
  const ofMoney = Math.floor((money * Number(rule.proportionGiftsOrders ?? 0)) / 100)
  const points = ofMoney + (isFirst && !reward ? (rule.firstGiveIntegral ?? 0) : 0)
  order.reward = { points: points + (reward?.points ?? 0), money: money + (reward?.money ?? 0) }
  const what = { source: 2, sourceStr: '订单赠送', note: `订单${id}` }
  if (points) changePoints(platform, uid, points, what)
}

/** Money goes back, and with it the points that it has brought; all that are left where no amount is named. */
export function takeRewardBack(platform: Platform, order: KeptOrder, money = Infinity): void {
  const { uid, id, reward } = order
  if (!reward?.points) return
  const isAll = money >= reward.money
  const points = isAll ? reward.points : Math.round((reward.points * money) / reward.money)
  order.reward = { points: reward.points - points, money: isAll ? 0 : reward.money - money }
  const what = { source: 2, sourceStr: REWARD_BACK, note: `订单${id}` }
  if (points) changePoints(platform, uid, -points, what)
}
