import type { Config } from '@/records/config'
import type { CompanyInfo, Level, Membership } from '@/records/member'
import type { Product } from '@/records/product'
import { readDate } from '../dates'
import { isOn, same } from '../loose'

/** Whether a membership has run out, to the second; one without an end never does. */
export function hasLapsed({ expireTime }: Membership, now = Date.now()): boolean {
  return !!expireTime && !(readDate(expireTime).getTime() - now >= 1000)
}

/** Whether somebody holds a member level that is still valid. */
export const isMember = (membership?: Membership | null, now?: number): boolean =>
  !!membership && Number(membership.levelGrade) > 0 && !hasLapsed(membership, now)

/** Whether a membership opens what the tenant shows to members only; that takes one with an end. */
export const isFullMember = (membership?: Membership | null, now?: number): boolean =>
  !!membership?.expireTime && isMember(membership, now)

/** The levels that alone may buy a product; none when everybody may, or when he holds one of them. */
export function levelsNeeded(
  { isLimitVip, vipLevelId }: Pick<Product, 'isLimitVip' | 'vipLevelId'>,
  levels: Level[],
  membership?: Membership | null,
  now?: number,
): Level[] | undefined {
  if (!isOn(isLimitVip) || !vipLevelId) return undefined
  const needed = levels.filter(({ id }) => vipLevelId.split(',').includes(String(id)))
  const holds = needed.some(({ level }) => same(level, membership?.levelGrade))
  return holds && isMember(membership, now) ? undefined : needed
}

/** Whether somebody's company is certified. */
export const isCertified = (company?: CompanyInfo | null): boolean => same(company?.status, 2)

/** Where the tenant shows prices to members of certified companies only, all others see none. */
export const seesPrices = (
  config: Config,
  viewer: { isMember: boolean; isCertified: boolean },
): boolean => !isOn(config.is_visible_for_members) || (viewer.isMember && viewer.isCertified)
