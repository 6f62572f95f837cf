import type { Lesson, LessonCategory } from '@/records/lesson'
import { OUTSIDE, table } from '../../table'

export const lessonCategories = table<LessonCategory & { isRecommended: boolean }>(
  'lessonCategories',
  () => [
    { id: 8301, name: '茶艺入门', isRecommended: true },
    { id: 8302, name: '节气养生', isRecommended: true },
    { id: 8303, name: '居家理疗', isRecommended: true },
    { id: 8304, name: '开店经营', isRecommended: true },
    { id: 8305, name: '包装设计', isRecommended: false },
  ],
)

export interface KeptLesson extends Lesson {
  cateId: number
  /** Lessons in all, and published so far. */
  count: number
  catalogTotal: number
  isRecommended: boolean
}

type Row = [cateId: number, title: string, brief: string, pic: string, count: number, more: object]

export const lessons = table<KeptLesson>('lessons', () => {
  const rows: Row[] = [
    [
      8301,
      '七天泡好一杯绿茶',
      '水温、投茶、出汤，一天一个小动作',
      'teapot',
      7,
      { money: 0, mode: 1 },
    ],
    [
      8302,
      '跟着节气吃一年',
      '二十四节气，二十四道家常菜',
      'pot-of-food',
      24,
      { money: '99.00', mode: 2 },
    ],
    [
      8303,
      '肩颈自救操',
      '久坐的人每天八分钟',
      'person-in-lotus-position',
      12,
      { money: 39.9, mode: 3 },
    ],
    [
      8304,
      '小店陈列二十讲',
      '不花钱也能让货架多卖三成',
      'convenience-store',
      20,
      { money: '199', mode: '2' },
    ],
    [
      8301,
      '认识六大茶类',
      '一次弄清绿白黄青红黑',
      'herb',
      6,
      { money: '29.00', mode: 3, isRecommended: false },
    ],
    [
      8305,
      '礼盒结构十例',
      '从天地盖到抽屉盒',
      'package',
      10,
      { money: 0, mode: 1, isRecommended: false },
    ],
  ]
  return rows.map(([cateId, title, brief, pic, count, more], index) => ({
    id: 8401 + index,
    cateId,
    title,
    brief,
    pic: `${OUTSIDE}/static/article/${pic}.png`,
    count,
    catalogTotal: Math.ceil(count * 0.8),
    isRecommended: true,
    ...more,
  }))
})
