import type { Coupon } from '@/records/coupon'

/** Whether a customer has taken as many of a coupon as he may. */
export const isUsedUp = ({ userReceive, userCount }: Coupon): boolean =>
  Number(userReceive) >= 0 && Number(userCount) >= Number(userReceive)
