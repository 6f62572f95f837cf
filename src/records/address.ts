import type { Loose } from './loose'

/** A delivery address; missing its `id` until it is saved. */
export interface Address {
  id?: number
  name: string
  phone: string
  /** The area's names, each followed by a blank. */
  address: string
  /** Street, building and door. */
  house: string
  /** The area's names joined by ",". */
  region: string
  isDefault?: Loose
}
