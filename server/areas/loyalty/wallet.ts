import type { User } from '@/records/user'
import { same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { stateOfTaken, takenCoupons } from '../../tables/loyalty/coupons'
import { pointsOf } from '../../tables/loyalty/points'
import {
  balanceOf,
  changeWallet,
  ledger,
  rechargeRules,
  recharges,
  type Recharge,
} from '../../tables/loyalty/wallet'
import { payable } from '../../tables/order/payments'
import { favourites, footprints } from '../../tables/product/favourites'
import { incomeLedger } from '../../tables/promotion/withdrawals'

/** The largest recharge, in cents. */
const MOST = 300_000_00

/** What a customer holds, in numbers. */
export function holdings(call: Call, user: User) {
  const count = (rows: { uid: number }[]) => rows.filter(({ uid }) => uid === user.id).length
  const unspent = call.rows(takenCoupons).filter((taken) => stateOfTaken(call, taken) === 1)
  return {
    coupon: count(unspent),
    integral: pointsOf(call, user.id),
    collect: count(call.rows(favourites)),
    footprint: count(call.rows(footprints)),
    balance: balanceOf(call, user.id),
  }
}

payable<Recharge>('recharge', 'wallet', {
  find: ({ rows }, id) => rows(recharges).find((recharge) => recharge.id === id),
  mayPay: ({ uid }, user) => uid === user.id,
  title: () => '钱包充值',
  due: ({ isPaid, amount }) => (isPaid ? 0 : amount),
  paid(platform, recharge) {
    const { id, uid, amount, gift } = recharge
    recharge.isPaid = true
    const what = { logType: 5, note: '充值', orderId: id, gift: yuan(gift) }
    changeWallet(platform, uid, amount + gift, what)
  },
})

export default area(({ get, post, once }) => {
  post('/api/rrLogs/extendNew', (call) => ({ all: balanceOf(call, call.user.id) }))

  get('/api/rrLogs/list', ({ rows }) => rows(rechargeRules))

  /** A recharge by one of the offers, or of a free amount. */
  once('/api/rrLogs/rechargeDecision', ({ rows, user, data, newId }) => {
    const rule = rows(rechargeRules).find(({ id }) => same(id, data.rulesId))
    const amount = cents(rule ? rule.rechargeAmount : data.money)
    if (amount <= 0 || amount > MOST) refuse('充值金额不正确')
    const gift = cents(rule?.donationAmount)
    const recharge = { id: newId(), uid: user.id, amount, gift, isPaid: false }
    rows(recharges).push(recharge)
    return recharge.id
  })

  /** `logType` -1 asks for everything, `smallType` 1 for what was earned. */
  post('/api/rrLogs/balanceLogs', (call) => {
    const { user, page, data } = call
    if (same(data.smallType, 1)) return page(incomeLedger(call))
    const wanted = data.logType
    return page(
      ledger(call, user.id).filter(
        ({ logType }) => !wanted || same(wanted, -1) || same(logType, wanted),
      ),
    )
  })
})
