/*
 * Holds the demo's topics, each a titled picture with the ids of its products and the settings for
 * showing them.
 */
import type { Topic } from '@/records/topic'
import { OUTSIDE, table } from '../../table'

export interface KeptTopic extends Topic {
  displayStyle: number | string
  lineNumber: number | string
  productIds: number[]
  backgroundColor?: string
  bannerGroupId?: number
}

/**
 * `displayStyle` and `lineNumber` come as numbers in one row and as text in the other, so readers
 * have to take both.
 */
export const topics = table<KeptTopic>('topics', () => [
  {
    id: 3101,
    title: '送礼不出错',
    pic: `${OUTSIDE}/static/banner/wide/gift-season.png`,
    displayStyle: 1,
    backgroundColor: '#fdf1e3',
    bannerGroupId: 51,
    lineNumber: '3',
    productIds: [2201, 2204, 2208, 2206, 2004, 2307],
  },
  {
    id: 3102,
    title: '助农专场',
    pic: `${OUTSIDE}/static/banner/wide/farm-aid.png`,
    displayStyle: '2',
    lineNumber: 2,
    productIds: [2304, 2305, 2306, 2303],
  },
])
