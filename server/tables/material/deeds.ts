import type { Loose } from '@/records/loose'
import { table } from '../../table'

/** What users did with courses, contests, materials and people. */
export interface Deed {
  id: number
  uid: number
  /** 1 follows, 2 collects, 4 looks, 5 agrees, 6 shares. */
  behavior: number
  type: number
  bindId: string
  /** The sharer. */
  pid?: Loose
  parentId?: Loose
  createDate: string
  /** When the reader left. */
  endDate?: string
}
/** Up to here they last until they are undone, so there is one of each. */
const LIKE = 3

export const deeds = table<Deed>('deeds', () => [], {
  stays: true,
  onceBy: ({ id, uid, behavior, type, bindId }) =>
    behavior > LIKE ? [id] : [uid, behavior, type, bindId],
})

/** Shares of products and activities, and of materials by their codes. */
export const shares = table<{ id: number; uid?: number; what: Record<string, unknown> }>(
  'shares',
  () => [],
  { stays: true },
)
