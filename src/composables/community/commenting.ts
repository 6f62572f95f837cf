import { computed, reactive, toRef } from 'vue'
import { useKept } from '@/composables/kept'
import { showToast } from '@/kit/dialogs'
import { useCloseOnBack } from '@/kit/leaving'
import type { PostComment } from '@/records/post'
import { isOn } from '@/rules/loose'
import { isLogins } from '@/utils/request'
import { remindIntegral } from '@/utils/requestmessage'
import { useAction } from '../action'
import { useRequest } from '../request'
import { useStillSays } from '../signedIn'
import { LIKE } from './postSteps'

const COMMENT = 3

interface Options {
  /** The fields that say what is commented on. */
  about: () => { momentsId: number; momentsType?: 2 }
  /** What becomes of a comment that the server has taken. */
  said: (comment: PostComment, answered?: PostComment) => void
  mayAct?: () => boolean
  /** Whoever comments is asked whether he wants to be told of his points. */
  offersNotice?: boolean
}

/** Writing under a post: on the post itself, on a comment, or on one of its replies. */
export function useCommenting({
  about,
  said,
  mayAct = () => isLogins(true),
  offersNotice = false,
}: Options) {
  const { postRequest } = useRequest()
  const state = reactive({
    isShowReply: false,
    commentContent: '',
    comment: undefined as PostComment | undefined,
    reply: undefined as PostComment | undefined,
  })
  useKept(state)
  useCloseOnBack(toRef(state, 'isShowReply'))
  const placeholder = computed(() =>
    state.reply ? `回复${state.reply.userDTO?.nickName ?? ''}` : '输入的内容',
  )

  function showReply(comment?: PostComment, reply?: PostComment) {
    if (!mayAct()) return
    // Whoever comes back to what he was answering writes on.
    const isOther = comment?.id !== state.comment?.id || reply?.id !== state.reply?.id
    if (isOther) state.commentContent = ''
    Object.assign(state, { isShowReply: true, comment, reply })
  }

  const { run: submitComment, busy } = useAction(async () => {
    const content = state.commentContent.trim()
    if (!content) return showToast('请输入评论内容')
    const { comment, reply } = state
    if (offersNotice) await remindIntegral()
    const sent = await postRequest<PostComment>('/api/v3/fabulous/save', {
      type: COMMENT,
      content,
      ...about(),
      pid: comment?.id,
      replyId: reply?.id,
      toUserId: reply?.userDTO?.id,
    })
    if (!sent.ok) return undefined
    Object.assign(state, { isShowReply: false, commentContent: '' })
    said(sent.data, comment)
    return showToast('评论成功')
  })

  return reactive({ state, placeholder, showReply, submitComment, busy })
}

/** Likes a comment, or takes the like back. */
export function useCommentLike(mayAct = () => isLogins(true)) {
  const { toggle } = useRequest()
  const stillSays = useStillSays()
  return useAction(async (shown: () => PostComment, momentsId: number) => {
    if (!mayAct() || !(await stillSays(shown, 'isPraise'))) return
    const comment = shown()
    const { id: pid } = comment
    const wasLiked = isOn(comment.isPraise)
    const sent = { type: LIKE, pid, momentsId }
    if (!(await toggle('/api/v3/fabulous/save', sent, wasLiked)).ok) return
    comment.isPraise = wasLiked ? 0 : 1
    comment.praiseNO = (Number(comment.praiseNO) || 0) + (wasLiked ? -1 : 1)
  }).run
}
