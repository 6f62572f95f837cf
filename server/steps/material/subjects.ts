/*
 * Looks up what a type and bindId point at and flattens it into one common shape, whichever table
 * it lives in. The numeric type picks the table, and the row found there is reduced to a title, a
 * picture and the products sold through it. Naming goes through the same lookup, so a thing that
 * is gone yields undefined there and an empty name here.
 */
import type { MaterialParams } from '@/records/material'
import { same } from '@/rules/loose'
import { titleOf } from '@/rules/material/texts'
import type { Platform } from '../../platform'
import { articles } from '../../tables/course/articles'
import { contests } from '../../tables/course/contests'
import { lessons } from '../../tables/course/lessons'
import { topics } from '../../tables/course/topics'
import { products } from '../../tables/product/products'
import { cards } from '../../tables/material/cards'
import { materials } from '../../tables/material/materials'
import type { Subject } from './spread'

export interface Known {
  title: string
  pic?: string
  brief?: string
  code?: string
  id?: number
  rootCode?: string
  categoryId?: number
  params?: MaterialParams | null
  libraryId?: unknown
  /** What is sold through it. */
  productIds: number[]
}

export const MATERIAL = 8
const CARD = 7

/** The thing that was shared, as far as it is still there. */
export function knownSubject(
  { rows }: Pick<Platform, 'rows'>,
  { type, bindId }: Subject,
): Known | undefined {
  // The cast only satisfies the compiler; bindId may be loosely typed, hence same().
  const isIt = ({ id }: { id: unknown }) => same(id as number, bindId)
  switch (Number(type)) {
    case MATERIAL: {
      const material = rows(materials).find(({ code }) => same(code, bindId))
      // Without a product, Number(undefined) is NaN and the list stays empty; a product id of '12'
      // gives [12].
      const sold = Number(material?.params?.product?.id)
      return (
        material && {
          ...material,
          title: titleOf(material),
          id: undefined,
          productIds: sold ? [sold] : [],
        }
      )
    }
    case 1: {
      const product = rows(products).find(isIt)
      return product && { ...of(product), productIds: [product.id] }
    }
    case 2:
      return of(rows(contests).find(isIt))
    case 3:
      return of(rows(articles).find(isIt))
    case 9: {
      const topic = rows(topics).find(isIt)
      return topic && { ...of(topic), productIds: topic.productIds }
    }
    case 15:
      return of(rows(lessons).find(isIt))
    case CARD: {
      const card = rows(cards).find(isIt)
      return card && { id: card.id, title: card.realName ?? '', pic: card.avatar, productIds: [] }
    }
    default:
      return undefined
  }
}

/** As sentences name it. */
export function nameOfSubject(platform: Pick<Platform, 'rows'>, subject: Subject): string {
  // The suffix needs a title: a card titled Li becomes Li的名片, one without a name stays empty.
  const { title = '' } = knownSubject(platform, subject) ?? {}
  return title && same(subject.type, CARD) ? `${title}的名片` : title
}

/**
 * This overload promises a result for a row known to exist, which lets products and topics spread
 * it and put in their own productIds.
 */
function of(row: { id: number; title: string; pic?: string; brief?: string }): Known
function of(row?: { id: number; title: string; pic?: string; brief?: string }): Known | undefined
function of(row?: { id: number; title: string; pic?: string; brief?: string }): Known | undefined {
  return row && { id: row.id, title: row.title, pic: row.pic, brief: row.brief, productIds: [] }
}
