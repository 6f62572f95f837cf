import type { Loose } from './loose'

/** What a member of the community has written, with what hangs on it. */
export interface Post extends PostPlace {
  id: number
  /** 1 a post, 2 a question. */
  type?: Loose
  /** When it was written, as it is shown. */
  time: string
  /** Rich text. */
  content: string
  /** Picture addresses joined by ",", or the address of one video. */
  url?: string
  /** Set when the entry stands for another post. */
  source?: Loose | null
  userDTO?: Author
  qyDialogu?: Pick<Topic, 'id' | 'title'> | null
  qyPoll?: Poll | null
  /** The question that it answers; its title is rich text. */
  question?: { id: Loose; title: string; cateName?: string } | null
  products?: { id: number; pic: string; title: string; salePrice: Loose }[]
  count?: { browseCount?: Loose; fabulousCount?: Loose; commentCount?: Loose }
  /** 1 when the customer likes it. */
  isPraise: Loose
  /** 1 when he has collected it. */
  isCollection?: Loose
}

/** The place that a post or a team names; without a name there is none. */
export interface PostPlace {
  poiName?: string
  poiAddress?: string
  poiLongitude?: Loose
  poiLatitude?: Loose
  /** The codes of province, city and district, joined by ",". */
  poiRegionalism?: string
  /** Metres from where the reader stands; 0 when that is not known. */
  poiDistance?: Loose
}

export interface Author {
  id: number
  avatar?: string
  nickName: string
  /** Above 0: a member. */
  levelGrade?: Loose
  provinceName?: string
  cityName?: string
  /** 1: he has no page of his own. */
  isApiUser?: Loose
}

export interface PostComment {
  id: number
  /** Plain text. */
  content: string
  time: string
  userDTO?: Commenter
  /** Whom a reply answers, when that is not the comment's own writer. */
  toUserDTO?: Pick<Commenter, 'nickName' | 'isLandlord'> | null
  isPraise: Loose
  praiseNO: Loose
  /** The first of its replies. */
  plist?: PostComment[] | null
  /** How many replies there are. */
  commentsNo?: Loose
  momentsId?: number
  momentsDto?: { id: number }
}

export interface Commenter extends Author {
  /** 1: the post is his. */
  isLandlord?: Loose
}

export interface Topic {
  id: number
  title: string
  subtitle?: string
  posterUrl?: string
  participantsNO?: Loose
  momentsList?: Pick<Post, 'id' | 'content'>[] | null
}

export interface Poll {
  id: number
  title: string
  /** Closed. */
  isEnd: boolean
  /** 1 when the customer has voted. */
  isVote: Loose
  /** JSON text: a list of `PollOption`. */
  optionJson: string
}

export interface PollOption {
  code: number
  name: string
  count?: Loose
  /** Its share of the votes in percent. */
  proportion?: Loose
  /** 1 on the customer's own choice. */
  isVote?: Loose
}

/** A neighbourhood's group of users. */
export interface Team extends PostPlace {
  id: number
  title: string
  description?: string
  url?: string
  memberNum?: Loose
  momentsNum?: Loose
  /** What happened in it today. */
  dayMomentsNum?: Loose
  /** 1 for a member, and for its captain. */
  isJoin?: Loose
  isCreate?: Loose
  userId?: number
  teamUserDTO?: { id: number; avatar?: string; realName?: string; nickName?: string } | null
  /** 0 with the platform, 1 passed, 2 refused. */
  auditStatus?: Loose
  auditContent?: string
}

export interface TeamMember {
  id: number
  uid: number
  nickName: string
  avatar?: string
  /** 1 when the reader follows him. */
  isFollow?: Loose
}
