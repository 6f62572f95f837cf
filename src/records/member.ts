import type { Loose } from './loose'

/** A customer's membership; its grade is 0 or missing while he has none. */
export interface Membership {
  /** Id of the level that he holds; 0 or missing without one. */
  level?: Loose
  levelGrade?: Loose
  levelName?: string
  realName?: string
  avatar?: string
  nickName?: string
  cardNo?: string
  /** "2024-01-05 09:30:00"; a membership without it never ends. */
  expireTime?: string
}

/** A level that members can reach; 1 is the lowest grade. */
export interface Level {
  id: number
  level: Loose
  title: string
  brief?: string
  pic?: string
  /** Rich text: what the level brings. */
  editorContent?: string
  /** JSON text: a list of { bind, value }; "consume" is the discount. */
  gradesEquity?: string
}

/** A way to buy a level: for so many days at a price. */
export interface LevelStrategy {
  id: number
  strategyTitle?: string
  day: Loose
  price: Loose
  originalPrice?: Loose
}

/** A level with its ways to buy it. */
export interface OfferedLevel extends Level {
  levelStrategyDTOList?: LevelStrategy[] | null
}

/** The order of a level, for whoever it was made. */
export interface LevelOrder {
  id: Loose
  createDate: string
  payMoney: Loose
  /** 1 to be paid, 6 and 7 paid, 8 cancelled. */
  state: Loose
  stateName?: string
  vipOrderCardInfo?: {
    avatar?: string
    realName?: string
    nickName?: string
    /** It is paid under this id. */
    levelLogsId: Loose
    timeRange?: { start: string; end: string }
  }
  specialLevel?: Pick<Level, 'title' | 'brief' | 'gradesEquity'>
  levelStrategy?: Pick<LevelStrategy, 'price' | 'originalPrice' | 'day'>
}

/** A customer's company, certified once its status is 2. */
export interface CompanyInfo {
  status?: Loose
  title?: string
}
