import { computed, shallowRef } from 'vue'
import { useConfig } from '@/app/config'
import { thisPage } from '@/kit/page'
import { pageBelow, type Query } from '@/kit/pages'
import type { Address } from '@/records/address'
import type { Store } from '@/records/store'
import type { User } from '@/records/user'
import { ownShopAt } from '@/rules/account/account'
import { isOn, same } from '@/rules/loose'
import { promisesOf } from '@/rules/product/promises'
import { chosenStore, getMerchant, storeIds } from '@/utils/merchant'
import { getStorage, isAuth } from '@/utils/request'
import { useLatest } from '../latest'
import { useMemberState } from '../member/memberState'
import { useRequest } from '../request'
import { followPickedStore } from '../store/pickedStore'

const LIVE_SCENES = [1176, 1177, 1195]

/** What every page about something to buy has, under the names that other pages know. */
export const detailFields = () => ({
  /** How the page was opened, with the store that it sells from by now. */
  query: {} as Query,
  /** The key of the code that opened the page. */
  scene: '',
  merchant: undefined as Store | undefined,
  /** The next showing asks for everything anew. Pages above this one end it or call for it. */
  freshen: true,
  /** A showing decides the store. The store finder ends it on a page that a code opened. */
  switch: true,
  /** What the store promises, in a few words each. */
  guarantee: [] as string[],
})

/**
 * A page about something to buy: the store that sells it, and what the viewer is to the tenant. The
 * host loads what it shows whenever the store is decided, by the ids of `data.query`. Of what is
 * fetched at a store (`isFetched`) that store's own promises count.
 */
export function useDetailPage(
  data: ReturnType<typeof detailFields>,
  load: () => Promise<unknown>,
  { isFetched = false } = {},
) {
  const page = thisPage()
  const { getRequest } = useRequest()
  const { config, fetchConfig } = useConfig()
  const { refresh: refreshMembership, ...member } = useMemberState()
  const userInfo = shallowRef<User>()
  const address = shallowRef<Address>()
  followPickedStore(data)

  /** What each showing asks for. */
  function refresh(): void {
    void refreshMembership()
    void loadUser()
    if (!data.freshen) return
    void fetchConfig().then(getGuarantee)
    if (data.switch) void decideStore()
  }

  async function loadUser() {
    if (userInfo.value?.id !== isAuth()) userInfo.value = address.value = undefined
    if (!isAuth()) return
    const [user, standard] = await Promise.all([
      getRequest<User>('/api/user/my'),
      getRequest<Address | null>('/api/address/default'),
    ])
    if (user.ok) userInfo.value = user.data
    if (standard.ok) address.value = standard.data ?? undefined
  }

  function getGuarantee() {
    const { merchantId, acid } = data.query
    const isPlatform = isOn(data.merchant?.isDefault) || (!isFetched && (!merchantId || !!acid))
    const promises = promisesOf(config.value, isPlatform)
    if (promises.length) data.guarantee = promises
  }

  const askForStore = useLatest(getMerchant)

  /** A visitor sees the offer of his link's store, who is signed in that of his own. */
  async function decideStore() {
    const { merchantId } = data.query
    const hasOwn = isAuth() && !!(chosenStore() || getStorage('user_merchantId'))
    const isLikely = !!merchantId || !hasOwn
    if (isLikely) void load()
    const store = await askForStore({ ...data.query })
    if (page.isClosed) return
    const ids = Object.entries(storeIds(store)).filter(([, id]) => id)
    const isOther = isAuth() && ids.some(([key, id]) => !same(data.query[key], id))
    if (isOther) for (const [key, id] of ids) data.query[key] = String(id)
    // What belongs to no store yet is the offer of the platform's own one.
    const isLoaded = isLikely && (!isOther || (!merchantId && isOn(store?.isDefault)))
    if (!isLoaded) void load()
    data.merchant = store
    // Whether it is the platform's own one decides what is promised, too.
    getGuarantee()
    const below = pageBelow(page)
    if (store && below?.data.merchant?.id && !same(below.data.merchant.id, store.id))
      below.setData({ freshen: true })
  }

  return {
    ...member,
    /** The viewer as the server knows him now. */
    userInfo,
    /** Where he has his goods sent. */
    address,
    /** His small shop, when it sells from this store. */
    ownShop: computed(() => ownShopAt(userInfo.value, data.merchant)),
    /** Video channels open the shop for people whom nobody knows yet: they look, but cannot buy. */
    isOnlyLooking: () =>
      !!getStorage('isVideoScene') &&
      LIVE_SCENES.includes(Number(getStorage('scene'))) &&
      !isAuth(),
    refresh,
  }
}
