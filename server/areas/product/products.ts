import { isOn, same } from '@/rules/loose'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { offers } from '../../tables/activity/activities'
import { picks } from '../../tables/mall/template'
import { isStaff } from '../../tables/member/staff'
import { piecesInCart } from '../../tables/order/purchases'
import { categories } from '../../tables/product/categories'
import {
  detailed,
  listed,
  offered,
  priced,
  products,
  sells,
  type ShopProduct,
} from '../../tables/product/products'
import { findWindow, isIn } from '../../tables/product/windows'
import { stores } from '../../tables/store/stores'

export default area(({ get }) => {
  get('/api/product/list', (call) => call.page(found(call)).map((each) => listed(each, call)))

  for (const path of ['/api/v3/morvane/product/list', '/api/v3/morvane/product/store']) {
    get(path, (call) => {
      const all = found(call)
      return { list: call.page(all).map((each) => listed(each, call)), total: all.length }
    })
  }

  get('/api/product/detail', (call) => {
    const product = asked(call)
    const purchaseType = same(product.mode, 2) ? 2 : 1
    return {
      ...detailed(product, call),
      count: piecesInCart(call, { purchaseType, addType: 1 }),
    }
  })

  get('/api/product/sku', (call) => {
    const product = asked(call)
    const offer = call
      .rows(offers)
      .find(({ actId, productId }) => same(actId, call.data.actId) && productId === product.id)
    return product.skus.map(({ costPrice, ...sku }) => ({
      ...sku,
      ...priced(sku, call),
      apId: offer?.id,
    }))
  })

  get('/api/product/skuParam', (call) => asked(call).skuParams)

  get('/api/product/params', (call) => asked(call).parameters)

  /** What packaging can be filtered by, with the values that are there. */
  get('/api/v3/morvane/product/search', ({ rows, data }) =>
    Object.entries(data.groupCode === 'zxbz' ? packagingTraits : {}).map(
      ([paramCode, paramName]) => ({
        paramCode,
        paramName,
        paramValue: [
          ...new Set(rows(products).flatMap(({ traits }) => traits[paramCode] ?? [])),
        ].join(','),
      }),
    ),
  )

  get('/api/category/list', ({ rows, data }) =>
    rows(categories).filter(
      ({ pid, code }) =>
        (data.pid === undefined || same(pid, data.pid)) && (!data.code || code === data.code),
    ),
  )
})

const packagingTraits = { caizhi: '材质', gongyi: '工艺', yongtu: '用途' }

/** Until the platform has agreed to a product, and in the recycle bin, only the people of a business see it. */
function asked(call: Call): ShopProduct {
  const product = call.rows(products).find(({ id }) => same(id, call.data.id))
  const isShelved = [1, 2].some((state) => same(product?.state, state))
  const isPublic = isShelved && !product?.isDraft && product?.deletedFrom === undefined
  return product && (isPublic || isStaff(call)) ? product : refuse('商品不存在或已下架')
}

/** The products on sale that fit every filter of the call, in the order it asks for. */
export function found({ rows, data, text, number }: Call): ShopProduct[] {
  const store = rows(stores).find(({ id }) => same(id, data.merchantId || data.storeId))
  const category = rows(categories).find(({ id }) => same(id, data.categoryId))
  const picked = rows(picks).find(({ id }) => same(id, data.contentId))
  const window = findWindow({ rows }, data.merchantCategoryId)
  const words = (text('searchTitle') || text('title')).trim().toLowerCase()
  const supplier = data.supplier || data.supplierId
  const traits = Object.entries(data).filter(([key, value]) => key.startsWith('p_') && value)
  const inCategory = (product: ShopProduct, id: unknown) =>
    (product.categoryIds ?? [product.categoryId]).some(
      (filed) =>
        same(filed, id as string) ||
        rows(categories).some((each) => each.id === filed && same(each.pid, id as string)),
    )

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
  const isPoints = same(data.mode, 2)
  return rows(products)
    .filter(
      (product) =>
        isOn(product.state) &&
        same(product.mode, 2) === isPoints &&
        wanted.every(([, fits]) => fits(product)),
    )
    .toSorted(orders[text('sort')] ?? (() => 0))
}

const price = (product: ShopProduct) => Number(offered(product).salePrice)

const orders: Record<string, (a: ShopProduct, b: ShopProduct) => number> = {
  stock: (a, b) => Number(b.sellStock) - Number(a.sellStock),
  ltPrice: (a, b) => price(a) - price(b),
  gtPrice: (a, b) => price(b) - price(a),
  gtIntegral: (a, b) => Number(b.integral) - Number(a.integral),
  ltIntegral: (a, b) => Number(a.integral) - Number(b.integral),
}
