import type { Material, MaterialCategory } from '@/records/material'
import { columns } from '../../demo/course/articles'
import { OUTSIDE, table } from '../../table'

export interface FiledMaterial extends Material {
  id: number
  /** The kind of library that it belongs to. */
  rootCode: string
  categoryId: number
}

export interface Shelf extends MaterialCategory {
  rootCode: string
}

export const materialCategories = table<Shelf>('materialCategories', () =>
  ['行业资讯', '养生知识', '品牌故事'].map((name, index) => ({
    id: 2701 + index,
    name,
    rootCode: 'native_content',
  })),
)

/** Pictures that customers put their name on. */
const posters = ['tea-field', 'sunrise', 'lantern'].map((pic, index) => ({
  id: 2780 + index,
  code: `hb${2780 + index}`,
  title: ['春茶上新', '早安签到', '好事发生'][index]!,
  pic: `${OUTSIDE}/static/article/${pic}_${index + 1}.png`,
  browseCount: 120 + index * 37,
  rootCode: 'poster',
  categoryId: 2711,
}))

/** What the tenant's people share: articles and posters. */
export const materials = table<FiledMaterial>('materials', () => [
  ...posters,
  ...columns
    .filter(({ hidden }) => !hidden)
    .flatMap(({ articles }) => articles)
    .map(({ id, title, pic, browse }, index) => ({
      id: 2800 + index,
      code: `sc${id}`,
      title,
      pic: `${OUTSIDE}/static/article/${pic}.png`,
      browseCount: browse,
      rootCode: 'native_content',
      categoryId: 2701 + (index % 3),
    })),
])
