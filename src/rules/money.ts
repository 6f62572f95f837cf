import type { Loose } from '@/records/loose'

/** Money is counted in whole cents, so that sums and comparisons are exact. */

type Amount = Loose | null | undefined

/**
 * An amount in yuan as whole cents, halves upward: 1.005 and "1.005" are 101 cents. What is missing
 * or no number counts as nothing.
 */
export function cents(amount: Amount): number {
  // Fifteen digits are what a double holds for certain: 1.005 * 100 is 100.5 again, not 100.4999…
  const hundredfold = Number((Number(amount) * 100).toPrecision(15))
  return Number.isFinite(hundredfold) ? Math.round(hundredfold) || 0 : 0
}

/** Cents as the amount people read: 3330 is "33.30". */
export const yuan = (cents: number): string => (cents / 100).toFixed(2)

/** An amount as prices are written: "￥268.00". */
export const priceText = (amount: Amount): string => `￥${yuan(cents(amount))}`

/** An amount as its server writes it, but never with more than two decimals. */
export const plainAmount = (amount: Amount): Loose =>
  /^-?\d+\.\d{3,}$/.test(String(amount)) ? yuan(cents(amount)) : (amount ?? 0)

/** A typed amount after one more key: digits, one point, two decimals. */
export function amountWith(amount: string, key: string): string {
  const next = `${amount}${key}`.replace(/^\./, '0.').replace(/^0+(?=\d)/, '')
  return /^\d{0,9}(?:\.\d{0,2})?$/.test(next) ? next : amount
}
