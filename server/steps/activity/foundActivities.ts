import type { Activity } from '@/records/activity'
import { activities } from '@/rules/activity/activities'
import { isOn, same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { dateText, type Call } from '../../platform'
import { isSold, running } from '../../tables/activity/activities'
import { offers } from '../../tables/activity/offers'
import { stores } from '../../tables/store/stores'

/** What the store offers of one kind: what runs first, then what begins next, last what is over. */
export function foundActivities(call: Call, kind: unknown = call.data.type): Activity[] {
  const { rows, data, path } = call
  const store = rows(stores).find(({ id }) => same(id, data.merchantId || data.storeId))
  const keepsEnded =
    path.endsWith('listNew') &&
    [activities.group, activities.bargain].some(({ type }) => same(type, kind as string))
  return rows(offers)
    .filter((offer) => same(offer.type, kind as string) && isSold(call, offer, store))
    .map((offer) => running(offer, call))
    .filter((activity) => (keepsEnded || !isOn(activity.end)) && isOnDay(call, activity))
    .toSorted(
      (a, b) =>
        asked(call, a, b) ||
        Number(isOn(a.end)) - Number(isOn(b.end)) ||
        a.startTime.localeCompare(b.startTime),
    )
}

/** By what the list was asked for: pieces sold, or the price, rising with `moneySort` 2. */
function asked({ data }: Call, a: Activity, b: Activity): number {
  if (isOn(data.stockSort)) return Number(b.payQuantity) - Number(a.payQuantity)
  if (!data.moneySort) return 0
  return (cents(a.money) - cents(b.money)) * (same(data.moneySort, 2) ? 1 : -1)
}

/** `dayType` 1 asks for what runs or begins today, 2 for what begins tomorrow, and so on. */
function isOnDay({ now, number }: Call, { startTime }: Activity): boolean {
  const ahead = number('dayType') - 1
  if (ahead < 0) return true
  const day = dateText(now + ahead * 86_400_000, 'Y-M-D')
  return ahead ? startTime.startsWith(day) : startTime.slice(0, 10) <= day
}
