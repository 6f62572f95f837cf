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

/** The store with its distance in the texts that lists show and hand on: "1.50" and "1500". */
export const withRoundedDistance = <Row extends Far>(store: Row): Row =>
  isDistanceKnown(store)
    ? {
        ...store,
        range: Number(store.range).toFixed(2),
        mDistance: Number(store.mDistance).toFixed(0),
      }
    : store

/** "812m", above a kilometre "1.50km", as its texts have it; empty where nothing is known. */
export function writtenDistance(store: Far): string {
  if (!isDistanceKnown(store)) return ''
  return Number(store.range) > 1 ? `${store.range}km` : `${store.mDistance}m`
}

/** The same for a store as the server counted it. */
export const roundedDistance = (store: Far): string => writtenDistance(withRoundedDistance(store))

/** The same from metres alone. */
export const metresText = (metres: Store['mDistance']): string =>
  Number(metres) > 1000 ? `${(Number(metres) / 1000).toFixed(2)}km` : `${metres}m`
