import type { Store } from '@/records/store'

type Far = Pick<Store, 'range' | 'mDistance'>

/** Whether it is known how far a store is: a range of 0 or 50000 says that it isn't. */
export const isDistanceKnown = ({ range }: Far): boolean =>
  Number(range) > 0 && Number(range) !== 50_000

/** "800m", from a kilometre on "1.5km", as the server counted it; empty where nothing is known. */
export function distanceText(store: Far): string {
  if (!isDistanceKnown(store)) return ''
  return Number(store.mDistance) < 1000 ? `${store.mDistance}m` : `${store.range}km`
}

/** "812m", above a kilometre "1.50km", for lists and pages of stores; empty where nothing is known. */
export function roundedDistance(store: Far, digits = 2): string {
  if (!isDistanceKnown(store)) return ''
  const kilometres = Number(store.range).toFixed(digits)
  return Number(kilometres) > 1 ? `${kilometres}km` : `${Math.round(Number(store.mDistance))}m`
}
