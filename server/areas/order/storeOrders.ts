import { same } from '@/rules/loose'
import { area } from '../../platform'
import { refuse } from '../../table'
import { askedStores } from '../../tables/member/staff'
import { orderRecord } from '../../tables/order/orderRecord'
import { orders } from '../../tables/order/orders'
import { askedOrders } from './orders'

/** Orders as the people of a store read them: those that it sells, and the packaging that it buys. */
export default area(({ get }) => {
  get('/manage/v3/order/merchant/list', (call) => {
    const { formMerchantId, merchantId } = call.data
    const stores = askedStores(call, formMerchantId || merchantId)
    const isAsked = (id: unknown) => stores.some((store) => same(store, id as number))
    return askedOrders(
      call,
      call
        .rows(orders)
        .filter((order) => isAsked(formMerchantId ? order.shopId : order.merchantId)),
    )
  })

  get('/manage/v3/order/deliverExtend', (call) => {
    const stores = askedStores(call)
    const order = call
      .rows(orders)
      .find(({ id, merchantId }) => same(id, call.data.id) && stores.includes(merchantId))
    return order ? orderRecord(order, call).deliverList : refuse('订单不存在')
  })
})
