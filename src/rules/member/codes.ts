/*
 * Pairs numeric codes with Chinese labels in four tables and looks up the label for a user's
 * origin or source. Both lookups go through one helper that scans a table from the top.
 */
import type { Loose } from '@/records/loose'
import { same } from '../loose'

/** What the codes in records of visitors' behaviour mean. */
export interface CodeRow {
  label: string
  value: number
}

/**
 * Values are written out because the codes have gaps: 8 has no row here. `stayText` tells a
 * duration for code 4 only.
 */
export const behaviorType: CodeRow[] = [
  { label: '关注', value: 1 },
  { label: '收藏', value: 2 },
  { label: '点赞', value: 3 },
  { label: '浏览', value: 4 },
  { label: '分享', value: 5 },
  { label: '评论', value: 6 },
  { label: '加购', value: 7 },
  { label: '支付', value: 9 },
]

/** What a behaviour was about. */
export const bindType: CodeRow[] = [
  { label: '产品', value: 1 },
  { label: '活动', value: 2 },
  { label: '文章', value: 3 },
  { label: '名片', value: 7 },
  { label: '素材', value: 8 },
  { label: '专题', value: 9 },
]

/** Where a user first came in. */
export const userFrom: CodeRow[] = [
  { label: '小程序', value: 1 },
  { label: '微信好友', value: 2 },
  { label: '微信群', value: 3 },
  { label: '企微好友', value: 4 },
  { label: '公众号', value: 7 },
  { label: 'APP', value: 9 },
]

/** What brought the user. */
export const userSource: CodeRow[] = [
  '小程序搜索',
  '活动报名',
  '名片分享',
  '商品分享',
  '店铺分享',
  '文章分享',
  '小程序分享',
  '素材分享',
  '公众号分享',
  '公众号搜索',
  '企微活码',
  '微信活码',
  '线下客户',
  '5G消息',
  '合伙人招募',
  '云市场',
  'h5商城',
].map((label, index) => ({ label, value: index + 1 }))

/**
 * The first matching row wins; a code without a row gives an empty string, never undefined.
 */
const labelOf = (rows: CodeRow[], code: Loose) =>
  rows.find(({ value }) => same(value, code))?.label ?? ''

export const getUserFrom = (code: Loose): string => labelOf(userFrom, code)
/**
 * These codes come from list position plus one, so 3 gives "名片分享"; a label inserted midway would
 * shift every later code.
 */
export const getUserSource = (code: Loose): string => labelOf(userSource, code)
