import { useBehaviour } from '@/action_sdk/pageHooks'
import { onShare, thisPage } from '@/kit/page'
import type { Loose } from '@/records/loose'
import type { ActivityKind } from '@/rules/activity/activities'
import { share } from '@/utils/route'
import { convertUrlObj } from '@/utils/util'
import { senderKeys } from '../material/landing'

interface Invitation {
  title: string
  imageUrl?: string
  /** What the link says besides its sender. */
  keys: Record<string, Loose | boolean | undefined>
  bindId: string
}

/** The card that brings friends into a group or to a bargain. */
export function usePartyCard(
  { recordType }: ActivityKind,
  invitation: () => Invitation | undefined,
): void {
  const behaviour = useBehaviour()
  const { route } = thisPage()
  onShare(() => {
    const card = invitation()
    // Still loading: the page goes out as it stands.
    if (!card) return {}
    behaviour.SEND_SHARE_FN()
    const { title, imageUrl, keys, bindId } = card
    const { userId, ...rest } = senderKeys()
    const { appId, ...store } = rest
    const path = `/${route}?${convertUrlObj({ ...keys, appId, userId, ...store })}`
    share({ type: 1, page: path, shareInfoType: recordType, bindId, uid: userId, ...store })
    return { title, imageUrl, path }
  })
}
