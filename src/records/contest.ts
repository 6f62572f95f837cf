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
}
