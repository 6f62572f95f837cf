/*
 * Holds the bundles on sale and shapes them for the shop's pages. A bundle names its parts by
 * product id alone, so their titles, pictures and single prices are looked up among the products
 * at each read. The list record is the base of the detail record, which adds the parts, the
 * highest price and the small shop's fields. A buyer's choice comes in as a price id, from which
 * both bundle and tier are found.
 */
import type { Loose } from '@/records/loose'
import type { Bundle, PriceTier } from '@/records/product'
import { cents, yuan } from '@/rules/money'
import { tierOf } from '@/rules/order/bundle'
import type { Call } from '../../platform'
import { OUTSIDE, table } from '../../table'
import { commissionFor, inSmallShop } from '../promotion/shopGoods'
import { offered, products } from './products'

/** Products that are sold together for less than one by one. */
export interface KeptBundle {
  id: number
  title: string
  brief: string
  pic: string
  /** What one bundle holds. */
  parts: { productId: number; quantity: number }[]
  /** Its prices, the lowest first. */
  priceList: PriceTier[]
  /** Bundles in stock. */
  quantity: number
  sellQuantity: number
  /**
   * Seeded as 1 for all, even for bundle 3004 with none in stock: being sold out is read from
   * quantity, not from here.
   */
  state: number
}

/**
 * Builds a row from shorthand. Price ids are the bundle's id times ten plus the position, so 3001
 * gets 30010 and 30011; an eleventh price would collide with 30020 of bundle 3002. Prices keep the
 * order in which they are written, so write the lowest first. Parts come out by ascending product
 * id, since integer keys are sorted: 3004 lists 2402 before 2504.
 */
function bundle(
  id: number,
  [title, brief, pic]: [string, string, string],
  parts: Record<number, number>,
  prices: Record<string, number | string>,
  [quantity, sellQuantity]: [number, number],
): KeptBundle {
  return {
    id,
    title,
    brief,
    pic: `${OUTSIDE}/static/product/${pic}.png`,
    parts: Object.entries(parts).map(([id, quantity]) => ({ productId: Number(id), quantity })),
    priceList: Object.entries(prices).map(([title, salePrice], index) => ({
      id: id * 10 + index,
      title,
      salePrice,
    })),
    quantity,
    sellQuantity,
    state: 1,
  }
}

export const bundles = table<KeptBundle>('bundles', () => [
  bundle(
    3001,
    ['春日茶席：龙井配青瓷壶', '一罐头采，一把手绘壶，开箱就能喝', 'tin_herb_jade_春茶'],
    { 2001: 1, 2010: 1 },
    { 单套: '328.00', 双套礼盒: 638 },
    [64, 186],
  ),
  bundle(
    3002,
    ['下午茶搭子：冷泡乌龙与曲奇', '三点半的茶歇，一人份刚刚好', 'teacup-without-handle'],
    { 2009: 2, 2301: 1 },
    { 一人份: 68, 四人份: '259.00' },
    [310, 942],
  ),
  bundle(
    3003,
    ['加班关怀包：颈椎枕加花草茶', '给久坐的人，五件小事一次备齐', 'pouch_herb_rose_关怀'],
    { 2105: 1, 2007: 2, 2103: 1, 2101: 1, 2301: 2 },
    { 个人装: '179.00', 礼盒装: '199.00' },
    [88, 427],
  ),
  bundle(
    3004,
    ['开业伴手礼：手提袋配香皂', '百份起订，可印店名', 'bag_ribbon_rose_喜'],
    { 2504: 1, 2402: 2 },
    { 标准款: 45.5 },
    [0, 301],
  ),
  bundle(
    3005,
    ['周末慢下来：热敷枕、推拿与下午茶', '一半寄到家，一半在店里享用', 'lotus_sky'],
    { 2105: 1, 2308: 1, 2309: 2, 2109: 1, 2405: 1 },
    { 一人份: '499.00', 双人同行: '899.00' },
    [40, 58],
  ),
])

/**
 * Prices are kept as numbers or as text such as "328.00", so they are converted before they are
 * compared.
 */
const pricesOf = ({ priceList }: KeptBundle) => priceList.map(({ salePrice }) => Number(salePrice))

/** The record that lists show: what its products cost one by one stands struck through. */
export function bundled(bundle: KeptBundle, { rows }: Pick<Call, 'rows'>): Partial<Bundle> {
  const { id, title, pic, quantity, sellQuantity, parts } = bundle
  const lowest = Math.min(...pricesOf(bundle))
  // Summed in cents to keep the arithmetic whole: two parts at 19.90 and one at 30.00 give 3980 +
  // 3000 = 6980. A part whose product is not found counts as nothing.
  const worth = parts.reduce((sum, { productId, quantity }) => {
    const product = rows(products).find(({ id }) => id === productId)
    return sum + (product ? cents(offered(product).salePrice) * quantity : 0)
  }, 0)
  return {
    id,
    title,
    pic,
    sellQuantity,
    stock: quantity,
    minSalePrice: lowest,
    marketPrice: yuan(worth),
    commission: commissionFor(lowest),
    deliverWay: '[1,2]',
  }
}

/** The record of its own page: its prices, and what it holds. */
export function detailedBundle(bundle: KeptBundle, call: Call): Bundle {
  const { rows } = call
  const { brief, pic, quantity, sellQuantity, state, priceList } = bundle
  const row = bundled(bundle, call)
  const salePrice = row.minSalePrice!
  const nodeList = bundle.parts.map(({ productId, quantity }) => {
    // Each part must name an existing product here, because its SKUs are read next.
    const product = rows(products).find(({ id }) => id === productId)!
    const { properties, salePrice } = offered(product)
    return {
      productId,
      quantity,
      product: {
        id: productId,
        pic: product.pic,
        title: product.title,
        productForm: product.productForm,
        deliverWay: product.deliverWay,
      },
      productSku: { properties, salePrice },
      price: salePrice,
      merchantCount: product.merchantIds?.length,
    }
  })
  // The order matters: inSmallShop is spread last, so whatever it returns replaces fields of the
  // same name set above it.
  return {
    ...(row as Pick<Bundle, 'id' | 'title' | 'pic' | 'stock'>),
    brief,
    state,
    quantity,
    priceList,
    nodeList,
    salePrice,
    maxSalePrice: Math.max(...pricesOf(bundle)),
    // Members buy it at the price of its tier too.
    actualPrice: salePrice,
    sellStock: sellQuantity,
    imageList: [pic, ...nodeList.map(({ product }) => product.pic)],
    text: `<p>${brief}。</p>${nodeList.map(({ product }) => `<p><img src="${product.pic}" style="width:100%"></p>`).join('')}`,
    isMeCommission: 0,
    oneCommission: row.commission,
    twoCommission: 0,
    isOtc: 0,
    isTimely: 0,
    ...inSmallShop(call, bundle.id, salePrice),
  }
}

/** The bundle that has this price, which its buyer has chosen. */
export function bundleAt({ rows }: Pick<Call, 'rows'>, priceId: Loose) {
  // Price ids have to be unique across bundles, as the first match wins. Among the seeded rows,
  // 30021 is the second price of bundle 3002.
  for (const bundle of rows(bundles)) {
    const tier = tierOf(bundle.priceList, { id: priceId })
    if (tier) return { bundle, tier }
  }
  return undefined
}
