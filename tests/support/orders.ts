import type { Platform } from '@server/platform'
import type { KeptOrder } from '@server/tables/order/keptOrder'
import { orders } from '@server/tables/order/orders'
import { stateOf } from '@server/tables/order/orderState'

/** What the platform keeps of its orders, with where each stands now. */
export const ordersNow = (platform: Platform): (KeptOrder & { state: number })[] =>
  platform.rows(orders).map((order) => ({ ...order, state: stateOf(order, platform) }))
