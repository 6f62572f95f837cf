/*
 * Seeds two tables of the same shape, favourites and footprints, from lists of product ids per
 * customer.
 */
import { table } from '../../table'

/** Products that customers have marked, and those that they have looked at. */
export interface Noted {
  id: number
  uid: number
  productId: number
}

/**
 * Customers count by ascending uid, not as written, and each has room for 20 ids: among the
 * footprints, 1002 comes second and gets 2301 + 20 = 2321.
 */
const noted = (firstId: number, ofPeople: Record<number, number[]>): Noted[] =>
  Object.entries(ofPeople).flatMap(([uid, products], person) =>
    products.map((productId, index) => ({
      id: firstId + person * 20 + index,
      uid: Number(uid),
      productId,
    })),
  )

export const favourites = table<Noted>('favourites', () =>
  noted(2201, { 1001: [2001, 2003, 2201], 1003: [2002, 2202], 1004: [2301] }),
)

export const footprints = table<Noted>('footprints', () =>
  noted(2301, {
    1001: [2001, 2002, 2003, 2201, 2202, 2301, 2509],
    1003: [2002, 2003, 2301],
    1002: [2601],
  }),
)
