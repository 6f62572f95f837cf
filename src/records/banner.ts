import type { Link } from './link'

export interface Banner extends Link {
  id: number
  pic: string
  /** A video shown in place of the picture. */
  fileUrl?: string
}
