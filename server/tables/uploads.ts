import { table } from '../table'

export interface Upload {
  id: number
  type: string
  /** The file itself, as base64. */
  content: string
}

export const uploads = table<Upload>('uploads')
