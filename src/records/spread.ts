import type { Loose } from './loose'
import type { MaterialParams } from './material'

/** What a share has brought, in numbers. */
export interface Measures {
  /** Views. */
  browse?: Loose
  /** People who came. */
  reach?: Loose
  /** New users among them. */
  person?: Loose
  /** Customers who are bound to the sharer. */
  lock?: Loose
}

/** One of the user's own forwards. */
export interface OwnForward extends Omit<Measures, 'browse' | 'reach'> {
  /** Of a material; other things have an `id`. */
  code?: string
  id?: Loose
  shareCode: string
  rootCode?: string
  type?: Loose
  title?: string
  brief?: string
  pic?: string
  params?: MaterialParams | null
  createDate: string
  browsePerson?: Loose
  browseCount?: Loose
}

interface Person {
  uid?: Loose
  avatar?: string
  /** As staff call him. */
  manageMarkName?: string
  realName?: string
  nickName?: string
  mobile?: string
}

/** Who has sent something on, and what came of it. */
export interface ForwardRow extends Person, Measures {
  createDate: string
  /** On members of the staff. */
  adminRealName?: string
  adminNickName?: string
  adminAvatar?: string
}

/** What somebody did with a thing that was shared. */
export interface VisitorRecord extends Person {
  createDate: string
  /** 4 a visit, 5 a share, 3 a like … */
  behaviorType: Loose
  /** What it was done with. */
  type: Loose
  content?: string
  /** JSON text: the `pic` and `title` of what was tapped. */
  params?: string
  isMany?: Loose | boolean
  isRepeat?: Loose | boolean
  isNews?: Loose | boolean
  /** Of a share: who came by it, how many, and its own code. */
  avatarList?: (string | null)[] | null
  total?: Loose
  code?: string
  ipRegion?: string
  /** In seconds. */
  readTime?: Loose
  payDuration?: Loose
  /** The member of the staff whom he belongs to. */
  lockName?: string
  /** Whose share brought him. */
  spreadName?: string
  spreadUserId?: Loose
}

export interface RankedRow extends Measures {
  avatar?: string
  nickName?: string
  isStaff?: Loose | boolean
  deptName?: string
  share?: Loose
}
