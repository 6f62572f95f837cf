/*
 * Turns a chosen bundle into one order whose parts may travel separately. `drawUp` checks stock
 * and stores part by part, prices the bundle as a single row, then spreads that price over the
 * pieces so that each product line has its own. The arrays of parts, prices, products and ways run
 * in parallel, so their order must stay the same throughout.
 */
import { MAIL, PICKUP } from '@/rules/delivery'
import { isOn, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { bundleProblem, wayOfPart } from '@/rules/order/bundle'
import { storeProblem } from '@/rules/order/checkout'
import { orderTypes } from '@/rules/orderTypes'
import { sentRecords } from '../../lines'
import { area, type Call } from '../../platform'
import { newOrder, place, priceOrder, addressOf } from '../../steps/order/newOrder'
import { refuse } from '../../table'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orderLine, orders } from '../../tables/order/orders'
import { bundleAt } from '../../tables/product/bundles'
import { offered, products, sells } from '../../tables/product/products'
import { stores, type KeptStore } from '../../tables/store/stores'

/** Bundles are ordered as one, and reach their buyer in parts. */
export default area(({ once }) => {
  once('/api/v3/merge/buy', (call) => {
    // The client's `orderKey` ties a repeated request to the order it already made. An order
    // without a key never matches, so two keyless requests aren't mistaken for one.
    const { rows, user, text } = call
    const former = rows(orders).find(
      ({ uid, orderKey }) => uid === user.id && orderKey && orderKey === text('orderKey'),
    )
    return place(call, former, () => drawUp(call))
  })
})

interface Part {
  productId: number
  mode: number
  merchantId?: number | null
}

function drawUp(call: Call): KeptOrder {
  const { rows, user, data, number, text, newId } = call
  const { bundle, tier } = bundleAt(call, data.mergePriceId) ?? refuse('套餐不存在或已下架')
  const quantity = number('quantity')
  if (!isOn(bundle.state)) refuse('套餐不存在或已下架')
  if (!Number.isInteger(quantity) || quantity < 1) refuse('请输入商品数量')
  if (quantity > bundle.quantity) refuse('库存不足')

  // Mailed parts belong to the default store, which also stands as the seller of the whole order.
  // One must exist.
  const standard = rows(stores).find(({ isDefault }) => isOn(isDefault))!
  const asked = sentRecords<Part>(data.deliveryMethods)
  const parts = bundle.parts.map((part) => {
    const product = rows(products).find(({ id }) => id === part.productId)!
    const sku = offered(product)
    // Pieces for the whole order: 2 in each bundle and 3 bundles make 6, and this total is what
    // the stock must cover.
    const pieces = part.quantity * quantity
    if (pieces > Number(sku.stock)) refuse('库存不足')
    const way = wayOfPart({ product })
    const { merchantId } = asked.find(({ productId }) => same(productId, product.id)) ?? {}
    // A pickup part whose store isn't found stays undefined and skips the `sells` check. It
    // reaches `bundleProblem` as an undefined id, and the `store!` reads at the end rely on that
    // check.
    const store = way === 'pickup' ? storeAt(call, merchantId) : standard
    if (store && !sells(store, product)) refuse('该门店不售此商品')
    return { product, sku, pieces, way, store }
  })
  const fetched = parts.filter(({ way }) => way === 'pickup')
  const hasMail = parts.some(({ way }) => way === 'mail')
  const address = hasMail ? addressOf(call) : undefined
  const problem = bundleProblem({
    merchantId: standard.id,
    pickupStores: fetched.map(({ store }) => store?.id),
    hasMail,
    userName: text('userName'),
    phone: text('phone'),
    addressId: address?.id,
  })
  if (problem) refuse(problem)

  // The buyer pays the tier's price times the number of bundles; what the products cost singly
  // plays no part here.
  const amounts = priceOrder(call, [], [{ price: tier.salePrice, quantity }], {
    kind: orderTypes.bundle,
    freight: 0,
    buyer: user,
  })
  // Dividing by `quantity` brings the pieces back to one bundle, since the price shared out is
  // that of one bundle.
  const prices = pricesOfPieces(
    cents(tier.salePrice),
    parts.map(({ sku, pieces }) => ({
      worth: cents(sku.salePrice),
      quantity: pieces / quantity,
    })),
  )
  const title = quantity > 1 ? `${tier.title} × ${quantity}` : tier.title
  // The order has a single mode, MAIL as soon as any part is fetched or mailed; how each part
  // really travels stands in `ways`.
  return {
    ...newOrder(call, {
      buyer: user,
      store: standard,
      mode: fetched.length || hasMail ? MAIL : PICKUP,
      address,
      amounts,
      orderType: orderTypes.bundle,
      purchases: parts.map(({ product, sku, pieces, store }) => ({
        id: newId(),
        uid: user.id,
        productId: product.id,
        skuId: sku.skuId,
        quantity: pieces,
        merchantId: store?.id,
        purchaseType: 1,
        addType: 1,
      })),
      products: parts.map(({ product, sku, pieces }, place) =>
        orderLine(product, sku, { quantity: pieces, price: yuan(prices[place]!) }),
      ),
    }),
    orderKey: text('orderKey'),
    bundle: { id: bundle.id, quantity },
    productMergeDTO: {
      title: bundle.title,
      pic: bundle.pic,
      priceList: [{ ...tier, title, salePrice: yuan(amounts.goods) }],
    },
    ways: parts.map(({ way, store }) => ({
      mode: way === 'mail' ? MAIL : PICKUP,
      merchantId: store!.id,
      merchantName: store!.title,
    })),
  }
}

/**
 * Refunds go by the piece: each bears its part of the price of one bundle, in whole cents. Those that
 * are left over go to products of which there are few enough to share them.
 */
function pricesOfPieces(price: number, parts: { worth: number; quantity: number }[]): number[] {
  const sum = (of: number[]) =>
    parts.reduce((total, { quantity }, place) => total + of[place]! * quantity, 0)
  const worth = sum(parts.map((part) => part.worth))
  // Shares by worth, rounded down. At 1000 cents, two pieces worth 300 and one worth 500 (1100 in
  // all) get 272 each and 454, which makes 998.
  const prices = parts.map((part) => Math.floor((part.worth * price) / worth))
  // Largest counts first, so a product with a single piece comes last and can take whatever cents
  // remain.
  const byCount = [...parts.keys()].toSorted((a, b) => parts[b]!.quantity - parts[a]!.quantity)
  // `sum` is taken anew on each pass, so cents already handed out aren't given twice. In the
  // example the 2 left over raise the pair to 273 each, and 546 + 454 is 1000.
  for (const place of byCount)
    prices[place]! += Math.floor((price - sum(prices)) / parts[place]!.quantity)
  return prices
}

function storeAt({ rows }: Call, id: number | null | undefined): KeptStore | undefined {
  // An unknown id gives undefined and leaves the refusal to the caller; a store that exists but
  // has a problem is refused here.
  const store = rows(stores).find((each) => same(each.id, id))
  const problem = store && storeProblem(store)
  return problem ? refuse(problem) : store
}
