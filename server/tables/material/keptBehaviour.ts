/** What visitors did: visits, shares, likes and deeds of single pages, chained by their codes. */
export interface KeptBehaviour {
  id: number
  /** 4 a visit, 5 a share, 3 a like … */
  behaviorType: number
  /** What it was about. */
  type: number
  bindId: number | string
  /** Who the app says it was: a hint, no proof. */
  uid: number | string
  /** The token that the record came by; missing on what the platform itself has written. */
  writer?: number
  code: string
  /** The share that brought the visitor. */
  parentCode: string
  shareUid?: number | string
  typeName?: string
  content?: string
  /** JSON text. */
  params?: string
  pageUri?: string
  /** In whole seconds. */
  readTime?: number | string
  /** Of a film, in whole seconds. */
  play?: { payDuration?: number; duration?: number }
  /** When a visit began. */
  startTime?: string
  ip?: string
  ipRegion?: string
  createDate: string
}
