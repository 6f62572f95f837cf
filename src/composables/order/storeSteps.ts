import { showModal, showToast } from '@/kit/dialogs'
import { navigateTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import type { Shipment } from '@/records/order'
import { useRequest } from '../request'

type Waiting = Pick<Shipment, 'id' | 'state'>

/**
 * What the people of a store do about an order from a list. A single part is dealt with on the spot; of
 * several the order's own page shows each. `tried` runs when something was handed over, and when nothing
 * waits any more.
 */
export function useStoreSteps(tried: () => unknown) {
  const { getRequest, postRequest } = useRequest()

  /** Hands a part over, or verifies it, once the store has said so. */
  async function confirmPart(orderId: Loose, deliverId: Loose): Promise<void> {
    if (!(await showModal({ title: '提示', content: '确认核销？' })).confirm) return
    const sent = { id: orderId, deliverId }
    const { ok } = await postRequest('/manage/v3/order/deliver/confirm', sent, true)
    if (ok) showToast('核销成功')
    await tried()
  }

  async function settle(parts: Waiting[], orderId: Loose, merchantId: Loose): Promise<void> {
    const open = parts.length > 1 ? parts.filter(({ state }) => state === 1) : parts
    if (open.length > 1) navigateTo('/merchant/show', { id: orderId, merchantId })
    else if (open[0]) await confirmPart(orderId, open[0].id)
    else await tried()
  }

  return {
    confirmPart,

    async deliverGoods(id: Loose, merchantId: Loose, orderType: Loose): Promise<void> {
      const path = '/manage/v3/order/deliverExtend'
      const reply = await getRequest<Shipment[] | null>(path, { id, typeState: 2 }, true)
      if (!reply.ok) return
      const query = { id, merchantId, orderType }
      const [first, second] = reply.data ?? []
      if (second) navigateTo('/merchant/deliverExtend', query)
      else if (first) navigateTo('/merchant/express', { ...query, deliverId: first.id })
      else await tried()
    },

    async deliver(id: Loose, merchantId: Loose): Promise<void> {
      const path = '/manage/v3/order/deliverExtend'
      const reply = await getRequest<Shipment[] | null>(path, { id, typeState: 3 }, true)
      if (reply.ok) await settle(reply.data ?? [], id, merchantId)
    },

    async toDeliver(id: Loose, merchantId: Loose): Promise<void> {
      const query = { type: 2, page: 1, limit: 10, search: id }
      const path = '/manage/v3/order/deliverList'
      const reply = await getRequest<{ list?: Waiting[] } | null>(path, query, true)
      if (reply.ok) await settle(reply.data?.list ?? [], id, merchantId)
    },
  }
}
