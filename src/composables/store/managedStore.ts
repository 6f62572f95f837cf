import { reactive } from 'vue'
import type { OrderCensus } from '@/records/staff'
import type { User } from '@/records/user'
import { same } from '@/rules/loose'
import { checkToken } from '@/utils/empowerment/rights'
import { getStorage, removeStorage, setStorage } from '@/utils/request'
import { useLatest } from '../latest'
import { useRequest } from '../request'

type ManagedStore = NonNullable<User['listMerchant']>[number]

/** The store that the user looks after now, with the orders that wait for it. */
export function useManagedStore() {
  const { getRequest } = useRequest()
  const latestCensus = useLatest((merchantId: number) =>
    getRequest<{ census?: OrderCensus }>('/manage/v3/morvane/deliver/census', { merchantId }),
  )

  const managed = reactive({
    currentMerchant: undefined as ManagedStore | undefined,
    census: undefined as OrderCensus | undefined,

    /** Stays with the store that he acts for, else with the one shown before, else takes his first. */
    async choose(stores: ManagedStore[]): Promise<void> {
      const find = (id: unknown) => stores.find((store) => same(store.id, id as string))
      managed.currentMerchant =
        find(getStorage('inMerchantId')) ?? find(managed.currentMerchant?.id) ?? stores[0]
      await enter()
    },

    async change(store: ManagedStore): Promise<void> {
      for (const key of ['B_AUTH_TOKEN', 'B_tokenExpires', 'inMerchantId']) removeStorage(key)
      Object.assign(managed, { currentMerchant: store, census: undefined })
      await enter({ isChosen: true })
    },

    forget(): void {
      Object.assign(managed, { currentMerchant: undefined, census: undefined })
    },
  })

  async function enter({ isChosen = false } = {}): Promise<void> {
    const token = await checkToken()
    // Of two quick changes the newer store counts, whichever token comes last.
    const store = managed.currentMerchant
    if (!token || !store) return
    // Another window may have fetched the token for this one.
    if (token === 'new' || isChosen) setStorage('inMerchantId', store.id)
    const reply = await latestCensus(store.id)
    if (reply.ok && reply.data) managed.census = reply.data.census ?? {}
  }

  return managed
}
