import { same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { area, type Call } from '../../platform'
import { OUTSIDE, Refusal, refuse } from '../../table'
import { cashier } from '../../steps/order/cashier'
import {
  cancel,
  cancelPayments,
  isPaid,
  openPayment,
  pay,
  payments,
  startPayment,
  type Door,
  type Payment,
} from '../../tables/order/payments'

/** An order that somebody is paying by phone is left alone for so long. */
const BUSY = 30_000

const COVERED = { type: 2 }

/** On the acquirer's own page. */
const byCashier = ({ id, key }: Payment) => ({
  type: 1,
  channel: 8,
  payUrl: `${OUTSIDE}/outside/cashier?payment=${id}&key=${key}`,
})

/** By the phone's messaging platform, which knows the payment by these texts. */
const byPhone = ({ id, key }: Payment, now: number) => ({
  type: 1,
  timeStamp: String(Math.floor(now / 1000)),
  nonceStr: key.slice(0, 8),
  packages: `prepay_id=${id}`,
  signType: 'MD5',
  sign: key,
})

const startByPhone = (door: Door) => (call: Call) => {
  const payment = startPayment(call, door, call.number('id'))
  return payment?.amount ? byPhone(payment, call.now) : COVERED
}

/** The payment that an outside page or the messaging platform names, with the key that it was given. */
const known = ({ rows }: Call, id: unknown, key: unknown): Payment =>
  rows(payments).find((payment) => same(payment.id, String(id)) && payment.key === key) ??
  refuse('支付单不存在')

const knownToPhone = (call: Call) =>
  known(call, call.text('package').replace('prepay_id=', ''), call.data.paySign)

export default area(({ get, post }) => {
  /** Whoever names a part from the wallet can show the cashier page; the others pay by phone. */
  post('/api/order/weixin/pay', (call) => {
    const { data, number, now, callId } = call
    const id = number('id')
    if (!('balance' in data)) {
      const open = openPayment(call, 'order', id)
      // Whoever has lost the answer to his own call goes on with it.
      const isBusy = open && now - open.startTime < BUSY && (!callId || open.callId !== callId)
      return isBusy ? { code: 115 } : startByPhone('order')(call)
    }
    const payment = startPayment(call, 'order', id, cents(data.balance))
    return payment?.amount ? byCashier(payment) : COVERED
  })
  post('/api/order/v2/weixin/pay', startByPhone('order'))
  post('/api/receipt/weixin/pay', startByPhone('receipt'))
  post('/api/members/weixin/pay', startByPhone('recharge'))
  post('/api/members/v2/weixin/pay', startByPhone('recharge'))

  post('/api/order/cancelPay', (call) => cancelPayments(call, 'order', call.number('id')))

  const check = (door: Door, ...fields: string[]) => {
    return (call: Call) => {
      const id = fields.map(call.number).find(Boolean) ?? 0
      return { isSuccess: isPaid(call, door, id) }
    }
  }
  post('/api/order/check', check('order', 'id'))
  post('/api/order/v2/check', check('order', 'id'))
  post('/api/receipt/check', check('receipt', 'receiptId'))
  post('/api/rrLogs/check', check('recharge', 'logsId', 'strategyId'))

  post('/outside/messaging/bill', (call) => {
    const { state, title, amount } = knownToPhone(call)
    if (state !== 'open') refuse('订单已支付或已取消')
    return { title, amount: yuan(amount) }
  })
  post('/outside/messaging/pay', (call) => {
    pay(call.platform, knownToPhone(call))
    return { isPaid: true }
  })

  get('/outside/cashier', (call) => cashier(known(call, call.data.payment, call.data.key)))
  post('/outside/cashier', (call) => {
    const payment = known(call, call.data.payment, call.data.key)
    if (call.data.step !== 'pay') cancel(payment)
    else {
      try {
        pay(call.platform, payment)
      } catch (error) {
        if (error instanceof Refusal) return cashier(payment, error.message)
        throw error
      }
    }
    return cashier(payment)
  })
})
