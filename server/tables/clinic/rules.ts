import type { BookingRule } from '@/records/clinic'
import { readDate } from '@/rules/dates'
import { same } from '@/rules/loose'
import type { Platform } from '../../platform'
import { table } from '../../table'

/** A store's terms, for numbers with its doctors (1) and for its services (2). */
export interface KeptRule extends BookingRule {
  merchantId: number
  kind: 1 | 2
  /** Of the fee so many percent come back. */
  refundRadio?: number
}

export const bookingRules = table<KeptRule>(
  'bookingRules',
  () => [
    {
      merchantId: 15,
      kind: 1,
      availableDays: 14,
      isAllowCancel: 1,
      cancelDays: 0,
      cancelTimes: '12:00',
      refundRadio: 100,
    },
    {
      merchantId: 11,
      kind: 1,
      availableDays: 7,
      isAllowCancel: '1',
      cancelDays: 1,
      cancelTimes: '18:00',
      refundRadio: 50,
    },
    { merchantId: 11, kind: 2, payType: 1 },
    { merchantId: 22, kind: 2, payType: '2' },
  ],
  { settings: true },
)

export const ruleOf = ({ rows }: Pick<Platform, 'rows'>, merchantId: unknown, kind: 1 | 2 = 1) =>
  rows(bookingRules).find((rule) => rule.kind === kind && same(rule.merchantId, String(merchantId)))

/** Until when a number for this day can be given back; nothing where it never can. */
export function returnableUntil(rule: KeptRule | undefined, date: string): number | undefined {
  if (same(rule?.isAllowCancel, 0)) return undefined
  const last = readDate(`${date} ${rule?.cancelTimes ?? '00:00'}`)
  last.setDate(last.getDate() - Number(rule?.cancelDays ?? 0))
  return last.getTime()
}
