/*
 * Turns stored groups and bargains into the party records that customers read. openParties picks
 * what belongs to an offer and still runs, then hands each row to groupRecord or bargainRecord.
 * Both look up avatars and nicknames through memberOf, so a party shows the current profile of its
 * people. Nothing is written here; the rows are read anew on each call.
 */
import type { Leader, Member, Party } from '@/records/party'
import { activities } from '@/rules/activity/activities'
import { same } from '@/rules/loose'
import { yuan } from '@/rules/money'
import { personOf } from '../../people'
import type { Call, Platform } from '../../platform'
import type { Offer } from '../../tables/activity/offers'
import { bargains, isGoingOn, leftToCut, type Bargain } from '../../tables/activity/bargains'
import { groups, isForming, type Group } from '../../tables/activity/groups'

/** Groups and bargains as customers read them. */

function memberOf({ rows }: Pick<Platform, 'rows'>, uid: number): Member {
  const { avatar, nickName } = personOf({ rows }, uid)
  return { userId: uid, uavatar: avatar, unickName: nickName }
}

export function groupRecord(platform: Pick<Platform, 'rows'>, group: Group): Party {
  const { id, uid, state, endDate, offerId, members } = group
  const leader: Leader = { ...memberOf(platform, uid), id, state, endDate, acpId: offerId }
  return {
    id,
    endDate,
    groupMainP: leader,
    groupList: members.map((member) => ({
      ...memberOf(platform, member.uid),
      careatDate: member.date,
    })),
  }
}

/** The leader's own cut is not among those of his friends. */
export function bargainRecord(
  platform: Pick<Platform, 'rows'>,
  bargain: Bargain,
  productId?: number,
): Party {
  const { id, uid, endDate, offerId, cuts } = bargain
  // A bargain that nobody has cut yet reports null instead of an amount. Cuts that go past the
  // floor would give a negative rest, which Math.max turns into 0.
  const left = cuts.length ? yuan(Math.max(0, leftToCut(platform, bargain))) : null
  return {
    id,
    endDate,
    groupMainP: {
      ...memberOf(platform, uid),
      id,
      endDate,
      acpId: offerId,
      productId,
      bargainingAmount: left && Number(left),
    },
    groupList: cuts
      .filter((cut) => cut.uid !== uid)
      .map((cut) => ({
        ...memberOf(platform, cut.uid),
        careatDate: cut.date,
        bargainingAmount: yuan(cut.amount),
      })),
  }
}

/** Groups that somebody can join, or bargains that are going on; nothing for other kinds. */
export function openParties(call: Call, offer: Offer): Party[] | undefined {
  const { rows, now } = call
  // A group without members is dropped even while it is forming. Sorting endDate as text puts the
  // group that closes first on top, which holds as long as the dates share one format.
  if (same(offer.type, activities.group.type))
    return rows(groups)
      .filter(
        (group) => group.offerId === offer.id && group.members.length && isForming(group, now),
      )
      .toSorted((a, b) => a.endDate.localeCompare(b.endDate))
      .map((group) => groupRecord(call, group))
  // The product id comes from the offer, since bargainRecord doesn't look it up itself.
  if (same(offer.type, activities.bargain.type))
    return rows(bargains)
      .filter((bargain) => bargain.offerId === offer.id && isGoingOn(bargain, now))
      .toSorted((a, b) => a.endDate.localeCompare(b.endDate))
      .map((bargain) => bargainRecord(call, bargain, offer.productId))
  return undefined
}
