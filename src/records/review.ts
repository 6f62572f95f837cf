import type { Loose } from './loose'

/** What a buyer says of a product. */
export interface Review {
  id: number
  avatar?: string
  nickName?: string
  createDate: string
  evaluateText?: string
  /** Addresses of his pictures joined by ",". */
  buyShow?: string
}

/** How the buyers of a product judge it: averages out of 5, and how many judge it how. */
export interface ReviewSummary {
  serviceAttitude?: Loose
  productRating?: Loose
  ratingAll?: Loose
  ratingGood?: Loose
  ratingMedium?: Loose
  ratingBad?: Loose
}
