import { showModal } from '@/kit/dialogs'
import { navigateTo } from '@/kit/pages'
import type { Loose } from '@/records/loose'
import { same } from '@/rules/loose'
import { header } from './environment'
import { isRefusal } from './reply'
import { askTwice, getRequest, type Loading } from './road'
import { getStorage } from './storage'

/** What a page asks before it offers something. */

/** Whether the tenant can be reached by a contact button. */
export const isShowContactButton = (): boolean =>
  getStorage('appId') === header.appId || same(getStorage('chatService').type, 2)

const STORE = 1001

/** Whether the acting store is certified; where it is not, the user is led to its certification. */
export async function limitCompanyPermission(): Promise<boolean> {
  const reply = await getRequest(
    '/api/v3/morvane/authorize',
    { bindId: getStorage('inMerchantId'), bindType: STORE },
    true,
  )
  if (!reply.ok) return false
  const { data } = reply
  const isCertified = Array.isArray(data) ? data.length > 0 : !!data
  if (!isCertified && (await showModal({ content: '请先完成企业认证' })).confirm)
    navigateTo('/auth/company/company')
  return isCertified
}

/** What sharing a product earns, in yuan. */
export async function getCalculateKickback(
  productId: Loose,
  activityProductId?: Loose,
): Promise<Loose | undefined> {
  const reply = await getRequest<Loose>('/api/product/calculate/kickback', {
    productId,
    activityProductId: activityProductId || undefined,
  })
  return reply.ok ? reply.data : undefined
}

/** The account of the tenant's own mini-program; empty when he has none, as far as the server says, missing when it got lost. */
export async function getWXOriginalId(loading?: Loading): Promise<string | undefined> {
  const reply = await askTwice(() =>
    getRequest<{ originalId?: string } | null>('/manage/program', {}, loading),
  )
  if (reply.ok) return reply.data?.originalId ?? ''
  return isRefusal(reply) ? '' : undefined
}
