import { openCustomerService } from '@/app/customerService'
import { showModal, showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import { navigateTo, redirectTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import type { Order } from '@/records/order'
import { isOn } from '@/rules/loose'
import { cents } from '@/rules/money'
import { hasPaid, payOrder, type PaymentEnd } from '@/utils/request'
import { useRequest } from '../request'
import { usePayment } from './payment'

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

type Paid = Pick<Order, 'id' | 'isOtc'> & {
  /** What was paid of it before. */
  actualMoney?: Loose
  orderType?: Loose
  /** Some of it is paid already: the server knows of this part once its payment is under way. */
  isPartly?: boolean
}
type How = Parameters<typeof payOrder>[1]

/** For pages that are read anew when they show: whoever comes back from the cashier sees there what he has paid. */
export async function payFromList(id: Loose, how?: How): Promise<PaymentEnd> {
  const end = await payOrder(id, how)
  return end === 'cashier' ? 'unpaid' : end
}

/** Pays an order and leads on to the page that says so. */
export function useOrderPayment({ checks = false } = {}) {
  const page = thisPage()
  /** Its cashier page is open, perhaps since before the phone has loaded the app anew. */
  let order = page.keep<Paid>('payment', (): Paid | undefined => order).former
  let how: How
  const payment = usePayment({
    start: (id) => (checks ? payOrder : payFromList)(id, how),
    check: async (id, isUnderWay) =>
      (isUnderWay || !order?.isPartly) && hasPaid.order(id, isUnderWay),
    paid: () => showResult(order!),
    unpaid: () => showToast('支付失败'),
  })
  async function pay(asked: Paid, by?: How): Promise<void> {
    if (payment.busy.value) return
    // The part before has arrived, whatever was heard of it: this is the next one.
    if (order && cents(order.actualMoney) !== cents(asked.actualMoney)) payment.letGo()
    order = asked
    how = by
    await payment.pay(asked.id)
  }

  /** Drugs need a prescription next. A page that was left meanwhile leads nowhere. */
  function showResult({ id, isOtc, orderType }: Paid): void {
    if (!page.isTop) return
    const more = isOn(isOtc) ? `&orderId=${id}&isRx=1` : orderType && `&orderType=${orderType}`
    redirectTo(`/product/pay/pay?isSuccess=true${more || ''}`)
  }

  return { pay, isPaying: payment.busy }
}
