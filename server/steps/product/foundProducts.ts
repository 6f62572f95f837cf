/*
 * Picks the products on sale that match a customer's search and sorts them. The call's parameters
 * are first resolved to rows, words and traits, then paired with tests in one table of filters.
 * Those that were asked for must all pass, on top of the fixed conditions on state, mode and
 * price.
 */
import { isOn, same } from '@/rules/loose'
import type { Call } from '../../platform'
import { picks } from '../../tables/mall/template'
import { categories } from '../../tables/product/categories'
import { offered, products, sells, type ShopProduct } from '../../tables/product/products'
import { findWindow, isIn } from '../../tables/product/windows'
import { stores } from '../../tables/store/stores'
import { choiceOf } from '../../lines'

/** The products on sale that fit every filter of the call, in the order it asks for. */
export function foundProducts({ rows, data, text, number }: Call): ShopProduct[] {
  // An id that matches no store leaves this undefined, and the store filter then falls away;
  // category, picked and window work alike.
  const store = rows(stores).find(({ id }) => same(id, data.merchantId || data.storeId))
  const category = rows(categories).find(({ id }) => same(id, data.categoryId))
  const picked = rows(picks).find(({ id }) => same(id, data.contentId))
  const window = findWindow({ rows }, data.merchantCategoryId)
  const words = (text('searchTitle') || text('title')).trim().toLowerCase()
  const supplier = data.supplier || data.supplierId
  // A parameter p_colour with the value red asks for products whose traits.colour is exactly red.
  const traits = Object.entries(data).filter(([key, value]) => key.startsWith('p_') && value)
  // Matches a category or its direct parent, so a product filed two levels below the asked one is
  // not found.
  const inCategory = (product: ShopProduct, id: unknown) =>
    (product.categoryIds ?? [product.categoryId]).some(
      (filed) =>
        same(filed, id as string) ||
        rows(categories).some((each) => each.id === filed && same(each.pid, id as string)),
    )

  // Each test runs only if its first element is truthy, which is why store!, picked! and window!
  // hold inside them.
  const filters: [asked: unknown, fits: (product: ShopProduct) => boolean][] = [
    [store, (product) => sells(store!, product)],
    [data.orgType, ({ orgType }) => text('orgType').split('_').includes(String(orgType))],
    [data.attr, ({ attrs }) => attrs.includes(data.attr)],
    [isOn(data.isPresale), ({ presaleDays }) => presaleDays !== undefined],
    [isOn(data.isLimitVip), ({ isLimitVip }) => isOn(isLimitVip)],
    [category, (product) => inCategory(product, data.categoryId)],
    [picked, ({ id }) => picked!.ids.includes(id)],
    [window, (product) => isIn({ rows }, product, window!)],
    [supplier, ({ supplierModel }) => same(supplierModel?.id, supplier)],
    [data.productForm, ({ productForm }) => same(productForm, data.productForm)],
    [data.gePrice, (product) => price(product) >= number('gePrice')],
    [data.lePrice, (product) => price(product) <= number('lePrice')],
    [
      words,
      ({ title, brief, brandName }) => `${title}${brief}${brandName}`.toLowerCase().includes(words),
    ],
    ...traits.map(([key, value]): [unknown, (product: ShopProduct) => boolean] => [
      value,
      (product) => product.traits[key.slice(2)] === value,
    ]),
  ]
  const wanted = filters.filter(([asked]) => asked)
  // Mode 2 splits the products in two: a call sees either those for points or the others, never
  // both.
  const isPoints = same(data.mode, 2)
  return rows(products)
    .filter(
      (product) =>
        isOn(product.state) &&
        same(product.mode, 2) === isPoints &&
        // What costs nothing is booked, never bought.
        (isPoints || price(product) > 0) &&
        wanted.every(([, fits]) => fits(product)),
    )
    .toSorted(choiceOf(orders, text('sort')) ?? (() => 0))
}

/**
 * Filters and sorting share this price, taken from what offered returns and not from the product's
 * first SKU.
 */
const price = (product: ShopProduct) => Number(offered(product).salePrice)

/**
 * Names with lt sort upwards and those with gt downwards. A sort that finds no entry here leaves
 * the table's order, since the sort is stable.
 */
const orders: Record<string, (a: ShopProduct, b: ShopProduct) => number> = {
  stock: (a, b) => Number(b.sellStock) - Number(a.sellStock),
  ltPrice: (a, b) => price(a) - price(b),
  gtPrice: (a, b) => price(b) - price(a),
  gtIntegral: (a, b) => Number(b.integral) - Number(a.integral),
  ltIntegral: (a, b) => Number(a.integral) - Number(b.integral),
}
