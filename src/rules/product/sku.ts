import type { Config } from '@/records/config'
import type { Loose } from '@/records/loose'
import type { Prepayment, Product, Sku, SkuProperty } from '@/records/product'
import { isCrossBorder } from '../delivery'
import { readJson, same } from '../loose'
import { cents, yuan } from '../money'
import { orderTypes } from '../orderTypes'
import { memberPriceOf } from './price'

/** One value for each group of choices, by the group's id. */
export type Choice = Record<string, string>

/** The values that make a SKU; none for the only one of a product without choices. */
const propertiesOf = (sku: Pick<Sku, 'properties'>): SkuProperty[] => readJson(sku.properties, [])

export const choiceOf = (sku: Sku): Choice =>
  Object.fromEntries(propertiesOf(sku).map(({ id, value }) => [id, value]))

/** The chosen values as the product's line shows them. */
export const choiceText = (sku: Pick<Sku, 'properties'>): string =>
  propertiesOf(sku)
    .map(({ value }) => value)
    .join(' / ')

/** The SKU that is made of exactly these values. */
export function findSku(skus: Sku[], choice: Choice): Sku | undefined {
  const chosen = Object.keys(choice).length
  return skus.find((sku) => {
    const properties = propertiesOf(sku)
    return (
      chosen > 0 &&
      properties.length === chosen &&
      properties.every(({ id, value }) => choice[id] === value)
    )
  })
}

/** The kind of order that buying this product makes; an activity's order keeps its own. */
export function orderTypeOf(product: Product, asked: Loose = 1): number {
  const { productForm } = product
  if (isCrossBorder(product)) return orderTypes.crossBorder
  if (!same(asked, 1)) return Number(asked)
  if (same(productForm, 2)) return orderTypes.service
  return same(productForm, 3) ? orderTypes.online : 1
}

/** The most that may be bought at once, when so many are too many. */
export function limitOn(quantity: number, maxBuy: Loose | undefined, stock: number) {
  if (Number(maxBuy) > 0 && quantity > Number(maxBuy)) return Number(maxBuy)
  return quantity > stock ? stock : undefined
}

/**
 * Why so many pieces of a SKU cannot be bought; nothing when they can. Pieces that are paid for still
 * count among the product's stock.
 */
export function shortage(product: Product, stock: number, quantity: number): string | undefined {
  const { payQuantity } = product
  if (payQuantity == null) {
    return quantity > stock ? `非常的抱歉，本产品库存量剩余${stock}` : undefined
  }
  const left = Math.min(stock, Number(product.stock) - Number(payQuantity))
  if (left < 1) return '产品已售罄，平台正在紧急补货中...'
  return quantity > left ? `购买数量超出剩余库存${left}，请重新选择` : undefined
}

/** Whether an order over this amount stays below the tenant's minimum. */
export const isBelowMinimum = (
  minimum: Loose | undefined,
  price: Loose | undefined,
  quantity: number,
): boolean => cents(price) * quantity < cents(minimum)

/** What is due first of a plan: the price that this customer pays, in equal parts. */
export function firstInstalment(
  prices: Pick<Product, 'salePrice' | 'actualPrice'>,
  { stagesNumber }: Prepayment,
  config: Config,
): string {
  return instalment(memberPriceOf(prices, config) ?? prices.salePrice, stagesNumber)
}

/** What each of the instalments comes to. */
export const instalment = (price: Loose | undefined, stages: Loose | undefined): string =>
  yuan(Math.round(cents(price) / (Number(stages) || 1)))
