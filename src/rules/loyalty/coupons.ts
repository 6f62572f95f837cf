import type { Coupon } from '@/records/coupon'
import { same } from '../loose'

/** Whether a customer has taken as many of a coupon as he may. */
export const isUsedUp = ({ userReceive, userCount }: Coupon): boolean =>
  Number(userReceive) >= 0 && Number(userCount) >= Number(userReceive)

/** Whether that is because he has them; one that nobody may take is not taken. */
export const isTaken = (coupon: Coupon): boolean => Number(coupon.userCount) > 0 && isUsedUp(coupon)

/** What a coupon is called: by its own name, else by its type. */
export function couponName({ title, couponType }: Coupon): string {
  if (title) return title
  if (same(couponType, 3)) return '通用券'
  return same(couponType, 1) ? '满减券' : '代金券'
}
