import type { ProductList } from './block'
import type { Loose } from './loose'

/** A special topic of the mall: a picture with products around one idea. */
export interface Topic {
  id: number
  title: string
  pic?: string
}

/** A topic opened, with its products in the look that they were given. */
export interface TopicDetail extends Topic, ProductList {
  /** The banners above them. */
  bannerGroupId?: Loose
}
