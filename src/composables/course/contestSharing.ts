import { useBehaviour } from '@/action_sdk/pageHooks'
import { onShare, onShareTimeline } from '@/kit/page'
import type { Contest } from '@/records/contest'
import { currentTenant, isAuth, shareBrowseBehavior } from '@/utils/request'
import { convertUrlObj } from '@/utils/util'

/** What deeds call a contest, and a share. */
export const CONTEST = 2
export const SHARES = 6

/** The cards of a contest, from whichever page they are sent; they open the contest itself. */
export function useContestSharing(contest: () => Contest | undefined) {
  const behaviour = useBehaviour()

  const record = () => shareBrowseBehavior(CONTEST, contest()?.id ?? '', SHARES)
  function card() {
    const { id, title, pic: imageUrl } = contest() ?? {}
    const keys = { id, appId: currentTenant(), userId: isAuth() || undefined }
    const route = `/match/activityDetail/activityDetail?${convertUrlObj(keys)}`
    const { path } = behaviour.SHARE_BEHAVIOR_FN({ path: route, sendShare: true })
    record()
    return { title, imageUrl, path }
  }
  onShare(card)
  onShareTimeline(card)
  return { record }
}
