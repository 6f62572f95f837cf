import type { Loose } from './loose'

export interface EntryAddress {
  /** Street and number. */
  address?: string
  /** The names of province, city and district, joined by "-". */
  areaDetail?: string
  /** Their codes. */
  province?: string
  city?: string
  district?: string
  location?: { lat?: Loose; lng?: Loose }
}

/** A merchant's application to join as a brand. */
export interface EntryApplication {
  id?: number
  /** 0 under review, 1 approved, 2 refused. */
  state?: Loose
  /** Why it was refused. */
  errMsg?: string
  logo?: string
  /** Name of the brand or the store. */
  title?: string
  /** Full legal name. */
  fullName?: string
  industryId?: number
  industryName?: string
  /** Whom to talk to. */
  name?: string
  phone?: string
  address?: EntryAddress
  /** Code of the merchant who recruited this one. */
  parentCode?: string
  /** Who shared the invitation. */
  parentUid?: Loose
}
