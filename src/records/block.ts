import type { Activity } from './activity'
import type { Loose } from './loose'
import type { Bundle, Product } from './product'

/** One entry of a page template: what a mall page shows at this place. */
export interface Block {
  /** Its kind: "ad", "seckill", "p_list" … */
  module: string
  /** 0 shown. */
  state: Loose
  id: number
  /** What it points to: a banner group, a category, a coupon, a supplier. */
  contentId?: Loose
  /** JSON text: the settings of its kind. */
  content?: string
  /** `displayStyle` of the products that it lists. */
  theme?: Loose
  lineNumber?: Loose
  /** Entries of its list. */
  number?: Loose
  /** 1 a text title, 2 a picture whose address is `titleCon`. */
  titleType?: Loose
  titleCon?: string
  titleSubtitle?: string
  sort?: Loose
  backgroundColor?: string
}

/** A tile that leads somewhere; an empty slot without `bannerType`. */
export interface Tile {
  bannerType?: Loose
  bannerContent?: string
  bannerTitle?: string
  bannerContentName?: string
  picUrl?: string
}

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
