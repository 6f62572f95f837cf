/*
 * Offers coupons, hands them out and lets their holders pass them on. An offered coupon is one
 * row; taking it adds a row of its own that points back by couponId, and stateOfTaken is asked for
 * its state at each reading. Receiving, red envelopes and exchange codes all end in take, which
 * leaves the checks to them. A gift takes two calls: sharing marks the row as offered, and
 * receiving moves that same row to the new holder.
 */
import type { Coupon, HeldCoupon } from '@/records/coupon'
import { same } from '@/rules/loose'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import {
  codeOf,
  coupons,
  exchangeCodes,
  stateOfTaken,
  suits,
  takenCount,
  takenCoupons,
  type OfferedCoupon,
  type TakenCoupon,
} from '../../tables/loyalty/coupons'
import { codePicture } from '../../tables/codes'
import { levels, memberships } from '../../tables/member/memberships'
import { products } from '../../tables/product/products'

/**
 * A missing userReceive becomes NaN and fails the first comparison, so there is no limit; a
 * negative one means the same. With 1, the coupon is used up after one was taken; with 0, from the
 * start.
 */
const isUsedUp = (call: Call, coupon: OfferedCoupon) =>
  Number(coupon.userReceive) >= 0 && takenCount(call, coupon) >= Number(coupon.userReceive)

/**
 * Checking for an envelope and opening it share this rule, so the two routes can't disagree.
 */
const mayOpen = (call: Call, envelope: OfferedCoupon) =>
  isForCaller(call, envelope) && !isUsedUp(call, envelope)

const find = ({ rows, data }: Call): OfferedCoupon =>
  rows(coupons).find(({ id }) => same(id, data.id)) ?? refuse('优惠券不存在或已领完')

/**
 * Checks neither level nor limit, so a caller must do that first. The id comes from secretId
 * because heldBy finds a row by its id alone, whoever asks.
 */
function take(call: Call, coupon: OfferedCoupon): void {
  const { rows, platform, now, user } = call
  rows(takenCoupons).push({
    id: platform.secretId(),
    uid: user.id,
    couponId: coupon.id,
    takenAt: dateText(now),
  })
}

/** Those of a level are for its members, also when their membership has run out. */
function isForCaller({ rows, visitor }: Call, { levelId }: OfferedCoupon): boolean {
  // A coupon names a level by id while a membership keeps its grade, so the grade is turned into
  // an id through levels. With levelId 7 and grade 2, the customer passes if the level of grade 2
  // has id 7. A coupon without levelId is for everybody.
  const held = rows(memberships).find(({ uid }) => uid === visitor?.id)
  return !levelId || levelId === rows(levels).find(({ level }) => same(level, held?.levelGrade))?.id
}

/** The coupon in its holder's hands. */
function heldRecord(call: Call, taken: TakenCoupon): HeldCoupon {
  // The offered coupon must stay in its table as long as somebody holds one, because its fields
  // are read here without a check.
  const coupon = call.rows(coupons).find(({ id }) => id === taken.couponId)!
  const isOwn = taken.uid === call.visitor?.id
  // For a coupon without productIds the test gives undefined, so the list stays empty.
  const limited = call.rows(products).filter(({ id }) => coupon.productIds?.includes(id))
  // The spread comes first so that the holder's id, state and dates replace those of the offer.
  // The code picture is made for the holder alone; whoever looks through a gift link gets none.
  return {
    ...coupon,
    id: taken.id,
    userCount: 1,
    couponState: stateOfTaken(call, taken),
    couponStart: taken.takenAt,
    couponEnd: `${coupon.couponEnd} 23:59:59`,
    qrCodeUri: isOwn ? codePicture(codeOf(taken)) : undefined,
    useActionsList: limited.map(({ id, title }) => ({ id, name: title })),
  }
}

/**
 * Former ids in giftIds count too, so a gift link still finds the row after its id has changed.
 * Whose coupon it is isn't checked here; the gift routes compare uid themselves.
 */
const heldBy = ({ rows, number }: Call): TakenCoupon =>
  rows(takenCoupons).find(({ id, giftIds = [] }) => [id, ...giftIds].includes(number('id'))) ??
  refuse('优惠券不存在')

export default area(({ get, getOnce, once, platform }) => {
  get('/api/coupon/user', (call) => {
    // The state filter runs before paging, so a page isn't thinned out afterwards.
    const held = call.own(takenCoupons).toReversed()
    return call.page(
      held
        .filter((taken) => same(stateOfTaken(call, taken), call.data.couponState))
        .map((taken) => heldRecord(call, taken)),
    )
  })
  get('/api/v3/coupon/count', (call) => {
    const states = call.own(takenCoupons).map((taken) => stateOfTaken(call, taken))
    // State 4, a coupon on offer as a gift, appears in none of the three counts.
    const count = (state: number) => states.filter((each) => each === state).length
    return { unUse: count(1), used: count(2), invalid: count(3) }
  })
  get('/api/userLevel/coupon', (call) =>
    call
      .rows(coupons)
      .filter(({ levelId }) => levelId === call.number('id'))
      .map((row): HeldCoupon => ({
        ...row,
        userCount: takenCount(call, row),
        couponStart: `${call.daysAgo(0).slice(0, 10)} 00:00:00`,
        couponEnd: `${row.couponEnd} 00:00:00`,
      })),
  )

  /** Whoever opens a link learns no other id than the link's. */
  get('/api/coupon/user/info', (call) => ({
    ...heldRecord(call, heldBy(call)),
    id: call.number('id'),
  }))
  once('/api/v3/coupon/give/share', (call) => {
    const taken = heldBy(call)
    // Just the holder may share, and just in state 1, so a coupon that is used, expired or already
    // on offer can't be given away.
    if (taken.uid !== call.user.id || stateOfTaken(call, taken) !== 1) refuse('该优惠券不能赠送')
    // The former id moves to giftIds and a new one takes its place: id A becomes B with giftIds
    // [A]. The link with A goes on working, while the id now in force stays unknown to those who
    // have the link.
    Object.assign(taken, {
      id: platform.secretId(),
      giftIds: [...(taken.giftIds ?? []), taken.id],
      offeredAt: call.daysAgo(0),
    })
  })
  /** Whoever comes first has it; its giver can have it back by waiting. */
  once('/api/v3/coupon/give/receive', (call) => {
    const taken = heldBy(call)
    if (taken.uid === call.user.id) refuse('不能领取自己赠送的优惠券')
    // The offer must still stand, which is state 4; clearing offeredAt below ends it.
    if (stateOfTaken(call, taken) !== 4) refuse('优惠券已被领取或已退回')
    // The new values are worked out before any is assigned, so taken.uid is still the giver here.
    // The first giver stays in takerId through later gifts: from 5 to 8 to 9 it remains 5.
    Object.assign(taken, {
      id: platform.secretId(),
      takerId: taken.takerId ?? taken.uid,
      uid: call.user.id,
      offeredAt: undefined,
      takenAt: call.daysAgo(0),
    })
  })

  platform.roles.push({
    title: '可以兑换的优惠券码',
    rows: ({ rows }) => rows(exchangeCodes).map(({ code }) => ({ text: code, steps: {} })),
  })
  getOnce('/api/v3/coupon/exchange', (call) => {
    const { rows, user, text } = call
    const found = rows(exchangeCodes).find(({ code }) => code === text('code'))
    if (!found) refuse('兑换码不正确')
    // Each user can use a code once, while others may still use it; his id is noted before the
    // coupons are handed out.
    if (found.usedBy.includes(user.id)) refuse('您已经使用过这个兑换码')
    found.usedBy.push(user.id)
    for (const coupon of rows(coupons)) if (found.couponIds.includes(coupon.id)) take(call, coupon)
  })

  get('/api/coupon/list', (call) => {
    const { rows, data } = call
    // A filter that isn't sent lets everything through. A coupon without a category fits any
    // category asked for. Envelopes and level coupons are left out, as they have routes of their
    // own.
    const fits = rows(coupons).filter(
      ({ isEnvelope, levelId, couponType, categoryId, merchantId }) =>
        !isEnvelope &&
        !levelId &&
        (!data.couponType || same(couponType, data.couponType)) &&
        (!data.merchantId || same(merchantId, data.merchantId)) &&
        (!data.categoryId || !categoryId || same(categoryId, data.categoryId)),
    )
    // Counting comes after paging, so takenCount runs just for the rows that are sent.
    return call.page(fits).map((row): Coupon => ({ ...row, userCount: takenCount(call, row) }))
  })

  /** The coupons that help to buy one product. */
  get('/api/coupon/listV2', (call) => {
    const { rows, data } = call
    const product = rows(products).find(({ id }) => same(id, data.productId))
    // An unknown product leaves nothing that fits, so the answer is an empty page and not an
    // error.
    const fits = rows(coupons).filter(
      (coupon) =>
        !coupon.isEnvelope && !coupon.levelId && !!product && suits(coupon, product, call),
    )
    return call.page(fits).map((row): Coupon => ({ ...row, userCount: takenCount(call, row) }))
  })

  once('/api/coupon/receive', (call) => {
    const coupon = find(call)
    if (!isForCaller(call, coupon)) refuse('请先升级会员')
    if (isUsedUp(call, coupon)) refuse('超出优惠券领取限制，无法领取')
    take(call, coupon)
  })

  /** Whether a red envelope still waits for this customer. */
  get('/api/coupon/checkCoupon', (call) => (call.visitor && mayOpen(call, find(call)) ? 1 : 0))

  /** Opens a red envelope: 1 when its coupon was handed out. */
  once('/api/coupon/receiveCoupon', (call) => {
    const coupon = find(call)
    // An envelope that can't be opened is an ordinary answer here, not a refusal: nothing is taken
    // and the client gets 0.
    if (!mayOpen(call, coupon)) return 0
    take(call, coupon)
    return 1
  })
})
