import type { Activity } from './activity'
import type { Loose } from './loose'
import type { Bundle, Product } from './product'

/** What a list of the mall holds: products, bundles of them, or products of an activity. */
export type GoodsItem = { id: number } & Partial<Product & Activity & Bundle>

/** Products with the look that their list was given. */
export interface ProductList<Item = GoodsItem> {
  /** 1 cards, 2 one white sheet. */
  displayStyle?: Loose
  /** Products side by side: 1, 2 or 3. */
  lineNumber?: Loose
  products?: Item[]
  backgroundColor?: string
}
