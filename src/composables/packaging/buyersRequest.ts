/*
 * Loads a request and, from its answer, the store that it names, then joins both into labelled
 * facts for display.
 */
import { computed } from 'vue'
import type { PackagingRequest } from '@/records/packaging'
import type { Store } from '@/records/store'
import { useRecord } from '../record'
import { useCancelling } from './requestList'

/** A request as its buyer follows it, with the store that makes the packaging. */
export function useBuyersRequest(
  data: { id: string },
  take: (request: PackagingRequest) => void = () => {},
) {
  // The id is read only when a load begins, as `detail` is declared below.
  const merchant = useRecord<Store>('/api/merchant/detail', () => ({
    id: detail.value?.merchantId,
  }))
  const detail = useRecord<PackagingRequest>(
    '/api/v3/morvane/customized/detail',
    () => ({ id: data.id }),
    {
      take: (request) => {
        take(request)
        // A request that names no store yet starts no second load.
        if (request.merchantId) void merchant.load()
      },
    },
  )
  // The store's row is missing until the store is there; the other two stay, without a value.
  const facts = computed(() => [
    ...(merchant.value ? [{ label: '报价厂商', value: merchant.value.title }] : []),
    { label: '报价单号', value: detail.value?.code },
    { label: '创建时间', value: detail.value?.createDate },
  ])
  return { detail, merchant, facts, cancel: useCancelling('buyer', detail) }
}
