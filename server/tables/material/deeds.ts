import type { Loose } from '@/records/loose'
import { table } from '../../table'

export const FOLLOW = 1
export const COLLECT = 2
export const LIKE = 3
/** There is one of each until it is undone. */
export const lasts = (behavior: number): boolean => [FOLLOW, COLLECT, LIKE].includes(behavior)

/** What users did with courses, contests, materials and people. */
export interface Deed {
  id: number
  uid: number
  /** One of the three above, or 4 looks, 5 agrees, 6 shares. */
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
export const deeds = table<Deed>('deeds', () => [], {
  stays: true,
  onceBy: ({ id, uid, behavior, type, bindId }) =>
    lasts(behavior) ? [uid, behavior, type, bindId] : [id],
})

/** Shares of products and activities, and of materials by their codes. */
export const shares = table<{ id: number; uid?: number; what: Record<string, unknown> }>(
  'shares',
  () => [],
  { stays: true },
)
