import type { Loose } from './loose'

/** What a store tells about itself, as its own people edit it. */
export interface StoreProfile {
  id: Loose
  logo?: string
  title?: string
  abbr?: string
  phone?: string
  weChat?: string
  erpCode?: string
  /** "09:00-21:00" */
  businessTime?: string
  isBusiness?: Loose
  /** Tags joined by ",". */
  label?: string
  address?: StoreAddress | null
  brief?: { brief?: string; text?: string } | null
  album?: StoreAlbum | null
  deliver?: StoreDelivery | null
}

export interface StoreAddress {
  abbr?: string
  address?: string
  /** Province, city and district joined by "-", and their codes. */
  areaDetail?: string
  province?: string
  city?: string
  district?: string
  location?: { lat?: Loose; lng?: Loose }
}

export interface StoreAlbum {
  /** Of the brand, and of the premises. */
  diagram?: string[]
  environment?: string[]
  /** A film's id. */
  promotionalVideo?: Loose
}

export interface StoreDelivery {
  /** 1: it ships as far as `distance`, in kilometres. */
  isDistance?: Loose
  distance?: Loose
  /** Whether the store sells goods at all; no page of its own changes it. */
  isGoods?: Loose
  /** Where goods come back to. */
  contactName?: string
  contactTel?: string
  returnAddress?: string
}
