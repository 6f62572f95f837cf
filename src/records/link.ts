import type { Loose } from './loose'

/** What a banner, tile or advert opens when it is tapped. */
export interface Link {
  type?: Loose
  content?: string
  title?: string
}
