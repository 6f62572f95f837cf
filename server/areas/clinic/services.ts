/*
 * Lists the services on offer, the ones a customer has bought, and the details of one product.
 * Both lists of services start from the same selection of products and give each the same shape
 * through row. Prices come from priced, which gets the call as well as the specification.
 */
import type {
  BoughtService,
  ServiceCategory,
  ServiceRow,
  StoreService,
} from '@/records/appointment'
import { isOn, same } from '@/rules/loose'
import { area, type Call } from '../../platform'
import { boughtServices } from '../../steps/clinic/appointments'
import { refuse } from '../../table'
import { categories } from '../../tables/product/categories'
import { offered, priced, products, sells, type ShopProduct } from '../../tables/product/products'
import { stores } from '../../tables/store/stores'

/** So many of a category stand there at first. */
const FIRST = 3

/**
 * Both conditions are needed: the right form of product, and a state that is on.
 */
const services = ({ rows }: Call) =>
  rows(products).filter(({ productForm, state }) => same(productForm, 2) && isOn(state))

function row(product: ShopProduct, call: Call): ServiceRow {
  // A list shows one specification for each product, the one that offered picks, and takes the id
  // and prices from it.
  const sku = offered(product)
  const { salePrice, marketPrice } = priced(sku, call)
  const { id, title, pic } = product
  return {
    id,
    skuId: sku.skuId,
    title,
    pic,
    properties: String(sku.properties),
    salePrice,
    marketPrice,
  }
}

/** Services of the stores, and those that a customer has bought. */
export default area(({ get }) => {
  get('/api/product/listService', (call): ServiceCategory[] => {
    const all = services(call)
    const ids = [...new Set(all.map(({ categoryId }) => categoryId))]
    // The total counts the whole group while the list stops at FIRST: a category of 5 services
    // shows 3 with a total of 5.
    const shown = (label: string, value: number, of: ShopProduct[]) => ({
      label,
      value,
      total: of.length,
      responseList: of.slice(0, FIRST).map((product) => row(product, call)),
    })
    // The group of everything comes first with value 0, then the categories in the order in which
    // their products first appear. A category missing from its table still gets its group, under a
    // general title.
    return [
      shown('全部服务', 0, all),
      ...ids.map((id) =>
        shown(
          call.rows(categories).find((category) => category.id === id)?.title ?? '其他服务',
          id,
          all.filter(({ categoryId }) => categoryId === id),
        ),
      ),
    ]
  })
  get('/api/product/listServiceAll', (call) =>
    services(call)
      .filter(({ categoryId }) => !call.data.categoryId || same(categoryId, call.data.categoryId))
      .map((product) => row(product, call)),
  )

  // The specification is looked up in today's products; if the product or the specification is
  // gone, the default text stands in.
  get('/api/order/purchasedProducts', (call): BoughtService[] =>
    boughtServices(call, call.user.id).map(({ line, lineId, skuId }) => ({
      productId: line.id,
      orderProductId: lineId,
      quantity: line.quantity,
      opQuantity: line.quantity,
      title: line.title,
      pic: line.pic,
      properties: String(
        call
          .rows(products)
          .find(({ id }) => id === line.id)
          ?.skus.find((sku) => sku.skuId === skuId)?.properties ?? 'DEFAULT_SKU',
      ),
    })),
  )

  /** A product at a store, in one specification. */
  get('/api/product/detailSku', (call): StoreService => {
    const { rows, data, number } = call
    const product = rows(products).find(({ id }) => id === number('id')) ?? refuse('项目不存在')
    const store = rows(stores).find(({ id }) => same(id, data.merchantId))
    // The check applies only when the store is found; without one the product is shown all the
    // same.
    if (store && !sells(store, product)) refuse('该门店不售此项目')
    // An unknown skuId falls back to the offered specification instead of being refused.
    const sku = product.skus.find(({ skuId }) => skuId === number('skuId')) ?? offered(product)
    const { actualPrice, marketPrice } = priced(sku, call)
    // The picture of the specification wins, and an empty one gives way to the product's.
    return {
      id: product.id,
      title: product.title,
      pic: sku.skuPic || product.pic,
      actualPrice,
      market_money: marketPrice,
      maxBuy: product.maxBuy,
      stock: sku.stock,
    }
  })
})
