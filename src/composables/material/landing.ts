import { keepSharer, switchTenant } from '@/app/tenant'
import type { Query } from '@/kit/pages'
import { decoded } from '@/kit/webAddress'
import type { Loose } from '@/records/loose'
import { readJson, same } from '@/rules/loose'
import { readScene } from '@/rules/material/codeScene'
import { chosenStore, storeIds } from '@/utils/merchant'
import {
  currentTenant,
  getRequest,
  isAuth,
  postRequest,
  setStorage,
  silenceLogin,
} from '@/utils/request'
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

/** A shared link has opened a page: keeps whose it is, and binds a signed-in user to the sharer. */
export function landFromLink(query: Query): void {
  switchTenant(query.appId)
  keepSharer(sharerOf(query))
  void silenceLogin(query.userId)
}

/** That somebody has come by something that was shared, as his way into the tenant's shop. */
const BY_PRODUCT = 4

/**
 * A link or a printed code has opened the page of something to buy. Answers its query, with what the
 * code says; a code that cannot be read leaves the query as it is.
 */
export async function landOnOffer(query: Query): Promise<Query> {
  const code = query.isShare || query.isShareTimeline ? '' : query.scene || query.x_code_id
  const known = code ? { ...query, ...(await codeQuery(code)) } : { ...query }
  switchTenant(known.appId)
  // Whoever comes through a store's own people stays with that store.
  if (known.userMerchantId) setStorage('user_merchantId', known.userMerchantId)
  keepSharer(known.userId)
  const sharer = same(known.userId, isAuth()) ? undefined : known.userId
  void silenceLogin(sharer, known.merchantId, BY_PRODUCT, known.parentCode)
  return known
}

/** What stands behind a code, under the keys of a link. */
export async function codeQuery(key: string): Promise<Query> {
  const reply = await getRequest<{ scene?: string; userId?: Loose } | null>('/api/code/params', {
    scene: key,
  })
  if (!reply.ok || !reply.data) return {}
  const scene = readScene(reply.data.scene)
  const values = {
    id: scene.poid ?? scene.id,
    acid: scene.acid,
    merchantId: scene.mid ?? scene.merchantId,
    shopId: scene.sid ?? scene.shopId,
    userMerchantId: scene.umid ?? scene.userMerchantId,
    userId: reply.data.userId || scene.userId,
    appId: scene.appId,
    parentCode: scene.parentCode,
  }
  const given = Object.entries(values).filter(([, value]) => value != null && value !== '')
  return Object.fromEntries(given.map(([name, value]) => [name, String(value)]))
}

/** Reports that an offer was looked at, and by whose share. */
export function reportLook(route: string, type: number, query: Query): void {
  const { id, acid, merchantId, shopId, userId } = query
  const card = (['isShare', 'isShareTimeline'] as const).find((kind) => query[kind])
  const keys = { id, acid, ...(card && { [card]: true, userId }) }
  void postRequest('/api/browse', {
    bindId: id,
    type,
    page: `/${route}?${convertUrlObj(keys)}`,
    ...(card && { shareType: card === 'isShare' ? 1 : 2, uid: userId, merchantId, shopId }),
  })
}
