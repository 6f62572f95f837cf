import { storedConfig } from '@/app/config'
import type { Query } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import type { Store } from '@/records/store'
import { isOn, same } from '@/rules/loose'
import { storeAdvice, storeProblem } from '@/rules/order/checkout'
import { orderTypes } from '@/rules/orderTypes'
import { defaultMerchant, keepStore } from '@/utils/merchant'
import { getStorage, msg } from '@/utils/request'
import { useLatest } from '../latest'
import { useRequest } from '../request'

/** The store that serves an order; the store finder writes its choice into the same fields. */
export const storeFields = () => ({
  query: {} as Query,
  merchant: undefined as Store | undefined,
  /** A small shop's own list of delivery ways, null when it has none; missing for other stores. */
  deliver_way: undefined as Loose[] | null | undefined,
  /** Whether the order may be submitted: where stores have prices of their own, a closed one ends it. */
  isBusiness: true,
})

/** How long a store that passed its check counts as chosen. */
const HOUR = 3_600_000

/**
 * Checks the store that the page's query names, whenever the page is shown. Where the tenant's
 * settings play no part, the page gives empty ones.
 */
export function useServingStore(data: ReturnType<typeof storeFields>, settings = storedConfig) {
  const { getRequest } = useRequest()
  const askForStore = useLatest((id: string) =>
    getRequest<Store | null>('/api/merchant/detail', { id }),
  )

  async function getMerchant(): Promise<void> {
    const config = settings()
    const { merchantId, shopId, orderType } = data.query
    if (!merchantId || same(config.Many_Store, 0)) {
      data.merchant = getStorage<Store | ''>('defaultMerchant') || (await defaultMerchant())
      return
    }
    const reply = await askForStore(shopId || merchantId)
    if (!reply.ok) return
    const store = reply.data
    const problem = storeProblem(store)
    if (problem || !store) {
      if (isOn(config.Is_Store_Price_Stock)) data.isBusiness = false
      msg(problem + storeAdvice(config))
      return
    }
    data.merchant = store
    const isCached = !isOn(store.isDefault) || same(orderType, orderTypes.community)
    if (isCached) keepStore(store, HOUR)
    data.deliver_way = same(store.type, 5) ? await shopWays() : undefined
  }

  async function shopWays(): Promise<Loose[] | null> {
    const reply = await getRequest<{ deliverWay?: Loose[] } | null>('/api/params/value', {
      type: 'shop_config',
    })
    return (reply.ok && reply.data?.deliverWay) || null
  }

  return { getMerchant }
}
