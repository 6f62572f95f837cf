import { computed, ref, watch } from 'vue'
import { showToast } from '@/kit/dialogs'
import type { Address } from '@/records/address'
import type { Loose } from '@/records/loose'
import { lackOf } from '@/utils/request'
import type { Failure } from '@/utils/request/reply'
import { useLatest } from '../latest'
import { useRequest } from '../request'

interface Goods {
  /** Of the purchase rows, joined by ",". */
  ids: string
  /** Somebody brings them. */
  isDelivered: boolean
  /** The customer that staff order them for. */
  userId?: number
}

/** What bringing goods to the buyer's address costs; only the quote for the latest address counts. */
export function useFreight(data: { address: Partial<Address> }, goods: () => Goods) {
  const { getRequest } = useRequest()
  const feeMoney = ref<Loose>()
  /** Why there is none. */
  let failure: Failure | undefined
  const freight = computed(() => (goods().isDelivered ? feeMoney.value : undefined))
  const isMissing = computed(
    () => goods().isDelivered && !!data.address.id && feeMoney.value === undefined,
  )

  const askForFreight = useLatest((addressId: number) =>
    getRequest<Loose>('/api/purchase/freight', {
      ids: goods().ids,
      addressId,
      userId: goods().userId,
    }),
  )
  async function getFreightMoney(): Promise<void> {
    const { id } = data.address
    if (!goods().ids || !id) return
    const reply = await askForFreight(id)
    feeMoney.value = reply.ok ? (reply.data ?? 0) : undefined
    failure = reply.ok ? undefined : reply
  }
  watch([() => goods().ids, () => data.address.id], () => {
    feeMoney.value = undefined
    void getFreightMoney()
  })

  /** Whether the amount is whole; a quote that is under way or got lost is waited for. */
  async function isQuoted(): Promise<boolean> {
    if (isMissing.value) await getFreightMoney()
    return !isMissing.value || showToast(lackOf('邮费', failure))
  }

  return { freight, getFreightMoney, isQuoted }
}
