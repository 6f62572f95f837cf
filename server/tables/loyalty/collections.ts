import { yuan } from '@/rules/money'
import { dateText, type Platform } from '../../platform'
import { table } from '../../table'
import { tell } from '../member/messages'

/** Money that a store has received by its printed code. */
export interface Collection {
  id: number
  /** Who paid, who holds the code, and the store that gets it. */
  payer: number
  payee: number
  storeId?: number
  /** In cents. */
  amount: number
  note: string
  payTime: string
}

const DAY = 86_400_000

export const collections = table<Collection>('collections', ({ now }) =>
  Array.from({ length: 14 }, (_, index) => ({
    id: 93_001 + index,
    payer: [1001, 1003, 1004][index % 3]!,
    payee: 1002,
    storeId: 12,
    amount: 12_50 + index * 7_80,
    note: index % 4 ? '' : '茶位费',
    payTime: dateText(now() - (13 - index) * 3 * DAY),
  })),
)

/** Somebody pays a store by its code. */
export function collect(
  platform: Platform,
  what: Pick<Collection, 'payer' | 'payee' | 'storeId' | 'amount' | 'note'>,
): Collection {
  const row = { id: platform.newId(), payTime: dateText(platform.now()), ...what }
  platform.rows(collections).push(row)
  const brief = `门店收款 ${yuan(row.amount)} 元已到账`
  tell(platform, row.payee, { businessType: 5, templateType: 2, brief })
  return row
}

/** The period that somebody wants to see first. */
export const collectionPeriods = table<{
  uid: number
  timeType: number
  startTime?: string
  endTime?: string
}>('collectionPeriods', () => [], { stays: true, onceBy: ({ uid }) => [uid] })
