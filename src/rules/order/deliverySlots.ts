import { dateText } from '../dates'

/** When goods can be brought within the city: a day of the next thirty, and an hour of it. */
export interface DeliveryDay {
  /** "3-8", as orders carry it. */
  date: string
  /** "（今天）" or the weekday. */
  label: string
  /** "9:00-10:00" and so on; none once the day is too far gone. */
  slots: string[]
}

const DAYS = 30
const FIRST_HOUR = 9
const LAST_HOUR = 23
const near = ['今天', '明天', '后天']

const slotsFrom = (hour: number): string[] =>
  Array.from({ length: Math.max(0, LAST_HOUR - hour + 1) }, (_, index) => {
    const start = hour + index
    return `${start}:00-${start + 1}:00`
  })

/** The days to choose from; today offers the hours that have not begun. */
export function deliveryDays(now = new Date()): DeliveryDay[] {
  return Array.from({ length: DAYS }, (_, ahead) => {
    const day = new Date(now.getFullYear(), now.getMonth(), now.getDate() + ahead)
    const firstHour = ahead ? FIRST_HOUR : Math.max(FIRST_HOUR, now.getHours() + 1)
    return {
      date: dateText(day, 'n-d'),
      label: `（${near[ahead] ?? `周${'日一二三四五六'[day.getDay()]}`}）`,
      slots: slotsFrom(firstHour),
    }
  })
}

/** Whether a chosen time ("3-8 9:00-10:00") can still be kept. */
export const isDeliverable = (time: string, now?: Date): boolean =>
  deliveryDays(now).some(({ date, slots }) => slots.some((slot) => `${date} ${slot}` === time))
