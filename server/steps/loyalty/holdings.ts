/*
 * Sums up what one customer owns and registers wallet recharges as something that can be paid. The
 * figures are worked out from the tables on every call, none is stored here. The payable call runs
 * once as the module loads, so recharges are known to payments only after this module has been
 * imported.
 */
import type { User } from '@/records/user'
import { yuan } from '@/rules/money'
import type { Call } from '../../platform'
import { stateOfTaken, takenCoupons } from '../../tables/loyalty/coupons'
import { pointsOf } from '../../tables/loyalty/points'
import { balanceOf, changeWallet, recharges, type Recharge } from '../../tables/loyalty/wallet'
import { payable } from '../../tables/order/payments'
import { favourites, footprints } from '../../tables/product/noted'

/** What a customer holds, in numbers. */
export function holdings(call: Call, user: User) {
  const count = (rows: { uid: number }[]) => rows.filter(({ uid }) => uid === user.id).length
  const seen = call.rows(footprints).filter(({ uid }) => uid === user.id)
  // Still holds everybody's coupons in state 1; count narrows them to the user below.
  const unspent = call.rows(takenCoupons).filter((taken) => stateOfTaken(call, taken) === 1)
  return {
    coupon: count(unspent),
    integral: pointsOf(call, user.id),
    collect: count(call.rows(favourites)),
    // As they are listed: what was looked at several times on a day stands there once.
    footprint: new Set(seen.map(({ productId, day }) => `${productId} ${day}`)).size,
    balance: balanceOf(call, user.id),
  }
}

payable<Recharge>('recharge', 'wallet', {
  find: ({ rows }, id) => rows(recharges).find((recharge) => recharge.id === id),
  mayPay: ({ uid }, user) => uid === user.id,
  title: () => '钱包充值',
  // A recharge that is paid owes 0, so the amount is due only once.
  due: ({ isPaid, amount }) => (isPaid ? 0 : amount),
  paid(platform, recharge) {
    const { id, uid, amount, gift } = recharge
    recharge.isPaid = true
    const what = { logType: 5, note: '充值', orderId: id, gift: yuan(gift) }
    // Amount and gift reach the wallet as one change: 10000 with a gift of 500 adds 10500, and the
    // log entry names the gift apart.
    changeWallet(platform, uid, amount + gift, what)
  },
})
