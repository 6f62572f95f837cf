import type { Coupon } from '@/records/coupon'
import type { Call, Platform } from '../../platform'
import { OUTSIDE, refuse, table } from '../../table'
import { categories } from '../product/categories'
import type { ShopProduct } from '../product/products'

export interface OfferedCoupon extends Omit<Coupon, 'userCount' | 'isUse'> {
  /** The category whose goods it is for; all goods when missing. */
  categoryId?: number
  /** The merchant or supplier whose goods alone it is for. */
  merchantId?: number
  supplierId?: number
  /** Products that it is limited to. */
  productIds?: number[]
  /** Handed out by a red envelope only; no list shows it. */
  isEnvelope?: boolean
  /** For members of this level alone. */
  levelId?: number
}

export const coupons = table<OfferedCoupon>(
  'coupons',
  ({ daysAgo }) => {
    const icon = (name: string) => `${OUTSIDE}/static/icon/${name}.png`
    const offer = (
      coupon: Omit<OfferedCoupon, 'couponEnd' | 'couponBrief'> & { days: number },
    ): OfferedCoupon => {
      const { days, ...row } = coupon
      const couponBrief = Number(row.couponFull)
        ? `满${Number(row.couponFull)}减${Number(row.couponAmount)}`
        : `立减${Number(row.couponAmount)}元`
      return { couponBrief, couponEnd: daysAgo(-days).slice(0, 10), ...row }
    }
    return [
      offer({
        id: 1801,
        couponType: 5,
        couponTitle: '新人见面礼',
        couponAmount: 10,
        couponFull: 0,
        couponIcon: icon('wrapped-gift'),
        userReceive: 1,
        days: 30,
      }),
      offer({
        id: 1802,
        couponType: 1,
        couponTitle: '全场通用',
        couponAmount: '20',
        couponFull: '199',
        couponIcon: icon('ticket'),
        userReceive: 2,
        days: 14,
      }),
      offer({
        id: 1803,
        couponType: 6,
        title: '青屿茶事',
        couponTitle: '青屿春茶券',
        productIds: [2001, 2002],
        couponAmount: '30.00',
        couponFull: 268,
        couponIcon: icon('teapot'),
        userReceive: 1,
        categoryId: 100,
        merchantId: 12,
        days: 7,
      }),
      offer({
        id: 1804,
        couponType: 3,
        couponTitle: '养生小憩券',
        couponAmount: 15,
        couponFull: '99',
        couponIcon: icon('lotus'),
        userReceive: -1,
        categoryId: 200,
        days: 21,
      }),
      offer({
        id: 1805,
        couponType: 7,
        couponTitle: '包装打样券',
        couponAmount: 50,
        couponFull: 500,
        couponIcon: icon('package'),
        userReceive: '3',
        categoryId: 600,
        merchantId: 13,
        days: 45,
      }),
      offer({
        id: 1807,
        couponType: 6,
        title: '半夏养生',
        couponTitle: '深夜理疗券',
        couponAmount: '20.00',
        couponFull: 128,
        couponIcon: icon('lotus'),
        userReceive: 1,
        merchantId: 15,
        days: 20,
      }),
      offer({
        id: 1808,
        couponType: 7,
        title: '山禾田',
        couponTitle: '当季鲜味券',
        couponAmount: 12,
        couponFull: '99',
        couponIcon: icon('tangerine'),
        userReceive: 2,
        supplierId: 34,
        days: 10,
      }),
      offer({
        id: 1809,
        couponType: 3,
        couponTitle: '会员月月券',
        couponAmount: 10,
        couponFull: 0,
        userReceive: 1,
        levelId: 51,
        days: 30,
      }),
      offer({
        id: 1810,
        couponType: 1,
        couponTitle: '金叶生日券',
        couponAmount: 50,
        couponFull: 199,
        userReceive: 2,
        levelId: 52,
        days: 60,
      }),
      offer({
        id: 1811,
        couponType: 1,
        couponTitle: '秋日好茶券',
        couponAmount: 20,
        couponFull: 128,
        userReceive: 0,
        isEnvelope: true,
        days: -6,
      }),
      offer({
        id: 1812,
        couponType: 3,
        couponTitle: '抽奖好运券',
        couponAmount: 10,
        couponFull: 0,
        couponIcon: icon('wrapped-gift'),
        userReceive: 0,
        isEnvelope: true,
        days: 30,
      }),
      offer({
        id: 1806,
        couponType: 3,
        couponTitle: '开门红包',
        couponAmount: 8,
        couponFull: 0,
        couponIcon: icon('red-envelope'),
        userReceive: 1,
        isEnvelope: true,
        days: 3,
      }),
    ]
  },
  { daily: true },
)

/** A coupon in somebody's hands. */
export interface TakenCoupon {
  /** Its holder alone knows it, since a store takes it as the coupon's code. */
  id: number
  uid: number
  couponId: number
  takenAt: string
  /** Who took it first, where he has given it to its holder. */
  takerId?: number
  /** The order that it was spent on. */
  orderId?: number
  /** Since when it waits for a friend to take it. */
  offeredAt?: string
  /** What the links say by which it was given: they go on opening it, at the counter they are worth nothing. */
  giftIds?: number[]
  /** When, where and by whom it was redeemed at a counter. */
  useTime?: string
  writeMerchant?: string
  useUser?: string
}

/** What its picture says to a store. */
export const codeOf = ({ id }: TakenCoupon): string => `CK${id}`

/** Days that a friend has to take a coupon. */
export const GIVE_DAYS = 3

/** 1 unused, 2 used, 3 expired, 4 on offer. What nobody takes in time is its giver's again. */
export function stateOfTaken(
  call: Pick<Call, 'rows' | 'daysAgo'>,
  taken: TakenCoupon,
): 1 | 2 | 3 | 4 {
  if (taken.orderId || taken.useTime) return 2
  const coupon = call.rows(coupons).find(({ id }) => id === taken.couponId)
  if ((coupon?.couponEnd ?? '') < call.daysAgo(0).slice(0, 10)) return 3
  return (taken.offeredAt ?? '') > call.daysAgo(GIVE_DAYS) ? 4 : 1
}

/** A store takes it at the counter. */
export function redeemCoupon(
  platform: Platform,
  taken: TakenCoupon,
  by: { writeMerchant: string; useUser: string },
): void {
  if (stateOfTaken(platform, taken) !== 1) refuse('该优惠券已使用、已过期或正在转赠')
  Object.assign(taken, by, { useTime: platform.daysAgo(0) })
}

export const takenCoupons = table<TakenCoupon>(
  'takenCoupons',
  ({ daysAgo }) => {
    const taken = daysAgo(2)
    return [
      { id: 1901, uid: 1001, couponId: 1801, takenAt: taken },
      { id: 1902, uid: 1001, couponId: 1802, takenAt: taken },
      { id: 1903, uid: 1003, couponId: 1802, takenAt: taken },
      { id: 1904, uid: 1003, couponId: 1802, takenAt: taken },
      { id: 1905, uid: 1003, couponId: 1804, takenAt: taken },
      { id: 1906, uid: 1001, couponId: 1811, takenAt: daysAgo(20) },
      { id: 1907, uid: 1001, couponId: 1804, takenAt: daysAgo(20), orderId: 5005 },
    ]
  },
  { stays: true },
)

/** How many of a coupon the caller has taken, given away or not; what friends gave him counts for them. */
export const takenCount = (
  { rows, visitor }: Pick<Call, 'rows' | 'visitor'>,
  { id }: OfferedCoupon,
): number =>
  rows(takenCoupons).filter(
    ({ uid, takerId = uid, couponId }) => takerId === visitor?.id && couponId === id,
  ).length

/** Whether a coupon is for this product: for it by name, for its category, merchant or supplier, or for all. */
export function suits(coupon: OfferedCoupon, product: ShopProduct, { rows }: Pick<Call, 'rows'>) {
  const category = rows(categories).find(({ id }) => id === product.categoryId)
  const fits = (bound: number | undefined, ...ids: unknown[]) =>
    bound === undefined || ids.includes(bound)
  return (
    (coupon.productIds?.includes(product.id) ?? true) &&
    fits(coupon.categoryId, category?.id, category?.pid) &&
    fits(coupon.merchantId, product.merchantId) &&
    fits(coupon.supplierId, product.supplierModel?.id)
  )
}

/** Codes on flyers and parcels; each customer turns one into its coupons once. */
export const exchangeCodes = table<{ code: string; couponIds: number[]; usedBy: number[] }>(
  'exchangeCodes',
  () => [
    { code: 'Spring2023', couponIds: [1802, 1803], usedBy: [] },
    { code: 'HelloTea', couponIds: [1801], usedBy: [1001] },
  ],
)
