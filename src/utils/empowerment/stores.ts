import type { Loose } from '@/records/loose'
import type { BusinessStore } from '@/records/staff'
import { same } from '@/rules/loose'
import { getRequest, getStorage, isAuth, setStorage } from '../request'

export const ALL_STORES = '全部门店'

/**
 * Fetches the stores that the user may act for and settles the acting one: it stays while he may act
 * for it; else who may act for all starts with all, anybody else with his first. Answers whether the
 * server has said; some people have no store.
 */
export async function getReqMerchantList(): Promise<boolean> {
  const acting = getStorage('inMerchantId')
  const asker = isAuth()
  const reply = await getRequest<BusinessStore[] | null>('/manage/v3/unified/merchant')
  if (!reply.ok || asker !== isAuth()) return false
  if (!reply.data?.length) {
    setStorage('merchantList', [])
    return true
  }
  const { authId } = reply.data[0]!
  const all = authId ? [{ authId, merchantId: '', merchantTitle: ALL_STORES }] : []
  const stores: BusinessStore[] = [...all, ...reply.data]
  const kept = acting && stores.find(({ merchantId }) => same(merchantId, acting))
  if (kept) actFor(kept)
  else if (!acting || !authId) actFor(stores[0]!)
  setStorage('merchantList', stores)
  return true
}

/** From now on the user acts for this store. */
export function actFor(store: BusinessStore): void {
  setStorage('merchant', store)
  setStorage('inMerchantId', store.merchantId)
}

/** The store that the user acts for, as lists and forms of staff send it; "" for all. */
export const actingStore = (): { merchantId: Loose } => ({
  merchantId: getStorage<Loose>('inMerchantId') ?? '',
})

/** Narrows what is asked for down to that store; who acts for all names none. */
export const storeFilter = (): { merchantId?: Loose } => ({
  merchantId: actingStore().merchantId || undefined,
})
