/*
 * Counts what a customer holds across several tables and answers his balance. `holdings` takes the
 * user as an argument, while the route reads the signed-in one and so sends a visitor to sign in.
 */
import type { User } from '@/records/user'
import { area, type Call } from '../platform'
import { takenCoupons } from '../tables/coupons'
import { favourites, footprints } from '../tables/favourites'
import { balanceOf } from '../tables/wallet'
import { pointsOf } from './points'

/** What a customer holds, in numbers. */
export function holdings(call: Call, user: User) {
  const count = (rows: { uid: number }[]) => rows.filter(({ uid }) => uid === user.id).length
  // A coupon is spent once it carries an order's id; nothing else about it is looked at here.
  const unspent = call.rows(takenCoupons).filter(({ orderId }) => !orderId)
  return {
    coupon: count(unspent),
    integral: pointsOf(call, user),
    collect: count(call.rows(favourites)),
    footprint: count(call.rows(footprints)),
    balance: balanceOf(call, user.id),
  }
}

export default area(({ post }) => {
  post('/api/rrLogs/extendNew', (call) => ({ all: balanceOf(call, call.user.id) }))
})
