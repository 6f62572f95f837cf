/*
 * Adds the store's order pages to the business menu and two links to try, one fixed and one worked
 * out for the user.
 */
import { setup } from '../../setup'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'
import { isUnpaid } from '../../tables/order/orderState'

export default setup({
  businessMenu: {
    门店经营: [
      ['门店管理', 'department-store', '/merchant/index', 'merchant:page'],
      ['订单管理', 'package', '/merchant/order', 'merchant:page'],
      ['核销', 'ticket', '/merchant/write/index', 'merchant:page'],
    ],
  },
  toTry: {
    订单的售后信息: '/merchant/refund?id=5013',
    替别的应用付款({ rows }, uid) {
      const isOwed = (order: KeptOrder) => order.uid === uid && isUnpaid(order) && !order.stages
      // The last match in table order wins; without one the result is undefined instead of a link.
      // Orders with stages are passed over.
      const owed = rows(orders).findLast(isOwed)
      return owed && `/payment/wxPay/index?orderId=${owed.id}&payMoney=${owed.payMoney}`
    },
  },
})
