/*
 * Lets an order be paid by bank transfer. The get finds or makes a transfer in state 'open' for
 * the sum that is due, the post adds the payer's details and makes it 'sent', and the platform's
 * role then books it as a payment or refuses it. Amounts stay in cents and become yuan only where
 * they are shown.
 */
import { isOn } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { restOf } from '@/rules/order/order'
import { mobile, readFields, text } from '../../fields'
import { area, type Platform } from '../../platform'
import { boughtOrder, ownOrder } from '../../steps/order/askedOrders'
import { stagesOf } from '../../steps/order/orderRecord'
import { refuse } from '../../table'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { isCancelled } from '../../tables/order/orderState'
import { book, cancelPayments, payments, type Payment } from '../../tables/order/payments'
import { isOutdated, transfers, type Transfer } from '../../tables/packaging/transfers'

const ACCOUNT = {
  title: 'Morvane云平台科技有限公司',
  account: '5719 0888 1066 001',
  bankName: '招商银行（杭州滨江支行）',
}

/** What is due of an order: the next instalment, or all. */
function dueOf(order: KeptOrder): number {
  // Asked before the sum, so a cancelled order never gets a transfer.
  if (isCancelled(order)) refuse('订单已取消，请重新下单')
  return order.stages ? cents(stagesOf(order)?.money) : restOf(order)
}

/** The money has arrived: it is booked like any other payment. */
function receive(platform: Platform, transfer: Transfer): void {
  const { orderId, uid, amount, isFull } = transfer
  const payment: Payment = {
    id: platform.newId(),
    door: 'order',
    kind: 'goods',
    target: orderId,
    uid,
    title: '对公转账',
    amount,
    wallet: 0,
    asked: { isFullPayment: isFull ? 1 : 0 },
    state: 'open',
    key: crypto.randomUUID(),
    startTime: platform.now(),
  }
  // The payment is booked before it is stored and before the transfer changes, so if book throws,
  // the transfer stays 'sent' and remains on the role's list.
  book(platform, payment)
  platform.rows(payments).push(payment)
  transfer.state = 'booked'
}

export default area(({ get, post, platform }) => {
  /** Whoever comes back to it finds the same transfer, as long as the same is due. */
  get('/api/v3/morvane/order/office', (call) => {
    const order = ownOrder(call, 'orderId')
    const { id: orderId } = order
    const amount = dueOf(order)
    if (!amount) refuse('订单已支付')
    // With 50000 cents due, a second visit finds the same transfer and id. Once the sum differs,
    // the transfer is outdated or it was refused or booked, a new one is made.
    const known = call
      .rows(transfers)
      .find(
        (each) =>
          each.orderId === orderId &&
          each.amount === amount &&
          !isOutdated(order, each) &&
          ['open', 'sent'].includes(each.state),
      )
    // isFull and paidBefore are fixed when the transfer is made; a visit that finds a known one
    // does not change them.
    const transfer: Transfer = known ?? {
      id: call.newId(),
      orderId,
      uid: call.user.id,
      amount,
      isFull: isOn(call.data.isFull),
      paidBefore: cents(order.actualMoney),
      state: 'open',
    }
    if (!known) call.rows(transfers).push(transfer)
    return {
      id: transfer.id,
      account: ACCOUNT,
      note: `定制订单${orderId}`,
      amount: yuan(amount),
    }
  })

  post('/api/v3/morvane/order/office', (call) => {
    const transfer = call.rows(transfers).find(({ id }) => id === call.number('id'))
    if (!transfer) return refuse('转账信息已更新，请返回重试')
    const order = boughtOrder(call, transfer.orderId)
    // Comes before the other checks, so sending again after the money was booked ends quietly and
    // not with an error about a paid instalment.
    if (transfer.state === 'booked') return
    if (isCancelled(order)) refuse('订单已取消，如已转账请联系客服')
    if (isOutdated(order, transfer)) refuse('本期款项已在线支付，如已转账请联系客服')
    const sent = readFields(call, {
      title: text('请填写企业全称'),
      phone: mobile(),
      receipt: text('请上传付款回执'),
    })
    // Other payments for the order are cancelled only after the fields have been read, so an
    // incomplete form leaves them as they were.
    cancelPayments(call, 'order', transfer.orderId)
    // A refused transfer can come this way again: with a new receipt it returns to 'sent' and to
    // the list below.
    Object.assign(transfer, sent, { state: 'sent' })
  })

  platform.roles.push({
    title: '平台：核对对公转账',
    // Only transfers in state 'sent' are listed. Both steps change the state, so a transfer leaves
    // the list once it is decided.
    rows: ({ rows }) =>
      rows(transfers)
        .filter(({ state }) => state === 'sent')
        .map((transfer) => ({
          text: `订单${transfer.orderId} ${transfer.title} ￥${yuan(transfer.amount)}`,
          steps: {
            确认到账: () => receive(platform, transfer),
            未到账: () => {
              transfer.state = 'refused'
              transfer.failedMsg = '未查询到该笔款项，请核对后重新提交'
            },
          },
        })),
  })
})
