import { isGoods } from '@/rules/delivery'
import { cents } from '@/rules/money'
import type { Purchase } from '@/records/purchase'
import type { Platform } from '../../platform'
import { table } from '../../table'
import { products } from './products'

/** What the way of a product costs, whatever else is in the parcel. */
export interface FreightTemplate {
  id: number
  title: string
  fee: string
}

export const freightTemplates = table<FreightTemplate>('freightTemplates', () => [
  { id: 71, title: '全国包邮', fee: '0.00' },
  { id: 72, title: '标准快递 8 元', fee: '8.00' },
  { id: 73, title: '冷链配送 25 元', fee: '25.00' },
])

/** In cents: the dearest way among the goods; those without a template go at the tenant's own fee. */
export function postage({ rows }: Pick<Platform, 'rows'>, bought: Purchase[], fee: number): number {
  const fees = bought.filter(isGoods).map(({ productId }) => {
    const { freightId } = rows(products).find(({ id }) => id === productId) ?? {}
    const template = rows(freightTemplates).find(({ id }) => id === freightId)
    return template ? cents(template.fee) : fee
  })
  return Math.max(0, ...fees)
}
