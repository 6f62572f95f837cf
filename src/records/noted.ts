import type { Loose } from './loose'

/** A product that a customer has marked or looked at. */
export interface NotedProduct {
  id: Loose
  pic: string
  title: string
  salePrice: Loose
  /** What it costs beside its price in the points shop. */
  integral?: Loose
  /** The day on which he looked at it. */
  createDate?: string
}
