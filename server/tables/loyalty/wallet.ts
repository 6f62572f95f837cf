import type { Loose } from '@/records/loose'
import { cents, yuan } from '@/rules/money'
import { dateText, type Call, type Platform } from '../../platform'
import { table } from '../../table'

/** One change of the money that a customer keeps with the tenant, in yuan. */
export interface WalletChange {
  id: number
  uid: number
  money: string
  /** 1 commission, 2 a service fee, 3 an order paid, 5 a recharge, 6 a refund, 7 a recharge card. */
  logType: number
  note: string
  createDate: string
  /** The order behind it. */
  orderId?: Loose
  /** What a recharge brought on top; part of `money`. */
  gift?: string
}

export const walletChanges = table<WalletChange>(
  'walletChanges',
  ({ daysAgo }) => {
    const row = (
      id: number,
      uid: number,
      money: string,
      [logType, note]: [number, string],
      days: number,
      more: Partial<WalletChange> = {},
    ) => ({ id, uid, money, logType, note, createDate: daysAgo(days), ...more })
    const recharge: [number, string] = [5, '充值']
    const order: [number, string] = [3, '支付订单']
    return [
      // In and out again: a year that left nothing behind.
      row(2111, 1001, '100.00', recharge, 330),
      row(2112, 1001, '-36.00', order, 310, { orderId: 4801 }),
      row(2113, 1001, '12.00', [1, '推广佣金'], 290, { orderId: 4802 }),
      row(2114, 1001, '-2.00', [2, '服务费'], 289, { orderId: 4802 }),
      row(2115, 1001, '-50.00', order, 250, { orderId: 4811 }),
      row(2116, 1001, '50.00', [6, '退款'], 245, { orderId: 4811 }),
      row(2117, 1001, '0.50', [9, '活动奖励'], 200),
      row(2118, 1001, '-74.50', order, 160, { orderId: 4890 }),
      row(2119, 1001, '55.00', recharge, 120, { gift: '5.00' }),
      row(2120, 1001, '-55.00', order, 90, { orderId: 4933 }),
      row(2101, 1001, '200.00', recharge, 40),
      row(2102, 1001, '-71.50', order, 18, { orderId: 5005 }),
      row(2103, 1003, '1100.00', recharge, 75, { gift: '100.00' }),
      row(2105, 1003, '-268.00', order, 6, { orderId: 5013 }),
      row(2106, 1004, '86.40', [6, '退款'], 9, { orderId: 5016 }),
    ]
  },
  { stays: true },
)

const ownChanges = ({ rows }: Pick<Call, 'rows'>, uid: number) =>
  rows(walletChanges).filter((change) => change.uid === uid)

const sum = (changes: WalletChange[]) => changes.reduce((sum, { money }) => sum + cents(money), 0)

export const balanceOf = (call: Pick<Call, 'rows'>, uid: number): string =>
  yuan(sum(ownChanges(call, uid)))

/** The customer's ledger, newest first, each row with the balance after it. */
export const ledger = (call: Pick<Call, 'rows'>, uid: number) =>
  ownChanges(call, uid)
    .map(({ id, money, note, gift = '0.00', ...change }, index, all) => ({
      orderId: String(id),
      ...change,
      logTypeName: note,
      changeMoney: money,
      actuallyMenoy: yuan(cents(money) - cents(gift)),
      giveMenoy: gift,
      currentMoney: yuan(sum(all.slice(0, index + 1))),
    }))
    .reverse()

/** Puts money into a wallet, or takes it out when `amount` (in cents) is below zero. */
export function changeWallet(
  platform: Platform,
  uid: number,
  amount: number,
  what: Pick<WalletChange, 'logType' | 'note' | 'orderId' | 'gift'>,
): void {
  platform.rows(walletChanges).push({
    id: platform.newId(),
    uid,
    money: yuan(amount),
    createDate: dateText(platform.now()),
    ...what,
  })
}

/** Offers on the wallet page: so much paid, so much on top, in yuan. */
export const rechargeRules = table('rechargeRules', () => [
  { id: 31, rechargeAmount: 100, donationAmount: 0 },
  { id: 32, rechargeAmount: 300, donationAmount: 15 },
  { id: 33, rechargeAmount: '500', donationAmount: '40' },
  { id: 34, rechargeAmount: 1000, donationAmount: 100 },
])

/** Recharges that were asked for, in cents; `isPaid` once their money has arrived. */
export interface Recharge {
  id: number
  uid: number
  amount: number
  gift: number
  isPaid: boolean
}
export const recharges = table<Recharge>('recharges', () => [], { stays: true })

/** Money that customers have paid to a store by bank or in cash, in yuan. */
export const offlineBalances = table<{ uid: number; balance: string }>(
  'offlineBalances',
  () => [{ uid: 1003, balance: '150.00' }],
  {
    stays: true,
    onceBy: ({ uid }) => [uid],
    join(kept, { balance }) {
      kept.balance = yuan(cents(kept.balance) + cents(balance))
    },
  },
)

export const offlineBalanceOf = ({ rows }: Pick<Call, 'rows'>, uid: number): string =>
  rows(offlineBalances).find((row) => row.uid === uid)?.balance ?? '0.00'

/** Pays into it, or takes out of it when `amount` (in cents) is below zero. */
export function changeOfflineBalance(platform: Platform, uid: number, amount: number): void {
  const row = platform.rows(offlineBalances).find((row) => row.uid === uid)
  if (row) row.balance = yuan(cents(row.balance) + amount)
}
