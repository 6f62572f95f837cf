import { readDate } from '@/rules/dates'
import { getBaseCurrentDateTiem } from '../util'

const HOUR = 3_600_000

const DAY = 24 * HOUR

/** So many days from now. */
export const getCurrentDateTiemLaterDay = (days: number, dateOnly = false): string =>
  getBaseCurrentDateTiem(new Date(Date.now() + days * DAY), dateOnly)

/** So many days from now, at a full hour. */
export function getCurrentDateTiemLaterDayss(days: number, hour: number): string {
  const date = new Date()
  date.setDate(date.getDate() + days)
  date.setHours(hour, 0)
  return getBaseCurrentDateTiem(date)
}

/** So many hours from now at a full hour, moved into the opening hours of today or tomorrow. */
export function getCurrentDateTiemLaterHours(
  hours: number,
  openHour: number,
  openMinute: number,
  closeHour: number,
  closeMinute: number,
): string {
  const wanted = new Date(Date.now() + hours * HOUR)
  wanted.setMinutes(0, 0, 0)
  const today = (hour: number, minute: number) => new Date().setHours(hour, minute, 0, 0)
  const opening = new Date(today(openHour, openMinute))
  if (wanted.getTime() > today(closeHour, closeMinute)) {
    opening.setDate(opening.getDate() + 1)
    return getBaseCurrentDateTiem(opening)
  }
  return getBaseCurrentDateTiem(wanted.getHours() <= openHour ? opening : wanted)
}

/** So many hours before a moment. */
export const getCurrentDateTiemFirstHours = (text: string, hours: number): string =>
  getBaseCurrentDateTiem(new Date(readDate(text).getTime() - hours * HOUR))
