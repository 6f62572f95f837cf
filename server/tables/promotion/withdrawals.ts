import { cents, yuan } from '@/rules/money'
import type { Call, Platform } from '../../platform'
import { refuse, table } from '../../table'
import { earningsOf, settled, sumOf, type Earning } from '../../steps/promotion/books'

export interface Withdrawal {
  id: number
  uid: number
  /** Set when the money is a store's. */
  storeId?: number
  /** In cents. */
  money: number
  /** 1 asked for, 2 paid out, 3 refused: the money is back. */
  state: number
  reason?: string
  time: string
}

export const withdrawals = table<Withdrawal>('withdrawals', ({ daysAgo }) => [
  ...[
    [320_00, 2, 260],
    [280_00, 2, 200],
    [450_00, 3, 160],
    [450_00, 2, 158],
    [300_00, 2, 120],
    [260_00, 2, 90],
    [380_00, 2, 61],
    [200_00, 2, 40],
    [240_00, 2, 24],
    [150_00, 2, 12],
    [180_00, 2, 5],
    [120_00, 1, 0.1],
  ].map(([money = 0, state = 2, days = 0], index) => ({
    id: 7851 + index,
    uid: 1002,
    storeId: 12,
    money,
    state,
    reason: state === 3 ? '银行卡信息与实名信息不符' : undefined,
    time: daysAgo(days),
  })),
  ...[
    [40_00, 2, 300],
    [35_00, 3, 240],
    [60_00, 2, 150],
    [20_00, 2, 95],
    [15_00, 2, 41],
  ].map(([money = 0, state = 2, days = 0], index) => ({
    id: 7801 + index,
    uid: 1004,
    money,
    state,
    reason: state === 3 ? '银行卡信息与实名信息不符' : undefined,
    time: daysAgo(days),
  })),
])

export interface SettlementCard {
  uid: number
  /** What its owner has sent. */
  fields: Record<string, unknown>
  /** The check of the person and that of the card: 0 under way, 1 passed, 2 and 4 refused. */
  state: number
  settlementState: number
  errMsg?: string
}

export const settlementCards = table<SettlementCard>('settlementCards', () => [
  {
    uid: 1004,
    fields: {
      legalCertName: '陈立',
      legalCertId: '330106199003071234',
      legalCertIdExpires: '2035-06-01',
      cardName: '陈立',
      bankCode: '03080000',
      cardNo: '6225 8800 1234 5678',
      legalMp: '13800000004',
      provCode: '0033',
      areaCode: '3310',
      address: '浙江省 杭州市 文三路90号',
      fileJson: '{}',
    },
    state: 1,
    settlementState: 1,
  },
])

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
