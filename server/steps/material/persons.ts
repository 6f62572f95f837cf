/*
 * Looks up names, pictures and roles of people by uid for the reports. Nothing here fails on an
 * unknown or absent uid: the lookups then give undefined fields or false.
 */
import { same } from '@/rules/loose'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { staff } from '../../tables/member/staff'

type Rows = Pick<Platform, 'rows'>

/** People as reports about what was shared name them. */
export function personOf({ rows }: Rows, uid?: number) {
  // Only these fields are taken over, so nothing else of a person's record gets into a report.
  const { avatar, nickName, realName, mobile } = rows(people).find(({ id }) => id === uid) ?? {}
  return { uid, avatar, nickName, realName, mobile }
}

export const nameOf = (platform: Rows, uid?: number): string | undefined => {
  const { realName, nickName } = personOf(platform, uid)
  // An empty real name also falls back to the nickname.
  return realName || nickName
}

export const isStaff = ({ rows }: Rows, uid?: number): boolean =>
  rows(staff).some(({ id }) => id === uid)

/** 1 partners, 2 staff. */
export const isOfRole = (platform: Rows, uid: number | undefined, role: unknown): boolean =>
  same(role as number, 2)
    ? isStaff(platform, uid)
    : same(platform.rows(people).find(({ id }) => id === uid)?.isDistriUser, 2)
