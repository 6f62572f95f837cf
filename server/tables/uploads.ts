import type { Loose } from '@/records/loose'
import { table } from '../table'

export interface Upload {
  /** Nobody can guess it, since whoever knows it gets the file. */
  id: Loose
  type: string
  /** The file itself, as base64. */
  content: string
}

export const uploads = table<Upload>('uploads')
