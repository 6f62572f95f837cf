/*
 * Seeds four demo broadcasts with start times reckoned from the current clock, so that their
 * statuses fit whenever the table is filled.
 */
import { OUTSIDE, table } from '../../table'

/** Broadcasts of the tenant: 101 running, 102 to come, 103 over. */
export const liveRooms = table(
  'liveRooms',
  ({ now }) => {
    const HOUR = 3600
    // `hours` counts from now: -1 began an hour ago, 29 begins in 29 hours. It ends up in whole
    // seconds, not milliseconds.
    const rooms: [name: string, anchor: string, pic: string, status: number, hours: number][] = [
      ['明前龙井开采现场', '林茶农', 'tea-field_1', 101, -1],
      ['节气养生小课堂', '半夏老师', 'lotus_2', 102, 5],
      ['礼盒怎么选不踩雷', '云朵', 'lantern_3', 102, 29],
      ['春日包装设计分享', '陈设计', 'delivery_1', 103, -50],
    ]
    return rooms.map(([name, anchor_name, pic, live_status, hours], index) => ({
      roomid: 3501 + index,
      name,
      anchor_name,
      share_img: `${OUTSIDE}/static/article/${pic}.png`,
      cover_img: `${OUTSIDE}/static/article/${pic}.png`,
      live_status,
      start_time: Math.floor(now() / 1000) + hours * HOUR,
    }))
  },
  { daily: true },
)
