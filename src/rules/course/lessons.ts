import type { CatalogEntry, Course, Lesson } from '@/records/lesson'
import type { Loose } from '@/records/loose'
import { twoDigits } from '../dates'
import { isOn, same } from '../loose'
import { cents } from '../money'

export const FILM = 1
export const SOUND = 2
/** A film that can be listened to without its pictures. */
export const FILM_OR_SOUND = 3
export const TEXT = 4

/** How a lesson stands to a customer. */
export const GRANTED = 1
export const UNLOCKED = 2

export const isText = ({ type }: CatalogEntry): boolean => same(type, TEXT)

/** Whether a lesson is seen or read without a question to the server. */
export const isOpen = (entry: CatalogEntry, course?: Pick<Course, 'isPay'>): boolean =>
  isOn(entry.mode) || same(entry.lockStatus, UNLOCKED) || (isOn(course?.isPay) && !isText(entry))

/** The lesson that a course begins with, within its first chapters. */
export function firstLesson(entries: CatalogEntry[]): CatalogEntry | undefined {
  let entry = entries[0]
  while (entry?.children?.length) entry = entry.children[0]
  return entry
}

/** A lesson of the course, whichever chapter holds it. */
export const lessonOf = (
  entries: CatalogEntry[],
  id: Loose | undefined,
): CatalogEntry | undefined =>
  entries
    .flatMap((entry) => (entry.children?.length ? lessonOf(entry.children, id) : entry))
    .find((entry) => same(entry?.id, id))

/** What a course costs a customer who has neither bought nor unlocked it; nothing where it is free. */
export const priceOf = ({ mode, money }: Pick<Lesson, 'mode' | 'money'>): Lesson['money'] =>
  !isOn(mode) && cents(money) > 0 ? money : undefined

/** How a customer has come to have a course. */
export const ownedText = ({ isBuy, isLocked }: Lesson): string =>
  isOn(isBuy) ? '已购买' : isOn(isLocked) ? '已解锁' : ''

/** What it cost before, where that was more. */
export const formerPriceOf = ({ money, marketMoney }: Pick<Lesson, 'money' | 'marketMoney'>) =>
  cents(marketMoney) > cents(money) ? marketMoney : undefined

export const isFreeForMembers = ({ mode, money }: Pick<Lesson, 'mode' | 'money'>): boolean =>
  same(mode, 2) && cents(money) > 0

/** 75 seconds are "01:15". */
export const getMinuteTime = (seconds: number): string =>
  [seconds / 60, seconds % 60].map(twoDigits).join(':')
