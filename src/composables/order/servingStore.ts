import { fetchConfig, storedConfig } from '@/app/config'
import { showToast } from '@/kit/dialogs'
import type { Query } from '@/kit/pages'
import type { Config } from '@/records/config'
import type { Loose } from '@/records/loose'
import type { Store } from '@/records/store'
import { isOn, same } from '@/rules/loose'
import { storeAdvice, storeProblem } from '@/rules/order/checkout'
import { orderTypes } from '@/rules/orderTypes'
import { defaultMerchant, keepStore } from '@/utils/merchant'
import { getStorage, lackOf } from '@/utils/request'
import type { Failure } from '@/utils/request/reply'
import { useKept } from '../kept'
import { useTurns } from '../latest'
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
 * Checks the store that the page's query names, whenever the page is shown, by the tenant's latest
 * settings. Where these play no part, the page gives empty ones.
 */
export function useServingStore(data: ReturnType<typeof storeFields>, settings?: Config) {
  const { getRequest } = useRequest()
  const takeTurn = useTurns()
  const configured = settings ?? fetchConfig()
  // The store finder has written the buyer's choice there.
  useKept(data, ['query'])

  /**
   * Answers false when nothing could be learnt. A store that was chosen since is not replaced, and who was
   * overtaken by a later question hears what that has brought.
   */
  const getMerchant = (): Promise<boolean> => (latest = ask())
  let latest: Promise<boolean>
  /** Why the store isn't known, where the server was asked for this one. */
  let failure: Failure | undefined
  async function ask(): Promise<boolean> {
    const isMine = takeTurn()
    await configured
    const config = settings ?? storedConfig()
    const { merchantId, shopId, orderType } = data.query
    if (!merchantId || same(config.Many_Store, 0)) {
      const standard = getStorage<Store | ''>('defaultMerchant') || (await defaultMerchant())
      if (!isMine()) return latest
      data.merchant = standard
      return !!standard
    }
    const id = shopId || merchantId
    const reply = await getRequest<Store | null>('/api/merchant/detail', { id })
    if (!isMine()) return latest
    failure = reply.ok ? undefined : reply
    if (!reply.ok) return false
    const store = reply.data
    const problem = storeProblem(store)
    if (problem || !store) {
      if (isOn(config.Is_Store_Price_Stock)) data.isBusiness = false
      showToast(problem + storeAdvice(config))
      return true
    }
    const ways = same(store.type, 5) ? await shopWays() : undefined
    if (!isMine()) return latest
    if (ways && !ways.ok) {
      failure = ways
      return false
    }
    Object.assign(data, { merchant: store, deliver_way: ways && (ways.data?.deliverWay ?? null) })
    const isCached = !isOn(store.isDefault) || same(orderType, orderTypes.community)
    if (isCached) keepStore(store, HOUR)
    return true
  }

  const shopWays = () =>
    getRequest<{ deliverWay?: Loose[] } | null>('/api/params/value', { type: 'shop_config' })

  /** The store finder writes a store without its ways, or beside those of the former one. */
  const isWhole = () =>
    !!data.merchant && same(data.merchant.type, 5) === (data.deliver_way !== undefined)

  /** For a submission: a store that got lost is asked for again. */
  const hasAskedStore = async (): Promise<boolean> =>
    isWhole() || (await getMerchant()) || showToast(lackOf('门店', failure))

  return { getMerchant, hasAskedStore }
}
