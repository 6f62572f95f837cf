import type { Loose } from './loose'

/** A customer's membership; its grade is 0 or missing while he has none. */
export interface Membership {
  levelGrade?: Loose
  levelName?: string
  realName?: string
  cardNo?: string
  /** "2024-01-05 09:30:00"; a membership without it never ends. */
  expireTime?: string
}

/** A level that members can reach; 1 is the lowest grade. */
export interface Level {
  id: number
  level: Loose
  title: string
}

/** A customer's company, certified once its status is 2. */
export interface CompanyInfo {
  status?: Loose
  title?: string
}
