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

/** One judgement of an order as it is sent: `bindType` 1 of a product, 5 of the service. */
export interface Score {
  bindId: Loose
  bindType: 1 | 5
  /** 1 to 5. */
  score: number
  scoreType: 1 | 3
  evaluateText: string
  /** Addresses of pictures joined by ",". */
  buyShow: string
}
