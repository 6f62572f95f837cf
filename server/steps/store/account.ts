import type { Loose } from '@/records/loose'
import { readDate } from '@/rules/dates'
import { cents, yuan } from '@/rules/money'
import { people } from '../../people'
import { dateText, type Platform } from '../../platform'
import { occupations } from '../../tables/store/occupations'
import { stores } from '../../tables/store/stores'
import { commissionOn } from '../promotion/books'
import { taken } from '../promotion/withdrawals'
import { goodsOf, receiptsOf, type Receipt } from './receipts'
import { salesOfRecruits } from './recruits'

/** The least that a store takes out at a time, in cents. */
export const LEAST = 10_00
/** What the payment channel keeps. */
export const CHANNEL_FEE = 0.006

/** What one deal brings its store; amounts are in cents. */
export interface Entry {
  id: number
  /** 1 received from a customer, 4 a share of what a recruited merchant has sold. */
  dataType: number
  createDate: string
  /** 1 to be settled, 2 settled, 3 refunded in full. */
  state: 1 | 2 | 3
  money: number
  refunded: number
  /** What the payment channel keeps, and what promoters earn on it. */
  channel: number
  commission: number
  /** What the store gets of it. */
  settled: number
  settledDate?: string
  user: { headUrl?: string; realName?: string; nickName?: string }
  productList: { title: string; quantity: Loose; specs?: string }[]
  receipt?: Receipt
}

type Records = Pick<Platform, 'rows' | 'daysAgo'>

/** A deal is settled at 23:00 on the day after it was done. */
function settledAt(doneTime: string): string {
  const day = readDate(doneTime)
  day.setDate(day.getDate() + 1)
  return `${dateText(day, 'Y-M-D')} 23:00:00`
}

function entryOf(records: Records, receipt: Receipt): Entry {
  const { id, money, refunded, createDate, doneTime, order } = receipt
  const left = money - refunded
  const due = doneTime && settledAt(doneTime)
  const isDue = !!due && due <= records.daysAgo(0)
  const channel = Math.round(left * CHANNEL_FEE)
  const commission = order ? Math.min(left - channel, commissionOn(records, order)) : 0
  const user = records.rows(people).find((person) => person.id === receipt.uid)
  return {
    id,
    dataType: 1,
    createDate,
    state: !left ? 3 : isDue ? 2 : 1,
    money,
    refunded,
    channel,
    commission,
    settled: left - channel - commission,
    settledDate: left && isDue ? due : undefined,
    user: { headUrl: user?.avatar, realName: user?.realName, nickName: user?.nickName },
    productList: goodsOf(receipt),
    receipt,
  }
}

/** What the merchants whom a factory has brought in earn it. */
function sharesOf(records: Records, storeId: number): Entry[] {
  const { rows, daysAgo } = records
  const code = rows(stores).find(({ id }) => id === storeId)?.erpCode
  const sellers = rows(occupations).filter(({ parentCode }) => !!code && parentCode === code)
  return salesOfRecruits(records, sellers)
    .filter(({ profit }) => cents(profit) > 0)
    .map(({ orderId, profit, createDate, doneTime, user, products }) => {
      const due = doneTime && settledAt(doneTime)
      const isDue = !!due && due <= daysAgo(0)
      return {
        id: orderId,
        dataType: 4,
        createDate,
        state: isDue ? 2 : 1,
        money: cents(profit),
        refunded: 0,
        channel: 0,
        commission: 0,
        settled: cents(profit),
        settledDate: isDue ? due : undefined,
        user: { headUrl: user?.avatar, nickName: user?.nickName },
        productList: products.map(({ title, quantity }) => ({ title, quantity })),
      }
    })
}

/** Everything that has come to a store's account, the newest first. */
export const accountOf = (records: Records, storeId: number): Entry[] =>
  [
    ...receiptsOf(records, [storeId]).map((receipt) => entryOf(records, receipt)),
    ...sharesOf(records, storeId),
  ].toSorted((a, b) => (a.createDate < b.createDate ? 1 : -1))

/** Every cent of the entries is to be settled, refunded or settled; fees are a part of what they are taken off. */
export function totalsOf(entries: Entry[]) {
  const sum = (amount: (entry: Entry) => number, state?: number) =>
    entries
      .filter((entry) => !state || entry.state === state)
      .reduce((total, entry) => total + amount(entry), 0)
  const left = ({ money, refunded }: Entry) => money - refunded
  return {
    pending: sum(left, 1),
    settled: sum(left, 2),
    refunded: sum(({ refunded }) => refunded),
    money: sum(({ money }) => money),
    num: entries.length,
    pendingNum: sum(() => 1, 1),
    settledNum: sum(() => 1, 2),
    refundedNum: sum(() => 1, 3),
  }
}

/** What a store has, in cents: fees are off what it may take out. */
export function balanceOfStore(records: Records, storeId: number) {
  const entries = accountOf(records, storeId)
  const { pending } = totalsOf(entries)
  const came = entries
    .filter(({ state }) => state === 2)
    .reduce((sum, { settled }) => sum + settled, 0)
  const able = Math.max(0, came - taken(records, (row) => row.storeId === storeId))
  return { money: pending + able, pending, able }
}

export const entryRecord = ({ receipt, channel, commission, settledDate, ...entry }: Entry) => ({
  ...entry,
  orderId: entry.id,
  money: yuan(entry.money),
  refunded: yuan(entry.refunded),
  settled: yuan(entry.settled),
})
