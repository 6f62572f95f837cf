import type { Coupon } from '@/records/coupon'
import type { Purchase } from '@/records/purchase'
import type { User } from '@/records/user'
import { CITY, deliveryOf, isCrossBorder, isGoods, MAIL, PICKUP } from '@/rules/delivery'
import { same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { buyerProblem, kindOfOrder, storeProblem } from '@/rules/order/checkout'
import { isDeliverable } from '@/rules/order/deliverySlots'
import { orderAmounts } from '@/rules/order/orderAmounts'
import { orderTypes } from '@/rules/orderTypes'
import { area, type Call } from '../../platform'
import { bookedWith } from '../../steps/clinic/bookings'
import { settingsOf } from '../../steps/order/heldOrder'
import {
  byForm,
  isPointsShop,
  newOrder,
  ownCoupons,
  place,
  priceOrder,
  addressOf,
} from '../../steps/order/newOrder'
import { buyerOf, checkPurchase } from '../../steps/order/purchases'
import { refuse } from '../../table'
import { offlineBalanceOf } from '../../tables/loyalty/wallet'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orderLine, orders } from '../../tables/order/orders'
import { purchaseRow, purchases, type KeptPurchase } from '../../tables/order/purchases'
import { parameters } from '../../tables/parameters'
import { bundleAt } from '../../tables/product/bundles'
import { postage } from '../../tables/product/freight'
import { products } from '../../tables/product/products'
import { stores, type KeptStore } from '../../tables/store/stores'

/** From the rows of a cart to an order that waits for its payment. */
export default area(({ get, post, once }) => {
  get('/api/purchase/freight', (call) => {
    return call.number('addressId') ? yuan(freightOf(call, rowsOf(call, named(call)))) : 0
  })

  /** The customer's coupons, the one that saves him most first; `isUse` says which suit the rows or the bundle. */
  get('/api/v3/coupon/use', (call): Coupon[] => {
    const bought = named(call)
    const { tier } = bundleAt(call, call.data.mergePriceId) ?? {}
    const rows = tier
      ? [{ price: tier.salePrice, quantity: call.number('quantity') }]
      : rowsOf(call, bought)
    const amount = orderAmounts({ rows }).due
    const saves = ({ isUse, couponFull, couponAmount }: Coupon) =>
      isUse && amount >= cents(couponFull) ? cents(couponAmount) : 0
    return ownCoupons(call, bought).toSorted((a, b) => saves(b) - saves(a))
  })

  post('/api/order/userInformation', (call) => ({
    kybalance: offlineBalanceOf(call, call.user.id),
  }))

  /**
   * Answers the id of the order that these rows make. Whoever asks again, since the answer never
   * reached him, gets the same order: as it is, or as he describes it now.
   */
  once('/api/order/save', (call) => {
    const { rows, user } = call
    const ids = askedIds(call)
    const former = rows(orders).find(
      ({ purchases: made }) => made[0]?.uid === user.id && idsOf(made) === ids.join(),
    )
    const booked = bookedWith(call, former ?? { purchases: named(call) })
    const id = place(call, former, () => {
      const bought = former?.purchases ?? named(call)
      if (bought.length && bought.length < ids.length) refuse('商品信息已变化，请重新确认')
      return drawUp(call, bought)
    })
    booked?.(rows(orders).find((order) => order.id === id)!)
    return id
  })
})

const idsOf = (rows: { id: number }[]) => rows.map(({ id }) => id).join()

/** The customer's own rows that `ids` names. */
const named = (call: Call): KeptPurchase[] => {
  const own = call.own(purchases)
  return askedIds(call).flatMap((asked) => own.find(({ id }) => same(id, asked)) ?? [])
}

const askedIds = ({ text }: Call) => [...new Set(text('ids').split(',').filter(Boolean))]

const rowsOf = (call: Call, bought: KeptPurchase[]) => {
  const buyer = buyerOf(call)
  return bought.map((row) => purchaseRow(row, call, buyer))
}

/** In cents; nothing for what nobody has to bring, or from a certain amount on. */
function freightOf(call: Call, rows: Purchase[]): number {
  const { Express_Fee, Free_Shipping } = settingsOf(call)
  const { goods } = orderAmounts({ rows })
  const isFree = cents(Free_Shipping) > 0 && goods >= cents(Free_Shipping)
  return postage(call, rows, isFree ? 0 : cents(Express_Fee))
}

/** The store that the call names, with the small shop that sold the rows. */
function sellerOf(call: Call, bought: KeptPurchase[]) {
  const { rows, number } = call
  const find = (id?: number): KeptStore | undefined => rows(stores).find((each) => each.id === id)
  const store = find(number('merchantId'))
  const sellers = bought.map((row) => `${row.merchantId ?? store?.id} ${row.shopId}`)
  if (new Set(sellers).size > 1) refuse('门店与门店之间不能一起下单')
  const shop = find(number('shopId') || bought[0]?.shopId)
  const isOwn = !!store && shop?.parentId === store.id
  const problem = storeProblem(isOwn ? shop : store)
  if (problem) refuse(problem)
  return { store: store!, shop: isOwn ? shop : undefined }
}

/** The order as the platform works it out; the call only says what its buyer has chosen. */
function drawUp(call: Call, bought: KeptPurchase[]): KeptOrder {
  const { user, number } = call
  if (!bought.length) refuse('商品已下单或已失效，请返回购物车')
  const buyer = buyerOf(call)
  const { store, shop } = sellerOf(call, bought)
  const soldAt = { uid: buyer.id, merchantId: store.id, shopId: shop?.id }
  // A limit holds for the order, in however many rows the same goods stand.
  const alike = (row: KeptPurchase) =>
    bought.filter(({ skuId, offerId }) => skuId === row.skuId && offerId === row.offerId)
  for (const row of bought) {
    const quantity = alike(row).reduce((sum, { quantity }) => sum + quantity, 0)
    checkPurchase(call, { ...row, ...soldAt, quantity })
  }
  const rows = rowsOf(call, bought)
  // At an offer's price and at the ordinary one, it is the same stock.
  const piecesOf = (skuId: number) =>
    rows.reduce((sum, row) => sum + (row.skuId === skuId ? row.quantity : 0), 0)
  if (rows.some(({ skuId, store }) => piecesOf(skuId) > Number(store))) refuse('库存不足')
  const kind = kindOfOrder(rows, {
    isCity: number('mode') === CITY,
    isPoints: isPointsShop(bought),
  })
  const byStaff = bought.some(({ addType }) => addType === 2)
  const { mode, address } = checkDelivery(call, rows, { kind, buyer, store, shop, byStaff })
  const freight = address ? freightOf(call, rows) : 0
  const amounts = priceOrder(call, bought, rows, { kind, freight, buyer })

  const isInstalments = amounts.deposit > 0
  const ownType = isInstalments ? orderTypes.instalments : byForm(rows, kind)
  const order = newOrder(call, {
    buyer,
    store,
    shop,
    mode,
    address,
    amounts,
    orderType: buyer === user ? ownType : orderTypes.staff,
    purchases: bought,
    products: rows.map((row) => {
      const product = call.rows(products).find((each) => each.id === row.productId)!
      return orderLine(
        product,
        product.skus.find(({ skuId }) => skuId === row.skuId)!,
        row,
      )
    }),
  })
  // Staff may not know where their customer lives; the store's address is no place to send it to.
  const isUnknown = byStaff && !address && mode === MAIL && rows.some(isGoods)
  if (isUnknown) order.address = ''
  if (kind === orderTypes.group) order.groupId = bought[0]!.aprId
  return order
}

interface Going {
  kind: number
  buyer: User
  store: KeptStore
  shop?: KeptStore
  /** Staff leave the way to the goods, and may not know where their customer lives. */
  byStaff: boolean
}

/** How the rows reach this buyer: the chosen way, if they can go it, and his address when they are brought. */
function checkDelivery(call: Call, rows: Purchase[], going: Going) {
  const { kind, buyer, store, shop, byStaff } = going
  const { text, number, now, rows: table } = call
  const config = table(parameters).find(({ type }) => type === 'shop_config')?.value
  const shopWays = shop && ((config as { deliverWay?: number[] })?.deliverWay ?? null)
  const { fixedWay, isJs, isGys, isFictitious } = deliveryOf(rows, { orderType: kind, shopWays })
  const mode = byStaff ? (fixedWay ?? MAIL) : number('mode')
  const address = mode === PICKUP || isFictitious ? undefined : addressOf(call, buyer)
  const isWrongWay =
    ![PICKUP, MAIL, CITY].includes(mode) ||
    (mode === PICKUP ? fixedWay === MAIL || isGys : fixedWay === PICKUP) ||
    (mode === CITY && !isJs)
  if (!isFictitious && isWrongWay) refuse('所选商品不支持该配送方式')
  const time = text('jsonDate')
  if (mode === CITY && time && !isDeliverable(time, new Date(now)))
    refuse('所选送达时间已过，请重新选择')
  const problem = buyerProblem({
    mode,
    byStaff,
    isFictitious,
    isCrossBorder: rows.some(isCrossBorder),
    merchantId: store.id,
    userName: text('userName'),
    phone: text('phone'),
    addressId: address?.id,
    idcard: text('idcard'),
  })
  if (problem) refuse(problem)
  return { mode, address }
}
