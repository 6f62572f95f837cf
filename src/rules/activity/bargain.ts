import type { BargainDetail } from '@/records/party'
import type { Activity } from '@/records/activity'
import { same } from '../loose'
import { cents, yuan } from '../money'

/** In cents: from the price before a bargain down to its floor. */
export const rangeOf = ({ orPrice, money }: Pick<Activity, 'orPrice' | 'money'>): number =>
  cents(orPrice) - cents(money)

type Progress = Pick<BargainDetail, 'acProduc' | 'bargainingMoney'>

export const hasReachedFloor = ({ acProduc, bargainingMoney }: Progress): boolean =>
  cents(bargainingMoney) >= rangeOf(acProduc)

/** How far it has come, as a whole percentage; there is nothing to cut where both prices are the same. */
export function progressOf({ acProduc, bargainingMoney }: Progress): number {
  const range = rangeOf(acProduc)
  return range > 0 ? Math.min(100, Math.round((cents(bargainingMoney) / range) * 100)) : 100
}

/** What a customer has cut himself: the initiator's part is what his friends have not cut. */
export function ownCut(
  { aprList, bargainingMoney, whether }: BargainDetail,
  userId: unknown,
): string {
  const friends = aprList.groupList ?? []
  const friend = friends.find((each) => same(each.userId, userId as string))
  if (!same(whether, 2)) return yuan(cents(friend?.bargainingAmount))
  const helped = friends.reduce((sum, each) => sum + cents(each.bargainingAmount), 0)
  return yuan(cents(bargainingMoney) - helped)
}
