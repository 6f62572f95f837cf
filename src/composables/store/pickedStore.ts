import { useAppEvent } from '@/kit/appEvents'
import type { Query } from '@/kit/pages'
import type { Store } from '@/records/store'
import { storeIds } from '@/utils/merchant'

/** A page sells from the store of its link until the customer picks one himself, here or on a page above. */
export function followPickedStore(data: { query: Query }): void {
  useAppEvent('storePicked', (store: Store) => {
    const { merchantId, shopId = '' } = storeIds(store)
    Object.assign(data.query, { merchantId: String(merchantId), shopId: String(shopId) })
  })
}
