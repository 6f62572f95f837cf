import { readDate } from '@/rules/dates'
import { dateText, type Platform } from '../../platform'
import { table } from '../../table'

/** An hour of a day at a store: with a doctor, or for any service of the store. */
export interface KeptSlot {
  id: number
  merchantId: number
  /** "2024-01-05" */
  date: string
  shift: number
  /** "14:00" */
  startTime: string
  endTime: string
  /** The doctor; nobody on a slot for services. */
  expertId?: number
  departmentId?: number
  /** Numbers given out; none while they are not released. */
  released: number
  /** Taken by people who came to the store themselves. */
  taken: number
  money: number
}

export const shiftNames = ['', '下午', '晚上']

const hours = [
  [1, '14:00', '15:00'],
  [1, '15:00', '16:00'],
  [1, '16:00', '17:00'],
  [2, '18:30', '19:30'],
  [2, '19:30', '20:30'],
] as const

/** Numbers are released so many days ahead; the roster itself reaches further. */
export const RELEASED_DAYS = 14
const DAYS = 21

interface Sitting {
  expertId: number
  departmentId: number
  money: number
  /** The store where he sits on a day of the roster; nowhere on some. */
  at: (day: number) => number | undefined
  isFull?: (day: number) => boolean
}

const sittings: Sitting[] = [
  {
    expertId: 2601,
    departmentId: 3011,
    money: 50,
    at: (day) => (day % 5 === 4 ? 11 : 15),
  },
  { expertId: 2602, departmentId: 302, money: 30, at: (day) => (day % 2 ? 15 : 11) },
  {
    expertId: 2603,
    departmentId: 3012,
    money: 40,
    at: () => 15,
    isFull: (day) => day % 4 === 2,
  },
  // The first talk about one's sleep costs nothing.
  { expertId: 2604, departmentId: 303, money: 0, at: (day) => (day % 3 ? 15 : undefined) },
]
/** Stores where services can be booked. */
const served = [11, 15, 22]

const dayNumber = (date: string): number => {
  const day = readDate(date)
  return Date.UTC(day.getFullYear(), day.getMonth(), day.getDate()) / 86_400_000
}

/** An id says day and place, so that tomorrow's slot is the same one when the roster is written anew. */
const idOf = (date: string, place: number) => dayNumber(date) * 100 + place

/** The day that the roster is counted from: who sits where on a date, and who has come, stays as it was. */
const firstDays = table('firstDayOfRoster', (platform) => [{ date: platform.today() }])

export const roster = table<KeptSlot>(
  'roster',
  (platform) =>
    Array.from({ length: DAYS }, (_, ahead) => {
      const date = dayAhead(platform, ahead)
      const day = dayNumber(date) - dayNumber(platform.rows(firstDays)[0]!.date)
      const isReleased = ahead < RELEASED_DAYS
      const withDoctors = sittings.flatMap(({ expertId, departmentId, money, at, isFull }, row) =>
        hours.map(([shift, startTime, endTime], hour) => ({
          id: idOf(date, row * 5 + hour),
          merchantId: at(day) ?? 0,
          date,
          shift,
          startTime,
          endTime,
          expertId,
          departmentId,
          released: isReleased ? 6 : 0,
          taken: !isReleased ? 0 : isFull?.(day) ? 6 : (day * 2 + hour + row) % 5,
          money,
        })),
      )
      const forServices = served.flatMap((merchantId, row) =>
        hours.map(([shift, startTime, endTime], hour) => ({
          id: idOf(date, 50 + row * 5 + hour),
          merchantId,
          date,
          shift,
          startTime,
          endTime,
          released: isReleased ? 3 : 0,
          taken: isReleased && (day + hour + row) % 4 === 3 ? 3 : 0,
          money: 0,
        })),
      )
      return [...withDoctors, ...forServices].filter(({ merchantId }) => merchantId)
    }).flat(),
  { settings: true },
)

export function dayAhead(platform: Pick<Platform, 'now'>, ahead: number): string {
  const day = new Date(platform.now())
  day.setHours(12, 0, 0, 0)
  day.setDate(day.getDate() + ahead)
  return dateText(day, 'Y-M-D')
}

export const startOf = ({ date, startTime }: KeptSlot): string => `${date} ${startTime}:00`
export const endOf = ({ date, endTime }: KeptSlot): string => `${date} ${endTime}:00`
export const isOver = (slot: KeptSlot, now: number): boolean =>
  readDate(endOf(slot)).getTime() <= now
