import { cents, yuan } from '@/rules/money'
import { orderStates } from '@/rules/order/order'
import type { Platform } from '../../platform'
import { table } from '../../table'
import { refundedSoFar } from '../order/refunds'
import { orders } from '../order/orders'
import { commissionOn } from '../promotion/books'
import { taken } from '../promotion/withdrawals'

/** The least that a store takes out at a time, in cents. */
export const LEAST = 10_00
/** What the payment channel keeps. */
const CHANNEL_FEE = 0.006

export interface AccountRow {
  /** 1 received, 2 the channel's fee, 5 what promoters earn on it. */
  dataType: number
  orderId: number
  createDate: string
  /** In cents. */
  money: number
  /** The order is completed: the money is the store's. */
  isSettled: boolean
}

type Records = Pick<Platform, 'rows'>

/** Every movement of a store's account, the newest first. */
export function accountOf(records: Records, storeId: number): AccountRow[] {
  return records
    .rows(orders)
    .filter(
      ({ merchantId, payTime, state }) =>
        merchantId === storeId && payTime && state !== orderStates.cancelled,
    )
    .toSorted((a, b) => (a.createDate < b.createDate ? 1 : -1))
    .flatMap((order) => {
      const money = Math.max(0, cents(order.actualMoney) - refundedSoFar(records, order))
      const row = {
        orderId: order.id,
        createDate: order.createDate,
        isSettled: order.state >= orderStates.completed && order.state < 20,
      }
      const commission = commissionOn(records, order)
      return [
        { ...row, dataType: 1, money },
        { ...row, dataType: 2, money: -Math.round(money * CHANNEL_FEE) },
        { ...row, dataType: 5, money: -commission },
      ].filter((each) => each.money)
    })
}

const sum = (rows: AccountRow[]) => rows.reduce((total, { money }) => total + money, 0)

/** What a store has, in cents. */
export function balanceOfStore(records: Records, storeId: number) {
  const rows = accountOf(records, storeId)
  const settled = sum(rows.filter(({ isSettled }) => isSettled))
  return {
    money: sum(rows),
    pending: sum(rows) - settled,
    able: Math.max(0, settled - taken(records, (row) => row.storeId === storeId)),
  }
}

export const inYuan = (row: AccountRow) => ({ ...row, settled: yuan(row.money) })

/** How far a store is with the payment channel, and the card that its money goes to. */
export interface PayChannel {
  settlementId: number
  merchantId: number
  /** 1 approved. */
  settleStatus: number
  /** JSON text. */
  params: string
}

const channel = (settlementId: number, merchantId: number, settleStatus: number): PayChannel => ({
  settlementId,
  merchantId,
  settleStatus,
  params: JSON.stringify({
    settlement: {
      legalCertName: '周启明',
      legalCertId: '330106198511230016',
      bankName: '招商银行',
      cardNo: '6225880066668888',
      legalMp: '13800000002',
    },
    attachFile: {},
  }),
})

export const payChannels = table<PayChannel>('payChannels', () => [
  channel(8001, 11, 1),
  channel(8002, 12, 0),
])
