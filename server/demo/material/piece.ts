import type { MaterialParams } from '@/records/material'
import { OUTSIDE } from '../../table'

/** What the demo's library holds besides articles and posters. */
export interface Piece {
  id: number
  rootCode: string
  categoryId: number
  title: string
  brief?: string
  text?: string
  /** Names its cover below the pictures' folder. */
  pic?: string
  params?: MaterialParams
  /** Who wrote it; the tenant when missing. */
  by?: number
}

export const picture = (name: string) => `${OUTSIDE}/static/${name}.png`

/** What many of them speak of. */
export const tea = {
  id: 2001,
  title: '明前特级龙井',
  icon: picture('product/tin_herb_jade_龙井'),
  money: '578.00',
  sale: 2316,
}
