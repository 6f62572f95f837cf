/*
 * Decides whether a purchase may have an activity's price. saleProblem answers with the text to
 * show the buyer, or with undefined when nothing stands in the way. It leans on isNewcomer and
 * orderOfBargain, which both search the orders and pass over cancelled ones.
 */
import type { Activity } from '@/records/activity'
import { activities } from '@/rules/activity/activities'
import { same } from '@/rules/loose'
import type { Platform } from '../../platform'
import { bargainOf, isGoingOn, leftToCut } from '../../tables/activity/bargains'
import { groupOf, joinProblem } from '../../tables/activity/groups'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { isCancelled } from '../../tables/order/orderState'
import type { KeptPurchase } from '../../tables/order/purchases'

/** New is who has never ordered anything. */
export const isNewcomer = ({ rows }: Pick<Platform, 'rows'>, uid: number): boolean =>
  !rows(orders).some((order) => order.uid === uid && !isCancelled(order))

/** The order that was made at the floor of a bargain. */
export const orderOfBargain = (
  { rows }: Pick<Platform, 'rows'>,
  bargain: { id: number; offerId: number },
): KeptOrder | undefined =>
  rows(orders).find(
    (order) =>
      order.purchases[0]?.aprId === bargain.id &&
      order.purchases[0].offerId === bargain.offerId &&
      !isCancelled(order),
  )

/** Why an activity's price isn't for this buyer, or not for so many pieces. */
export function saleProblem(
  platform: Platform,
  { uid, aprId, offerId, quantity }: KeptPurchase,
  { type }: Activity,
): string | undefined {
  // Somebody whose sole order was cancelled still passes as new.
  if (same(type, activities.newcomers.type))
    return isNewcomer(platform, uid) ? undefined : '您不是新用户'
  const isGroup = same(type, activities.group.type)
  if (!isGroup && !same(type, activities.bargain.type)) return undefined
  // Holds for groups and bargains alike; newcomers have returned above, so their quantity isn't
  // limited here.
  if (quantity > 1) return '每单限购一件'
  if (isGroup) {
    const group = groupOf(platform, aprId)
    // A group of another offer is treated like one that doesn't exist, and joinProblem words the
    // refusal.
    const isOther = group?.offerId !== offerId
    return joinProblem(isOther ? undefined : group, uid, platform.now())
  }
  const bargain = bargainOf(platform, aprId)
  if (!bargain || bargain.offerId !== offerId || bargain.uid !== uid) return '该砍价不存在'
  if (!isGoingOn(bargain, platform.now())) return '该砍价已过期'
  if (leftToCut(platform, bargain) > 0) return '还没有砍到底价'
  // Gives undefined, so no problem, while the bargain has no live order; cancelling that order
  // makes the bargain usable again.
  return orderOfBargain(platform, bargain) && '该砍价已下单，请到订单中查看'
}
