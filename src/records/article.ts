import type { Loose } from './loose'

export interface Article {
  id: number
  title: string
  brief?: string
  categoryTitle?: string
  /** "2024-01-05 09:30:00" */
  createDate: string
  pic: string
  browse?: Loose
  imgList?: string[]
}

/** One article opened for reading. */
export interface ArticleDetail extends Article {
  time: string
  /** Rich text. */
  text: string
  /** What else was filled in: tags joined by "、", and the picture of a code. */
  fieldValues?: { label?: string; qrcode?: string }
}
