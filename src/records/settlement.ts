import type { Loose } from './loose'

/** Goods as the pages of a store list them. */
export interface SoldProduct {
  pic?: string
  title?: string
  /** JSON text: a list of records with `value`, or "DEFAULT_SKU". */
  specs?: string
  quantity: Loose
}

/** What one deal brings a store, or costs it. */
export interface Settlement {
  id: Loose
  createDate: string
  /** See `incomeKinds`. */
  dataType: Loose
  /** 1 to be settled, 2 settled, 3 refunded in full. */
  state: Loose
  money: Loose
  settled: Loose
  refunded: Loose
  user?: { headUrl?: string; realName?: string; nickName?: string }
  productList?: SoldProduct[]
}
