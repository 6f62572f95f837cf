import { table } from '../../table'

/** Products that customers have marked, and those that they have looked at. */
export interface Noted {
  id: number
  uid: number
  productId: number
  /** The day, "2024-01-05", of a footprint. */
  day?: string
}

const noted = (
  firstId: number,
  ofPeople: Record<number, number[]>,
  dayOf?: (index: number) => string,
): Noted[] =>
  Object.entries(ofPeople).flatMap(([uid, products], person) =>
    products.map((productId, index) => ({
      id: firstId + person * 20 + index,
      uid: Number(uid),
      productId,
      day: dayOf?.(index),
    })),
  )

export const favourites = table<Noted>(
  'favourites',
  () => noted(2201, { 1001: [2001, 2003, 2201], 1003: [2002, 2202], 1004: [2301] }),
  { ownerOf: ({ uid }) => uid, onceBy: ({ uid, productId }) => [uid, productId] },
)

/** The newest last; two were seen on each day. */
export const footprints = table<Noted>(
  'footprints',
  ({ daysAgo }) =>
    noted(
      2301,
      {
        1001: [2001, 2002, 2003, 2201, 2202, 2301, 2509],
        1003: [2002, 2003, 2301],
        1002: [2601],
      },
      (index) => daysAgo(4 - Math.floor(index / 2)).slice(0, 10),
    ),
  { ownerOf: ({ uid }) => uid, onceBy: ({ uid, productId, day }) => [uid, productId, day] },
)
