import type { Loose } from '@/records/loose'
import { daysBack } from '@/rules/store/period'

/** What a store has sold since some day. */
export interface SalesBrief {
  num?: Loose
  amount?: Loose
  amountList?: { label: string; value: Loose }[] | null
  numList?: { value: Loose }[] | null
}

/** From a week to a year. */
export const salesPeriods = [
  ...daysBack.filter(({ days }) => days === 7 || days === 15),
  { title: '近1个月', days: 30 },
  ...daysBack.filter(({ days }) => days > 30),
]
