import type { Loose } from '@/records/loose'

/** Which figures a report shows: for these kinds of material, and for these other things. */
interface Shown {
  kinds: string[]
  types: number[]
}
interface Figure extends Shown {
  name: string
  field: string
  /** Its line in the chart, where that differs. */
  line: { name?: string; field: string } & Partial<Shown>
}

const LIKED = ['native_content', 'video']

export const behaviourFigures: Figure[] = [
  {
    name: '点赞',
    field: 'thumbs',
    kinds: LIKED,
    types: [2, 15, 3, 9, 7],
    line: { field: 'thumbsChart', types: [2, 15, 3, 7] },
  },
  {
    name: '用户分享',
    field: 'share',
    kinds: [...LIKED, 'brochure', 'file', 'enlist'],
    types: [2, 15, 1, 3, 9, 7],
    line: { name: '分享', field: 'shareChart', kinds: LIKED },
  },
  {
    name: '点击名片',
    field: 'card',
    kinds: ['native_content', 'file'],
    types: [3],
    line: { field: 'cardChart' },
  },
  {
    name: '点击商品',
    field: 'product',
    kinds: [...LIKED, 'brochure'],
    types: [3, 9],
    line: { field: 'prodChart', kinds: LIKED },
  },
  {
    name: '联系客服',
    field: 'service',
    kinds: ['poster', 'brochure'],
    types: [2, 15, 1, 3, 9],
    line: { field: 'serviceChart', types: [2, 15, 1, 3] },
  },
]

export const businessFigures: Figure[] = [
  {
    name: '购买商品',
    field: 'buyProduct',
    kinds: ['native_content', 'poster'],
    types: [1, 3, 9],
    line: { field: 'buyProduct' },
  },
  {
    name: '填写表单',
    field: 'submitForm',
    kinds: ['brochure', 'poster'],
    types: [],
    line: { field: 'submitForm' },
  },
  {
    name: '报名活动',
    field: 'submitEnlist',
    kinds: ['poster'],
    types: [2],
    line: { field: 'submitEnlist' },
  },
]

export const behaviourSection: Shown = {
  kinds: ['native_content', 'video', 'file', 'poster', 'brochure'],
  types: [1, 2, 15, 3, 9, 7],
}
export const businessSection: Shown = {
  kinds: ['native_content', 'poster', 'brochure'],
  types: [2, 1, 3, 9],
}

export const isShown = ({ kinds, types }: Shown, type: number, rootCode = ''): boolean =>
  kinds.includes(rootCode) || types.includes(type)

/** The lines of a chart for one thing, in their order. */
export const linesOf = (figures: Figure[], type: number, rootCode?: string) =>
  figures
    .filter(({ line, ...figure }) => isShown({ ...figure, ...line }, type, rootCode))
    .map(({ name, line }) => ({ name: line.name ?? name, field: line.field }))

type Counts = Record<string, Loose | null | undefined>

/** Of a hundred views, how many led to something; nothing while a count is unknown. */
export function interactionIndex(behaviour: Counts | undefined, views: Loose | undefined): string {
  const sum = ['thumbs', 'card', 'product', 'service', 'share'].reduce(
    (total, field) => total + Number(behaviour?.[field] ?? NaN),
    0,
  )
  return Number(views) && sum ? ((sum / Number(views)) * 100).toFixed(2) : '0'
}

/** A day as "3-5" would be read; a month stays as it is. */
export const placeText = (time: string | null | undefined): string =>
  (time ?? '').length > 7 ? time!.slice(5, 10) : (time ?? '')
