import type { MaterialParams } from '@/records/material'
import { cents, yuan } from '@/rules/money'
import { OUTSIDE } from '../../table'
import { tea as shelves } from '../product/tea'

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

/** One of the shop's teas, under the names that brochures have for it. */
export function teaOf(id: number) {
  const { title, brief, pic, price, sold } = shelves
    .flatMap(({ goods }) => goods)
    .find((goods) => goods.id === id)!
  const [minSalePrice, originalPrice] = price.map((amount) => yuan(cents(amount)))
  return { id, title, brief, pic: picture(`product/${pic}`), minSalePrice, originalPrice, sold }
}

const longjing = teaOf(2001)
/** What many of them speak of. */
export const tea = {
  id: longjing.id,
  title: longjing.title,
  icon: longjing.pic,
  money: longjing.minSalePrice,
  sale: longjing.sold,
}
