import { navigateTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import type { BusinessMessage, BusinessStore } from '@/records/staff'
import { readJson, same } from '@/rules/loose'
import { getRequest, getStorage, isAuth, postRequest, setStorage } from './request'

/** What the business side of the app shares: rights, stores and messages of the people who act there. */

const WEEK = 604_800_000
/** A token that ends sooner is renewed at once, or it could end under the user's hands. */
const SOON = 300_000

/**
 * Makes sure that the user can act for his business, by the token that he has or by a new one.
 * Answers nothing when he may not, or when somebody else has signed in meanwhile.
 */
export async function checkToken(): Promise<'kept' | 'new' | undefined> {
  const left = Number(getStorage('B_tokenExpires')) - Date.now()
  return getStorage('B_AUTH_TOKEN') && left >= SOON ? 'kept' : switchAccount()
}

async function switchAccount(): Promise<'new' | undefined> {
  const asker = isAuth()
  const reply = await postRequest<{ authToken: string }>('/api/v3/switch/account')
  if (!reply.ok || asker !== isAuth()) return undefined
  setStorage('B_AUTH_TOKEN', reply.data.authToken)
  setStorage('B_tokenExpires', Date.now() + WEEK)
  return 'new'
}

/** A right is given by the business and bought by it: its code stands in both lists. */
export const hasAppAuthPermissions = (code: string): boolean =>
  ['app_authPermission', 'app_permission'].every((key) =>
    readJson<string[]>(getStorage(key), []).includes(code),
  )

export const ALL_STORES = '全部门店'

/**
 * Fetches the stores that the user may act for and settles the acting one: it stays while he may act
 * for it; else who may act for all starts with all, anybody else with his first. Answers false when
 * no list could be had.
 */
export async function getReqMerchantList(): Promise<boolean> {
  const acting = getStorage('inMerchantId')
  const reply = await getRequest<BusinessStore[]>('/manage/v3/unified/merchant')
  if (!reply.ok || !reply.data?.length) return false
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

/** The page that each kind of business message speaks of; some kinds have none. */
const messagePages: Record<string, (id: string) => string> = {
  1: (id) => `/merchant/show?id=${id}`,
  2: () => '/payment/receiveList/receiveList',
  4: (id) => `/member/detail/detail?id=${id}`,
  7: () => '/material/materialType/index?rootCode=native_content',
  8: (id) => `/merchant/refundDetail?id=${id}`,
  10: () => '/member/userLogs/userLogs',
  11: () => '/member/index/index',
}

/** Opens the page of a kind of message; the message of `readId` counts as read. */
export function jumpMsg(templateType: Loose, id = '', readId?: Loose): void {
  if (readId) void postRequest('/api/message/read', { id: readId, type: 3 })
  const page = messagePages[templateType]
  if (page) navigateTo(page(id))
}

export function jumpMsgDetail({ id, templateType, extras, isRead }: BusinessMessage): void {
  const about = readJson<{ id?: Loose }>(extras, {}).id ?? ''
  jumpMsg(templateType, String(about), same(isRead, 0) ? id : undefined)
}
