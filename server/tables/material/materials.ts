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

/** The tenant's articles, as its people share them. */
export const materials = table<FiledMaterial>('materials', () =>
  columns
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
)
