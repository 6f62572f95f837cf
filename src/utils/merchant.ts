import { fetchConfig, storedConfig } from '@/app/config'
import { openSettings } from '@/kit/device'
import { showModal, showToast } from '@/kit/dialogs'
import { pause } from '@/kit/pause'
import type { Store } from '@/records/store'
import { isOn, same } from '@/rules/loose'
import { currentUser, getRequest, getStorage, removeStorage, setStorage } from '@/utils/request'

/**
 * The current store: the one that prices, stocks and ships what the customer buys. A link decides
 * it, else the choice of a moment ago, else the store that the customer belongs to; where nothing
 * does, the platform's default store stands in.
 */

/** How long a stored store counts as chosen just now. */
const FRESH = 60_000

export interface Place {
  lat: number | string
  lng: number | string
}

/** What a link, or the store finder, says of the store. */
interface LinkQuery {
  merchantId?: string
  shopId?: string
  type?: string
}

interface StoreQuery extends Partial<Place> {
  type?: string | number
  pid?: string | number
}

/** A whole second, so that a record is fresh strictly until its time. */
const now = () => Math.floor(Date.now() / 1000) * 1000

/** Keeps a store as the current one; a small shop together with the store that it sells from. */
export function keepStore(store: Store, freshFor = FRESH): Store {
  const time = now() + freshFor
  const kept = { ...store, time }
  if (same(store.type, 5) && store.merchantDTO) {
    kept.merchantDTO = { ...store.merchantDTO, time }
    setStorage('smallShop', kept)
    setStorage('MERCHANT', kept.merchantDTO)
  } else {
    setStorage('MERCHANT', kept)
    removeStorage('smallShop')
  }
  return kept
}

/** The store that the customer chose last, a small shop before the store that it sells from. */
export const chosenStore = (): Store | undefined =>
  getStorage('smallShop') || getStorage('MERCHANT') || undefined

/** What goes out with a call about this store: a small shop sells in its parent's name. */
export function storeIds(store?: Store): { merchantId?: number; shopId?: number } {
  return same(store?.type, 5) && store?.merchantDTO
    ? { merchantId: store.merchantDTO.id, shopId: store.id }
    : { merchantId: store?.id }
}

/**
 * The store for a page, by the query that opened it. The default store comes only where nothing
 * else decides one, however fast it answers.
 */
export async function getMerchant(query: LinkQuery = {}): Promise<Store | undefined> {
  const standard = defaultMerchant()
  return (await decidedStore(query)) ?? (await standard)
}

async function decidedStore(query: LinkQuery) {
  const config = getStorage('configRes') ? storedConfig() : await fetchConfig()
  if (!Number(config.Many_Store)) return undefined
  const isBound = isOn(config.User_Limit_Store)

  // A small shop brings the store that it sells from; the store alone would be without its shop.
  const fromLink = [query.shopId, query.merchantId].find((id) => id && id !== 'undefined')
  const linked = getStorage('user_merchantId') || fromLink
  if (linked) return linkedStore(linked, isBound)

  const kept = (['smallShop', 'MERCHANT'] as const)
    .map((key) => getStorage<Store | ''>(key))
    .find((store) => store && (isBound || (store.time ?? 0) > now()))
  if (kept) return withDistance(kept)

  if (isBound) return initMerchant()
  const place = await getLocation()
  return place && initMerchant({ ...place, type: query.type })
}

async function linkedStore(id: string, isBound: boolean): Promise<Store | undefined> {
  const reply = await getRequest<Store | null>('/api/merchant/detail', { id })
  if (!reply.ok) return undefined
  const store = reply.data
  const advice = isBound ? '' : '，请切换门店'
  if (!store?.id) {
    showToast(`该门店不存在${advice}`)
    return undefined
  }
  if (!same(store.isBusiness, 0)) return keepStore(store)
  showToast(`该门店暂未营业${advice}`)
  await pause(800)
  return store
}

/** The customer's last store, else the nearest one, or one of his referrer's when he is bound. */
export async function initMerchant(params: StoreQuery = {}): Promise<Store | undefined> {
  const last = await getRequest<Store | null>('/api/merchant/default')
  if (last.ok && last.data?.id) return withDistance(keepStore(last.data))

  const isBound = isOn(storedConfig().User_Limit_Store)
  const referrer = currentUser()?.pid
  const { lat, lng, ...rest } = params
  const asked = isBound && referrer ? { ...rest, pid: referrer } : params
  const reply = await getRequest<Store[] | null>('/api/merchant/getMerchantList', { ...asked })
  const found = (reply.ok && reply.data) || []
  const store = isBound && !referrer ? found.find(({ isDefault }) => isOn(isDefault)) : found[0]
  return store && withDistance(keepStore(store))
}

/** The platform's default store; the one known last where no answer comes. */
export async function defaultMerchant(): Promise<Store | undefined> {
  const reply = await getRequest<Store | null>('/api/merchant/getIsdefault')
  if (reply.ok && reply.data) setStorage('defaultMerchant', reply.data)
  return getStorage<Store | ''>('defaultMerchant') || undefined
}

const withDistance = (store: Store): Store => ({
  ...store,
  mDistance: parseFloat(String(store.mDistance)) || 0,
  range: parseFloat(String(store.range)) || 0,
})

/** The device's position. The app asks nobody for it, so pages go on without one. */
export const getLocation = async (): Promise<Place | undefined> => undefined

export async function locationShow(): Promise<void> {
  const { confirm } = await showModal({
    title: '温馨提示',
    content: '获取定位失败，请前往设置打开定位权限',
    showCancel: false,
  })
  if (confirm) openSettings()
}
