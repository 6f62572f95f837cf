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

/** A customer as lists of the staff name him. */
export interface MemberRow {
  id: number
  avatar?: string
  /** 1 male, 2 female. */
  gender?: Loose
  /** What staff call him. */
  manageMarkName?: string
  nickName?: string
  levelName?: string
  mobile?: string
  merchant?: { id: Loose; title: string } | null
  /** Who serves him, by his id as a user. */
  advisorId?: Loose
  advisorName?: string
  /** Who holds him as a customer. */
  customerUserId?: Loose
  customerUserName?: string
  /** Whom he belongs to. */
  parentId?: Loose
  prealName?: string
  pname?: string
  registerTime?: string
  createDate?: string
  /** He has become a customer of the sales team, or a lead. */
  customerId?: Loose
  clue?: { id?: Loose; bigStatus?: Loose; smallStatus?: Loose } | null
  referrer?: { id: Loose; realName?: string; nickName?: string } | null
}

/** The same with what he did last. */
export interface ActiveMember extends MemberRow {
  content?: string
  behaviorTime?: string
}

export interface Label {
  id: number
  label: string
  /** 0: comes with the platform, and stays. */
  authId?: Loose
}

export interface LabelGroup {
  id: number
  groupName: string
  authId?: Loose
  labels?: Label[] | null
}

/** All that staff know of a customer. */
export interface MemberDetail extends Omit<MemberRow, 'referrer'> {
  realName?: string
  birthday?: string
  cardNo?: string
  landline?: string
  wechatNumber?: string
  email?: string
  areaAdd?: string
  district?: string
  address?: string
  remarks?: string
  characters?: Label[] | null
  /** Id of his level; its number is `levelGrade`. */
  level?: Loose
  levelGrade?: Loose
  levelStrategyId?: Loose
  expireTime?: string
  parentUser?: { id: Loose; name?: string; nickName?: string } | null
  advisorInfo?: {
    /** His id as a member of staff. */
    id: Loose
    realName?: string
    mobile?: string
    merchantTitle?: string
    deptName?: string
    titleName?: string
  } | null
  merchantTitle?: string
  /** The door that he came in by, and what had brought him. */
  userPort?: Loose
  userResource?: Loose
}

/** Something that a customer did in the app. */
export interface BehaviourRecord {
  id?: Loose
  uid?: Loose
  avatar?: string
  nickName?: string
  manageMarkName?: string
  mobile?: string
  content?: string
  /** What it was about: 1 a product, 3 an article, 8 a material … */
  type?: Loose
  /** 4 a visit, 5 a share … */
  behaviorType: Loose
  bindId?: Loose
  behaviorAppParams?: { pic?: string; title?: string; images?: string[]; bindId?: Loose }[] | null
  createDate?: string
  ip?: string
  ipRegion?: string
  region?: string
  /** In seconds. */
  readTime?: Loose
  payDuration?: Loose
  referenceRealName?: string
  sourceType?: Loose
  /** How many records of his stand behind this one. */
  count?: Loose
}
