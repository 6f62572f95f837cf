import type { Loose } from './loose'

export interface LessonCategory {
  id: number
  name: string
}

/** A course as lists show it. */
export interface Lesson {
  id: number
  title: string
  pic: string
  brief?: string
  money?: Loose
  /** What it cost before. */
  marketMoney?: Loose
  /** 1 free, 2 free for members, else paid. */
  mode?: Loose
  /** Lessons in all, and published so far. */
  count?: Loose
  catalogTotal?: Loose
  isBuy?: Loose | boolean
  /** Unlocked by a code. */
  isLocked?: Loose | boolean
  /** How many learn it. */
  virtualSales?: Loose
}

/** A course opened. */
export interface Course extends Omit<Lesson, 'isBuy'> {
  /** Rich text. */
  text?: string
  label?: string[] | null
  /** The customer holds it as bought. */
  isPay?: Loose | boolean
}

/** A lesson of a course, or a heading that holds some. */
export interface CatalogEntry {
  id: number
  title: string
  isChapter?: Loose
  children?: CatalogEntry[] | null
  /** 1 film, 2 sound, 3 film that can be listened to, 4 pictures and text. */
  type?: Loose
  /** 1 free, whatever the course costs. */
  mode?: Loose
  /** 0 locked, 1 a granted code waits, 2 open. */
  lockStatus?: Loose
  /** In seconds. */
  duration?: Loose
  vid?: Loose
  catalogType?: Loose
}

/** What is seen, heard or read of a lesson. */
export interface LessonMedium {
  videoUrl?: string
  /** In seconds. */
  duration?: Loose
  /** Rich text. */
  content?: string
}

/** A code that the platform has granted a customer. */
export interface GrantedCode {
  id: number
  catalogName?: string
  lessonName?: string
  /** "2024-01-05 09:30:00" */
  validDate?: string
}
