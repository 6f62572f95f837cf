import type { SkuProperty } from '@/records/product'
import type { Purchase } from '@/records/purchase'
import { isOn, readJson, same } from '@/rules/loose'
import { instalment } from '@/rules/product/sku'
import type { Call } from '../../platform'
import { table } from '../../table'
import { running } from '../activity/activities'
import { offers } from '../activity/offers'
import { offered, priced, products } from '../product/products'
import { stores } from '../store/stores'

/** What the platform keeps of a purchase; prices and stock are always those of now. */
export interface KeptPurchase {
  id: number
  uid: number
  productId: number
  skuId: number
  quantity: number
  merchantId?: number
  shopId?: number
  /** The activity's offer that it is bought through. */
  offerId?: number
  /** The group that it is a place in, or the bargain that has reached this price. */
  aprId?: number
  payMethod?: number
  /** 1 lies in the mall's cart, 2 in that of the points shop. */
  purchaseType: 1 | 2
  /** 2: put aside by staff for a customer. */
  addType: 1 | 2
  /** Bought at once: it lies in no cart. */
  isDirect?: boolean
}

export const purchases = table<KeptPurchase>(
  'purchases',
  () => {
    const ofLin = { uid: 1001, quantity: 1, merchantId: 12, purchaseType: 1, addType: 1 } as const
    const forCustomer = { ...ofLin, uid: 1002, merchantId: 11, addType: 2 } as const
    return [
      { ...ofLin, id: 6001, productId: 2001, skuId: 200100, quantity: 2 },
      { ...ofLin, id: 6002, productId: 2005, skuId: 200501 },
      { ...ofLin, id: 6003, productId: 2006, skuId: 200600 },
      { ...ofLin, id: 6004, productId: 2303, skuId: 230300, merchantId: 11 },
      { ...ofLin, id: 6005, productId: 2703, skuId: 270300, merchantId: 11 },
      { ...ofLin, id: 6006, productId: 2007, skuId: 200700, merchantId: 11, offerId: 7200 },
      { ...ofLin, id: 6007, productId: 2301, skuId: 230100, merchantId: 11, shopId: 16 },
      { ...forCustomer, id: 6011, productId: 2002, skuId: 200200 },
      { ...forCustomer, id: 6012, productId: 2007, skuId: 200700, offerId: 7200 },
      { ...forCustomer, id: 6013, productId: 2109, skuId: 210900 },
      { ...forCustomer, id: 6014, productId: 2301, skuId: 230100, quantity: 2, shopId: 16 },
    ]
  },
  { stays: true },
)

/** One of a user's carts: the mall's or the points shop's, his own or the one he fills as staff. */
export const cart = (
  call: Call,
  { purchaseType, addType }: Pick<KeptPurchase, 'purchaseType' | 'addType'> = {
    purchaseType: call.number('purchaseType') === 2 ? 2 : 1,
    addType: call.number('addType') === 2 ? 2 : 1,
  },
) =>
  call
    .own(purchases)
    .filter((row) => !row.isDirect && row.purchaseType === purchaseType && row.addType === addType)

export const piecesInCart = (call: Call, which?: Parameters<typeof cart>[1]): number =>
  call.visitor ? cart(call, which).reduce((sum, { quantity }) => sum + quantity, 0) : 0

/** The row that the customer gets, at its buyer's price. */
export function purchaseRow(kept: KeptPurchase, call: Call, buyer = call.visitor): Purchase {
  const { rows } = call
  const { id, productId, skuId, quantity, merchantId, shopId, payMethod } = kept
  const product = rows(products).find((product) => product.id === productId)!
  const bought = product.skus.find((sku) => sku.skuId === skuId)
  // Its store sells it in other specifications by now.
  const sku = bought ?? offered(product)
  const offer = rows(offers).find((offer) => offer.id === kept.offerId)
  const activity = offer && running(offer, call)
  const titleOf = (id?: number) => rows(stores).find((store) => store.id === id)?.title
  const price = activity?.money ?? priced(sku, call, buyer).actualPrice
  return {
    id,
    productId,
    skuId,
    quantity,
    title: product.title,
    pic: sku.skuPic || product.pic,
    price,
    integral: product.integral,
    store: sku.stock,
    maxBuy: activity?.maxBuy ?? product.maxBuy,
    baseModelList: readJson<SkuProperty[]>(bought?.properties, []).map(({ value }) => ({ value })),
    isInvalid: bought && isOn(product.state) ? 0 : 1,
    isOtc: product.isOtc,
    isTimely: product.isTimely,
    productForm: product.productForm,
    productType: same(product.mode, 2) ? 2 : 1,
    deliverWay: product.deliverWay,
    merchantIds: product.merchantIds,
    activityType: activity?.type,
    activityState: activity && (isOn(activity.start) && !isOn(activity.end) ? 1 : 0),
    activityProductId: activity?.id,
    merchantId,
    merchantName: titleOf(merchantId),
    shopId,
    shopName: titleOf(shopId),
    payMethod,
    prepayment: same(payMethod, 2)
      ? instalment(price, product.prepaymentConfigure?.stagesNumber)
      : undefined,
  }
}
