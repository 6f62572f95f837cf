import type { MaterialCategory, MaterialDetail } from '@/records/material'
import { columns } from '../../demo/course/articles'
import { linkedTea, pieces, shelves } from '../../demo/material/materials'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { OUTSIDE, table } from '../../table'

type Counted =
  | 'browseCount'
  | 'shareCount'
  | 'thumbsCount'
  | 'collectCount'
  | 'isThumbs'
  | 'isCollect'
  | 'cateName'
  | 'user'

/** As it is kept; what became of it is counted from the records of its visitors. */
export interface FiledMaterial extends Omit<MaterialDetail, Counted> {
  categoryId: number
  /** Who wrote it; the tenant when missing. */
  uid?: number
}

export interface Shelf extends MaterialCategory {
  rootCode: string
}

export const materialCategories = table<Shelf>('materialCategories', () => [
  ...['行业资讯', '养生知识', '品牌故事'].map((name, index) => ({
    id: 2701 + index,
    name,
    rootCode: 'native_content',
  })),
  ...shelves.map(([id, rootCode, name]) => ({ id, rootCode, name })),
])

/** Pictures that customers put their name on. */
const posters = ['tea-field', 'sunrise', 'lantern'].map((pic, index) => ({
  id: 2780 + index,
  code: `hb${2780 + index}`,
  title: ['春茶上新', '早安签到', '好事发生'][index]!,
  pic: `${OUTSIDE}/static/article/${pic}_${index + 1}.png`,
  rootCode: 'poster',
  categoryId: 2711,
}))

const demo = ({ daysAgo }: Platform): FiledMaterial[] => [
  ...posters.map((poster) => ({ ...poster, createDate: daysAgo(32) })),
  ...columns
    .filter(({ hidden }) => !hidden)
    .flatMap(({ articles }) => articles)
    .map(({ id, title, brief, pic, age, paragraphs }, index) => ({
      id: 2800 + index,
      code: `sc${id}`,
      title,
      brief,
      text: paragraphs.map((paragraph) => `<p>${paragraph}</p>`).join(''),
      pic: `${OUTSIDE}/static/article/${pic}.png`,
      rootCode: 'native_content',
      categoryId: 2701 + (index % 3),
      createDate: daysAgo(age + 30),
      params: index % 2 ? undefined : { product: linkedTea },
    })),
  ...pieces.map(({ by, pic, ...piece }, index) => ({
    ...piece,
    code: `sc${piece.id}`,
    pic: pic && `${OUTSIDE}/static/${pic}.png`,
    uid: by,
    createDate: daysAgo(31 + index / 3),
  })),
]

/** What the tenant's people share. */
export const materials = table<FiledMaterial>('materials', (platform) =>
  demo(platform).map((material) => ({ ...material, libraryId: material.id })),
)

export const authorOf = ({ rows }: Pick<Platform, 'rows'>, { uid }: FiledMaterial) => {
  const author = rows(people).find(({ id }) => id === uid)
  return author && { uid: author.id, nickName: author.nickName, avatar: author.avatar }
}
