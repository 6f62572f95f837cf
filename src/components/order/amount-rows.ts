import type { Loose } from '@/records/loose'
import type { Order } from '@/records/order'
import { readJson } from '@/rules/loose'
import { cents, plainAmount } from '@/rules/money'
import type { InfoRow } from './info-rows.vue'

/** Some money: a row only where there is any. */
export const some = (
  label: string,
  amount: Loose | undefined,
  sign = '-￥',
  more = '',
): InfoRow[] => (cents(amount) ? [{ label, value: `${sign}${plainAmount(amount)}${more}` }] : [])

/** What of an order its buyer's balances and points have given, as he and the store read it. */
export function deductedRows(order: Order): InfoRow[] {
  const { payPoint } = readJson<{ payPoint?: Loose }>(order.params, {})
  const points = Number(payPoint) > 0 ? ` (${payPoint}积分)` : ''
  return [
    ...some('余额扣除', order.balancePayMoney),
    ...some('线下余额扣除', order.offlinePaymentMoney),
    ...some('积分扣除', order.payPointMoney, '-￥', points),
  ]
}
