import type { Settlement, SoldProduct } from '@/records/settlement'
import { readJson } from '../loose'
import { cents } from '../money'

/** What has moved a store's account. */
export const incomeKinds: Record<string, string> = {
  1: '收款',
  2: '支付通道服务费',
  3: '平台抽成',
  4: '服务商分润',
  5: '用户佣金',
  6: '供应商分账',
  7: '系统服务费',
  8: '门店/商户服务费',
}

/** The values of a chosen specification; none where a product has only one. */
export const specValues = ({ specs }: Pick<SoldProduct, 'specs'>): string[] =>
  readJson<{ value?: string }[]>(specs, []).flatMap(({ value }) => value || [])

export interface SettledDay {
  /** "2024-01-05" */
  day: string
  list: Settlement[]
  /** In cents. */
  money: number
  refund: number
}

/** Settlements under their days, the newest day first; within a day they keep their order. */
export function byDay(settlements: Settlement[]): SettledDay[] {
  const days = new Map<string, Settlement[]>()
  for (const settlement of settlements) {
    const day = (settlement.createDate ?? '').slice(0, 10)
    days.set(day, [...(days.get(day) ?? []), settlement])
  }
  const sum = (list: Settlement[], field: 'money' | 'refunded') =>
    list.reduce((total, one) => total + cents(one[field]), 0)
  return [...days]
    .map(([day, list]) => ({
      day,
      list,
      money: sum(list, 'money'),
      refund: sum(list, 'refunded'),
    }))
    .toSorted((a, b) => (a.day < b.day ? 1 : -1))
}
