/*
 * Lets a store charge a customer's balances by a short-lived code. `newPayCode` stores a code with
 * the accounts its customer prefers, `livingCode` finds it again while it is fresh, and
 * `takeByCode` splits the amount over wallet and offline balance and records a paid order. Amounts
 * are reckoned in cents and turned into yuan text only when stored.
 */
import { cents, yuan } from '@/rules/money'
import { orderTypes } from '@/rules/orderTypes'
import { dateText, type Call, type Platform } from '../../platform'
import { refuse, table } from '../../table'
import { orders } from '../order/orders'
import { stores } from '../store/stores'
import { balanceOf, changeOfflineBalance, changeWallet, offlineBalanceOf } from './wallet'

/** What a customer shows at the counter: the store takes one amount by it. */
export interface PayCode {
  key: string
  uid: number
  /** Codes of the accounts that are charged first. */
  accounts: string[]
  madeAt: number
  /** Who has scanned it, and may therefore read what its customer has. */
  scannedBy?: number[]
  isUsed?: boolean
}
export const payCodes = table<PayCode>('payCodes', () => [], {
  ownerOf: ({ uid }) => uid,
  onceBy: ({ key }) => [key],
})

const LIFE = 5 * 60_000
const WALLET = '1'
const OFFLINE = '2'

/** The balances that somebody can pay with at a counter. */
export const accountsOf = (call: Pick<Call, 'rows'>, uid: number) => [
  { code: WALLET, name: '钱包余额', balance: balanceOf(call, uid) },
  { code: OFFLINE, name: '线下余额', balance: offlineBalanceOf(call, uid) },
]

/**
 * Adds up in cents, since the balances are yuan text.
 */
export const heldBy = (call: Pick<Call, 'rows'>, uid: number): string =>
  yuan(accountsOf(call, uid).reduce((sum, { balance }) => sum + cents(balance), 0))

export function newPayCode(call: Call, accounts: string[]): PayCode {
  const code = { key: crypto.randomUUID(), uid: call.user.id, accounts, madeAt: call.now }
  call.rows(payCodes).push(code)
  return code
}

/**
 * A code lives for less than five minutes; at exactly 300,000 ms it is gone. Used codes are still
 * found here, so whoever charges by one must check `isUsed`.
 */
export const livingCode = ({ rows, now }: Platform, key: unknown): PayCode =>
  rows(payCodes).find((code) => code.key === key && now() - code.madeAt < LIFE) ??
  refuse('付款码已失效，请顾客刷新后重试')

interface Taking {
  /** In cents. */
  amount: number
  storeId: number
  note?: string
}

/** Takes an amount by a living code, once, from the preferred accounts first. */
export function takeByCode(platform: Platform, key: unknown, taking: Taking): void {
  const { amount, storeId, note } = taking
  const code = livingCode(platform, key)
  const { uid, accounts, isUsed } = code
  if (isUsed) refuse('付款码已使用，请顾客刷新后重试')
  // Written as a negation so that NaN is refused along with zero and less.
  if (!(amount > 0)) refuse('请输入扣除金额')
  if (amount > cents(heldBy(platform, uid))) refuse('余额不足扣除金额')

  // Made before any money moves, because the wallet change and the order must carry the same id.
  const orderId = platform.newId()
  const isPreferred = ({ code }: { code: string }) => accounts.includes(code)
  // The sort is stable: accounts of equal preference keep the wallet first, and those not
  // preferred still follow to cover the rest.
  const inOrder = accountsOf(platform, uid).toSorted(
    (a, b) => Number(isPreferred(b)) - Number(isPreferred(a)),
  )
  const taken: Record<string, number> = {}
  // Taking 200.00 from a wallet of 832.00 and an offline balance of 150.00, with '2' preferred,
  // gives 15000 cents offline and 5000 from the wallet. The check against `heldBy` above ensures
  // that nothing is left over.
  let left = amount
  for (const account of inOrder) {
    const part = Math.min(left, cents(account.balance))
    taken[account.code] = part
    left -= part
  }
  if (taken[WALLET])
    changeWallet(platform, uid, -taken[WALLET], { logType: 31, note: '门店扣款', orderId })
  if (taken[OFFLINE]) changeOfflineBalance(platform, uid, -taken[OFFLINE])

  const store = platform.rows(stores).find(({ id }) => id === storeId)
  const moment = dateText(platform.now())
  platform.rows(orders).push({
    id: orderId,
    uid,
    orderType: orderTypes.deduction,
    mode: 1,
    createDate: moment,
    payTime: moment,
    note,
    money: yuan(amount),
    balancePayMoney: yuan(taken[WALLET] ?? 0),
    offlinePaymentMoney: yuan(taken[OFFLINE] ?? 0),
    actualMoney: yuan(amount),
    payMoney: '0.00',
    merchantId: storeId,
    merchantName: store?.title,
    isEvaluate: 1,
    products: [],
    purchases: [],
    deliverList: [],
  })
  // Set last, so an attempt that was refused does not use up the code.
  code.isUsed = true
}
