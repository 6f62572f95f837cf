import type { Loose } from './loose'

/** What a member of the community has written, with what hangs on it. */
export interface Post {
  id: number
  /** When it was written, as it is shown. */
  time: string
  /** Rich text. */
  content: string
  /** Picture addresses joined by ",", or the address of one video. */
  url?: string
  /** Set when the entry stands for another post. */
  source?: Loose | null
  userDTO: Author
  qyDialogu?: { id: number; title: string } | null
  qyPoll?: Poll | null
  products?: { id: number; pic: string; title: string; salePrice: Loose }[]
  count: { browseCount: Loose; fabulousCount: Loose; commentCount: Loose }
  /** 1 when the customer likes it. */
  isPraise: Loose
}

export interface Author {
  id: number
  avatar?: string
  nickName: string
  /** Above 0: a member. */
  levelGrade?: Loose
  provinceName?: string
  cityName?: string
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
