/*
 * Fills the coupon blocks of a brochure with the tenant's present coupon data and the caller's own
 * count. withCoupons maps the blocks through current and builds new objects on the way, so the
 * stored material stays as it was; one without blocks is returned unchanged.
 */
import type { BrochureBlock, BrochureCoupon } from '@/records/brochure'
import type { MaterialDetail } from '@/records/material'
import { same } from '@/rules/loose'
import type { Call } from '../../platform'
import { coupons, takenCount } from '../../tables/loyalty/coupons'

/** The coupons of a brochure are the tenant's own, each with how many of it the caller has taken. */
export function withCoupons<T extends Pick<MaterialDetail, 'params'>>(call: Call, material: T): T {
  const jsonContent = material.params?.jsonContent?.map((block) => current(call, block))
  return jsonContent ? { ...material, params: { ...material.params, jsonContent } } : material
}

function current(call: Call, { key, value }: BrochureBlock): BrochureBlock {
  // A fixed node wraps one other block, so the function calls itself on it.
  if (key === 'fixedNode')
    return { key, value: { ...value, contentObj: current(call, value.contentObj) } }
  if (key !== 'coupon') return { key, value }
  const couponList = value.couponList.flatMap((named: BrochureCoupon) => {
    const coupon = call.rows(coupons).find(({ id }) => same(id, named.id))
    const couponStart = call.daysAgo(0).slice(0, 10)
    // Later spreads win: what the brochure saved overrides the coupon, but start day and count are
    // always fresh. A coupon that no longer exists drops out.
    return coupon ? { ...coupon, ...named, couponStart, userCount: takenCount(call, coupon) } : []
  })
  return { key, value: { ...value, couponList } }
}
