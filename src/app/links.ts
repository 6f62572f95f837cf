/*
 * Turns a banner's link record into a page to open. The record's type picks a route builder from
 * one of two tables, the second being tried only when the trimmed content is not empty. The
 * builder gets the content whole and split, and its route goes to openPage, while type 28 hands
 * its content to navigateToMiniProgram.
 */
import { isWebAddress } from '@/kit/webAddress'
import type { Link } from '@/records/link'
import { activities, type ActivityKind } from '@/rules/activity/activities'
import { readJson } from '@/rules/loose'
import { public as settings } from '@/utils/request/environment'
import { navigateToMiniProgram, openPage } from './navigation'

type Route = string | [route: string, query: Record<string, string>]

interface Target {
  content: string
  /** The pieces of "activity_product". */
  acid: string
  id: string
  title: string
}

const detailOf = (kind: ActivityKind) => (to: Target) =>
  `${kind.detail}?acid=${to.acid}&id=${to.id}`

/** Link types that open a page whatever their content is. */
const always: Record<number, (to: Target) => Route> = {
  4: detailOf(activities.community),
  5: () => 'product/couponList/index',
  6: () => 'service/live/live?isSwitchTab=1',
  // The plugin-private prefix makes openPage hand this route to openProgram instead of the app's
  // own navigation.
  10: ({ content }) =>
    `plugin-private://${settings.livePlugin}/pages/live-player-plugin?room_id=${content}`,
  24: () => 'course/list/index',
  ...Object.fromEntries(
    Object.values(activities).map(({ pluginType, zone }) => [pluginType, () => zone]),
  ),
}

/** Link types that lead nowhere without a content. */
const withContent: Record<number, (to: Target) => Route | undefined> = {
  2: ({ content }) => `product/detail/detail?id=${content}`,
  3: ({ content }) => {
    if (isWebAddress(content)) return ['webviews/webs/webs', { webUrl: content }]
    // Anything else with a scheme leads nowhere; the rest counts as a page route, with or without
    // its leading slash.
    return content.includes('://') ? undefined : content
  },
  9: ({ content, title }) => [
    'product/list/list',
    { id: content, ...(title && { title }) } as Record<string, string>,
  ],
  15: detailOf(activities.newcomers),
  16: detailOf(activities.seckill),
  17: detailOf(activities.bargain),
  18: detailOf(activities.group),
  19: ({ content }) => `activity/content/content?id=${content}&type=1`,
  21: ({ content }) => `topic/detail/detail?id=${content}`,
  23: ({ content }) => {
    // The content is JSON here: {"productId":"7"} gives id=7 with an empty groupId, and without a
    // productId there is no route.
    const { productId, groupId } = readJson<{ productId?: string; groupId?: string }>(content, {})
    return productId ? `product/detail/detail?id=${productId}&groupId=${groupId ?? ''}` : undefined
  },
  25: ({ content }) => `course/detail/index?id=${content}`,
  26: () => 'match/activity/activity',
  27: ({ content }) => `match/activityDetail/activityDetail?id=${content}`,
}

/** Opens what a banner or tile stands for. False when its record leads nowhere. */
export function clickBanner(link: Link | undefined): false | undefined {
  const type = Number(link?.type)
  const content = String(link?.content ?? '').trim()
  // "12_34" gives acid "12" and id "34"; without an underscore id stays empty.
  const [acid = '', id = ''] = content.split('_')
  const target: Target = { content, acid, id, title: link?.title ?? '' }
  const route = always[type]?.(target) ?? (content ? withContent[type]?.(target) : undefined)
  // A string keeps its query inside the route, a pair brings it separately, and no route leaves
  // page empty.
  const [page = '', query] = typeof route === 'string' ? [route] : (route ?? [])
  if (type === 28 && content) navigateToMiniProgram(content)
  console.debug('url==', page.split('?')[0])
  if (!page) return false
  openPage(page, query)
  return undefined
}
