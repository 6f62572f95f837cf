import { piecesLeft } from '@/rules/activity/activities'
import { isOn, same } from '@/rules/loose'
import { levelsNeeded } from '@/rules/member/member'
import { area, type Call } from '../../platform'
import { refuse } from '../../table'
import { offers, running } from '../../tables/activity/activities'
import { saleProblem } from '../../steps/activity/sales'
import { levels, memberships } from '../../tables/member/memberships'
import {
  cart,
  piecesInCart,
  purchaseRow,
  purchases,
  type KeptPurchase,
} from '../../tables/order/purchases'
import { products, sells, type ShopProduct } from '../../tables/product/products'
import { stores } from '../../tables/store/stores'

/** Carts: what customers mean to buy, and what they buy at once. */
export default area(({ get, post, once }) => {
  /** The rows named by `ids`, else those of one cart. */
  get('/api/purchase/list', (call) => {
    const ids = call.text('ids').split(',').filter(Boolean)
    const asked = ids.length
      ? call.own(purchases).filter(({ id }) => ids.includes(String(id)))
      : cart(call)
    return asked.map((row) => purchaseRow(row, call))
  })

  get('/api/purchase/count', piecesInCart)

  once('/api/purchase/cart', (call) => {
    const wanted = asked(call)
    const twin = cart(call, wanted).find(
      (row) =>
        row.skuId === wanted.skuId &&
        row.merchantId === wanted.merchantId &&
        row.shopId === wanted.shopId &&
        row.offerId === wanted.offerId,
    )
    const quantity = wanted.quantity + (twin?.quantity ?? 0)
    // Places in groups and bargained pieces lie in no cart.
    checkPurchase(call, { ...wanted, aprId: undefined, quantity })
    if (twin) twin.quantity += wanted.quantity
    else call.rows(purchases).push({ ...wanted, payMethod: undefined })
  })

  once('/api/purchase/direct/buy', (call) => {
    const wanted = asked(call)
    checkPurchase(call, wanted)
    call.rows(purchases).push({ ...wanted, isDirect: true })
    return String(wanted.id)
  })

  post('/api/purchase/quantity', (call) => {
    const row =
      call.own(purchases).find(({ id }) => id === call.number('id')) ?? refuse('购物车商品不存在')
    const quantity = call.number('quantity')
    checkPurchase(call, { ...row, quantity })
    row.quantity = quantity
  })

  post('/api/purchase/deletes', (call) => {
    const ids = call.text('ids').split(',')
    const gone = new Set(call.own(purchases).filter(({ id }) => ids.includes(String(id))))
    const all = call.rows(purchases)
    all.splice(0, all.length, ...all.filter((row) => !gone.has(row)))
  })
})

const productOf = (call: Call, productId: number): ShopProduct =>
  call.rows(products).find(({ id }) => id === productId) ?? refuse('商品不存在或已下架')

/** The purchase that a call describes, not kept yet. */
function asked(call: Call): KeptPurchase {
  const { number, user, newId } = call
  const product = productOf(call, number('productId'))
  return {
    id: newId(),
    uid: user.id,
    productId: product.id,
    skuId: number('skuId'),
    quantity: number('quantity'),
    merchantId: number('merchantId') || undefined,
    shopId: number('shopId') || undefined,
    offerId: number('activityId') || undefined,
    aprId: number('aprId') || undefined,
    payMethod: number('payMethod') || undefined,
    purchaseType: same(product.mode, 2) ? 2 : 1,
    addType: number('addType') === 2 ? 2 : 1,
  }
}

/** Refuses what cannot be sold: to this customer, from this store, in this quantity. */
export function checkPurchase(call: Call, wanted: KeptPurchase): void {
  const { rows } = call
  const { quantity } = wanted
  const product = productOf(call, wanted.productId)
  const sku =
    product.skus.find(({ skuId }) => skuId === wanted.skuId) ??
    refuse(wanted.skuId ? '商品已下架或失效' : '请选择商品规格')
  if (!isOn(product.state)) refuse('商品已下架或失效')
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
    if (activity?.productId !== product.id) refuse('活动不存在')
    else if (!isOn(activity.start) || isOn(activity.end)) refuse('该活动未开始或已结束')
    else if (quantity > piecesLeft(activity)) refuse('库存不足')
    const problem = saleProblem(call.platform, wanted, activity!)
    if (problem) refuse(problem)
  }
  const { isSupportPrepayment } = product.prepaymentConfigure ?? {}
  if (wanted.payMethod === 2 && !(isOn(isSupportPrepayment) && quantity === 1))
    refuse('分期付款一次仅可购买一份')
  const maxBuy = Number(activity?.maxBuy || product.maxBuy)
  if (maxBuy && quantity > maxBuy) refuse(`非常的抱歉，本产品最多可购买${maxBuy}`)
}
