import type { Coupon } from '@/records/coupon'
import { same } from '@/rules/loose'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import {
  coupons,
  exchangeCodes,
  suits,
  takenCoupons,
  type OfferedCoupon,
} from '../../tables/loyalty/coupons'
import { products } from '../../tables/product/products'

const taken = ({ rows, visitor }: Call, { id }: OfferedCoupon): number =>
  rows(takenCoupons).filter(({ uid, couponId }) => uid === visitor?.id && couponId === id).length

const isUsedUp = (call: Call, coupon: OfferedCoupon) =>
  Number(coupon.userReceive) >= 0 && taken(call, coupon) >= Number(coupon.userReceive)

const find = ({ rows, data }: Call): OfferedCoupon =>
  rows(coupons).find(({ id }) => same(id, data.id)) ?? refuse('优惠券不存在或已领完')

function take(call: Call, coupon: OfferedCoupon): void {
  const { rows, newId, now, user } = call
  rows(takenCoupons).push({
    id: newId(),
    uid: user.id,
    couponId: coupon.id,
    takenAt: dateText(now),
  })
}

export default area(({ get, post, platform: { roles } }) => {
  roles.push({
    title: '可以兑换的优惠券码',
    rows: ({ rows }) => rows(exchangeCodes).map(({ code }) => ({ text: code, steps: {} })),
  })
  get('/api/v3/coupon/exchange', (call) => {
    const { rows, user, text } = call
    const found = rows(exchangeCodes).find(({ code }) => code === text('code'))
    if (!found) refuse('兑换码不正确')
    if (found.usedBy.includes(user.id)) refuse('您已经使用过这个兑换码')
    found.usedBy.push(user.id)
    for (const coupon of rows(coupons)) if (found.couponIds.includes(coupon.id)) take(call, coupon)
  })

  get('/api/coupon/list', (call) => {
    const { rows, data } = call
    const fits = rows(coupons).filter(
      ({ isEnvelope, couponType, categoryId, merchantId }) =>
        !isEnvelope &&
        (!data.couponType || same(couponType, data.couponType)) &&
        (!data.merchantId || same(merchantId, data.merchantId)) &&
        (!data.categoryId || !categoryId || same(categoryId, data.categoryId)),
    )
    return call.page(fits).map((row): Coupon => ({ ...row, userCount: taken(call, row) }))
  })

  /** The coupons that help to buy one product. */
  get('/api/coupon/listV2', (call) => {
    const { rows, data } = call
    const product = rows(products).find(({ id }) => same(id, data.productId))
    const fits = rows(coupons).filter(
      (coupon) => !coupon.isEnvelope && !!product && suits(coupon, product, call),
    )
    return call.page(fits).map((row): Coupon => ({ ...row, userCount: taken(call, row) }))
  })

  post('/api/coupon/receive', (call) => {
    const coupon = find(call)
    if (isUsedUp(call, coupon)) refuse('超出优惠券领取限制，无法领取')
    take(call, coupon)
  })

  /** Whether a red envelope still waits for this customer. */
  get('/api/coupon/checkCoupon', (call) => (call.visitor && !isUsedUp(call, find(call)) ? 1 : 0))

  /** Opens a red envelope: 1 when its coupon was handed out. */
  post('/api/coupon/receiveCoupon', (call) => {
    const coupon = find(call)
    if (isUsedUp(call, coupon)) return 0
    take(call, coupon)
    return 1
  })
})
