import { cents, yuan } from '@/rules/money'
import type { Call, Platform } from '../../platform'
import { refuse } from '../../table'
import { type Withdrawal, withdrawals } from '../../tables/promotion/withdrawals'
import { earningsOf, settled, sumOf, type Earning } from './books'

type Records = Pick<Platform, 'rows'>

/** What has left the account, or is about to. */
export const taken = ({ rows }: Records, isIts: (row: Withdrawal) => boolean, paidOnly = false) =>
  rows(withdrawals)
    .filter((row) => isIts(row) && (paidOnly ? row.state === 2 : row.state !== 3))
    .reduce((sum, { money }) => sum + money, 0)

/** What a promoter may take out, in cents. */
export const withdrawable = (records: Records, uid: number): number =>
  // More can have gone than has come, where an order was refunded after its money had left.
  Math.max(
    0,
    sumOf(settled(earningsOf(records, uid))) -
      taken(records, (row) => row.uid === uid && !row.storeId),
  )

/** The earnings that this is made of, each with its part: the oldest have left first. */
export function withdrawableParts(records: Records, uid: number): Earning[] {
  let rest = withdrawable(records, uid)
  return settled(earningsOf(records, uid)).flatMap((earning) => {
    const part = Math.min(rest, earning.money)
    rest -= part
    return part ? { ...earning, part } : []
  })
}

/** Files a request for money, once: the balance is lower from now on. */
export function withdraw(
  platform: Platform,
  request: Pick<Withdrawal, 'uid' | 'storeId'>,
  amount: unknown,
  { able, least }: { able: number; least: number },
): void {
  const isAmount = /^\d{1,8}(\.\d{1,2})?$/.test(String(amount))
  const money = isAmount ? cents(String(amount)) : 0
  if (!money) refuse('请输入提现金额')
  if (money > able) refuse('提现金额不能大于可提金额')
  if (money < least) refuse(`提现金额不能低于${yuan(least)}元`)
  platform.rows(withdrawals).push({
    id: platform.newId(),
    ...request,
    money,
    state: 1,
    time: platform.daysAgo(0),
  })
}

/** What has moved a promoter's account, the oldest first, each with the balance after it, in cents. */
export function movementsOf(records: Records, uid: number) {
  const came = settled(earningsOf(records, uid)).map(({ order, money }) => ({
    orderId: order.id,
    withdrawal: undefined,
    time: order.overTime ?? order.createDate,
    change: money,
  }))
  const went = records
    .rows(withdrawals)
    .filter((row) => row.uid === uid && !row.storeId)
    .map((withdrawal) => ({
      orderId: undefined,
      withdrawal,
      time: withdrawal.time,
      change: withdrawal.state === 3 ? 0 : -withdrawal.money,
    }))
  let balance = 0
  return [...came, ...went]
    .toSorted((a, b) => (a.time < b.time ? -1 : a.time > b.time ? 1 : 0))
    .map((movement) => ({ ...movement, balance: (balance += movement.change) }))
}

/** The same as its owner reads it, the newest first; what was refused has moved nothing. */
export const incomeLedger = (call: Call) =>
  movementsOf(call, call.user.id)
    .filter(({ withdrawal }) => withdrawal?.state !== 3)
    .map(({ withdrawal, orderId, time, change, balance }) => ({
      logType: withdrawal ? 2 : 1,
      logTypeName: withdrawal ? '提现' : '佣金',
      orderId,
      createDate: time,
      changeMoney: yuan(change),
      currentMoney: yuan(balance),
    }))
    .toReversed()
