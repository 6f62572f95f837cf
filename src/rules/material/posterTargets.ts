import type { Loose } from '@/records/loose'
import type { MaterialParams } from '@/records/material'
import { same } from '../loose'

/** Where the code on a poster can lead. */
export const HOME = -1
export const ACTIVITY = 0
export const PRODUCT = 1
export const BROCHURE = 2
export const WEB_PAGE = 3
export const CARD = 5

export interface PosterTarget {
  id?: Loose
  url?: string
  title?: string
  pic?: string
  brief?: string
}

interface PosterLanding {
  value: number
  label: string
  /** What the tenant's office calls it. */
  from: number
  page: string
  /** What the page calls the id of its subject. */
  key?: string
  /** What is wanted before it can be saved. */
  wanted?: string
}

export const posterLandings: PosterLanding[] = [
  { value: HOME, label: '店铺首页', from: 5, page: 'pages/index/index' },
  {
    value: ACTIVITY,
    label: '活动报名',
    from: 1,
    page: 'match/activityDetail/activityDetail',
    wanted: '请选择活动',
  },
  {
    value: PRODUCT,
    label: '店铺产品',
    from: 2,
    page: 'product/detail/detail',
    wanted: '请选择产品',
  },
  {
    value: BROCHURE,
    label: '营销单页',
    from: 3,
    page: 'martial/leaflet/index',
    key: 'ccode',
    wanted: '请选择营销单页',
  },
  { value: WEB_PAGE, label: '自定义链接', from: 4, page: 'martial/web/index' },
  { value: CARD, label: '名片', from: 6, page: 'card/index/index', key: 'cardId' },
]

export const landingOf = (type: number): PosterLanding =>
  posterLandings.find(({ value }) => value === type) ?? posterLandings[0]!

/** Where the tenant's office lets a poster lead; a card is that of whoever sends it. */
export function firstTarget(params: MaterialParams | null | undefined) {
  const { type, value } = params?.codeParam ?? {}
  const { value: linkType } =
    posterLandings.find(({ from }) => type != null && same(from, type)) ?? posterLandings[0]!
  const linkObj: PosterTarget =
    linkType === WEB_PAGE
      ? { url: String(value ?? '') }
      : linkType === HOME || linkType === CARD
        ? {}
        : { id: value }
  return { linkType, linkObj }
}

interface Sender {
  appId: string
  userId?: Loose
  parentCode: string
  materialCode: string
}

/** What the code on a poster says. */
export function posterScene(linkType: number, { id, url }: PosterTarget, sender: Sender) {
  const { appId, userId, parentCode, materialCode } = sender
  return linkType === WEB_PAGE
    ? { appId, url, userId, parentCode }
    : { appId, [landingOf(linkType).key ?? 'id']: id, userId, parentCode, materialCode }
}
