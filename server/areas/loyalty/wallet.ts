/*
 * Serves the wallet of the signed-in user: balance, recharge offers, a new recharge and the log. A
 * recharge is only written down as unpaid and its id handed back; nothing here adds it to the
 * balance.
 */
import { same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { area } from '../../platform'
import { incomeLedger } from '../../steps/promotion/withdrawals'
import { refuse } from '../../table'
import { balanceOf, ledger, rechargeRules, recharges } from '../../tables/loyalty/wallet'

/** The largest recharge, in cents. */
const MOST = 300_000_00

export default area(({ get, post, once }) => {
  post('/api/rrLogs/extendNew', (call) => ({ all: balanceOf(call, call.user.id) }))

  get('/api/rrLogs/list', ({ rows }) => rows(rechargeRules))

  /** A recharge by one of the offers, or of a free amount. */
  once('/api/rrLogs/rechargeDecision', ({ rows, user, data, newId }) => {
    // An id that matches no offer leaves `rule` undefined, and the amount is then read from
    // `money`.
    const rule = rows(rechargeRules).find(({ id }) => same(id, data.rulesId))
    const amount = cents(rule ? rule.rechargeAmount : data.money)
    // Stands before the push, so a refused amount leaves no row. Exactly 30,000,000 cents still
    // passes.
    if (amount <= 0 || amount > MOST) refuse('充值金额不正确')
    const gift = cents(rule?.donationAmount)
    const recharge = { id: newId(), uid: user.id, amount, gift, isPaid: false }
    rows(recharges).push(recharge)
    return recharge.id
  })

  /** `logType` -1 asks for everything, `smallType` 1 for what was earned. */
  post('/api/rrLogs/balanceLogs', (call) => {
    const { user, page, data } = call
    // Earnings have a ledger of their own, so `logType` plays no part here.
    if (same(data.smallType, 1)) return page(incomeLedger(call))
    const wanted = data.logType
    return page(
      ledger(call, user.id).filter(
        ({ logType }) => !wanted || same(wanted, -1) || same(logType, wanted),
      ),
    )
  })
})
