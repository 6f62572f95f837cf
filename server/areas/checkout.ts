/*
 * Turns chosen cart rows into an unpaid order, and answers beforehand what freight and coupons
 * they would have. Saving goes through drawUp, which settles the buyer, the seller, the delivery
 * and then the amounts, each step using what the earlier ones found and refusing the call on a
 * problem. Nothing is stored until drawUp has returned, when keepOrder takes the order in. Prices
 * come from the platform's tables; the amounts that the call brings are only compared with them.
 * Sums are reckoned in cents and written into the order through yuan.
 */
import type { Address } from '@/records/address'
import type { Coupon } from '@/records/coupon'
import type { Purchase } from '@/records/purchase'
import type { User } from '@/records/user'
import { buyerProblem, hasWallet, kindOfOrder, storeProblem, takesPoints } from '@/rules/checkout'
import { CITY, deliveryOf, isCrossBorder, isGoods, MAIL, PICKUP } from '@/rules/delivery'
import { isDeliverable } from '@/rules/deliverySlots'
import { isOn, same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { orderAmounts, type OrderAmounts } from '@/rules/orderAmounts'
import { orderTypes } from '@/rules/orderTypes'
import { keepOrder, releaseOrder, settingsOf } from '../orders'
import { people } from '../people'
import { area, dateText, type Call } from '../platform'
import { refuse } from '../table'
import { coupons, suits, takenCoupons } from '../tables/coupons'
import { orderLine, orders, type KeptOrder } from '../tables/orders'
import { parameters } from '../tables/parameters'
import { pointsOf } from '../tables/points'
import { products } from '../tables/products'
import { purchaseRow, purchases, type KeptPurchase } from '../tables/purchases'
import { isStaff } from '../tables/staff'
import { stores, type KeptStore } from '../tables/stores'
import { balanceOf, offlineBalanceOf } from '../tables/wallet'
import { addresses } from './addresses'
import { checkPurchase } from './purchases'

/** From the rows of a cart to an order that waits for its payment. */
export default area(({ get, post }) => {
  get('/api/purchase/freight', (call) => {
    // Without an address there is nothing to bring the rows to yet, so the answer is 0.
    return addressOf(call) ? yuan(freightOf(call, rowsOf(call, named(call)))) : 0
  })

  /** The customer's coupons, the one that saves him most first; `isUse` says which suit the rows. */
  get('/api/v3/coupon/use', (call): Coupon[] => {
    const bought = named(call)
    const amount = orderAmounts({ rows: rowsOf(call, bought) }).goods
    // A coupon that doesn't suit, or whose threshold isn't reached, counts as saving 0 and goes to
    // the back. With goods for 100, one of 30 off from 200 saves 0 and stands behind one of 10 off
    // from 100.
    const saves = ({ isUse, couponFull, couponAmount }: Coupon) =>
      isUse && amount >= cents(couponFull) ? cents(couponAmount) : 0
    return ownCoupons(call, bought).toSorted((a, b) => saves(b) - saves(a))
  })

  post('/api/order/userInformation', (call) => ({
    kybalance: offlineBalanceOf(call, call.user.id),
  }))

  /**
   * Answers the id of the order that these rows make. Whoever asks again, since the answer never
   * reached him, gets the same order, as he describes it now.
   */
  post('/api/order/save', (call) => {
    const { platform, rows, text } = call
    // The owner is read from the order's first row, not from the order, because an order placed by
    // staff carries their customer's uid. The ids are compared as one text, such as "3,5".
    const former = rows(orders).find(
      ({ purchases: made }) => made[0]?.uid === call.user.id && idsOf(made) === text('ids'),
    )
    if (!former) {
      const order = drawUp(call, named(call))
      keepOrder(platform, order)
      return order.id
    }
    // drawUp gives a new order state 1. One that has moved on from it isn't changed any more, only
    // its id is answered.
    if (former.state !== 1) return former.id
    const all = rows(orders)
    // The old order leaves the table and is released before the new one is drawn up, so that it
    // doesn't stand in the way of its own replacement when rows, coupons and balances are checked.
    all.splice(all.indexOf(former), 1)
    releaseOrder(platform, former)
    // Stays the former order unless drawUp succeeds, so finally puts back either the new one or
    // the old. A refusal still reaches the customer, but his earlier order isn't lost.
    let order = former
    try {
      // Works from the rows kept in the order, and keeps the id that the customer may already
      // have.
      order = { ...drawUp(call, former.purchases), id: former.id }
    } finally {
      keepOrder(platform, order)
    }
    return order.id
  })
})

const idsOf = (rows: { id: number }[]) => rows.map(({ id }) => id).join()

/** The customer's own rows that `ids` names. */
const named = ({ rows, user, text }: Call): KeptPurchase[] => {
  // Ids are compared as whole texts, so "1" doesn't pick row 12. An id that isn't his, or is gone,
  // is left out without a word.
  const ids = text('ids').split(',')
  return rows(purchases).filter(({ id, uid }) => uid === user.id && ids.includes(String(id)))
}

const rowsOf = (call: Call, bought: KeptPurchase[]) => bought.map((row) => purchaseRow(row, call))

/** One of the caller's own addresses; staff may name one of any customer. */
const addressOf = (call: Call): Address | undefined =>
  call
    .rows(addresses)
    .find(({ id, uid }) => same(id, call.data.addressId) && (uid === call.user.id || isStaff(call)))

/** Who pays the order and gets it: the customer that staff name, else whoever places it. */
function buyerOf(call: Call): User {
  const { user, rows, data } = call
  // Must return the very user object of the call: drawUp and workOut tell an order for somebody
  // else by buyer !== user, which compares objects and not ids.
  if (!data.userId || same(data.userId, user.id)) return user
  if (!isStaff(call)) refuse('您没有为顾客下单的权限')
  return rows(people).find(({ id }) => same(id, data.userId)) ?? refuse('顾客不存在')
}

/** In cents; nothing for what nobody has to bring, or from a certain amount on. */
function freightOf(call: Call, rows: Purchase[]): number {
  const { Express_Fee, Free_Shipping } = settingsOf(call)
  const { goods } = orderAmounts({ rows })
  // A Free_Shipping of 0 means that no amount makes it free, not that every amount does. With 99
  // set, goods for 98.99 pay the fee and goods for 99.00 don't.
  const isFree = cents(Free_Shipping) > 0 && goods >= cents(Free_Shipping)
  return rows.some(isGoods) && !isFree ? cents(Express_Fee) : 0
}

/** What the customer has taken and not spent; `id` is that of his own piece. */
function ownCoupons(call: Call, bought: KeptPurchase[]): Coupon[] {
  const { rows, user } = call
  // Takes for granted that the product of each row is still in the table.
  const goods = bought.map(({ productId }) => rows(products).find(({ id }) => id === productId)!)
  return rows(takenCoupons)
    .filter(({ uid, orderId }) => uid === user.id && !orderId)
    .flatMap(({ id, couponId }) => {
      const coupon = rows(coupons).find((each) => each.id === couponId)
      // A piece whose coupon no longer exists is dropped from the list.
      if (!coupon) return []
      // A coupon must suit every product bought. With no rows at all it counts as suiting.
      const isUse = goods.every((product) => suits(coupon, product, call))
      return [{ ...coupon, id, userCount: 1, isUse }]
    })
}

/** The store that the call names, with the small shop that sold the rows. */
function sellerOf(call: Call, bought: KeptPurchase[]) {
  const { rows, number } = call
  const find = (id?: number): KeptStore | undefined => rows(stores).find((each) => each.id === id)
  const store = find(number('merchantId'))
  // Needs at least one row; drawUp refuses an empty choice before it comes here.
  const [{ shopId }] = bought
  // A seller is a pair of store and small shop, and a row without a store counts for the one that
  // the call names. Rows "15 31" and "15 32" are two sellers and are refused.
  const sellers = bought.map((row) => `${row.merchantId ?? store?.id} ${row.shopId}`)
  if (new Set(sellers).size > 1) refuse('门店与门店之间不能一起下单')
  const shop = find(number('shopId') || shopId)
  // A shop counts only if it belongs to the named store; otherwise the store itself is the seller.
  const isOwn = !!store && shop?.parentId === store.id
  const problem = storeProblem(isOwn ? shop : store)
  if (problem) refuse(problem)
  // The store is taken as present, which rests on storeProblem naming a problem for a missing one.
  return { store: store!, shop: isOwn ? shop : undefined }
}

/** The order as the platform works it out; the call only says what its buyer has chosen. */
function drawUp(call: Call, bought: KeptPurchase[]): KeptOrder {
  const { user, text, number, now, newId } = call
  if (!bought.length) refuse('商品已下单或已失效，请返回购物车')
  const buyer = buyerOf(call)
  const { store, shop } = sellerOf(call, bought)
  const soldAt = { uid: buyer.id, merchantId: store.id, shopId: shop?.id }
  // Each row is checked again as if the buyer had it from this seller, since the cart row carries
  // the uid of whoever placed it. The kept rows aren't changed by this.
  for (const row of bought) checkPurchase(call, { ...row, ...soldAt })
  const rows = rowsOf(call, bought)
  const isPoints = bought.some(({ purchaseType }) => purchaseType === 2)
  const kind = kindOfOrder(rows, { isCity: number('mode') === CITY, isPoints })
  const byStaff = bought.some(({ addType }) => addType === 2)
  // Comes before the freight, because only a delivery that has an address costs any.
  const { mode, address } = checkDelivery(call, rows, { kind, store, shop, byStaff })
  const freight = address ? freightOf(call, rows) : 0
  const amounts = workOut(call, bought, rows, { kind, freight, buyer })

  // The id is kept only if the coupon went into the sum. It names the customer's own piece, not
  // the kind of coupon.
  const coupon = amounts.coupon === undefined ? undefined : number('couponId')
  // An amount of 0 is left out of the order instead of being written as zero.
  const optional = (amount: number | undefined) => (amount ? yuan(amount) : undefined)
  const isInstalments = amounts.deposit > 0
  // The order's code is made from this id and has eight digits: id 12 gives 12 × 7919 = 95028 and
  // so 10095028. The remainder keeps it below 100000000.
  const id = newId()
  return {
    id,
    uid: buyer.id,
    code: String(10_000_000 + ((id * 7919) % 90_000_000)),
    state: 1,
    orderType:
      buyer !== user
        ? orderTypes.staff
        : isInstalments
          ? orderTypes.instalments
          : byForm(rows, kind),
    mode,
    isOtc: rows.some(({ isOtc }) => isOn(isOtc)) ? 1 : 0,
    createDate: dateText(now),
    note: text('node'),
    deliveryTime: mode === CITY ? text('jsonDate') : undefined,
    money: yuan(amounts.goods),
    expressFee: optional(amounts.freight),
    discountMoney: isPoints ? amounts.integral : optional(amounts.coupon),
    balancePayMoney: optional(amounts.wallet),
    offlinePaymentMoney: optional(amounts.offline),
    payPointMoney: optional(amounts.points),
    actualMoney: 0,
    payMoney: yuan(amounts.due),
    integral: isPoints ? amounts.integral : undefined,
    integralshop: isPoints ? 1 : undefined,
    name: address?.name ?? text('userName'),
    phone: address?.phone ?? text('phone'),
    address: address ? address.address + address.house : (shop ?? store).address,
    merchantId: store.id,
    merchantName: store.title,
    merchantPhone: (shop ?? store).phone,
    shopId: shop?.id,
    shopName: shop?.title,
    shopAddress: shop?.address,
    isReminder: 0,
    isRefundStock: 0,
    isEvaluate: 0,
    configure: isInstalments ? { payMethod: 'fq', prepayment: yuan(amounts.deposit) } : undefined,
    products: rows.map((row) => {
      const product = call.rows(products).find((each) => each.id === row.productId)!
      return orderLine(
        product,
        product.skus.find(({ skuId }) => skuId === row.skuId)!,
        row,
      )
    }),
    purchases: bought,
    couponId: coupon,
  }
}

function byForm(rows: Purchase[], kind: number): number {
  // The first row speaks for the whole order, and a missing form counts as 1. Only an ordinary
  // order is told apart by form: 2 makes it a service order, any other but 1 an online one.
  const form = Number(rows[0]!.productForm ?? 1)
  if (kind !== orderTypes.ordinary || form === 1) return kind
  return form === 2 ? orderTypes.service : orderTypes.online
}

interface Going {
  kind: number
  store: KeptStore
  shop?: KeptStore
  /** Staff leave the way to the goods, and may not know where their customer lives. */
  byStaff: boolean
}

/** How the rows reach this buyer: the chosen way, if they can go it, and his address when they are brought. */
function checkDelivery(call: Call, rows: Purchase[], { kind, store, shop, byStaff }: Going) {
  const { text, number, now, rows: table } = call
  const config = table(parameters).find(({ type }) => type === 'shop_config')?.value
  // Undefined where no small shop sells, but null where one does and no ways are configured;
  // deliveryOf is given the difference.
  const shopWays = shop && ((config as { deliverWay?: number[] })?.deliverWay ?? null)
  const { fixedWay, isJs, isGys, isFictitious } = deliveryOf(rows, { orderType: kind, shopWays })
  // For a staff order the call's own mode is ignored: the goods' fixed way holds, or mail if they
  // have none.
  const mode = byStaff ? (fixedWay ?? MAIL) : number('mode')
  // Picking up and goods that aren't physical need no address, so one sent along is dropped, and
  // with it the freight.
  const address = mode === PICKUP || isFictitious ? undefined : addressOf(call)
  // A way is wrong if it isn't one of the three, if it goes against the way fixed by the goods, or
  // if it is pickup for isGys goods or city delivery for goods that aren't isJs.
  const isWrongWay =
    ![PICKUP, MAIL, CITY].includes(mode) ||
    (mode === PICKUP ? fixedWay === MAIL || isGys : fixedWay === PICKUP) ||
    (mode === CITY && !isJs)
  if (!isFictitious && isWrongWay) refuse('所选商品不支持该配送方式')
  const time = text('jsonDate')
  // A city order without a time passes here; only a time that was chosen is held against the
  // clock.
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

/** What it comes to by the platform's own prices; refused where the buyer was shown something else. */
function workOut(
  call: Call,
  bought: KeptPurchase[],
  rows: Purchase[],
  { kind, freight, buyer }: { kind: number; freight: number; buyer: User },
): OrderAmounts {
  const { user, data } = call
  const { couponId, payIntegral, balancePayMoney, offlinePaymentMoney } = data
  // Coupons and balances below are looked up for the caller, not the buyer, so in an order for a
  // customer they would come out of the staff member's own.
  if (buyer !== user && (couponId || payIntegral || balancePayMoney || offlinePaymentMoney))
    refuse('为顾客下单不能使用优惠券、积分和余额')
  const config = settingsOf(call)
  const held = pointsOf(call, buyer.id)
  // One order can fall under several types, and points may be used if any of them takes points. An
  // ordinary order of a service product is asked both as ordinary and as service.
  const kinds = [kind, byForm(rows, kind), deliveryOf(rows).isJs ? orderTypes.city : kind]
  const usesPoints = isOn(payIntegral)
  if (usesPoints && !kinds.some((type) => takesPoints(config, type))) refuse('该订单不能使用积分')
  // A coupon that isn't his, is spent or doesn't suit is simply not found here; the refusal
  // follows once the amounts are known.
  const coupon = ownCoupons(call, bought).find(({ id, isUse }) => isUse && same(id, couponId))
  const amounts = orderAmounts({
    rows,
    freight: yuan(freight),
    coupon,
    points: usesPoints ? { held, ratio: config.Deduction_Ratio } : undefined,
    wallet: hasWallet(config) && balancePayMoney ? balanceOf(call, user.id) : undefined,
    offline:
      isOn(config.is_open_OfflinePayment) && offlinePaymentMoney
        ? offlineBalanceOf(call, user.id)
        : undefined,
  })
  // One row from an activity frees the whole order from the minimum. The goods are measured
  // against it, without the freight.
  const isActivity = rows.some(({ activityType }) => activityType)
  const minimum = cents(config.Min_Order_Money)
  if (!isActivity && amounts.goods < minimum) refuse(`最小下单金额为${yuan(minimum)}元`)
  // Here points are the price itself, unlike the deduction above, so the buyer must hold all of
  // them.
  if (kind === orderTypes.points && amounts.integral > held)
    refuse(`${buyer === user ? '您' : '顾客'}的积分余额为${held}，不足以购买该产品`)
  if (couponId && amounts.coupon === undefined) refuse('所选优惠券不能用于该订单，请重新选择')
  // What the app showed as paid from the balances must equal what was worked out, to the cent. If
  // it sent 20.00 and the balance now covers 15.00, 2000 differs from 1500 and the order is
  // refused instead of charging another sum.
  const isChanged =
    cents(balancePayMoney) !== (amounts.wallet ?? 0) ||
    cents(offlinePaymentMoney) !== (amounts.offline ?? 0)
  if (isChanged) refuse('订单金额有变动，请返回后重新下单')
  return amounts
}
