/*
 * Turns a tab and search words into the question of a paged list, which starts on load and is
 * asked again on later returns. The question reads `data` when a reading begins, so `index` and
 * `search` must be set before `restart` or `reload`.
 */
import { useKept } from '@/composables/kept'
import { onCovered, onLoad, onShow } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
import type { Order } from '@/records/order'
import { same } from '@/rules/loose'
import { orderTypes } from '@/rules/orderTypes'
import { orderTabs } from '@/rules/packaging/orders'
import type { Data } from '@/utils/request'
import { usePagedList } from '../pagedList'

/** The packaging orders of one side, read anew whenever their page shows again. */
export function usePackagingOrders(
  data: { index: number; search: string },
  path: () => string,
  query: () => Data,
) {
  useKept(data, ['index', 'search'])
  const orders = usePagedList<Order>(path, () => ({
    ...query(),
    state: orderTabs[data.index]!.state,
    orderType: orderTypes.packaging,
    search: data.search || undefined,
  }))

  onLoad(({ state }) => {
    const asked = orderTabs.findIndex((tab) => same(tab.state, state))
    // A state that no tab has gives -1, which becomes 0, the first tab.
    data.index = Math.max(0, asked)
    void orders.restart()
  })
  // Keeps the first showing from asking again for what loading has begun; once set, it stays.
  let wasCovered = false
  onCovered(() => (wasCovered = true))
  onShow(() => {
    if (!wasCovered) return
    data.search = ''
    void orders.reload()
  })

  /** The contract about the chips of an order; `type` says who signs it. */
  const openContract = (order: Order, type: 1 | 2) =>
    navigateTo('/merchant/merchantContract/index', {
      title: '芯片采购合同',
      merchantId: type === 1 ? order.merchantId : order.shopId,
      type,
      orderId: order.id,
    })
  return { orders, openContract }
}
