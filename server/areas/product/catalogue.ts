/*
 * Answers what catalogue pages need around the products: suppliers, categories with goods on sale,
 * bundles, favourites and the goods of a promoter's small shop. The reading routes filter shared
 * tables. The two writing routes treat a repeat differently: collecting a product again removes
 * the mark, while saving the same goods again changes nothing.
 */
import { isOn, same } from '@/rules/loose'
import { area } from '../../platform'
import { refuse } from '../../table'
import { bundles, detailedBundle } from '../../tables/product/bundles'
import { favourites } from '../../tables/product/noted'
import { products, sells } from '../../tables/product/products'
import { inOrder, isIn, windows, type KeptWindow } from '../../tables/product/windows'
import { suppliers } from '../../tables/product/suppliers'
import { shopGoods } from '../../tables/promotion/shopGoods'
import { stores } from '../../tables/store/stores'

/** What the pages of the catalogue ask for besides products. */
export default area(({ get, post, once }) => {
  get(
    '/api/supplier/detail',
    ({ data }) => suppliers.find(({ id }) => same(id, data.id)) ?? refuse('供应商不存在'),
  )

  /** The categories of a store that hold goods; `pid` 0 asks for the first level. */
  get('/api/category/merchant/list', (call) => {
    const { rows, data } = call
    const store = rows(stores).find(({ id }) => same(id, data.merchantId))
    // An unknown store leaves this empty, and with it the whole answer, since a category is listed
    // only if something sold is in it.
    const sold = rows(products).filter(
      (product) => store && isOn(product.state) && sells(store, product),
    )
    const own = rows(windows).filter(({ merchantId }) => merchantId === store?.id)
    // True for a category that no other one names as its parent. These are listed when `data.pid`
    // is empty or the number 0; otherwise the direct children of that pid are.
    const holdsGoods = ({ id }: KeptWindow) => !own.some(({ pid }) => pid === id)
    return inOrder(own)
      .filter((window) => (data.pid ? same(window.pid, data.pid) : holdsGoods(window)))
      .filter((window) => sold.some((product) => isIn(call, product, window)))
      .map(({ id, name }) => ({ id, name }))
  })

  get('/api/v3/merge/detail', (call) => {
    const bundle = call.rows(bundles).find(({ id }) => same(id, call.data.id))
    return bundle ? detailedBundle(bundle, call) : refuse('套餐不存在或已下架')
  })

  /** Marks a product, or takes the mark away. */
  once('/api/collect', ({ rows, user, newId, data, number }) => {
    const product = rows(products).find(({ id }) => id === number('bindId'))
    if (!isOn(data.type) || !product) refuse('商品不存在或已下架')
    const marks = rows(favourites)
    // The index decides the direction: -1 means there is no mark yet and one is added, anything
    // else is the place to cut out.
    const mark = marks.findIndex(
      ({ uid, productId }) => uid === user.id && productId === product!.id,
    )
    if (mark < 0) marks.push({ id: newId(), uid: user.id, productId: product!.id })
    else marks.splice(mark, 1)
  })

  /** A promoter puts something into his own small shop. */
  post('/api/shopProduct/save', ({ rows, user, number }) => {
    const shop = user.listShopBase?.[0] ?? refuse('您还没有小店')
    const goods = { shopId: shop.id, productId: number('productId'), type: number('type') }
    // Shop, product and type must all agree, so the same product can be in the shop once under
    // each type.
    const isIn = rows(shopGoods).some(
      ({ shopId, productId, type }) =>
        shopId === goods.shopId && productId === goods.productId && type === goods.type,
    )
    if (!isIn) rows(shopGoods).push(goods)
  })
})
