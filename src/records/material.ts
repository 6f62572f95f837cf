import type { BrochureBlock } from './brochure'
import type { Loose } from './loose'

/** An article, poster or film of the tenant's library that staff share with customers. */
export interface Material {
  code: string
  title: string
  pic?: string
  /** Times viewed. */
  browseCount?: Loose
  /** "2024-01-05 09:30:00" */
  createDate?: string
}

export interface MaterialCategory {
  id: Loose
  name: string
}

/** A product that a material leads to. */
export interface LinkedProduct {
  id: Loose
  title?: string
  icon?: string
  pic?: string
  money?: Loose
  /** Pieces sold. */
  sale?: Loose
}

/** What only some kinds of material have. */
export interface MaterialParams {
  imageList?: { url: string }[] | null
  shareText?: string
  product?: LinkedProduct | null
  /** Of a file, JSON text: its `title` and its `size` in bytes. */
  brief?: string
  video?: { playUrl: string; coverURL?: string; duration?: Loose }
  /** 2: the film lies on its side. */
  videoType?: Loose
  /** The blocks of a brochure. */
  jsonContent?: BrochureBlock[] | null
  /** Where an article comes from. */
  source?: string
  /** Where a poster leads. */
  codeParam?: { type: Loose; value: Loose }
}

/** One material opened. */
export interface MaterialDetail extends Material {
  id: number
  /** Its kind: "native_content" an article, "video", "file", "brochure" … */
  rootCode: string
  libraryId?: Loose
  brief?: string
  /** Rich text. */
  text?: string
  cateName?: string
  categoryId?: Loose
  /** "2024-01-05 09:30:00" */
  createDate?: string
  shareCount?: Loose
  thumbsCount?: Loose
  collectCount?: Loose
  isThumbs?: Loose | boolean
  isCollect?: Loose | boolean
  user?: { uid?: Loose; nickName?: string; avatar?: string } | null
  params?: MaterialParams | null
  radarId?: Loose
  /** Stands above the others. */
  isTopping?: Loose | boolean | null
  /** The reader may change and delete it. */
  isEdit?: Loose | boolean | null
}

/** Somebody who has sent a material on. */
export interface Sharer {
  uid: Loose
  avatar?: string
  /** His portrait as one of the staff. */
  adminAvatar?: string
}
