import type { Loose } from './loose'

/** A contest or event that customers sign up for. */
export interface Contest {
  id: number
  title: string
  pic: string
  brief?: string
  /** "2024-01-05 09:30:00" */
  startTime?: string
  endTime?: string
  /** Missing or 0: free. */
  money?: Loose
  vipMoney?: Loose
  /** 1 sign-up not open yet, 2 open, 3 closed, 4 running, 5 over. */
  state?: Loose
  /** Whether the customer has signed up. */
  isEnlist?: Loose | boolean
  /** Times looked at, after it was shared. */
  browse?: Loose
}

export interface ContestCategory {
  id: number
  title: string
}

/** A contest opened. */
export interface ContestDetail extends Contest {
  /** On the poster in place of the picture. */
  fileUrl?: string
  imageList?: { url: string }[] | null
  /** Rich text. */
  text?: string
  popularity?: Loose
  share?: Loose
  collect?: Loose
  isCollect?: Loose | boolean
  address?: string
  lat?: Loose
  lng?: Loose
  /** How many take part. */
  person?: Loose
  /** JSON text: `columnList` is the form that everybody who takes part fills in. */
  params?: string
  /** Nobody has to approve who signs up. */
  isAutoConfirm?: Loose
  /** The customer's own sign-up. */
  enlistId?: Loose
}

/** What a contest can be booked as. */
export interface ContestPrice {
  id: number
  title: string
  /** How many people it covers. */
  personCount?: Loose
  money?: Loose
  vipMoney?: Loose
  marketMoney?: Loose
}

/** One thing that a contest wants to know of who takes part, and his answer. */
export interface PersonField {
  title: string
  /** "name", "phone", "cardNo" and "sex" have controls of their own. */
  code: string
  required?: Loose | boolean
  value?: Loose | null
}

/** Somebody whom the customer signs up, kept for the next time. */
export interface Participant {
  id: number
  realName?: string
  mobile?: string
  idNumber?: string
  /** JSON text: the list of his fields. */
  params?: string
}

/** A customer's sign-up for a contest. */
export interface SignUp {
  id: number
  matchId: number
  orderId?: Loose
  money?: Loose
  actualMoney?: Loose
  pic: string
  title: string
  address?: string
  /** Of the contest. */
  state?: Loose
  startTime?: string
  endTime?: string
  enlistStartTime?: string
  enlistEndTime?: string
  enlistTime?: string
  enlistState?: Loose
  /** 1 to be paid. */
  payState?: Loose
  refundState?: Loose
  /** 1 it can be cancelled. */
  cancel?: Loose
  /** How many people it covers. */
  personCount?: Loose
  /** Those who were named. */
  enlistExtendDTOS?: { phone?: string; params?: string }[] | null
  /** Why it has failed, or was cancelled. */
  reason?: string
  cancelReason?: string
}

/** What somebody finds of himself at the door. */
export interface CheckIn {
  id: number
  /** 1 he is in already. */
  signIn?: Loose
  params?: string
}
