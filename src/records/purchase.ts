import type { Loose } from './loose'

/** So many pieces of a SKU, to be bought from one store: a row of the cart, later of an order. */
export interface Purchase {
  id: number
  productId: number
  skuId: number
  title: string
  pic: string
  /** Of one piece. */
  price: Loose
  /** Of one piece, on products of the points shop. */
  integral?: Loose
  quantity: number
  /** Pieces in stock. */
  store: Loose
  /** 0 without a limit. */
  maxBuy?: Loose
  /** The chosen values of the specification. */
  baseModelList: { value: string }[]
  /** 1: taken off the shelf. */
  isInvalid: Loose
  isOtc?: Loose
  isTimely?: Loose
  productForm?: Loose
  /** 2: a product of the points shop. */
  productType?: Loose
  /** JSON text: the list of delivery-way codes. */
  deliverWay?: string | null
  /** The stores where a service can be used. */
  merchantIds?: Loose[]

  activityType?: Loose
  /** 1 while the activity runs, 0 once it has ended. */
  activityState?: Loose
  /** The activity's offer. */
  activityProductId?: Loose

  /** The current store's when missing. */
  merchantId?: Loose
  merchantName?: string
  /** The promoter's small shop that sold it. */
  shopId?: Loose
  shopName?: string

  /** 2: only the deposit is paid now. */
  payMethod?: Loose
  /** The deposit of one piece. */
  prepayment?: Loose
}
