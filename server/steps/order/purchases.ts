/*
 * Settles who buys, which product is meant and whether a purchase may go ahead. The checks read
 * their tables through the call and stop at the first broken rule through `refuse`, so a normal
 * return from `checkPurchase` means that the purchase passed them all. This code itself changes no
 * table: stock, the pieces of an activity and memberships are only compared.
 */
import type { User } from '@/records/user'
import { piecesLeft } from '@/rules/activity/activities'
import { isOn, same } from '@/rules/loose'
import { levelsNeeded } from '@/rules/member/member'
import { people } from '../../people'
import type { Call } from '../../platform'
import { refuse } from '../../table'
import { running } from '../../tables/activity/activities'
import { offers } from '../../tables/activity/offers'
import { levels, memberships } from '../../tables/member/memberships'
import { isStaff } from '../../tables/member/staff'
import type { KeptPurchase } from '../../tables/order/purchases'
import { products, sells, type ShopProduct } from '../../tables/product/products'
import { stores } from '../../tables/store/stores'
import { saleProblem } from '../activity/sales'

export const productOf = (call: Call, productId: number): ShopProduct =>
  call.rows(products).find(({ id }) => id === productId) ?? refuse('商品不存在或已下架')

/** Who pays an order and gets it: the customer that staff name, else whoever places it. */
export function buyerOf(call: Call): User {
  const { user, rows, data } = call
  if (!data.userId || same(data.userId, user.id)) return user
  if (!isStaff(call)) refuse('您没有为顾客下单的权限')
  return rows(people).find(({ id }) => same(id, data.userId)) ?? refuse('顾客不存在')
}

/** Refuses what cannot be sold: to this customer, from this store, in this quantity. */
export function checkPurchase(call: Call, wanted: KeptPurchase): void {
  const { rows } = call
  const { quantity } = wanted
  const product = productOf(call, wanted.productId)
  // Without a `skuId` the customer is asked to choose one; an id that the product lacks means that
  // the choice is gone.
  const sku =
    product.skus.find(({ skuId }) => skuId === wanted.skuId) ??
    refuse(wanted.skuId ? '商品已下架或失效' : '请选择商品规格')
  if (!isOn(product.state)) refuse('商品已下架或失效')
  // This has to come before the stock check: `NaN > stock` is false, so a quantity that is no
  // number would pass there.
  if (!Number.isInteger(quantity) || quantity < 1) refuse('请输入商品数量')
  if (quantity > Number(sku.stock)) refuse('库存不足')

  const store = rows(stores).find(({ id }) => id === wanted.merchantId)
  if (wanted.merchantId && !(store && sells(store, product))) refuse('该门店不售此商品')
  const shop = rows(stores).find(({ id }) => id === wanted.shopId)
  if (wanted.shopId && shop?.parentId !== wanted.merchantId) refuse('该小店不售此商品')

  const membership = rows(memberships).find(({ uid }) => uid === wanted.uid)
  if (levelsNeeded(product, rows(levels), membership, call.now))
    refuse('该产品为会员产品，请先成为会员')

  const offer = rows(offers).find(({ id }) => id === wanted.offerId)
  const activity = offer && running(offer, call)
  if (wanted.offerId) {
    // A missing offer leaves `activity` undefined and is refused here, which is why `activity!`
    // below holds.
    if (activity?.productId !== product.id) refuse('活动不存在')
    else if (!isOn(activity.start) || isOn(activity.end)) refuse('该活动未开始或已结束')
    else if (quantity > piecesLeft(activity)) refuse('库存不足')
    const problem = saleProblem(call.platform, wanted, activity!)
    if (problem) refuse(problem)
  }
  const { isSupportPrepayment } = product.prepaymentConfigure ?? {}
  if (wanted.payMethod === 2 && !(isOn(isSupportPrepayment) && quantity === 1))
    refuse('分期付款一次仅可购买一份')
  // An activity's own limit replaces the product's; 0 or none falls back to it. With 2 and 5,
  // three pieces are refused; with 0 and 5, three pass. If neither is set, the quantity has no
  // limit here.
  const maxBuy = Number(activity?.maxBuy || product.maxBuy)
  if (maxBuy && quantity > maxBuy) refuse(`非常的抱歉，本产品最多可购买${maxBuy}`)
}
