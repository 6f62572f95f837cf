import type { Config } from '@/records/config'
import type { Loose } from '@/records/loose'
import type { CompanyInfo, Level, Membership } from '@/records/member'
import type { Product } from '@/records/product'
import { readDate } from '../dates'
import { isOn, readJson, same } from '../loose'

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

/** What a level takes off, as its card says it: 85 for "立享85折". */
export const discountsOf = ({ gradesEquity }: Pick<Level, 'gradesEquity'>): Loose[] =>
  readJson<{ bind?: string; value?: Loose }[]>(gradesEquity, [])
    .filter(({ bind, value }) => bind === 'consume' && value !== undefined)
    .map(({ value }) => value!)

/** When a bought level ends: the same one is prolonged from its end, another one begins now. */
export function newEnd(
  held: Membership | undefined,
  level: Level,
  days: number,
  now: number,
): number {
  const isSame = same(held?.levelGrade, level.level) && isMember(held, now)
  const from = isSame && held?.expireTime ? readDate(held.expireTime).getTime() : now
  return from + days * 86_400_000
}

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
