import type { Loose } from '@/records/loose'
import { cents, yuan } from '@/rules/money'
import type { Call } from '../../platform'
import { table } from '../../table'

/** What promoters have put into their small shops, besides all that the parent store sells. */
export interface ShopGoods {
  shopId: number
  /** Of a product or a bundle; of an activity the offer. */
  productId: number
  /** What lists of a small shop call its kind: 1 products and bundles, 2 to 7 activities. */
  type: number
}

export const shopGoods = table<ShopGoods>('shopGoods', () => [
  { shopId: 16, productId: 2301, type: 1 },
  { shopId: 16, productId: 2007, type: 1 },
])

/** What selling something at this price earns its promoter. */
export const commissionFor = (price: Loose): string => yuan(Math.round(cents(price) / 20))

/** What a promoter reads on a page about the goods of his small shop; nothing for everybody else. */
export function inSmallShop({ rows, visitor }: Call, productId: number, price: Loose, type = 1) {
  const shop = visitor?.listShopBase?.[0]
  if (!shop) return {}
  const isIn = rows(shopGoods).some(
    (row) => row.shopId === shop.id && row.productId === productId && row.type === type,
  )
  return { isJoinShop: isIn ? 1 : 0, serviceShopRate: yuan(Math.round(cents(price) * 0.03)) }
}
