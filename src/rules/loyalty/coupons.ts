import type { Coupon, HeldCoupon } from '@/records/coupon'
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
  if (same(couponType, 4)) return '免除券'
  return same(couponType, 1) ? '满减券' : '代金券'
}

/** What kind it is, whatever its own name. */
export const couponKind = ({ couponType }: Coupon): string => couponName({ couponType } as Coupon)

/** A moment as coupons print it: "2024.05.01", or with its time unless that is midnight. */
export const timeFormat = (text = ''): string =>
  (/^(\d{4}-\d{1,2}-\d{1,2}) 00:00:00/.exec(text)?.[1] ?? text.slice(0, 16)).replaceAll('-', '.')

export const couponTerm = ({ couponStart, couponEnd }: HeldCoupon): string =>
  `${timeFormat(couponStart)}至${timeFormat(couponEnd)}`
