/*
 * Sets up the loyalty demo with its settings and pages to try. `GIVE_DAYS` comes from the coupon
 * table, so the setting and the table cannot drift apart.
 */
import { orderTypes } from '@/rules/orderTypes'
import { setup } from '../../setup'
import { GIVE_DAYS } from '../../tables/loyalty/coupons'
import type { KeptOrder } from '../../tables/order/keptOrder'
import { orders } from '../../tables/order/orders'

export default setup({
  config: { LuckDrawCode: 3401, is_only_show_vipInfo: 0 },
  parameters: { COUPON_SETTING_INFO: { isOpenGive: 1, giveExpire: GIVE_DAYS } },
  toTry: {
    积分任务: '/integralshop/task/index',
    签到海报: '/integralshop/share/index?categoryId=2711',
    充值卡激活: '/wallet/rechargeCard/index',
    活动提醒: '/mine/remind/remind',
    抽奖: '/lottery/index/index',
    定时开奖: '/lottery/index/index?id=3402',
    直播: '/service/live/live',
    健康卡档案: '/open/info/index',
    服务记录: '/service/serviceRecord/index',
    服务订单({ rows }, uid) {
      const isOwn = (order: KeptOrder) =>
        order.uid === uid && order.orderType === orderTypes.service
      // Takes the last match in the table's order. Without a service order of this customer the
      // result is undefined, and there is no path to open.
      const own = rows(orders).findLast(isOwn)
      return own && `/service/virtuallyDetail/index?id=${own.id}`
    },
    我的发票: '/invoice/mine/index',
  },
})
