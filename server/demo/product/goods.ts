/** A product of the demo shop in short; `server/tables/product/products.ts` makes the full record of it. */
export interface Goods {
  id: number
  title: string
  brief: string
  /** Names the picture: see `server/pictures/products.ts`. */
  pic: string
  /** Sale price, market price, and the member price where there is one. */
  price: [sale: number | string, market: number | string, member?: number | string]
  stock: number
  sold: number
  /** Groups of choices; each value with what it adds to the price. */
  choices?: Record<string, Record<string, number>>
  /** Choices that are sold out, by their joined values: "红色 / XL". */
  soldOut?: string[]
  /** Where lists feature it. */
  attrs?: ('Recommend' | 'boutique' | 'news' | 'sell_well')[]
  /** Lines of its data sheet. */
  facts?: Record<string, string>
  /** What the packaging filters look at, by parameter code. */
  traits?: Record<string, string>
  /** Delivery-way codes. */
  ways?: number[]
  /** Sold ahead: ships within so many days. */
  presaleDays?: number
  isOtc?: number
  productForm?: number
  maxBuy?: number
  /** Ids of the member levels that alone may buy it. */
  levels?: string
  /** Number of instalments that it can be paid in. */
  instalments?: number
  state?: number
  /** A service that is bought for so many visits. */
  uses?: number
  /** Sold in the points shop alone: so many points beside its price. */
  integral?: number
}

export interface Shelf {
  categoryId: number
  brandName: string
  /** The merchant who sells them; every store does when missing. */
  merchantId?: number
  /** Stores where its services can be used. */
  servedAt?: number[]
  /** 5 packaging factory, 6 brand merchant, 7 chip maker. */
  orgType: 5 | 6 | 7
  facts: Record<string, string>
  /** Opens the description of each product. */
  story: string
  goods: Goods[]
}
