import { useBehaviour } from '@/action_sdk/pageHooks'
import { onShare, onShareTimeline, thisPage } from '@/kit/page'
import type { Query } from '@/kit/pages'
import { bareScene, markedScene } from '@/rules/material/codeScene'
import { share } from '@/utils/route'
import { convertUrlObj } from '@/utils/util'
import { senderKeys } from './landing'
import { useShareSheet } from './shareSheet'

interface SharedOffer {
  /** Names the offer by `id`, on an activity's page with `acid`. */
  query: () => Query
  /** What records of shares call its kind. */
  shareInfoType: number
  title: () => string | undefined
  pic: () => string | undefined
  /** The picture of a timeline card, where it is another one. */
  timelinePic?: () => string | undefined
  timelineTitle?: () => string
  /** Its codes hold bare ids, of the offer, the activity, the store and the small shop. */
  hasBareCodes?: boolean
}

/** Every way to share a bundle or an activity: to a chat, to the timeline, as a poster with a code. */
export function useOfferSharing(offer: SharedOffer) {
  const behaviour = useBehaviour()
  const route = thisPage().route

  /** The keys of the shared link; the share is on record as soon as there is one. */
  function sharedKeys(type: 1 | 2, withStore: boolean): string {
    const { id, acid } = offer.query()
    const { appId, userId, ...store } = senderKeys()
    const ofStore = withStore ? store : {}
    const mark = type === 1 ? { isShare: true } : { isShareTimeline: true }
    const keys = convertUrlObj({ id, acid, ...mark, appId, userId, ...ofStore })
    share({
      type,
      page: `/${route}?${keys}`,
      shareInfoType: offer.shareInfoType,
      bindId: acid ? `${acid}_${id}` : id!,
      uid: userId,
      ...ofStore,
    })
    return keys
  }

  onShare(() => {
    behaviour.SEND_SHARE_FN()
    const path = `/${route}?${sharedKeys(1, true)}`
    return { title: offer.title(), imageUrl: offer.pic(), path }
  })
  onShareTimeline(() => ({
    title: offer.timelineTitle?.() ?? offer.title(),
    imageUrl: offer.timelinePic?.() ?? offer.pic(),
    query: sharedKeys(2, !!offer.query().acid || !!offer.query().merchantId),
  }))

  return useShareSheet(() => {
    const { id, acid } = offer.query()
    const { appId, merchantId, shopId } = senderKeys()
    if (offer.hasBareCodes) return bareScene([id, acid, merchantId, shopId], appId)
    return markedScene({ poid: id, acid, mid: merchantId, sid: shopId }, appId)
  })
}
