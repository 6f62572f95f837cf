import type { Loose } from './loose'

/** An article, poster or film of the tenant's library that staff share with customers. */
export interface Material {
  code: string
  title: string
  pic?: string
  /** Times viewed. */
  browseCount?: Loose
}

export interface MaterialCategory {
  id: Loose
  name: string
}
