import type { Config } from '@/records/config'
import type { Loose } from '@/records/loose'
import type { Membership } from '@/records/member'
import type { Product } from '@/records/product'
import { isOn } from '../loose'
import { isMember } from '../member/member'
import { cents, yuan } from '../money'

/** What a price line says. */
export interface Price {
  price: Loose | undefined
  /** Struck out beside the price. */
  former?: Loose
  /** What members pay less. */
  memberPrices?: Loose[]
}

type Priced = Pick<Product, 'salePrice' | 'actualPrice' | 'membersPrice' | 'marketPrice'>

/** The first of the amounts that is above the price: only such a one is struck out. */
export const higher = (price: Loose | undefined, ...amounts: (Loose | undefined)[]) =>
  amounts.find((amount) => cents(amount) > cents(price))

/** In lists: beside the sale price stand the member prices where the tenant shows them, else the market price. */
export function listPrice(product: Priced, config: Config): Price {
  const { salePrice, actualPrice, membersPrice, marketPrice } = product
  if (!isOn(config.show_membership_price))
    return { price: salePrice, former: higher(salePrice, marketPrice) }
  const lower = [actualPrice, membersPrice].filter(
    (amount): amount is Loose => cents(amount) > 0 && cents(amount) < cents(salePrice),
  )
  // A member's own price is mostly the one that all members pay: it need not stand there twice.
  const isOnce = cents(lower[0]) === cents(lower[1])
  return { price: salePrice, memberPrices: isOnce ? lower.slice(1) : lower }
}

/** Whether the tenant sells to this member at the purchase price. */
export const buysAtPurchasePrice = (config: Config, membership?: Membership | null): boolean =>
  isOn(config.is_open_purchase_price) && isMember(membership)

/** What this customer pays; without a price of his own it is everybody's. */
export const paidPrice = ({ salePrice, actualPrice }: Pick<Priced, 'salePrice' | 'actualPrice'>) =>
  actualPrice ?? salePrice

/** The price of members, where the tenant shows it and it is one: above nothing, and below everybody's. */
export const memberPriceOf = (
  { salePrice, actualPrice }: Pick<Priced, 'salePrice' | 'actualPrice'>,
  config: Config,
): Loose | undefined =>
  isOn(config.show_membership_price) &&
  cents(actualPrice) > 0 &&
  cents(actualPrice) < cents(salePrice)
    ? actualPrice
    : undefined

/** On the product's own page: the price that this customer buys at. */
export function ownPrice(product: Priced, config: Config, membership?: Membership | null): Price {
  const { salePrice, marketPrice } = product
  const actualPrice = paidPrice(product)
  const isSame = cents(salePrice) === cents(actualPrice)
  if (!isSame && buysAtPurchasePrice(config, membership))
    return { price: actualPrice, former: higher(actualPrice, salePrice) }
  return { price: salePrice, former: isSame ? higher(salePrice, marketPrice) : undefined }
}

/** What a product costs members, and how much less than everybody else that is. */
export function memberOffer(product: Priced) {
  const { salePrice, membersPrice } = product
  const actualPrice = paidPrice(product)
  const price = cents(actualPrice) < cents(salePrice) ? actualPrice : membersPrice
  return { price, saving: yuan(Math.max(0, cents(salePrice) - cents(price))) }
}

/** What a promoter earns with it: the second commission where the viewer was brought by one himself. */
export const ownCommission = ({
  isMeCommission,
  oneCommission,
  twoCommission,
}: Pick<Product, 'isMeCommission' | 'oneCommission' | 'twoCommission'>): Loose | undefined =>
  isOn(isMeCommission) ? twoCommission : oneCommission

/** In the sheet that a choice is made in; there a member price needs no membership to show. */
export function chosenPrice(
  product: Pick<Product, 'salePrice' | 'actualPrice' | 'isVipProduct'>,
  config: Config,
  about: Config,
  membership?: Membership | null,
): Loose | undefined {
  const { salePrice, isVipProduct } = product
  const actualPrice = paidPrice(product)
  const isMemberPrice = isOn(config.show_membership_price) && isOn(isVipProduct)
  const isPurchasePrice =
    buysAtPurchasePrice(about, membership) && cents(actualPrice) < cents(salePrice)
  return isMemberPrice || isPurchasePrice ? actualPrice : salePrice
}
