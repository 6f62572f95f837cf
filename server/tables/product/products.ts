import type { CardRule } from '@/records/businessProduct'
import type { Loose } from '@/records/loose'
import type { Parameter, Product, Sku, SkuParam, SkuProperty } from '@/records/product'
import { dateText } from '@/rules/dates'
import { readJson, same } from '@/rules/loose'
import { isMember } from '@/rules/member/member'
import { cents, yuan } from '@/rules/money'
import { presents } from '../../demo/product/gifts'
import type { Goods, Shelf } from '../../demo/product/goods'
import { health } from '../../demo/product/health'
import { packaging } from '../../demo/product/packaging'
import { pointsGoods } from '../../demo/product/pointsGoods'
import { tea } from '../../demo/product/tea'
import type { Call } from '../../platform'
import { OUTSIDE, table } from '../../table'
import { memberships } from '../member/memberships'
import { commissionFor, inSmallShop } from '../promotion/shopGoods'
import { favourites } from './noted'
import { suppliers } from './suppliers'

/** A SKU as the platform keeps it; what it costs depends on who asks. */
export interface StockedSku extends Omit<Sku, 'actualPrice' | 'apId'> {
  membersPrice?: Loose
  /** What the merchant pays for it; no customer learns it. */
  costPrice?: Loose
}

/** A product as the platform keeps it: price and stock are those of its SKUs. */
export interface ShopProduct extends Omit<
  Product,
  'stock' | 'salePrice' | 'actualPrice' | 'propertiesList' | 'skuId' | 'estimatedDeliveryTimeStr'
> {
  /** Sold ahead: ships within so many days. */
  presaleDays?: number
  /** The merchant's own number for it. */
  productNumber?: string
  /** A service that is bought for so many visits. */
  uses?: number
  categoryId: number
  /** All its categories of the platform, where it has several. */
  categoryIds?: number[]
  /** The categories of its store that it was filed under. */
  windowIds?: number[]
  freightId?: number
  secondaryCard?: CardRule
  fictitiousRule?: { openMode: Loose; params?: string }
  /** Kept among the drafts. */
  isDraft?: boolean
  /** It lies in the recycle bin, and had this state before. */
  deletedFrom?: Loose
  /** Why the platform has refused it. */
  failedMsg?: string
  /** What kind of merchant sells it: 5 packaging factory, 6 brand merchant, 7 chip maker. */
  orgType: number
  attrs: string[]
  /** Values of the packaging filters by parameter code. */
  traits: Record<string, string>
  skus: StockedSku[]
  skuParams: SkuParam[]
  parameters: Parameter[]
}

export const products = table<ShopProduct>('products', () =>
  [tea, health, presents, packaging, pointsGoods]
    .flat()
    .flatMap((shelf) =>
      shelf.goods.map((goods, place) => ({ place, product: stock(shelf, goods) })),
    )
    // One of each shelf first, so that an unsorted list shows the whole mall.
    .toSorted((a, b) => a.place - b.place)
    .map(({ product }) => product),
)

const A_YEAR = 365

/** What the buyer of a service gets to use it with, and for how many days. */
export const cardOf = ({ secondaryCard, uses }: ShopProduct): CardRule => ({
  cardRule: secondaryCard?.cardRule ?? (uses ? 2 : 1),
  cardExpire: Number(secondaryCard?.cardExpire) || A_YEAR,
})

export const pieces = (product: ShopProduct): number =>
  product.skus.reduce((sum, sku) => sum + Number(sku.stock), 0)

/** The SKU that stands for the product until the customer chooses: the first one in stock. */
export const offered = ({ skus }: ShopProduct): StockedSku =>
  skus.find((sku) => Number(sku.stock) > 0) ?? skus[0]!

/** The row that lists show to the customer who asks. */
export function listed(product: ShopProduct, call: Call): Product {
  const { skus, skuParams, parameters, traits, attrs, presaleDays, uses, ...known } = product
  const { detail, images, productNumber, categoryIds, windowIds, freightId, ...rest } = known
  const { secondaryCard, fictitiousRule, isDraft, deletedFrom, failedMsg, ...row } = rest
  const prices = skus.map((sku) => Number(sku.salePrice))
  return {
    ...row,
    ...priced(offered(product), call),
    minSalePrice: Math.min(...prices),
    maxSalePrice: Math.max(...prices),
    stock: pieces(product),
    skuId: offered(product).skuId,
    estimatedDeliveryTimeStr:
      presaleDays === undefined
        ? undefined
        : dateText(call.now + presaleDays * 86_400_000, 'n月d日'),
  }
}

export function detailed(product: ShopProduct, call: Call): Product {
  const { properties } = offered(product)
  return {
    ...listed(product, call),
    images: product.images,
    detail: product.detail,
    propertiesList: readJson<SkuProperty[]>(properties, []),
    isCollect: call
      .rows(favourites)
      .some(({ uid, productId }) => uid === call.visitor?.id && productId === product.id)
      ? 1
      : 0,
    isMeCommission: 0,
    oneCommission: product.commission,
    twoCommission: 0,
    ...inSmallShop(call, product.id, offered(product).salePrice),
  }
}

/** What one SKU costs its buyer: members pay the member price. */
export function priced(sku: StockedSku, { rows, visitor, now }: Call, buyer = visitor) {
  const { salePrice, membersPrice, marketPrice } = sku
  const membership = rows(memberships).find(({ uid }) => uid === buyer?.id)
  const actualPrice = isMember(membership, now) ? (membersPrice ?? salePrice) : salePrice
  return { salePrice, membersPrice, marketPrice, actualPrice }
}

/**
 * A merchant's own goods are sold by him and on the platform's own store, services where they can be
 * used, all others everywhere.
 */
export const sells = (store: { id: Loose; isDefault?: Loose }, product: ShopProduct): boolean =>
  product.merchantIds?.some((id) => same(id, store.id)) ??
  (product.merchantId === undefined ||
    same(store.isDefault, 1) ||
    same(product.merchantId, store.id))

function stock(shelf: Shelf, goods: Goods): ShopProduct {
  const { choices = {}, facts, price, presaleDays, levels, instalments, ways = [1, 2] } = goods
  const picture = (view: string) => `${OUTSIDE}/static/product/${goods.pic}${view}.png`
  const images = ['', '_2', '_3'].map(picture)
  const [salePrice, , membersPrice] = price
  return {
    id: goods.id,
    title: goods.title,
    brief: goods.brief,
    brandName: shelf.brandName,
    pic: images[0]!,
    images,
    detail: [
      `<p>${goods.brief}。${shelf.story}</p>`,
      ...[images[1], images[2]].map((src) => `<p><img src="${src}" style="width:100%"></p>`),
      '<p>实物以收到的为准，如有破损请在签收当日联系客服，我们为您补发。</p>',
    ].join(''),
    sellStock: goods.sold,
    commission: commissionFor(salePrice),
    isOtc: goods.isOtc ?? 0,
    deliverWay: JSON.stringify(ways),
    isTimely: ways.includes(3) ? 1 : 0,
    presaleDays,
    state: goods.state ?? 1,
    productForm: goods.productForm ?? 1,
    merchantId: shelf.merchantId,
    merchantIds: goods.productForm === 2 ? shelf.servedAt : undefined,
    maxBuy: goods.maxBuy ?? 0,
    mode: goods.integral ? 2 : 1,
    productNumber: `SP${goods.id}`,
    uses: goods.uses,
    integral: goods.integral,
    isVipProduct: membersPrice === undefined ? 0 : 1,
    isLimitVip: levels ? 1 : 0,
    vipLevelId: levels,
    prepaymentConfigure: instalments
      ? { payMethod: 'fq', stagesNumber: instalments, isSupportPrepayment: 1 }
      : undefined,
    supplierModel: suppliers.find(({ name }) => name === shelf.brandName),
    categoryId: shelf.categoryId,
    orgType: shelf.orgType,
    attrs: goods.attrs ?? [],
    traits: goods.traits ?? {},
    parameters: Object.entries({ 品牌: shelf.brandName, ...shelf.facts, ...facts }).map(
      ([name, value]) => ({ name, value }),
    ),
    skuParams: Object.entries(choices).map(([paramName, values], group) => ({
      id: goods.id * 10 + group,
      paramName,
      params: Object.keys(values),
    })),
    skus: skusOf(goods, choices),
  }
}

/** One SKU for every combination of choices, the stock spread evenly over those not sold out. */
function skusOf(goods: Goods, choices: Record<string, Record<string, number>>): StockedSku[] {
  let combinations: { values: string[]; surcharge: number }[] = [{ values: [], surcharge: 0 }]
  for (const values of Object.values(choices)) {
    combinations = combinations.flatMap((chosen) =>
      Object.entries(values).map(([value, surcharge]) => ({
        values: [...chosen.values, value],
        surcharge: chosen.surcharge + surcharge,
      })),
    )
  }
  const soldOut = ({ values }: { values: string[] }) =>
    goods.soldOut?.includes(values.join(' / ')) ?? false
  const share = Math.floor(goods.stock / combinations.filter((each) => !soldOut(each)).length)
  return combinations.map((combination, index) => {
    // The server hands an amount back in the form in which it was once entered: number or text.
    const raised = (amount: Loose | undefined) => {
      if (!cents(amount)) return amount
      const sum = yuan(cents(amount) + cents(combination.surcharge))
      return typeof amount === 'string' ? sum : Number(sum)
    }
    const [salePrice, marketPrice, membersPrice] = goods.price.map(raised)
    return {
      skuId: goods.id * 100 + index,
      properties: combination.values.length
        ? JSON.stringify(
            combination.values.map((value, group) => ({ id: goods.id * 10 + group, value })),
          )
        : 'DEFAULT_SKU',
      skuPic: index ? `${OUTSIDE}/static/product/${goods.pic}_${(index % 6) + 1}.png` : '',
      stock: soldOut(combination) ? 0 : share,
      salePrice: salePrice!,
      marketPrice,
      membersPrice,
    }
  })
}
