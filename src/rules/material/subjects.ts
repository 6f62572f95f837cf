import type { Loose } from '@/records/loose'

/** What is shared and reported on, by the codes of records of behaviour. */
export const MATERIAL = 8
export const COMMON = 1000

interface Kind {
  type: number
  label: string
  /** Where staff read what it is. */
  path: string
  /** Where it goes on from: a material knows its own page. */
  page?: string
}

export const kinds: Kind[] = [
  { type: MATERIAL, label: '素材', path: '/api/v3/material/library/detail' },
  { type: 3, label: '文章', path: '/api/content/detail', page: '/topic/content/content' },
  {
    type: 2,
    label: '活动',
    path: '/api/match/detail',
    page: '/match/activityDetail/activityDetail',
  },
  { type: 1, label: '产品', path: '/api/product/detail', page: '/product/detail/detail' },
  { type: 9, label: '专题', path: '/api/special/detail', page: '/topic/detail/detail' },
  { type: 15, label: '课程', path: '/api/lesson/detail', page: '/course/detail/index' },
]
export const kindOf = (type: Loose): Kind | undefined =>
  kinds.find((kind) => kind.type === Number(type))

/** What kinds of material are called. */
export const materialLabels: Record<string, string> = {
  native_content: '软文',
  poster: '海报',
  video: '短视频',
  file: '标准文件',
  marketing_script: '营销话术',
  hair_circle: '发圈素材',
  brochure: '宣传彩页',
}

/** How many learn a course, as short as it can be said; from a million on no number is. */
export function learners(count: Loose | null | undefined): string {
  const digits = String(Math.floor(Number(count) || 0))
  const short = { 4: `${digits[0]}k+`, 5: `${digits[0]}w+`, 6: `${digits.slice(0, 2)}w+` }
  const text = digits.length < 4 ? digits : (short[digits.length as 4] ?? '')
  return `${text}人学习`
}

/** A count of seconds: "2分5秒", up to a minute "60秒". */
export function secondsText(count: Loose | null | undefined): string {
  const seconds = Math.floor(Number(count) || 0)
  return seconds > 60 ? `${Math.floor(seconds / 60)}分${seconds % 60}秒` : `${seconds}秒`
}
