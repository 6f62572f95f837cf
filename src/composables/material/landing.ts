import { keepSharer, switchTenant } from '@/app/tenant'
import type { Query } from '@/kit/pages'
import { decoded } from '@/kit/webAddress'
import { readJson, same } from '@/rules/loose'
import { chosenStore, storeIds } from '@/utils/merchant'
import { currentTenant, isAuth, report, setStorage, silenceLogin } from '@/utils/request'
import { convertUrlObj } from '@/utils/util'

/** What a link says of those who made it: the tenant, and the user who shared it. */

/** The same of a link that this user makes, and the store that its visitors are to buy from. */
export const senderKeys = () => ({
  appId: currentTenant(),
  userId: isAuth() || undefined,
  ...storeIds(chosenStore()),
})

/** The sharer whom a link names: by itself, or in what a live room adds to it. */
export function sharerOf({ userId, custom_params }: Query): string {
  return (
    userId || String(readJson<{ userId?: unknown }>(decoded(custom_params ?? ''), {}).userId ?? '')
  )
}

interface Landing {
  /** His way into the tenant's shop, where the page knows it. */
  source?: number
  /** Names the visit that the link was shared on. */
  shareCode?: string
}

/** A shared link has opened a page: keeps whose it is, and binds a signed-in user to the sharer. */
export function landFromLink(query: Query, { source, shareCode }: Landing = {}): void {
  switchTenant(query.appId)
  keepSharer(sharerOf(query))
  void silenceLogin(query.userId, undefined, source, shareCode)
}

/** That somebody has come by something that was shared, as his way into the tenant's shop. */
const BY_PRODUCT = 4

/** The page of something to buy has opened: the same, and whoever comes through a store's own people stays with that store. */
export function landOnOffer(query: Query): void {
  switchTenant(query.appId)
  if (query.userMerchantId) setStorage('user_merchantId', query.userMerchantId)
  keepSharer(query.userId)
  const sharer = same(query.userId, isAuth()) ? undefined : query.userId
  void silenceLogin(sharer, query.merchantId, BY_PRODUCT, query.parentCode)
}

/** Reports that an offer was looked at, and by whose share. */
export function reportLook(route: string, type: number, query: Query): void {
  const { id, acid, merchantId, shopId, userId } = query
  const card = (['isShare', 'isShareTimeline'] as const).find((kind) => query[kind])
  const keys = { id, acid, ...(card && { [card]: true, userId }) }
  void report('/api/browse', {
    bindId: id,
    type,
    page: `/${route}?${convertUrlObj(keys)}`,
    ...(card && { shareType: card === 'isShare' ? 1 : 2, uid: userId, merchantId, shopId }),
  })
}
