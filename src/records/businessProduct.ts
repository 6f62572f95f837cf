import type { Loose } from './loose'

/** One buyable choice of a product as its business keeps it. */
export interface BusinessSku {
  /** Missing until the server has kept it. */
  id?: Loose
  name?: string
  /** Amounts and counts are texts while somebody types them. */
  stock: Loose
  salePrice: Loose
  costPrice: Loose
  marketPrice: Loose
  /** JSON text of `SpecValue`s, or "DEFAULT_SKU". */
  properties: string
  skuPic: string
  state: Loose
  isDefault: Loose
}

/** One as its business sends it: a stock that nobody has typed is missing, the server keeps its own. */
export type SentSku = Omit<BusinessSku, 'stock'> & Partial<Pick<BusinessSku, 'stock'>>

/** A value of a kind of specification: "颜色", "红". */
export interface SpecValue {
  name: string
  value: string
  /** The same for all values of a kind. */
  id: Loose
}

export interface Named {
  id: Loose
  name: string
}

/** A category of the platform. */
export interface PlatformCategory extends Named {
  children?: PlatformCategory[]
}

/** A category of the business's own; those of the second level have a name only. */
export interface WindowCategory extends Named {
  icon?: string
  /** 1: stands before the others. */
  isTop?: Loose
  /** Whose it is, where those of several stores are listed. */
  storeName?: string
  children?: Named[]
}

export interface CardRule {
  /** 1 no card, 2 a card by itself, 3 a card by hand. */
  cardRule: Loose
  /** Days that it can be used. */
  cardExpire: Loose
}

/** What an online purchase opens: 1 a coupon, 2 a membership. */
export interface Opened {
  openId: Loose
  openType: Loose
}

/** What a form says of a product: a field that is required here is asked for wherever it has to pass. */
export interface ProductFields {
  id?: Loose
  title: string
  brief: string
  /** Rich text. */
  text: string
  pic: string
  imgList: string[]
  /** 1 goods, 2 a service used at a store, 3 activated online. */
  productForm: Loose
  isOtc: Loose
  /** Tags joined by ",". */
  label: string
  productNumber: string
  skuList: BusinessSku[]
  isTimely: Loose
  /** JSON text: the list of delivery-way codes. */
  deliverWay: string
  freightId?: Loose
  secondaryCard?: CardRule
}

/** A product as its business sends it. */
export interface SentProduct extends Omit<ProductFields, 'skuList'> {
  skuList: SentSku[]
  categoryList: Loose[]
  merchantCategoryList: Loose[]
  fictitiousRule?: { openMode: Loose; params: Opened }
  /** Ids of the stores that a service can be used at; all when empty. */
  limitStoreList: Loose[]
  isExamine: 1
  draft: 0 | 1
}

/** The same as the server answers it. */
export interface BusinessProduct extends ProductFields {
  categoryList: Named[]
  merchantCategoryList: Named[]
  /** `params` is JSON text of `Opened`. */
  fictitiousRule?: { openMode: Loose; params?: string }
  limitStoreList?: { id: Loose; title: string }[]
  /** 0 waits for the platform, 1 on sale, 2 off sale, 4 refused. */
  state: Loose
  draft?: Loose
}

export interface ProductRow {
  id: number
  pic: string
  title: string
  brief?: string
  state: Loose
  /** Why the platform has refused it. */
  failedMsg?: string
  stock: Loose
  minSalePrice: Loose
  maxSalePrice?: Loose
  minMarketPrice?: Loose
  maxMarketPrice?: Loose
  /** What sharing it earns. */
  minCommission?: Loose
  maxCommission?: Loose
  /** How often it was looked at. */
  browse?: Loose
}
