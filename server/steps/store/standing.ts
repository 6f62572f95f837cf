/*
 * Works out a merchant's score and sales volume from review rows and the list of sales. The outer
 * call asks for the sales once, and the function it returns reuses that list for each store it is
 * given, together with that store's goods.
 */
import type { Platform } from '../../platform'
import { reviews } from '../../tables/order/reviews'
import type { ShopProduct } from '../../tables/product/products'
import type { KeptStore } from '../../tables/store/stores'
import { keptPieces } from '../promotion/books'
import { soldIn } from '../promotion/sales'

/** How a merchant's goods and service are marked, and how many pieces he has sold on top of those before. */
export function standingOf(records: Pick<Platform, 'rows'>) {
  const sold = soldIn(records)

  return (store: KeptStore, goods: ShopProduct[]) => {
    const ids = new Set(goods.map(({ id }) => id))
    // Each review gives two marks of equal weight: reviews of 5 and 4, then 4 and 5, make 18 / 4
    // and a score of "4.5".
    const marks = records
      .rows(reviews)
      .filter(({ productId }) => ids.has(productId))
      .flatMap(({ productRating, serviceAttitude }) => [productRating, serviceAttitude])
    // Without marks this is 0 / 0, so NaN; the check of marks.length below then keeps the store's
    // own score.
    const average = marks.reduce((sum, mark) => sum + mark, 0) / marks.length
    const pieces = sold
      .filter(({ merchantId }) => merchantId === store.id)
      .flatMap((order) => keptPieces(records, order) ?? [])
    return {
      score: marks.length ? average.toFixed(1) : store.score,
      salesVolume: pieces.reduce((sum, quantity) => sum + quantity, store.salesVolume ?? 0),
    }
  }
}
