import { table } from '../../table'

/** What visitors did: visits, shares, likes and deeds of single pages, chained by their codes. */
export interface KeptBehaviour {
  id: number
  /** 4 a visit, 5 a share, 3 a like … */
  behaviorType: number
  /** What it was about. */
  type: number
  bindId: number | string
  uid: number | string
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
  createDate: string
}

export const behaviours = table<KeptBehaviour>('behaviours')
