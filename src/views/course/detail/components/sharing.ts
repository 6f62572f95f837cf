/*
 * Registers the page's handlers for chat and timeline shares and returns the share sheet for the
 * poster. Title and picture are read through `course()` at the moment of sharing, so a course that
 * loads late is still shown.
 */
import { useBehaviour } from '@/action_sdk/pageHooks'
import { useShareSheet } from '@/composables/material/shareSheet'
import { onShare, onShareTimeline } from '@/kit/page'
import type { Course } from '@/records/lesson'
import { currentTenant, isAuth } from '@/utils/request'
import { convertUrlObj } from '@/utils/util'

/** Every way to share a course: to a chat, to the timeline, and as a poster with a code. */
export function useCourseSharing(data: { id: string }, course: () => Course | undefined) {
  const behaviour = useBehaviour()
  const face = () => ({ title: course()?.title, imageUrl: course()?.pic })

  onShare(() => {
    const keys = { id: data.id, appId: currentTenant(), userId: isAuth() || undefined }
    const path = `/course/detail/index?${convertUrlObj(keys)}`
    // Only the path is taken from the behaviour's answer; `face()` supplies the rest.
    return { ...face(), path: behaviour.SHARE_BEHAVIOR_FN({ path, sendShare: true }).path }
  })
  onShareTimeline(() => {
    behaviour.SEND_SHARE_FN()
    // Carries a query without a path, unlike the chat share.
    return { ...face(), query: convertUrlObj({ id: data.id, userId: isAuth() || undefined }) }
  })

  return useShareSheet(() =>
    JSON.stringify(behaviour.SHARE_BEHAVIOR_FN({ codeScene: { id: data.id } }).codeScene),
  )
}
