/*
 * Builds the categories and the materials that people share, from posters, articles and ready-made
 * pieces. The three sources are brought to one shape and joined in one table, where each row also
 * gets its own id as libraryId. Dates are counted back from the platform's present day. Who wrote
 * a piece is kept only as an id, which authorOf looks up among people.
 */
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
  | 'isEdit'

/** As it is kept; what became of it is counted from the records of its visitors. */
export interface FiledMaterial extends Omit<MaterialDetail, Counted> {
  /**
   * The id of a category, such as 2701 to 2703 for articles.
   */
  categoryId: number
  /** Who wrote it; the tenant when missing. */
  uid?: number
}

export interface Shelf extends MaterialCategory {
  rootCode: string
}

/**
 * The three names get 2701 to 2703, and demo deals the articles out among them by index % 3: the
 * fifth, at index 4, goes to 2702. A fourth name here would get no article unless that 3 changes
 * too.
 */
export const materialCategories = table<Shelf>('materialCategories', () => [
  ...['行业资讯', '养生知识', '品牌故事'].map((name, index) => ({
    id: 2701 + index,
    name,
    rootCode: 'native_content',
  })),
  ...shelves.map(([id, rootCode, name]) => ({ id, rootCode, name })),
])

/** Pictures that people put their name on, and where each leads at first. */
const posters = (
  [
    ['春茶上新', 'tea-field', { type: 2, value: 2001 }],
    ['早安签到', 'sunrise', undefined],
    ['好事发生', 'red-paper-lantern', { type: 5, value: '' }],
    ['周末茶会，等你来坐', 'teapot', { type: 1, value: 8101 }],
    ['礼盒定制季', 'wrapped-gift', { type: 3, value: 'sc2841' }],
    ['关注我们，先人一步', 'herb', { type: 4, value: `${OUTSIDE}/outside/h5/follow` }],
    ['你好，我是你的茶顾问', 'handshake', { type: 6, value: '' }],
  ] as const
).map(([title, pic, codeParam], index) => ({
  id: 2780 + index,
  code: `hb${2780 + index}`,
  title,
  pic: `${OUTSIDE}/static/poster/${pic}_${title}.png`,
  rootCode: 'poster',
  categoryId: 2711,
  params: codeParam && { codeParam, shareText: title },
}))

/**
 * An article's id comes from its place among those shown, so hiding a column moves the ids of
 * later ones, while their codes follow the article's own id. Posters count from 2780 and articles
 * from 2800, which leaves room for twenty posters.
 */
const demo = ({ daysAgo }: Platform): FiledMaterial[] => [
  ...posters.map((poster, index) => ({ ...poster, createDate: daysAgo(32 + index) })),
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
export const materials = table<FiledMaterial>(
  'materials',
  (platform) => demo(platform).map((material) => ({ ...material, libraryId: material.id })),
  { stays: true },
)

/**
 * Gives undefined when the material has no uid or nobody has that id.
 */
export const authorOf = ({ rows }: Pick<Platform, 'rows'>, { uid }: FiledMaterial) => {
  const author = rows(people).find(({ id }) => id === uid)
  // Passes on three fields, not the whole row of the person.
  return author && { uid: author.id, nickName: author.nickName, avatar: author.avatar }
}
