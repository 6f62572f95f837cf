/*
 * Answers the calls that a store's own people make at their counter: figures, lists of orders, and
 * handing over, shipping or splitting parcels. The reading routes take the orders that the
 * imported lookups grant to the call, narrow them by filters and turn them into rows or sums. The
 * writing routes find one order, pick its parcels and refuse what does not fit before they pass
 * anything on to the delivery steps. Nothing is kept between calls here; changes are made to the
 * kept orders by those steps.
 */
import type { Loose } from '@/records/loose'
import type { StoreFigures, StoreParcel } from '@/records/storeOrder'
import { COURIER, MAIL, PICKUP } from '@/rules/delivery'
import { same } from '@/rules/loose'
import { yuan } from '@/rules/money'
import { orderStates as S } from '@/rules/order/order'
import { orderTypes } from '@/rules/orderTypes'
import { daysOf, during, type Period } from '@/rules/periods'
import { readFields, text } from '../../fields'
import { sentRecords } from '../../lines'
import { area, type Call } from '../../platform'
import {
  handOver,
  parcelsOf,
  refuseHeld,
  ship,
  splitOff,
  type Carriage,
} from '../../steps/order/deliveries'
import { latestPage } from '../../steps/order/askedOrders'
import { standingOf } from '../../steps/order/orderRecord'
import {
  isNamed,
  isWaitingFor,
  orderAtCounter,
  orderRow,
  ordersAtCounter,
  ordersOf,
  requestsToReview,
  servedOrder,
  serves,
} from '../../steps/order/storeDesk'
import { figuresOf, receiptsOf, type Receipt } from '../../steps/store/receipts'
import { refuse } from '../../table'
import { askedStores } from '../../tables/member/staff'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { isParcel, isWaiting, stateOf, whyHeld } from '../../tables/order/orderState'
import { products } from '../../tables/product/products'

/**
 * A shop goes before a merchant: with both sent, only shopId is used, and an empty shopId falls
 * through to merchantId.
 */
const served = (call: Call, find: typeof ordersOf): KeptOrder[] =>
  find(call, call.data.shopId || call.data.merchantId)
/** Packaging has lists of its own. */
const asked = (...of: Parameters<typeof served>): KeptOrder[] =>
  served(...of).filter(({ orderType }) => !same(orderType, orderTypes.packaging))

/** What has come in by these orders; a small shop has no other money. */
function receiptsAtDesk(call: Call): Receipt[] {
  // Orders are matched by identity further down, so the set must hold the kept objects themselves
  // and not copies. It is built with served, so packaging orders are not left out here.
  const own = new Set(served(call, ordersOf))
  // Once a shop is named this list is empty, and a receipt counts only through one of the shop's
  // orders. Otherwise a receipt of an asked store counts even if it belongs to no order.
  const stores = call.data.shopId ? [] : askedStores(call)
  const sellers = [...own].map(({ merchantId }) => merchantId)
  // Receipts are asked for by store, so the sellers of the orders must be named as well. That also
  // brings in their receipts for other orders, which the filter drops again.
  return receiptsOf(call, [...stores, ...sellers]).filter(
    ({ storeId, order }) => stores.includes(storeId) || (order && own.has(order)),
  )
}

/** How a parcel goes, as a form has sent it. */
function carriage(call: Call): Carriage {
  // The way decides which fields are read, so a courier's form is never asked for a tracking
  // number. Pickup is refused here, because the confirm route deals with it before it calls this.
  const mode = call.number('mode')
  if (mode === MAIL)
    return readFields(call, {
      express: text('请选择快递公司'),
      expressNo: text('请输入快递单号', 60),
    })
  if (mode !== COURIER) refuse('请选择发货方式')
  return readFields(call, {
    deliveryUserName: text('请输入配送人员姓名', 60),
    deliveryUserPhone: text('请输入配送人员电话', 60),
  })
}

/** The counter of a store: what it does about its customers' orders with its own people's tokens. */
export default area(({ get, once, platform }) => {
  get('/api/order/statistics', (call): StoreFigures => {
    const own = asked(call, ordersOf)
    // The standing of each order is worked out once and then tested against all three codes below.
    const atCounter = asked(call, ordersAtCounter).map((order) => standingOf(order, call))
    // The codes do not follow the names of the figures: t3 counts code 2, t4 counts code 3, and
    // toBeWrittenOff counts code 4.
    const count = (typeState: number) =>
      atCounter.filter((order) => isWaitingFor(typeState, order)).length
    const receipts = receiptsAtDesk(call)
    // One reading of the receipts is cut four times, so an order paid today can show in the
    // figures of several periods.
    const soldIn = (period: Period) => {
      const days = daysOf(period, call.now)
      const { validOrder: total, turnover } = figuresOf(receipts, during(...days))
      return { total, money: yuan(turnover) }
    }
    const [d, y] = [soldIn('today'), soldIn('yesterday')]
    const [w, m] = [soldIn('week'), soldIn('month')]
    return {
      t3: count(2),
      t4: count(3),
      toBeWrittenOff: count(4),
      t12: requestsToReview(call, own).length,
      dTotal: d.total,
      yTotal: y.total,
      wTotal: w.total,
      mTotal: m.total,
      dMoney: d.money,
      yMoney: y.money,
      wMoney: w.money,
      mMoney: m.money,
    }
  })

  get('/api/order/merchant/list', (call) => {
    const search = call.text('search').trim()
    // Compares by prefix, so createDate has to begin with the day written just as platform.today()
    // writes it.
    const isToday = ({ createDate }: KeptOrder) => createDate.startsWith(platform.today())
    // Only the text 'true' limits the list to today; a missing value or 'false' leaves all days
    // in.
    const found = asked(call, ordersAtCounter)
      .filter((order) => isNamed(order, search))
      .filter((order) => call.data.isToDay !== 'true' || isToday(order))
    return latestPage(call, found).map((order) => orderRow(order, call))
  })

  get('/api/merchant/printOrderInfo', (call) => {
    const { id } = servedOrder(call)
    return { msg: `订单${id}已发送到打印机` }
  })

  /** Tells a customer that his goods are ready. */
  get('/api/wxmes/send', (call) => {
    const order = orderAtCounter(call, call.data.orderId)
    if (stateOf(order, call) !== S.ready) refuse('订单状态已变化，请刷新后再试')
  })

  once('/api/order/confirm', (call) => {
    const { deliverId } = call.data
    const order = orderAtCounter(call)
    // Without a deliverId every part of the order is meant, and an order without parts gives an
    // empty list.
    const named = (order.deliverList ?? []).filter(({ id }) => !deliverId || same(id, deliverId))
    if (same(call.data.mode, PICKUP)) {
      const atCounter = named.filter(({ mode }) => mode === PICKUP)
      // A part that is named goes on even if it no longer waits. Of three pickup parts with one
      // already handed over, a call that names none passes on the other two.
      return handOver(platform, order, deliverId ? atCounter : atCounter.filter(isWaiting))
    }
    const how = carriage(call)
    const parcels = named.filter(isParcel).filter((part) => deliverId || isWaiting(part))
    if (!parcels.length) refuse('没有要发货的商品')
    // All of them leave, or none.
    for (const parcel of parcels) refuseHeld(order, parcel, call)
    // This needs a loop of its own: in a shared one the first parcel would have left before the
    // second was refused.
    for (const parcel of parcels) ship(platform, order, parcel, how)
  })

  // Parcels of an order

  get('/api/v3/order/deliver/page', (call) => {
    const order = servedOrder(call, call.data.orderId)
    // A product that is no longer found gives undefined, which JSON.stringify leaves out, so
    // history then reads {}.
    const numberOf = (id: number) =>
      call.rows(products).find((product) => product.id === id)?.productNumber
    // The messages are taken off each parcel before it is sent, and a reason for holding is looked
    // up only while the parcel still waits.
    const list = parcelsOf(order).map(({ messages, ...parcel }): StoreParcel => ({
      ...parcel,
      held: isWaiting(parcel) ? whyHeld(order, parcel, call) : undefined,
      extendDTOList: parcel.extendDTOList.map((item) => ({
        ...item,
        history: JSON.stringify({ productNumber: numberOf(item.productId) }),
      })),
    }))
    return { list, total: list.length }
  })

  /** So many pieces of some lines leave in a parcel of their own. */
  once('/api/v3/order/deliver/split', (call) => {
    const wanted = sentRecords<{ id: Loose; quantity: Loose }>(call.data.list)
    // The search runs over the orders of all stores, so the check by serves must follow. A foreign
    // parcel gets the same answer as an unknown one.
    const order = call
      .rows(orders)
      .find(({ deliverList }) => deliverList?.some(({ id }) => same(id, call.data.id)))
    if (!order || !serves(call, order)) return refuse('发货单不存在')
    const part = order.deliverList!.find(({ id }) => same(id, call.data.id))!
    // Gives one number for each item of the part, in the same order, with 0 for lines not named. A
    // line sent twice with 2 and 1 pieces counts as 3. The sent ids are compared with
    // orderProductId, not with an id of the item.
    const taken = part.extendDTOList.map(({ orderProductId }) => {
      const named = wanted.filter(({ id }) => same(id, orderProductId))
      return named.reduce((sum, { quantity }) => sum + Number(quantity), 0)
    })
    splitOff(platform, order, part, taken)
  })
})
