import type { Loose } from '@/records/loose'
import type { BundleItem, PriceTier } from '@/records/product'
import { isGoods, MAIL, PICKUP, waysOf } from '../delivery'
import { same } from '../loose'
import { cents, yuan } from '../money'
import { buyerProblem, type Buyer } from './checkout'

/** How the parts of a bundle reach their buyer. */
export const bundleWays = {
  mail: '邮寄到家',
  pickup: '门店自提',
  service: '线下服务',
  online: '在线激活',
}
export type BundleWay = keyof typeof bundleWays

/** Goods that can be mailed are mailed; for the others the buyer comes to a store. */
export function wayOfPart({ product }: Pick<BundleItem, 'product'>): BundleWay | undefined {
  if (isGoods(product)) return waysOf(product).includes(MAIL) ? 'mail' : 'pickup'
  if (same(product.productForm, 2)) return 'service'
  return same(product.productForm, 3) ? 'online' : undefined
}

/** One of a bundle's own prices, or none: the price that was chosen last may be another bundle's. */
export const tierOf = (prices: PriceTier[], chosen: { id?: Loose } | '' | undefined) =>
  prices.find(({ id }) => chosen && same(id, chosen.id))

/** What so many pieces cost, as short as it can be written. */
export const lineTotal = ({ price, quantity }: Pick<BundleItem, 'price' | 'quantity'>): string =>
  String(Number(yuan(cents(Number(price) * quantity))))

interface BundleOrder extends Pick<Buyer, 'merchantId' | 'userName' | 'phone' | 'addressId'> {
  /** For each part that its buyer fetches, the store where he does. */
  pickupStores: (Loose | undefined)[]
  hasMail: boolean
}

/** The first thing that an order of a bundle lacks. */
export function bundleProblem(order: BundleOrder): string | undefined {
  const { pickupStores, hasMail, merchantId, ...rest } = order
  const buyer = { ...rest, isFictitious: false, isCrossBorder: false, idcard: '' }
  const fetched = pickupStores.every(Boolean) ? merchantId : undefined
  return (
    (pickupStores.length
      ? buyerProblem({ ...buyer, mode: PICKUP, merchantId: fetched })
      : undefined) ?? (hasMail ? buyerProblem({ ...buyer, mode: MAIL, merchantId }) : undefined)
  )
}
