import { computed, watch } from 'vue'
import { useOrderPayment } from '@/composables/order/orderSteps'
import { useRecord } from '@/composables/record'
import { thisPage } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
import type { Order, Stages } from '@/records/order'
import { same } from '@/rules/loose'
import { cents, yuan } from '@/rules/money'
import { isPartlyPaid, restOf, takesInstalments } from '@/rules/order/order'
import { orderTypes } from '@/rules/orderTypes'

export const payingFields = () => ({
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
  const payment = useOrderPayment({ checks: true })

  const stages = useRecord<Stages>('/api/v3/morvane/order/stages', () => ({ orderId: data.id }))
  // Nothing is due any more of one that was given up.
  const hasStages = () =>
    same(order.value?.orderType, orderTypes.packaging) && takesInstalments(order.value!)
  const loadStages = async () => void (hasStages() && (await stages.load()))
  /** How a packaging order is paid. */
  const priceInfo = computed(() =>
    hasStages() && stages.value?.stagesList?.length ? stages.value : undefined,
  )

  /** Packaging offers a choice of ways; until its instalments are known, all of it would be paid at once. */
  async function choose(): Promise<void> {
    if (!hasStages()) return pay()
    if (await stages.isKnown('分期信息')) data.visible = true
  }

  const isDeposit = computed(() => !!order.value && isPartlyPaid(order.value))
  const isByStages = computed(() => cents(priceInfo.value?.money) > 0)
  const due = computed(() => {
    if (isDeposit.value) return yuan(restOf(order.value!))
    return isByStages.value ? priceInfo.value!.amount : ''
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

  return { loadStages, priceInfo, isDeposit, isByStages, due, nextPart, choose, pay, transfer }
}
