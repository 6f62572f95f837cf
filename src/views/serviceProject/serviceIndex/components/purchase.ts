/*
 * Keeps the purchase row for the quantity and store that the booking shows now. Every new quantity
 * passes through `take`, which writes `data.initNum` and loads a row for it, and the ids of that
 * row then bring the coupon. A row remembers what it was asked for, so a change of quantity or
 * store voids it until `load` has run again.
 */
import { computed, ref } from 'vue'
import { useLatest } from '@/composables/latest'
import type { useOrderAmounts } from '@/composables/order/orderAmounts'
import { useRequest } from '@/composables/request'
import { showToast } from '@/kit/dialogs'
import type { StoreService } from '@/records/appointment'
import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import { limitOn } from '@/rules/product/sku'
import type { BookingData } from './fields'

/** The row that an order of a service is made of: it counts for one quantity at one store. */
export function usePurchase(
  data: BookingData,
  service: () => StoreService | undefined,
  { loadCoupon }: Pick<ReturnType<typeof useOrderAmounts>, 'loadCoupon'>,
) {
  const { postRequest } = useRequest()
  const row = ref<{ ids: Loose; quantity: number; merchantId: unknown }>()
  // If the row was asked for 2 and the customer goes on to 3, this is empty until the row for 3
  // arrives, so no order is made with the wrong ids.
  const ids = computed(() => {
    const isShown =
      row.value?.quantity === data.initNum && same(row.value.merchantId as Loose, data.merchant.id)
    return isShown ? String(row.value!.ids) : ''
  })

  const ask = useLatest(async () => {
    // Both are read before the request, as `data` may change while it is under way.
    const quantity = data.initNum
    const merchantId = data.merchant.id
    const reply = await postRequest<Loose>('/api/purchase/direct/buy', {
      skuId: data.skuId,
      quantity,
      productId: service()?.id,
      payMethod: 1,
      merchantId,
    })
    return reply.ok ? { ids: reply.data, quantity, merchantId } : undefined
  })

  async function load(): Promise<void> {
    if (!service() || !data.initNum) return
    row.value = await ask()
    if (ids.value) await loadCoupon({ ids: ids.value, merchantId: data.merchant.id })
  }

  const limit = (quantity: number): number | undefined => {
    const { maxBuy, stock } = service() ?? {}
    return limitOn(quantity, maxBuy, Number(stock))
  }
  const tellLimit = (most: number) => showToast(`非常的抱歉，本产品最多可购买${most}`)

  function take(quantity: number): void {
    data.initNum = quantity
    void load()
  }

  return {
    ids,
    load,
    // Only a step up is held against the limit, and beyond it the old quantity stays. A step down
    // to 0 ends at 1.
    step(quantity: number): void {
      const most = quantity > data.initNum ? limit(quantity) : undefined
      if (most === undefined) take(Math.max(1, quantity))
      else tellLimit(most)
    },
    // Unlike a step, too high a number is cut: with a limit of 5, typing 9 shows the message and
    // takes 5.
    typed(quantity: number): void {
      const most = limit(quantity)
      if (most !== undefined) tellLimit(most)
      take(most ?? quantity)
    },
    // Leaving the field empty, which is 0, brings back 1.
    leave: () => void (data.initNum || take(1)),
  }
}
