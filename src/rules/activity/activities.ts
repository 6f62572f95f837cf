import type { Activity } from '@/records/activity'
import type { Loose } from '@/records/loose'
import type { Purchase } from '@/records/purchase'
import { CITY, waysOf } from '../delivery'
import { isOn, same } from '../loose'
import { orderTypes } from '../orderTypes'

/**
 * The five marketing activities. Every corner of the platform numbers them in a way of its own;
 * whoever needs one of the numbers takes it from here.
 */
export interface ActivityKind {
  /** The block of a mall page that shows them. */
  module: string
  /** The type that its records carry. */
  type: number
  /** What "/api/shopProduct/list" calls it, the list of a small shop. */
  shopProductType: number
  /** What marketing plugins and link records call it. */
  pluginType: number
  countdownCode: number
  reminderCode: number
  /** The kind of order that buying in it makes. */
  orderType: number
  /** What records of views and shares call it. */
  recordType: number
  /** Lists the activities of an ordinary store. */
  path: '/api/activity/list' | '/api/activity/listNew'
  /** Stands before its price. */
  name: string
  /** Names the picture that marks its goods. */
  badge: string
  /** The button of a running one. */
  action: string
  /** Page of one activity product; its query names `acid`, the activity, and `id`, the product. */
  detail: string
  /** Page that lists them all. */
  zone: string
}

export const activities = {
  community: {
    module: 'group',
    type: 1,
    shopProductType: 2,
    pluginType: 7,
    countdownCode: 1,
    reminderCode: 1,
    orderType: orderTypes.community,
    recordType: 5,
    path: '/api/activity/list',
    name: '团购',
    badge: 'tuangou',
    action: '立即开团',
    detail: '/product/groupDetail/groupDetail',
    zone: '/product/groupList/groupList',
  },
  seckill: {
    module: 'seckill',
    type: 2,
    shopProductType: 3,
    pluginType: 12,
    countdownCode: 5,
    reminderCode: 3,
    orderType: orderTypes.seckill,
    recordType: 6,
    path: '/api/activity/list',
    name: '秒杀',
    badge: 'seckill',
    action: '立即抢购',
    detail: '/activity/seckillDetails/seckillDetails',
    zone: '/activity/seckill/seckill',
  },
  group: {
    module: 'joingroup',
    type: 3,
    shopProductType: 4,
    pluginType: 11,
    countdownCode: 2,
    reminderCode: 2,
    orderType: orderTypes.group,
    recordType: 7,
    path: '/api/activity/listNew',
    name: '拼团',
    badge: 'pingtuan',
    action: '立即开团',
    detail: '/activity/group/detail/detail',
    zone: '/activity/group/index/index',
  },
  newcomers: {
    module: 'New_customers',
    type: 4,
    shopProductType: 6,
    pluginType: 14,
    countdownCode: 4,
    reminderCode: 5,
    orderType: orderTypes.newcomers,
    recordType: 8,
    path: '/api/activity/list',
    name: '新客',
    badge: 'newbornZone',
    action: '立即抢购',
    detail: '/activity/newbornDetails/newbornDetails',
    zone: '/activity/newbornZone/newbornZone',
  },
  bargain: {
    module: 'bargain',
    type: 5,
    shopProductType: 7,
    pluginType: 13,
    countdownCode: 3,
    reminderCode: 4,
    orderType: orderTypes.bargain,
    recordType: 9,
    path: '/api/activity/listNew',
    name: '砍价',
    badge: 'kanjia',
    action: '立即砍价',
    detail: '/activity/bargain/detail/detail',
    zone: '/activity/bargain/index/index',
  },
} satisfies Record<string, ActivityKind>

/** The kind that one of its numbers stands for: `activityBy('pluginType', 12)`. */
export const activityBy = (
  numbering:
    'module' | 'type' | 'shopProductType' | 'pluginType' | 'countdownCode' | 'reminderCode',
  code: Loose | undefined,
): ActivityKind | undefined =>
  Object.values<ActivityKind>(activities).find((kind) => same(kind[numbering], code))

/** The picture that marks a purchase: its activity's, else that of a delivery within the city. */
export function purchaseBadge(
  row: Pick<Purchase, 'activityType' | 'deliverWay' | 'isOtc'>,
): string | undefined {
  if (Number(row.activityType)) return activityBy('type', row.activityType)?.badge
  return waysOf(row).includes(CITY) ? 'jishida' : undefined
}

export type Phase = 'coming' | 'running' | 'over'

/** How far an activity is; its countdown keeps the record up to date. */
export function phaseOf({ start, end }: Pick<Activity, 'start' | 'end'>): Phase {
  if (isOn(end)) return 'over'
  return isOn(start) ? 'running' : 'coming'
}

type Sold = Pick<Activity, 'quantity' | 'payQuantity'>

/** How many pieces are still to be had at the activity's price. */
export const piecesLeft = ({ quantity, payQuantity }: Sold): number =>
  Math.max(0, (Number(quantity) || 0) - (Number(payQuantity) || 0))

/** A percentage that a bar can show. */
export const barOf = (percent: Loose | undefined): string =>
  `${Math.min(100, Math.max(0, Number(percent) || 0))}%`
