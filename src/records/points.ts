import type { Loose } from './loose'

export interface PointsTotal {
  /** What the customer holds, and all that he was ever given. */
  userIntegral?: Loose
  cumulativeIntegral?: Loose
}

/** One change of a customer's points. */
export interface PointsRecord {
  /** What caused it: 1 the daily sign-in, 2 and 21 orders, 4 and 20 coupons … */
  source: Loose
  sourceStr: string
  note?: string
  createDate: string
  integralChange: Loose
  integralAfter: Loose
}

/** How the tenant gives points; a rule is on in state 2. */
export interface PointsRuleRow {
  type: Loose
  state: Loose
  giveMode?: Loose
  firstGiveIntegral?: Loose
  fixedGiveIntegral?: Loose
  superpositionIntegral?: Loose
  maxFrequency?: Loose
  proportionGiftsOrders?: Loose
  /** The member level of a rule of type 127. */
  content?: Loose
}

export interface SignDay {
  isSign?: Loose
  /** It is today. */
  sameDay?: Loose
  integral: Loose
  time: string
}

export interface PointsTask {
  id: number
  title: string
  brief?: string
  /** Taken up, and done with nothing left to claim. */
  isGet?: Loose
  isCompletion?: Loose
  /** 1: what is done for it is counted. */
  bindType?: Loose
  bindId?: Loose
  completionCount?: Loose
  taskCount?: Loose
}
