import type { Loose } from './loose'

export interface LessonCategory {
  id: number
  name: string
}

export interface Lesson {
  id: number
  title: string
  pic: string
  brief?: string
  money?: Loose
  /** 1 free, 2 free for members, else paid. */
  mode?: Loose
}
