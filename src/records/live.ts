import type { Loose } from './loose'

/** A broadcast in the messaging platform's live rooms. */
export interface LiveRoom {
  roomid: Loose
  name: string
  anchor_name?: string
  share_img?: string
  cover_img?: string
  /** 101 running, 102 to come, 103 over. */
  live_status: Loose
  /** In seconds. */
  start_time?: Loose
}
