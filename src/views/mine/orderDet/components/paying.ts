import { computed, watch } from 'vue'
import { useOrderPayment } from '@/composables/order/orderSteps'
import { useRequest } from '@/composables/request'
import { thisPage } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
import type { Order, Stages } from '@/records/order'
import { same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { isPartlyPaid, restOf, takesInstalments } from '@/rules/order/order'
import { orderTypes } from '@/rules/orderTypes'

export const payingFields = () => ({
  /** How a packaging order is paid. */
  priceInfo: undefined as Stages | undefined,
  /** The choice of how to pay is open. */
  visible: false,
})

/** What is still to be paid of an order, and how: at once, by stages, or the rest after a deposit. */
export function usePaying(
  data: ReturnType<typeof payingFields> & { id: string },
  order: { value?: Order },
  reload: () => unknown,
) {
  const page = thisPage()
  const { getRequest } = useRequest()
  const payment = useOrderPayment({ checks: true })

  async function loadStages(): Promise<void> {
    if (!same(order.value?.orderType, orderTypes.packaging)) return
    // Nothing is due any more of one that was given up.
    if (!takesInstalments(order.value!)) return void (data.priceInfo = undefined)
    const asked = { orderId: data.id }
    const stages = await getRequest<Stages | null>('/api/v3/morvane/order/stages', asked)
    if (stages.ok) data.priceInfo = stages.data?.stagesList?.length ? stages.data : undefined
  }

  const isDeposit = computed(() => !!order.value && isPartlyPaid(order.value))
  const isByStages = computed(() => cents(data.priceInfo?.money) > 0)
  const due = computed(() => {
    if (isDeposit.value) return yuan(restOf(order.value!))
    return isByStages.value ? data.priceInfo!.amount : ''
  })
  /** The next instalment, or the balance of a deposit. */
  const nextPart = computed(() => {
    const { configure, batchPay } = order.value ?? {}
    return configure?.payMethod === 'fq' ? configure.prepayment : batchPay?.payMoney
  })

  // Nobody pays the next part by the choice that was opened for the one before.
  watch(
    () => cents(order.value?.actualMoney),
    () => (data.visible = false),
  )

  async function pay(isFullPayment?: number | string): Promise<void> {
    data.visible = false
    const isPartly = isDeposit.value || isByStages.value
    await payment.pay(
      { ...order.value!, isPartly },
      { isFullPayment, batchPay: order.value!.batchPay },
    )
    if (page.isTop) void reload()
  }
  function transfer(): void {
    data.visible = false
    const { id: orderId, merchantId } = order.value!
    navigateTo('/order/offlinePayment/index', { orderId, merchantId })
  }

  return { loadStages, isDeposit, isByStages, due, nextPart, pay, transfer }
}
