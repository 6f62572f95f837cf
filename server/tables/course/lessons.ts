/*
 * Builds the demo's courses and their catalogues, and keeps how far people have come in them.
 * `lessons` has one row for a course; `entries` flattens the course's catalogue into chapters and
 * single lessons, tied together by `lessonId` and `parentId`. Both read `catalogues` by course id,
 * so the ids made here have to match its keys.
 */
import type { CatalogEntry, Lesson, LessonCategory } from '@/records/lesson'
import { FILM, FILM_OR_SOUND, SOUND, TEXT } from '@/rules/course/lessons'
import { catalogues, type Chapter, type LessonRow } from '../../demo/course/lessons'
import { OUTSIDE, table } from '../../table'

export interface KeptCategory extends LessonCategory {
  isRecommended: boolean
  /** The category that it divides. */
  parentId?: number
}

export const lessonCategories = table<KeptCategory>('lessonCategories', () => [
  { id: 8301, name: '茶艺入门', isRecommended: true },
  { id: 8302, name: '节气养生', isRecommended: true },
  { id: 8303, name: '居家理疗', isRecommended: true },
  { id: 8304, name: '开店经营', isRecommended: true },
  { id: 8305, name: '包装设计', isRecommended: false },
  { id: 8311, name: '冲泡', isRecommended: true, parentId: 8301 },
  { id: 8312, name: '识茶', isRecommended: true, parentId: 8301 },
])

export interface KeptLesson extends Lesson {
  cateId: number
  count: number
  catalogTotal: number
  virtualSales: number
  isRecommended: boolean
  label: string[]
  text: string
}

/** What the demo's films and sounds last, in seconds. */
export const FILM_LENGTH = 6
export const SOUND_LENGTH = 90

/**
 * `more` is laid over the finished row, so it can replace defaults. Its prices and modes come as
 * numbers or as text, such as 0 and '99.00', or 2 and '2'.
 */
type Row = [cateId: number, title: string, brief: string, pic: string, count: number, more: object]

const rows: Row[] = [
  [
    8311,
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
    { money: '99.00', marketMoney: 199, mode: 2 },
  ],
  [
    8303,
    '肩颈自救操',
    '久坐的人每天八分钟',
    'person-in-lotus-position',
    12,
    { money: '39.90', mode: 3 },
  ],
  [
    8304,
    '小店陈列二十讲',
    '不花钱也能让货架多卖三成',
    'convenience-store',
    20,
    { money: '199.00', mode: '2' },
  ],
  [
    8312,
    '认识六大茶类',
    '一次弄清绿白黄青红黑',
    'herb',
    6,
    { money: '29.00', marketMoney: '59.00', mode: 3, isRecommended: false },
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

/**
 * The second item tells them apart: a chapter has its list of lessons there, a lesson its kind.
 */
const isChapter = (row: LessonRow | Chapter): row is Chapter => Array.isArray(row[1])

export const lessons = table<KeptLesson>('lessons', () =>
  rows.map(([cateId, title, brief, pic, count, more], index) => {
    // The position gives the id, 8401 to 8406, which is also the key into `catalogues`. Moving a
    // row would give its course another one's catalogue.
    const id = 8401 + index
    const picture = `${OUTSIDE}/static/article/${pic}.png`
    // `catalogTotal` counts the lessons inside chapters but not the chapters. `more` comes last,
    // or its `isRecommended: false` would be lost.
    return {
      id,
      cateId,
      title,
      brief,
      pic: picture,
      count,
      catalogTotal: catalogues[id]!.flatMap((row) => (isChapter(row) ? row[1] : [row])).length,
      virtualSales: 326 + index * 417,
      label: ['随时回看', count > 10 ? '系统课' : '短课'],
      text: `<p>${brief}。</p><p><img src="${picture}" style="width:100%"></p><p>每节课十分钟以内，手机上就能跟着做；听不清的地方随时回看。</p>`,
      isRecommended: true,
      ...more,
    }
  }),
)

export interface KeptEntry extends Omit<CatalogEntry, 'children' | 'lockStatus'> {
  lessonId: number
  /** The chapter that it stands in. */
  parentId?: number
}

const kinds = { film: FILM, sound: SOUND, both: FILM_OR_SOUND, text: TEXT }
/**
 * Whatever can be both watched and heard counts with the length of its film; text has none.
 */
const lengths = { film: FILM_LENGTH, sound: SOUND_LENGTH, both: FILM_LENGTH, text: 0 }

export const entries = table<KeptEntry>('lessonEntries', () =>
  Object.entries(catalogues).flatMap(([course, list]) => {
    const lessonId = Number(course)
    // Chapters and lessons share this counter: course 8401 starts with 840101. More than 100
    // entries would run into the ids of the next course.
    let last = lessonId * 100
    // `id` has to stay ahead of `vid`, which reads the counter after it has moved on: 840102 goes
    // with v840102.
    const lesson = ([title, kind, isFree]: LessonRow, parentId?: number): KeptEntry => ({
      id: ++last,
      lessonId,
      parentId,
      title,
      type: kinds[kind],
      mode: isFree ? 1 : 0,
      duration: lengths[kind],
      vid: `v${last}`,
      catalogType: 1,
    })
    return list.flatMap((row) => {
      if (!isChapter(row)) return lesson(row)
      // The chapter takes its number before its lessons do, so they can name it as their parent
      // and follow it in the list.
      const chapter: KeptEntry = { id: ++last, lessonId, title: row[0], isChapter: 1 }
      return [chapter, ...row[1].map((each) => lesson(each, chapter.id))]
    })
  }),
)

/** How far somebody has come in a lesson. */
export const lessonProgress = table<{
  uid: number
  lessonId: number
  catalogId: number
  /** 1 seen, 2 heard. */
  type: number
  duration: number
  isComplete: boolean
}>('lessonProgress', () => [], {
  stays: true,
  // Seeing and hearing the same entry are told apart by `type`. The course isn't needed here, as
  // an entry's id belongs to one course.
  onceBy: ({ uid, catalogId, type }) => [uid, catalogId, type],
})
