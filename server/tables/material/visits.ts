/*
 * Keeps who looked at which page and when, keyed by all four fields together.
 */
import { table } from '../../table'

export interface Visit {
  /** 1 product, 2 article, 3 special topic. */
  type: string
  bindId: string
  uid?: number
  time: number
}

export const visits = table<Visit>('visits', () => [], {
  stays: true,
  onceBy: ({ uid, type, bindId, time }) => [uid, type, bindId, time],
})
