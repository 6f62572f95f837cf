import type { User } from '@/records/user'
import { table } from '../../table'

/** A film that somebody uploads; the film itself is a file under its id. */
export interface Film {
  id: string
  uid: User['id']
  type: string
  /** Allows its parts to come, until then. */
  uploadAuth: string
  until: number
  /** The length of each part that has come, by its place. */
  parts: Record<string, number>
  isWhole?: boolean
  /** The upload that is its cover. */
  cover?: string
}

export const films = table<Film>('films', () => [], { stays: true })
