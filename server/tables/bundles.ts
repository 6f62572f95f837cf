/*
 * Keeps sets of products sold at one price and completes them for lists. A row holds only product
 * ids and its own price; the struck-through price and the stock are worked out from the current
 * products on each call.
 */
import type { Bundle } from '@/records/product'
import type { Call } from '../platform'
import { OUTSIDE, table } from '../table'
import { offered, pieces, products } from './products'

/** Products that are sold together for less than one by one. */
export interface KeptBundle {
  id: number
  title: string
  pic: string
  productIds: number[]
  minSalePrice: number | string
  sellQuantity: number
}

const bundle = (
  id: number,
  title: string,
  pic: string,
  productIds: number[],
  minSalePrice: number | string,
  sellQuantity: number,
): KeptBundle => ({
  id,
  title,
  pic: `${OUTSIDE}/static/product/${pic}.png`,
  productIds,
  minSalePrice,
  sellQuantity,
})

export const bundles = table<KeptBundle>('bundles', () => [
  bundle(3001, '春日茶席：龙井配青瓷壶', 'tin_herb_jade_春茶', [2001, 2010], '328.00', 186),
  bundle(3002, '下午茶搭子：冷泡乌龙与曲奇', 'teacup-without-handle', [2009, 2301], 68, 942),
  bundle(3003, '加班关怀包：颈椎枕加花草茶', 'pouch_herb_rose_关怀', [2105, 2007], '179.00', 427),
  bundle(3004, '开业伴手礼：手提袋配香皂', 'bag_ribbon_rose_喜', [2504, 2402], 45.5, 301),
])

/** The record that lists show: what its products cost one by one stands struck through. */
export function bundled({ productIds, ...row }: KeptBundle, { rows }: Call): Partial<Bundle> {
  // An id without a product is left out silently, and an id listed twice counts once.
  const parts = rows(products).filter(({ id }) => productIds.includes(id))
  // Prices may be strings, so Number keeps the sum from joining texts. The scarcest part limits
  // the bundle: stocks of 5 and 3 give 3.
  return {
    ...row,
    marketPrice: parts.reduce((sum, part) => sum + Number(offered(part).salePrice), 0).toFixed(2),
    stock: Math.min(...parts.map(pieces)),
  }
}
