import type { Loose } from '@/records/loose'

/** The store that a business centre is about. */
export interface Centre {
  id: number
  organizationType?: Loose
  title: string
  logo?: string
  erpCode?: string
  productNum?: Loose
}
