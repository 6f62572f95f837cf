import type { RoleGrant } from '@/records/storeOrder'
import { isOn, same } from '@/rules/loose'
import { refundable } from '@/rules/order/refund'
import { reviewOf } from '@/rules/order/storeAfterSale'
import { getShowOrderItemBtn } from '@/rules/order/storeOrder'
import { area, type Call } from '../../platform'
import { askedOrders, latestPage } from '../../steps/order/askedOrders'
import { handOver } from '../../steps/order/deliveries'
import { orderRecord, standingOf } from '../../steps/order/orderRecord'
import {
  isNamed,
  isWaitingFor,
  orderAtCounter,
  orderRow,
  ordersAtCounter,
  ordersOf,
  refundRow,
} from '../../steps/order/storeDesk'
import { refuse } from '../../table'
import { acting, askedStores } from '../../tables/member/staff'
import { afterSales } from '../../tables/order/afterSales'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'

/** An order that the caller looks after, in the name of his business. */
function managedOrder(call: Call, id?: unknown): KeptOrder {
  acting(call)
  return orderAtCounter(call, id)
}

/** Orders as the people of a store read them: those that it sells, and the packaging that it buys. */
export default area(({ get, once, platform }) => {
  get('/manage/v3/order/merchant/list', (call) => {
    const { formMerchantId, merchantId, typeState, orderType, neOrderType } = call.data
    acting(call)
    // Packaging is bought by stores too, and has states of its own to ask for.
    if (formMerchantId) {
      const stores = askedStores(call, formMerchantId)
      const isBought = ({ shopId }: KeptOrder) => stores.some((id) => same(id, shopId))
      return askedOrders(call, call.rows(orders).filter(isBought))
    }
    if (orderType) return askedOrders(call, ordersOf(call, merchantId))
    const found = ordersAtCounter(call, merchantId)
      .filter((order) => !same(order.orderType, neOrderType))
      .filter((order) => isNamed(order, call.text('search').trim()))
      .filter((order) => !typeState || isWaitingFor(typeState, standingOf(order, call)))
    return latestPage(call, found).map((order) => orderRow(order, call))
  })

  get('/manage/v3/store/refund/page', (call) => {
    acting(call)
    const own = new Map(ordersOf(call, call.data.merchantId).map((order) => [order.id, order]))
    const requests = call.rows(afterSales).filter(({ orderId }) => own.has(orderId))
    // What waits for the store comes first, as its figure leads here.
    const found = requests
      .toReversed()
      .toSorted((a, b) => Number(!reviewOf(a)) - Number(!reviewOf(b)))
      .map((request) => refundRow(request, own.get(request.orderId)!, call))
    return { list: call.page(found), total: found.length }
  })

  get('/manage/v3/unified/getOauth', (call): RoleGrant[] =>
    isOn(acting(call).superAdmin) ? [{ groupValue: 'headquarters_role', clients: [6, 99] }] : [],
  )

  /** The parts of an order: all, those to ship (2) or those to verify (3). */
  get('/manage/v3/order/deliverExtend', (call) => {
    const step = ({ 2: 'fh', 3: 'hx' } as const)[call.number('typeState')]
    const { deliverList = [] } = orderRecord(managedOrder(call), call)
    if (!step) return deliverList
    return deliverList
      .filter((part) => getShowOrderItemBtn(step, part))
      .map((part) => ({
        ...part,
        extendDTOList: part.extendDTOList.filter((item) => refundable(item) > 0),
      }))
  })

  /** What of an order is picked up at the counter. */
  get('/manage/v3/order/deliverList', (call) => {
    const { deliverList = [] } = orderRecord(managedOrder(call, call.data.search), call)
    const list = deliverList
      .filter((part) => getShowOrderItemBtn('zt', { ...part, state: 1 }))
      .map(({ id, state }) => ({ id, state }))
    return { list: call.page(list), total: list.length }
  })

  once('/manage/v3/order/deliver/confirm', (call) => {
    const order = managedOrder(call)
    const part = order.deliverList?.find(({ id }) => same(id, call.data.deliverId))
    handOver(platform, order, [part ?? refuse('发货单不存在')])
  })
})
