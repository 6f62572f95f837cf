import type { Loose } from './loose'
import type { Product } from './product'

/** A store, brand merchant or factory of the tenant. */
export interface Store {
  id: number
  title: string
  titleBrief?: string
  /** 5: a promoter's small shop that sells from its parent store `merchantDTO`. */
  type: Loose
  merchantDTO?: Store
  /** 5 packaging factory, 6 brand merchant, 7 chip maker. */
  organizationType?: Loose
  /** 1: the platform's own store, used when no other is chosen. */
  isDefault?: Loose
  isBusiness?: Loose | boolean
  /** 0: sells no goods. */
  isGoods?: Loose
  isDistance?: Loose
  /** The one that the customer has chosen already. */
  isChoose?: Loose | boolean
  /** 1: the customer has ordered here. */
  isPervOrder?: Loose
  /** 1: the customer belongs to this store. */
  isUser?: Loose
  logo?: string
  phone?: string
  address?: string
  addressBrief?: string
  /** Tags joined by ",". */
  label?: string
  /** "09:00-21:00"; hours like "22:00-02:00" pass midnight. */
  businessTime?: string
  lat?: Loose
  lng?: Loose
  /** Kilometres to the customer; 0 and 50000 mean unknown. */
  range?: Loose
  /** The same distance in metres. */
  mDistance?: Loose
  /** Added by the app: until when a stored record counts as fresh. */
  time?: number
}

/** A merchant as the platform's directories list him. */
export interface ListedMerchant {
  id: number
  title: string
  logo?: string
  brief?: string
  /** Tags joined by ",". */
  label?: string
  /** Some of his goods. */
  products?: Pick<Product, 'id' | 'pic' | 'title' | 'salePrice' | 'marketPrice'>[]
  /** In metres. */
  distance?: Loose
  /** Stars, up to 5. */
  score?: Loose
  heat?: Loose
}

/** What a store's own pages show besides. */
export interface StoreDetail extends Store {
  /** The merchant's own code; those whom he recruits name it. */
  erpCode?: string
  score?: Loose
  heat?: Loose
  briefIntroduction?: string
  website?: string
  mainGraph?: string
  /** Rich text. */
  editorContent?: string
  /** JSON text: a list of picture addresses. */
  environment?: string
  diagram?: string[]
  album?: {
    diagram?: string[]
    /** Id of a film at the platform's video service. */
    promotionalVideo?: Loose
  }
}
