/*
 * Reads a user's applications to tell which one still waits and which grade he holds as a
 * promoter.
 */
import type { Platform } from '../../platform'
import { type Application, applications } from '../../tables/promotion/distribution'
import { isPromoter } from '../../tables/promotion/earners'

type Records = Pick<Platform, 'rows'>

/** His application that is under review. */
export const openApplication = ({ rows }: Records, uid: number): Application | undefined =>
  rows(applications).find((row) => row.uid === uid && !row.isAccepted)

/** 0 for who promotes nothing, else 1 or 2. */
export function gradeOf(records: Records, uid?: number): 0 | 1 | 2 {
  // Comes first, so an accepted application of level 2 gives no grade to somebody whom isPromoter
  // denies.
  if (!isPromoter(records, uid)) return 0
  const isSecond = ({ level, isAccepted, ...row }: Application) =>
    row.uid === uid && isAccepted && level === 2
  return records.rows(applications).some(isSecond) ? 2 : 1
}
