/** What people type about themselves when they order. */

import { readDate } from './dates'

export const isMobile = (text: string | null | undefined): boolean =>
  /^1[3-9]\d{9}$/.test(text ?? '')

export const isEmail = (text: string | null | undefined): boolean =>
  /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(text ?? '')

/** The name of whoever picks goods up. */
export const isPickupName = (text: string): boolean => /^[\u4e00-\u9fa5a-zA-Z\d]{1,20}$/.test(text)

/** The name in somebody's papers. */
export const isLegalName = (text: string): boolean =>
  /^[\u4e00-\u9fa5\uf900-\ufa2d·]{2,20}$/.test(text)

/** An identity number by its form alone, as the customs take it. */
export const isIdentityNumber = (text: string): boolean =>
  /^[1-9]\d{5}(?:18|19|20|3\d)\d\d(?:0[1-9]|1[0-2])(?:0[1-9]|[12]\d|3[01])\d{3}[\dXx]$/.test(text)

/** An age as people read it; nothing where it isn't known. */
export const ageText = (age: number | undefined): string => (age === undefined ? '' : `${age}岁`)

/** Whole years from a birthday to a day; nothing without a birthday. */
export function ageOn(birthday: string | null | undefined, day = new Date()): number | undefined {
  const born = readDate(birthday)
  if (Number.isNaN(born.getTime())) return undefined
  const isAhead =
    day.getMonth() < born.getMonth() ||
    (day.getMonth() === born.getMonth() && day.getDate() < born.getDate())
  return Math.max(0, day.getFullYear() - born.getFullYear() - Number(isAhead))
}
