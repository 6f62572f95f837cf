/*
 * Builds the banner rows of the mall from short lists. Lists keyed by place, lists gathered from
 * the setups and lists keyed by group id all pass through the same helper, which numbers the rows
 * and completes their picture addresses. The three sources differ in their first id and in whether
 * a row carries a groupId.
 */
import type { Banner } from '@/records/banner'
import type { BannerRow } from '../setup'
import { gathered, setups } from '../setups'
import { OUTSIDE, table } from '../table'

export interface PlacedBanner extends Banner {
  /** The place that shows it. */
  code: string
  /** The banner group that a block of a page template names. */
  groupId?: number
}

/** What each place shows; its pictures come in the shape of the place. */
const places: Record<string, BannerRow[]> = {
  index: [
    ['main/smart-packaging', 3, 'merchant/merchantList/index', '智能包装'],
    ['main/spring-tea', '2', '2001', '明前龙井'],
    ['main/gift-season', 9, '300', '礼品文创'],
    ['main/trace', 3, 'inquiry/index/index', '真伪查询'],
  ],
  product_banner: [
    ['tall/factory-price', 9, '600', '包装印刷'],
    ['tall/new-tins', '2', '2509'],
    ['tall/labels', 2, '2601'],
  ],
  merchantBanner: [
    ['brand-tea', 3, 'merchant/merchantDetail/index?id=12'],
    ['brand-health', 3, 'merchant/merchantDetail/index?id=15'],
    ['brand-packaging', 3, 'merchant/merchantDetail/index?id=13'],
    ['brand-chips', 3, 'merchant/merchantDetail/index?id=14'],
  ],
  znbz_index: [
    ['film/smart-packaging', 3, 'merchant/merchantList/index?packageType=zn'],
    ['film/labels', '2', '2601'],
    ['film/factory-price', 9, '601', '礼盒彩盒'],
  ],
  yskt: [
    ['film/course-season', '24', ''],
    ['film/course-tea', 29, 'tea'],
  ],
  interactive_banner: [
    ['ribbon/community', 3, 'topics/index/index'],
    ['ribbon/gift-season', '9', '300', '礼品文创'],
  ],
  zfbf: [['farm-aid', 9, '402', '粮油干货']],
}

/** Groups that blocks of the mall name by their id. */
const groups: Record<number, BannerRow[]> = {
  51: [
    ['film/spring-tea', '2', '2001', '明前龙井'],
    ['film/gift-season', 9, '300', '礼品文创'],
    ['film/brand-health', 3, 'merchant/merchantDetail/index?id=15'],
  ],
  52: [['strip/tea-party', 9, '100', '茶叶茶具']],
  53: [['pop/new-year', 9, '300', '礼品文创']],
}

/**
 * Ids count up from firstId in list order. Only the number 29 gives a fileUrl, since the
 * comparison is strict: content "tea" becomes /static/video/tea.mp4 under OUTSIDE, while other
 * types leave it undefined.
 */
const place = (rows: BannerRow[], firstId: number, where: Pick<PlacedBanner, 'code' | 'groupId'>) =>
  rows.map(([pic, type, content, title], index) => ({
    ...where,
    id: firstId + index,
    type,
    content,
    title,
    // A video, with its picture in front of it.
    fileUrl: type === 29 ? `${OUTSIDE}/static/video/${content}.mp4` : undefined,
    pic: `${OUTSIDE}/static/banner/${pic}.png`,
  }))

/**
 * Ids must not overlap. Places start at 400 and have ten ids each, so the second banner of
 * product_banner is 400 + 10 + 1 = 411. Groups take ten times their own id, 51 starting at 510,
 * which leaves room for eleven places below them. Rows from the setups start at 2000 with twenty
 * ids for each code. A place inserted in the middle moves the ids of those after it.
 */
export const banners = table<PlacedBanner>('banners', () => [
  ...Object.entries(places).flatMap(([code, rows], index) =>
    place(rows, 400 + index * 10, { code }),
  ),
  ...Object.entries(gathered(setups.map(({ banners }) => banners))).flatMap(([code, rows], index) =>
    place(rows, 2000 + index * 20, { code }),
  ),
  ...Object.entries(groups).flatMap(([id, rows]) =>
    place(rows, Number(id) * 10, { code: '', groupId: Number(id) }),
  ),
])
