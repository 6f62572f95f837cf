import type { Loose } from './loose'

/** The electronic business card of somebody who sells. */
export interface Card {
  id: Loose
  userId: Loose
  realName?: string
  companyName?: string
  companyLogo?: string
  job?: string
  /** One sentence to his customers. */
  msg?: string
  /** JSON text: the district as { id, name }. */
  areaCode?: string
  address?: string
  avatar?: string
  /** The large photo above everything. */
  imageMap?: string
  phone?: string
  wechat?: string
  email?: string
  /** Picture of the code by which he is added on the messaging platform. */
  qrCode?: string
  /** Rich text. */
  brief?: string
  /** People who have looked at it. */
  person?: Loose
  thumbs?: Loose
  isThumbs?: Loose | boolean
  todayBrowse?: Loose
  browse?: Loose
  share?: Loose
  /** Address of the film about him. */
  videoId?: string
  /** Addresses of his gallery, joined by commas. */
  pictures?: string
}
