import type { WindowCategory } from '@/records/businessProduct'
import { isOn, same } from '@/rules/loose'
import type { Platform } from '../../platform'
import { table } from '../../table'
import { stores } from '../store/stores'
import { categories } from './categories'
import { products, sells, type ShopProduct } from './products'

/** How a store groups its goods for its own customers; `pid` is 0 on the first level. */
export interface KeptWindow extends Pick<WindowCategory, 'name' | 'icon' | 'isTop'> {
  id: number
  pid: number
  merchantId: number
  /** The platform's category whose goods stand here until somebody files them by hand. */
  fills?: number
}

/** Every store has begun with the platform's own order of things. */
export const windows = table<KeptWindow>('windowCategories', ({ rows }) =>
  rows(stores).flatMap((store) => {
    const sold = new Set(
      rows(products)
        .filter((product) => sells(store, product))
        .map(({ categoryId }) => categoryId),
    )
    const isFilled = ({ id }: { id: number }): boolean =>
      sold.has(id) || rows(categories).some((child) => child.pid === id && sold.has(child.id))
    const idOf = (category: number) => category && store.id * 1000 + category
    return rows(categories)
      .filter(isFilled)
      .map(({ id, pid, title, icon }) => ({
        id: idOf(id),
        pid: idOf(pid),
        merchantId: store.id,
        name: title,
        icon,
        isTop: 0,
        fills: id,
      }))
  }),
)

/** Whether a product stands in a category of its store, or in one below it. */
export function isIn(
  { rows }: Pick<Platform, 'rows'>,
  product: ShopProduct,
  window: KeptWindow,
): boolean {
  const { windowIds, categoryId } = product
  const isHere = ({ id, fills }: KeptWindow) =>
    windowIds ? windowIds.includes(id) : fills === categoryId
  return isHere(window) || rows(windows).some((child) => child.pid === window.id && isHere(child))
}

/** The categories of a store that a product stands in. */
export const windowsOf = (
  { rows }: Pick<Platform, 'rows'>,
  { windowIds, categoryId }: ShopProduct,
  storeId: number,
): KeptWindow[] =>
  rows(windows).filter(({ id, fills, merchantId }) =>
    windowIds ? windowIds.includes(id) : merchantId === storeId && fills === categoryId,
  )

/** Those on top come first. */
export const inOrder = (list: KeptWindow[]): KeptWindow[] =>
  list.toSorted((a, b) => Number(isOn(b.isTop)) - Number(isOn(a.isTop)))

export const findWindow = ({ rows }: Pick<Platform, 'rows'>, id: unknown) =>
  rows(windows).find((window) => same(window.id, id as number))
