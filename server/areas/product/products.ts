/*
 * Answers the shop's questions about products: lists, a single product with its variants and
 * parameters, packaging filters and categories. `foundProducts` chooses what a list contains, and
 * `listed`, `detailed` and `priced` shape the rows for the caller. Each route for a single product
 * starts with `asked`, which decides whether this caller may see it.
 */
import { same } from '@/rules/loose'
import { area, type Call } from '../../platform'
import { foundProducts } from '../../steps/product/foundProducts'
import { refuse } from '../../table'
import { offers } from '../../tables/activity/offers'
import { isStaff } from '../../tables/member/staff'
import { piecesInCart } from '../../tables/order/purchases'
import { categories } from '../../tables/product/categories'
import { detailed, listed, priced, products, type ShopProduct } from '../../tables/product/products'

export default area(({ get }) => {
  get('/api/product/list', (call) =>
    call.page(foundProducts(call)).map((each) => listed(each, call)),
  )

  // Both paths give the same answer. Unlike the plain list above it carries `total`, counted
  // before paging.
  for (const path of ['/api/v3/morvane/product/list', '/api/v3/morvane/product/store']) {
    get(path, (call) => {
      const all = foundProducts(call)
      return { list: call.page(all).map((each) => listed(each, call)), total: all.length }
    })
  }

  get('/api/product/detail', (call) => {
    const product = asked(call)
    // Makes the count cover the cart that fits the product: mode 2 asks for purchase type 2, every
    // other mode for 1.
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
    // The cost price is taken out before the rest is spread, so it doesn't reach the customer.
    // `priced` comes after the variant and wins where both have a key. `apId` stays undefined when
    // no offer links this product to the activity.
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

  // `pid` is compared with undefined because 0 is a real filter here: it asks for categories with
  // parent 0.
  get('/api/category/list', ({ rows, data }) =>
    rows(categories).filter(
      ({ pid, code }) =>
        (data.pid === undefined || same(pid, data.pid)) && (!data.code || code === data.code),
    ),
  )
})

/**
 * Keys are looked up in a product's `traits`, values are the labels sent along. The search handler
 * reads this constant, so it must not run before the module has finished loading.
 */
const packagingTraits = { caizhi: '材质', gongyi: '工艺', yongtu: '用途' }

/** Until the platform has agreed to a product, and in the recycle bin, only the people of a business see it. */
function asked(call: Call): ShopProduct {
  const product = call.rows(products).find(({ id }) => same(id, call.data.id))
  // State 2 counts too, so a product taken off sale can still be opened by customers, for instance
  // from an old link.
  const isShelved = [1, 2].some((state) => same(product?.state, state))
  const isPublic = isShelved && !product?.isDraft && product?.deletedFrom === undefined
  return product && (isPublic || isStaff(call)) ? product : refuse('商品不存在或已下架')
}
