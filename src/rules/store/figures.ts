import type { Loose } from '@/records/loose'
import { cents, yuan } from '../money'

export interface Figure {
  text: Loose
  number: Loose
  unit: '' | '万' | '亿'
  /** The whole number in groups of three digits. */
  textSplit: Loose
}

/** A number as the pages of finance write it: 1.23亿, 3.50万, 9999. */
export function unitConverter(value: Loose | null | undefined): Figure {
  const count = Number(value)
  if (!count) return { text: 0, number: 0, unit: '', textSplit: 0 }
  const [whole = '', ...decimals] = String(count).split('.')
  const textSplit = [whole.replace(/\B(?=(\d{3})+$)/g, ','), ...decimals].join('.')
  const [size, unit] =
    Math.abs(count) > 100_000_000
      ? ([100_000_000, '亿'] as const)
      : Math.abs(count) > 10_000
        ? ([10_000, '万'] as const)
        : ([1, ''] as const)
  const number = unit ? yuan(cents(count / size)) : count
  return { text: unit ? `${number}${unit}` : number, number, unit, textSplit }
}
