/*
 * Prepares three ways of sharing a product, each carrying the sender's keys and the store of the
 * current user. The keys are gathered anew for every share, while the page's route is read once
 * during setup. Chat and poster pass through the shared behaviour; the timeline builds its own
 * query and reports the share itself.
 */
import { useBehaviour } from '@/action_sdk/pageHooks'
import { senderKeys } from '@/composables/material/landing'
import { useShareSheet } from '@/composables/material/shareSheet'
import { onShare, onShareTimeline, thisPage } from '@/kit/page'
import type { Query } from '@/kit/pages'
import type { Product } from '@/records/product'
import { currentUser } from '@/utils/request'
import { share } from '@/utils/route'
import { convertUrlObj } from '@/utils/util'

/** Every way to share a product: to a chat, to the timeline, and as a poster with a code. */
export function useProductSharing(opened: () => Query, product: () => Product | undefined) {
  const behaviour = useBehaviour()
  const route = thisPage().route
  /** Whoever comes through a store's own people stays with that store. */
  const ownStore = () => currentUser()?.merchantId || undefined

  onShare(() => {
    const keys = { id: opened().id, isShare: true, ...senderKeys(), userMerchantId: ownStore() }
    const { path } = behaviour.SHARE_BEHAVIOR_FN({
      path: `/${route}?${convertUrlObj(keys)}`,
      sendShare: true,
    })
    return { title: product()?.title, imageUrl: product()?.pic, path }
  })

  onShareTimeline(() => {
    // `store` is whatever `senderKeys` holds besides `appId` and `userId`.
    const { appId, userId, ...store } = senderKeys()
    const { id, merchantId } = opened()
    // The sender's store goes along only if this page was itself opened with a `merchantId`;
    // otherwise both the query and the report leave it out.
    const ofStore = merchantId ? store : {}
    const query = convertUrlObj({
      id,
      isShareTimeline: true,
      appId,
      userId,
      ...ofStore,
      userMerchantId: ownStore(),
    })
    const page = `/${route}?${query}`
    share({ type: 2, page, shareInfoType: 1, bindId: id!, uid: userId, ...ofStore })
    return { title: product()?.title, imageUrl: product()?.images?.[0], query }
  })

  return useShareSheet(() => {
    const { appId, merchantId, shopId } = senderKeys()
    // These short keys are what the reader of the code must look for: `poid` for the product,
    // `umid` for the user's own store.
    const scene = { poid: opened().id, mid: merchantId, sid: shopId, umid: ownStore(), appId }
    return JSON.stringify(behaviour.SHARE_BEHAVIOR_FN({ codeScene: scene }).codeScene)
  })
}
