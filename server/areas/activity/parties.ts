/*
 * Lets customers open or join in group purchases and bargains, and shows them how these stand. One
 * route creates or helps a party, the detail routes read it back for the visitor, and toPay leads
 * from a bargain to its order. Groups and bargains live in their own tables and point to an offer
 * by offerId; group members and orders point to each other, which the two chores use to cancel
 * orders when a group fails or a place lapses. The desk's roles play the friends and the clock
 * through the same join, cut and payBackGroups functions.
 */
import type { BargainDetail, GroupDetail } from '@/records/party'
import { activities } from '@/rules/activity/activities'
import { same } from '@/rules/loose'
import { yuan } from '@/rules/money'
import { extras, personOf } from '../../people'
import { area, type Call, type Platform } from '../../platform'
import { refuse } from '../../table'
import { GROUP_SIZE, running } from '../../tables/activity/activities'
import { offers, type Offer } from '../../tables/activity/offers'
import {
  bargainOf,
  bargains,
  cut,
  cutSoFar,
  isGoingOn,
  leftToCut,
  ownBargain,
  startBargain,
} from '../../tables/activity/bargains'
import {
  endGroups,
  groupOf,
  groups,
  isForming,
  isMemberOf,
  join,
  joinProblem,
  openGroup,
} from '../../tables/activity/groups'
import { bargainRecord, groupRecord } from '../../steps/activity/parties'
import { orderOfBargain } from '../../steps/activity/sales'
import { orders } from '../../tables/order/orders'
import { isCancelled, isUnpaid } from '../../tables/order/orderState'
import { cancelOrder } from '../../steps/order/refunds'

/** Customers who buy together, or who bring a price down together. */
export default area(({ get, post, once, platform }) => {
  // Both chores look only for orders that still need cancelling, so running them again does no
  // harm to those already cancelled.
  platform.chores.push(payBackGroups, freePlaces)
  platform.roles.push(
    { title: '顾客：拼团的朋友', rows: groupFriends },
    { title: '顾客：帮砍的朋友', rows: bargainFriends },
  )

  /** Everybody pays for one piece. */
  get('/api/activity/groupCount', (call) => {
    return call.rows(offers).find(({ id }) => id === call.number('aprId'))?.payQuantity ?? 0
  })

  get('/api/activity/bargainingCount', (call) => {
    // offerOf goes by acpId if that is given and not 0, else by actId and productId together.
    // Without an offer no bargain matches and the count is 0.
    const offer = offerOf(call)
    const own = call.rows(bargains).filter(({ offerId }) => offerId === offer?.id)
    // The set counts a person once, however many of the offer's bargains he started or helped
    // with.
    return new Set(own.flatMap(({ uid, cuts }) => [uid, ...cuts.map((each) => each.uid)])).size
  })

  /** Whether he has started one (`initOrPart` 1), or taken part in the one that `superiorId` names. */
  get('/api/activity/participationActivity', (call) => {
    const { visitor, data, number, now, rows } = call
    const offer = offerOf(call)
    if (!visitor || !offer) return { state: 0 }
    const hasStarted = same(data.initOrPart, 1)
    const isGroup = same(data.type, activities.group.type)
    // For a group, superiorId plays no part: the last forming one with the visitor in it counts,
    // and if he asks for one he started, he must also be its leader. For a bargain, one he started
    // is found by its owner, one he helped by superiorId and his own cut in it.
    const party = isGroup
      ? rows(groups).findLast(
          (group) =>
            group.offerId === offer.id &&
            isForming(group, now) &&
            isMemberOf(group, visitor.id) &&
            (!hasStarted || group.uid === visitor.id),
        )
      : hasStarted
        ? ownBargain(platform, visitor.id, offer.id)
        : rows(bargains).find(
            ({ id, cuts }) =>
              id === number('superiorId') && cuts.some(({ uid }) => uid === visitor.id),
          )
    return { state: party ? 1 : 0, id: party?.id }
  })

  /** Opens a group, starts a bargain, or helps the one that `superiorId` names. */
  once('/api/activity/createActivityPurchaseRecords', (call) => {
    const { user, number, data, now } = call
    const bargain = number('superiorId') ? bargainOf(call, number('superiorId')) : undefined
    // A superiorId other than 0 means helping, and that branch returns in each case, so nothing
    // below it runs for a helper.
    if (number('superiorId')) {
      if (!bargain || !isGoingOn(bargain, now)) return refuse('该砍价已过期')
      const amount = cut(platform, bargain, user.id)
      // A helper gets the amount that he took off, not an id as the starter does below. A cut of 0
      // means that nothing was left to take.
      return amount > 0 ? yuan(amount) : refuse('已经砍到底价了')
    }
    const offer = offerOf(call)
    // The type sent must be that of the offer found, because the offer's own type decides below
    // between a group and a bargain.
    if (!offer || !same(offer.type, data.type)) return refuse('活动不存在')
    const { start, end, quantity, payQuantity } = running(offer, call)
    if (!start || end) refuse('该活动未开始或已结束')
    // The numbers are converted before they are compared, as texts would put "9" above "10". With
    // 10 sold of 10 nothing is left.
    if (Number(payQuantity) >= Number(quantity)) refuse('活动产品已售罄')
    const isGroup = same(offer.type, activities.group.type)
    // Both functions take the same arguments and give back the new party, of which the id is
    // answered.
    return (isGroup ? openGroup : startBargain)(platform, offer, user.id).id
  })

  get('/api/activity/groupDetail', (call): GroupDetail | null => {
    const { visitor, number, now, rows } = call
    const group = groupOf(call, number('id'))
    const offer = rows(offers).find(({ id }) => id === group?.offerId)
    // Until its leader has paid nobody else knows of it.
    if (!group || !offer || !(group.members.length || group.uid === visitor?.id)) return null
    const activity = running(offer, call)
    // Looks at all groups of this offer, not just the one shown: whoever leads a forming group
    // that has a member counts as leading.
    const leads = rows(groups).some(
      (each) =>
        each.uid === visitor?.id &&
        each.offerId === offer.id &&
        each.members.length > 0 &&
        isForming(each, now),
    )
    // whether is 2 if the visitor leads a forming group here, or the offer is over or hasn't
    // started, and 1 otherwise. orderId is null for whoever isn't a member.
    return {
      acProduc: activity,
      aprList: groupRecord(call, group),
      activityMain: activity.activityMainEntity!,
      count: group.members.length,
      whether: leads || activity.end || !activity.start ? 2 : 1,
      orderId: group.members.find(({ uid }) => uid === visitor?.id)?.orderId ?? null,
    }
  })

  get('/api/activity/bargainPriceDetail', (call): BargainDetail | null => {
    const { visitor, number, rows } = call
    const bargain = bargainOf(call, number('id'))
    const offer = rows(offers).find(({ id }) => id === bargain?.offerId)
    if (!bargain || !offer) return null
    const activity = running(offer, call)
    const party = bargainRecord(call, bargain, offer.productId)
    // The number of participants is the length of the list that bargainRecord made, so the two
    // can't differ. whether is 2 for the one who started the bargain and 1 for everybody else,
    // visitors without a login included.
    return {
      acProduc: activity,
      aprList: party,
      activityMain: activity.activityMainEntity!,
      bargainingMoney: yuan(cutSoFar(bargain)),
      surplusMoney: yuan(leftToCut(call, bargain)),
      participateCount: party.groupList!.length,
      whether: bargain.uid === visitor?.id ? 2 : 1,
    }
  })

  /** The offers on which he has a bargain going. */
  post('/api/activity/userActivityData', (call) =>
    call
      .rows(offers)
      .filter(({ id }) => call.visitor && ownBargain(platform, call.visitor.id, id))
      .map((offer) => running(offer, call)),
  )

  /** The order that was made of his bargain. */
  post('/api/activity/toPay', (call) => {
    const bargain = bargainOf(call, call.number('aprId'))
    // Anybody but the starter gets null, just as if there were no such bargain or no order yet.
    if (!bargain || bargain.uid !== call.visitor?.id) return null
    return orderOfBargain(call, bargain)?.id ?? null
  })
})

/** The offer that a call means, by its own id or as a product in a campaign. */
const offerOf = ({ rows, number }: Call): Offer | undefined =>
  rows(offers).find(({ id, actId, productId }) =>
    number('acpId')
      ? id === number('acpId')
      : actId === number('actId') && productId === number('productId'),
  )

/** A group that has not filled in time gives its money back. */
function payBackGroups(platform: Platform): void {
  for (const { members } of endGroups(platform))
    for (const { orderId } of members) {
      const order = platform.rows(orders).find(({ id }) => id === orderId)
      // Skips an order that is cancelled already, so that it isn't cancelled a second time.
      if (order && !isCancelled(order)) cancelOrder(platform, order)
    }
}

/** Who has not paid for his place in time doesn't pay for it any more. */
function freePlaces(platform: Platform): void {
  for (const order of platform.rows(orders)) {
    if (!order.groupId || !isUnpaid(order)) continue
    // An unpaid order holds only the wish to join. joinProblem is asked again with the present
    // time for the order's own customer, and once it names a problem the order is cancelled.
    if (joinProblem(groupOf(platform, order.groupId), order.uid, platform.now()))
      cancelOrder(platform, order)
  }
}

/** Some of the demo's people who have nothing to do with it yet. */
const strangers = (platform: Platform, known: number[]): number[] =>
  extras(platform)
    .map(({ id }) => id)
    .filter((id) => !known.includes(id))

const titleOf = (platform: Platform, uid: number) => personOf(platform, uid).nickName

/** Nobody at the desk has to find two friends: these join, or stay away until it is over. */
const groupFriends = (platform: Platform) =>
  platform
    .rows(groups)
    .filter((group) => group.members.some(({ orderId }) => orderId))
    .filter((group) => isForming(group, platform.now()))
    .map((group) => ({
      text: `${titleOf(platform, group.uid)}的团${group.id} ${group.members.length}/${GROUP_SIZE}人`,
      steps: {
        朋友参团: () => {
          const known = group.members.map(({ uid }) => uid)
          // The remainder picks one of the first seven strangers, the same for a group as long as
          // its members stay the same: group 16 takes index 2. There must be a stranger at that
          // index.
          join(platform, group, strangers(platform, known)[group.id % 7]!)
        },
        时间到: () => {
          group.endDate = platform.daysAgo(0)
          // Called at once so that the desk sees the orders cancelled without waiting for the
          // chore.
          payBackGroups(platform)
        },
      },
    }))

/**
 * Bargains that the demo's own people started are left out; they are here to help, not to be
 * helped.
 */
const bargainFriends = (platform: Platform) =>
  platform
    .rows(bargains)
    .filter(({ uid }) => !extras(platform).some(({ id }) => id === uid))
    .filter((bargain) => isGoingOn(bargain, platform.now()))
    .map((bargain) => ({
      text: `${titleOf(platform, bargain.uid)}的砍价${bargain.id} 还差￥${yuan(leftToCut(platform, bargain))}`,
      steps: {
        ...(leftToCut(platform, bargain) > 0 && {
          // Offered only while something is left to cut; a false spread adds no step.
          朋友帮砍: () => {
            // The starter has no cut of his own in the list by necessity, so he is added, or he
            // might be picked as his own friend.
            const known = [bargain.uid, ...bargain.cuts.map(({ uid }) => uid)]
            cut(platform, bargain, strangers(platform, known)[bargain.id % 7]!)
          },
        }),
        时间到: () => void (bargain.endDate = platform.daysAgo(0)),
      },
    }))
