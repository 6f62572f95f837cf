/*
 * Records the movements of customers' money and works out a balance from them when asked. No
 * balance is stored, so adding a row is enough to change it.
 */
import { cents, yuan } from '@/rules/money'
import { dateText, type Call } from '../platform'
import { table } from '../table'

/** One change of the money that a customer keeps with the tenant, in yuan. */
export interface WalletChange {
  id: number
  uid: number
  /**
   * Signed text: payments are negative, while top-ups, gifts and refunds are positive.
   */
  money: string
  note: string
  createDate: string
}

const DAY = 86_400_000

export const walletChanges = table<WalletChange>('walletChanges', ({ now }) => {
  const change = (id: number, uid: number, money: string, note: string, daysAgo: number) => ({
    id,
    uid,
    money,
    note,
    createDate: dateText(now() - daysAgo * DAY),
  })
  return [
    change(2101, 1001, '200.00', '充值', 40),
    change(2102, 1001, '-71.50', '支付订单', 18),
    change(2103, 1003, '1000.00', '充值', 75),
    change(2104, 1003, '100.00', '充值赠送', 75),
    change(2105, 1003, '-268.00', '支付订单', 6),
    change(2106, 1004, '86.40', '退款', 9),
  ]
})

/**
 * Adds in whole cents to avoid fractions: customer 1001 has 20000 - 7150 = 12850 cents. Without
 * any changes the sum is 0.
 */
export const balanceOf = ({ rows }: Call, uid: number): string =>
  yuan(
    rows(walletChanges)
      .filter((change) => change.uid === uid)
      .reduce((sum, { money }) => sum + cents(money), 0),
  )
