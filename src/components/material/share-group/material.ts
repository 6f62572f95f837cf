import type { Loose } from '@/records/loose'
import { removeHtml } from '@/utils/util'

/** A material of the library, or a product, activity or course, that somebody shares. */
export interface SharedMaterial {
  /** The material's code, or the id of the product, activity or course. */
  code: Loose
  /** Its kind. */
  rootCode: string
  title?: string
  brief?: string
  /** Rich text. */
  text?: string
  /** The cover. */
  pic?: string
  params?: { imageList?: { url: string }[] | null; shareText?: string } | null
  /** Follows where the share goes. */
  radarId?: Loose
  /** Of the library's item, which counts its shares. */
  id?: Loose
}

interface Kind {
  /** The code of what is shared in records of behaviour; 8 is a material. */
  type?: number
  name?: string
  route: string
  /** Its page wants an id. */
  hasId?: true
}

const kinds: Record<string, Kind> = {
  native_content: { name: '素材', route: 'martial/content/index' },
  grass: { route: 'martial/content/index' },
  video: { name: '视频', route: 'martial/video/index' },
  file: { name: '文件', route: 'martial/file/index' },
  brochure: { name: '宣传彩页', route: 'martial/leaflet/index' },
  course: { type: 15, route: 'course/detail/index', hasId: true },
  activity: { type: 2, route: 'match/activityDetail/activityDetail', hasId: true },
  product: { type: 1, route: 'product/detail/detail', hasId: true },
}

export function sharing(material: SharedMaterial) {
  const { type = 8, name = '', route, hasId } = kinds[material.rootCode] ?? { route: undefined }
  const { title, params } = material
  const brief = removeHtml(material.brief)
  const text = removeHtml(material.text)
  return {
    type,
    typeName: name,
    title:
      (material.rootCode === 'brochure' && title && params?.shareText) || title || brief || text,
    summary: brief || text || title || '',
    cover: material.pic || params?.imageList?.[0]?.url || `${location.origin}/icon-512.png`,
    /** The page of the mini-program that a printed code opens. */
    codePage: route ?? 'pages/tabBar/index',
    /** The page of the web shop that a link opens. */
    linkPath: `/${route ?? 'pages/tabBar'}`,
    id: hasId ? { id: material.code } : {},
  }
}
