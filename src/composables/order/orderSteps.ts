import { openCustomerService } from '@/app/customerService'
import { showModal, showToast } from '@/kit/dialogs'
import { onShow, thisPage } from '@/kit/page'
import { navigateTo, redirectTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import type { Order } from '@/records/order'
import { isOn } from '@/rules/loose'
import { checkPaySuccess, payOrder } from '@/utils/request'
import { useAction } from '../action'
import { useRequest } from '../request'

type Named = Pick<Order, 'id'>

/** What a customer does about an order of his. Each step answers whether it was done. */
export function useOrderSteps() {
  const { postRequest } = useRequest()
  const confirmed = async (question: string, path: string, { id }: Named): Promise<boolean> =>
    (await showModal({ content: question })).confirm && (await postRequest(path, { id }, true)).ok

  return {
    cancel: (order: Named) => confirmed('确定取消该订单？', '/api/order/cancel', order),
    remove: (order: Named) => confirmed('确定删除该订单？', '/api/order/delete', order),
    receive: (order: Named) => confirmed('确认执行该操作？', '/api/order/receiving', order),
    /** Once will do: it isn't offered again. */
    async remind(order: Order): Promise<void> {
      const { ok } = await postRequest('/api/order/reminderOrder', { orderId: order.id }, true)
      if (!ok) return
      order.isReminder = 0
      showToast('发货提醒成功')
    },
    /** Where nothing of it can be given back, customer service is the way. */
    async askRefund({ id, isRefundStock, stateName }: Order): Promise<void> {
      if (isOn(isRefundStock)) {
        navigateTo('/mine/refund/refundType/refundType', { id })
        return
      }
      const content = `当前${stateName}，如有售后问题，请咨询客服`
      const { confirm } = await showModal({
        content,
        confirmText: '咨询客服',
        closesBeside: true,
      })
      if (confirm) await openCustomerService()
    },
  }
}

type Paid = Pick<Order, 'id' | 'isOtc'> & { orderType?: Loose }
type How = Parameters<typeof payOrder>[1]

/** Pays an order and leads on to the page that says so. */
export function useOrderPayment({ checks = false } = {}) {
  const page = thisPage()
  /** Its cashier page is open, perhaps since before the phone has loaded the app anew. */
  let underWay = page.keep<Paid>('payment', (): Paid | undefined => underWay).former

  const { run, busy } = useAction(async (order: Paid, how?: How) => {
    const end = await payOrder(order.id, how)
    if (end === 'paid') showResult(order)
    else if (end === 'cashier' && checks) underWay = order
  })

  onShow(async () => {
    const order = underWay
    underWay = undefined
    if (!order) return
    if (await checkPaySuccess(order.id)) showResult(order)
    else showToast('支付失败')
  })

  /** Drugs need a prescription next. A page that was left meanwhile leads nowhere. */
  function showResult({ id, isOtc, orderType }: Paid): void {
    if (!page.isTop) return
    const more = isOn(isOtc) ? `&orderId=${id}&isRx=1` : orderType && `&orderType=${orderType}`
    redirectTo(`/product/pay/pay?isSuccess=true${more || ''}`)
  }

  return { pay: run, isPaying: busy }
}
