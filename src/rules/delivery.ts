import type { Address } from '@/records/address'
import type { Config } from '@/records/config'
import type { Loose } from '@/records/loose'
import type { Purchase } from '@/records/purchase'
import { isOn, readJson, same } from './loose'
import { orderTypes } from './orderTypes'

/** The ways in which goods reach their buyer; an order's `mode` is one of the first three. */
export const PICKUP = 1
export const MAIL = 2
export const CITY = 3
export const COURIER = 4

const names = ['', '自提', '邮寄', '同城配送', '自主配送', '自动发货', '手动发货']
export const wayName = (way: Loose): string | undefined => names[Number(way)]

/** An address in one line, from the area to the door. */
export const addressText = ({ address, house }: Partial<Address> = {}): string =>
  `${address ?? ''}${house ?? ''}`

type Delivered = Pick<Purchase, 'deliverWay' | 'isOtc'>

export const isCrossBorder = ({ isOtc }: Pick<Purchase, 'isOtc'>): boolean => same(isOtc, 5)

/** Goods that somebody has to bring or to fetch, no service and nothing online. */
export const isGoods = ({ productForm = 1 }: Pick<Purchase, 'productForm'>): boolean =>
  same(productForm, 1)

/** The ways that a product or a row offers; from abroad goods come by mail only. */
export const waysOf = (row: Delivered): number[] =>
  isCrossBorder(row) ? [MAIL] : readJson<Loose[]>(row.deliverWay, []).map(Number)

/** Whether a product can be brought within the city at once, as lists mark it. */
export const comesAtOnce = ({ deliverWay }: Pick<Partial<Purchase>, 'deliverWay'>): boolean =>
  readJson<Loose[]>(deliverWay, []).some((way) => same(way, CITY))

/** Whether pages say that goods come within the city at once; a tenant can have them keep quiet about it. */
export const showsInstant = (goods: Delivered, { timely_close }: Config): boolean =>
  !isOn(timely_close) && waysOf(goods).includes(CITY)

/** What the rows of an order say of its delivery. */
export interface Delivery {
  /** There is nothing to deliver: services and online goods only. */
  isFictitious: boolean
  /** The only way that is left, pick-up or mail; the buyer chooses where there is none. */
  fixedWay?: typeof PICKUP | typeof MAIL
  /** What is delivered comes within the city, at a time of the buyer's choice. */
  isJs: boolean
  /** A supplier ships some of it, so that nobody can pick it up. */
  isGys: boolean
}

interface Seller {
  orderType?: Loose
  /** A small shop's own list of ways, null when it has none; missing for other stores. */
  shopWays?: Loose[] | null
}

/** How an order of these rows can reach its buyer. */
export function deliveryOf(
  rows: (Delivered & Pick<Purchase, 'isTimely' | 'productForm'>)[],
  { orderType, shopWays }: Seller = {},
): Delivery {
  const isCommunity = same(orderType, orderTypes.community)
  const lists = rows.map(waysOf)
  const isCity = (ways: number[]) => ways.includes(CITY) || ways.includes(COURIER)
  return {
    isFictitious: !rows.some(isGoods),
    fixedWay: isCommunity ? PICKUP : (fixedByRows(lists) ?? fixedByShop(shopWays)),
    isJs: !isCommunity && lists.some(isCity),
    isGys: rows.some(({ isTimely }) => same(isTimely, 2)),
  }
}

function fixedByRows(lists: number[][]) {
  if (lists.some((ways) => ways.join() === `${PICKUP}`)) return PICKUP
  return lists.some((ways) => ways.length && !ways.includes(PICKUP)) ? MAIL : undefined
}

function fixedByShop(ways: Loose[] | null | undefined) {
  if (ways === undefined) return undefined
  if (!ways || ways.join() === `${PICKUP}`) return PICKUP
  const isDelivery = ways.slice(0, 2).every((way) => same(way, MAIL) || same(way, CITY))
  return isDelivery && ways.length ? MAIL : undefined
}
