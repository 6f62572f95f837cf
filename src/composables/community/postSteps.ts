/*
 * Builds the card that a post is shared by and runs what a reader does with the post: like,
 * collect, vote, share. The steps take a getter instead of a post, so each works on the one that
 * the page holds at that moment. Likes, collections and votes change that post in place, and only
 * after the server has accepted them, so a failed request leaves marks and counts as they were.
 */
import { useConfig } from '@/app/config'
import { showToast } from '@/kit/dialogs'
import { sendCard } from '@/kit/messaging'
import type { Poll, PollOption, Post } from '@/records/post'
import { mediaOf } from '@/rules/community/posts'
import { isOn } from '@/rules/loose'
import { sized, type PictureSize } from '@/rules/pictures'
import { isLogins } from '@/utils/request'
import { removeHtml } from '@/utils/util'
import { useAction } from '../action'
import { useRequest } from '../request'
import { useStillSays } from '../signedIn'

export const LIKE = 2
export const COLLECT = 5

/** The card that a post is shared by. */
export function cardOf(post: Post, standard: unknown, size?: PictureSize) {
  const [picture = ''] = mediaOf(post).pictures
  const title = removeHtml(post.content)
  return {
    title,
    desc: title,
    imageUrl: sized(picture, size) || String(standard ?? ''),
    path: `/office/detail/detail?contentId=${post.id}`,
  }
}

/** What a reader does with a post, on its card and on its own page. */
export function usePostSteps(post: () => Post, mayAct = () => isLogins(true)) {
  const { config } = useConfig()
  const { postRequest, toggle } = useRequest()
  const stillSays = useStillSays()

  const { run: submitFabulous } = useAction(async (type: typeof LIKE | typeof COLLECT) => {
    const mark = type === COLLECT ? 'isCollection' : 'isPraise'
    if (!mayAct() || !(await stillSays(post, mark))) return
    // Read after the wait above, as the getter may give another object by then; the id sent and
    // the mark changed belong to this one.
    const shown = post()
    const wasOn = isOn(shown[mark])
    const sent = { type, momentsId: shown.id }
    if (!(await toggle('/api/v3/fabulous/save', sent, wasOn)).ok) return
    if (type === COLLECT) {
      shown.isCollection = wasOn ? 0 : 1
      return
    }
    shown.isPraise = wasOn ? 0 : 1
    const likes = Number(shown.count?.fabulousCount) || 0
    // Text and missing counts both work: '5' becomes 4 when a like is taken back, a missing count
    // becomes 1 on a like.
    shown.count = { ...shown.count, fabulousCount: likes + (wasOn ? -1 : 1) }
  })

  const { run: castVote } = useAction(async ({ code: pollOptionCode }: PollOption) => {
    const shown = post()
    // Must be called only for a post that has a poll.
    const pollId = shown.qyPoll!.id
    const reply = await postRequest<Poll>('/api/v3/poll/saveDetails', { pollId, pollOptionCode })
    if (!reply.ok) return
    shown.qyPoll = reply.data
    showToast('投票成功')
  })

  const appToShare = () => void sendCard(cardOf(post(), config.value.share_pic, 'w375'))

  return { submitFabulous, castVote, appToShare }
}
