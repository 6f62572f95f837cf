/*
 * Serves orders to the customers who placed them, and lets those who look after the store read
 * some of the same data. Reading goes through a shared list of readable orders, while steps that
 * change something start from the caller's own orders, so a store cannot cancel, delete or receive
 * through these routes. Whether a step is open is judged from the order's record at the time of
 * the call. Registrations and a few other kinds of order are offered to their own handlers first.
 */
import type { Parcel, ShipmentItem, Track } from '@/records/order'
import { isOn, same } from '@/rules/loose'
import { allowedSteps, isRefunding, orderStates as S } from '@/rules/order/order'
import { orderTypes } from '@/rules/orderTypes'
import { area, type Call } from '../../platform'
import { cancelRegistration, registrationList } from '../../steps/clinic/registrations'
import { askedOrders, ownOrder, ownOrders } from '../../steps/order/askedOrders'
import { deliveryRole, isUnderWay, parcelsOf, receive } from '../../steps/order/deliveries'
import { isCardUsed, orderRecord, stagesOf } from '../../steps/order/orderRecord'
import { otherOrder } from '../../steps/order/otherOrders'
import { cancelOrder } from '../../steps/order/refunds'
import { orderAtCounter, serves } from '../../steps/order/storeDesk'
import { OUTSIDE, refuse } from '../../table'
import { printCode } from '../../tables/codes'
import { isStaff, managedStores } from '../../tables/member/staff'
import { afterSales, type KeptAfterSale } from '../../tables/order/afterSales'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { stateOf } from '../../tables/order/orderState'
import { cancelPayments } from '../../tables/order/payments'
import { isUnderReview } from '../../tables/packaging/transfers'
import { products } from '../../tables/product/products'

/** An order is read by its customer and by those who look after its store. */
const readable = (call: Call): KeptOrder[] => {
  // Needed only for packaging, where shopId names the store that buys; callers who are not staff
  // get no stores.
  const stores = isStaff(call) ? managedStores(call).map(({ id }) => id) : []
  const isOfStore = (order: KeptOrder) =>
    serves(call, order) ||
    (same(order.orderType, orderTypes.packaging) && stores.some((id) => same(id, order.shopId)))
  // Without a visitor the orders of stores are not searched at all.
  const ofStores = call.visitor ? call.rows(orders).filter(isOfStore) : []
  // An order that the caller both placed and looks after is in here twice. The users of this list
  // look for a match, which that does not disturb; a count would be wrong.
  return [...ownOrders(call), ...ofStores]
}
/**
 * What is not among the readable orders is left to orderAtCounter, which gets the value as it was
 * sent and not the number.
 */
const readableOrder = (call: Call, field = 'id'): KeptOrder =>
  readable(call).find(({ id }) => id === call.number(field)) ??
  orderAtCounter(call, call.data[field])

/**
 * A parcel without items passes undefined here and gets no product instead of an error.
 */
const productOf = ({ rows }: Call, item?: Pick<ShipmentItem, 'productId'>) =>
  rows(products).find(({ id }) => id === item?.productId)

export default area(({ get, post, once, platform }) => {
  platform.roles.push(deliveryRole)

  get('/api/order/list', (call) =>
    same(call.data.orderType, orderTypes.registration)
      ? registrationList(call)
      : askedOrders(call, ownOrders(call)),
  )

  // Other kinds come first, because readableOrder looks only among orders and may refuse an id
  // that belongs elsewhere.
  get('/api/order/detail', (call) => otherOrder(call) ?? orderRecord(readableOrder(call), call))

  /** How many orders of a customer stand where. */
  get('/api/order/quantityCensus', (call) => {
    // A caller who is not known gets zeros and no refusal.
    const mine = call.visitor ? ownOrders(call) : []
    const counted = mine
      .filter(({ orderType }) => !same(orderType, call.data.neOrderType))
      .map((order) => stateOf(order, call))
    // Several states can make one figure: two shipped orders and one arrived order give 3 in
    // toBeSignedIn. Of the four figures, completed alone is sent as text.
    const count = (...states: number[]) => counted.filter((state) => states.includes(state)).length
    return {
      toBePaid: count(S.unpaid),
      toBeShipped: count(S.paid),
      toBeSignedIn: count(S.shipped, S.arrived),
      completed: String(count(S.completed)),
    }
  })

  // What the customer does about his order

  const allowed = (call: Call, step: 'cancel' | 'remind' | 'receive', field?: string) => {
    const order = ownOrder(call, field)
    // The steps are worked out afresh, so a button on a page opened earlier does not help once the
    // order has moved on.
    if (!allowedSteps(orderRecord(order, call))[step]) refuse('订单状态已变化，请刷新后再试')
    return order
  }

  once('/api/order/cancel', (call) => {
    // A true answer means that the call was about a registration and is already dealt with; no
    // order is looked up then.
    if (cancelRegistration(call)) return
    const order = allowed(call, 'cancel')
    if (isUnderReview(call.rows, order.id)) refuse('转账回执正在审核中，暂不能取消')
    // Stands after both refusals, so a cancellation that is turned down leaves the payments as
    // they were.
    cancelPayments(call, 'order', order.id)
    cancelOrder(platform, order)
  })

  once('/api/order/delete', (call) => {
    const order = ownOrder(call)
    const { state } = orderRecord(order, call)
    // Takes the state from the record, not from the kept order. Any state outside this list keeps
    // the order from being deleted, and a refund under way gets a message of its own.
    const isOver = [S.cancelled, S.refunded, S.closed, 43].some((ended) => ended === state)
    if (!isOver) refuse(isRefunding({ state }) ? '退款还没有完成，暂不能删除' : '订单还没有结束')
    // The row is only marked and stays in the table.
    order.isDeleted = true
  })

  once('/api/order/reminderOrder', (call) => {
    allowed(call, 'remind', 'orderId').isReminder = 0
  })

  once('/api/order/receiving', (call) => {
    receive(allowed(call, 'receive').deliverList!)
  })

  // Its parcels

  post('/api/order/deliverExtend', (call): Parcel[] =>
    parcelsOf(readableOrder(call)).map(({ messages, extendDTOList, ...parcel }) => ({
      ...parcel,
      supplierName: productOf(call, extendDTOList[0])?.brandName,
      logistics:
        messages?.[0] && JSON.stringify({ context: messages[0].context, time: messages[0].ftime }),
      extendDTOList: extendDTOList.map((item) => ({
        ...item,
        quantity: item.deliverQuantity,
        productNumber: productOf(call, item)?.productNumber,
      })),
    })),
  )

  /** The way of a parcel, for its customer and its store; `type` 1 names one that is sent back. */
  get('/api/deliver/detail', (call): Track => {
    const id = call.number('id')
    const known = readable(call)
    // For goods sent back, the id is that of the parcel they came in, kept as deliverId, and not
    // the id of the request. The request must also belong to an order that the caller can read.
    const isSentBack = ({ orderId, deliverId }: KeptAfterSale) =>
      deliverId === id && known.some((order) => order.id === orderId)
    const parcel = isOn(call.data.type)
      ? call.rows(afterSales).find(isSentBack)
      : known.flatMap(parcelsOf).find((each) => each.id === id)
    // Requests and parcels carry the same four fields, so both can be read here alike.
    const { express, expressNo, mobile, messages } = parcel ?? refuse('没有找到物流信息')
    return { express, expressNo, mobile, messages }
  })

  once('/api/order/newReceiving', (call) => {
    const id = call.number('id')
    // Searches the caller's own orders only, unlike the tracking route above: a store can follow a
    // parcel but not confirm it.
    const parcel = ownOrders(call)
      .flatMap(({ deliverList = [] }) => deliverList)
      .find((each) => each.id === id)
    if (!parcel) return refuse('没有找到物流信息')
    // Stops a second confirmation of the same parcel as well as one that comes too early.
    if (!isUnderWay(parcel)) refuse('该包裹还没有发货，或已确认收货')
    receive([parcel])
  })

  // What hangs on orders of particular kinds

  get('/api/v3/secondary/card/isVerification', (call) =>
    isCardUsed(orderRecord(ownOrder(call, 'orderId'), call)),
  )

  get('/api/v3/morvane/order/stages', (call) => stagesOf(ownOrder(call, 'orderId')))

  /** For both sides of a packaging order. */
  get('/api/v3/morvane/customized/order/detail', (call) => {
    // Null tells the page that the order has no request behind it, which is different from a
    // refusal.
    const { requestId } = readableOrder(call, 'orderId')
    return requestId ? { id: requestId } : null
  })

  get('/api/v3/openAuthority/open/info', (call) => {
    const { id, name, phone } = ownOrder(call, 'orderId')
    return {
      id,
      title: `${name}的店`,
      phone,
      uri: `${OUTSIDE}/outside/manage`,
      account: `mv${id}`,
    }
  })

  /** A code that opens a page of the web site. */
  get('/api/exclude/gen', (call) => printCode(call, call.text('h5Url'), call.text('scene')))
})
