/*
 * Keeps comments on posts, and likes and collections of posts and comments. One save call serves
 * them all: its type decides whether a comment is written or a mark is toggled, and a pid turns a
 * like towards a comment. Comments form threads of one level, which the lists rely on when they
 * separate comments from replies.
 */
import { same, type Code } from '@/rules/loose'
import { readFields, text } from '../../fields'
import { area, type Call } from '../../platform'
import { refuse, type Table } from '../../table'
import { commentLikes, comments, type KeptComment } from '../../tables/community/comments'
import { fabulous, posts } from '../../tables/community/posts'
import { repliesTo, shownComment } from '../../steps/community/shown'

const LIKE = 2
const COMMENT = 3
const COLLECT = 5

/** Takes the user's mark away when it is there, else sets it. */
function toggle<T extends { uid: number }>(
  { rows, user }: Call,
  of: Table<T>,
  mark: Omit<T, 'uid'>,
): void {
  const all = rows(of)
  const row = { ...mark, uid: user.id } as T
  // Only the fields of the new mark are compared, the user's id among them, so another user's like
  // or a mark of another type isn't touched.
  const place = all.findIndex((each) =>
    (Object.keys(row) as (keyof T)[]).every((field) => each[field] === row[field]),
  )
  // The table is changed in place, so the same request sent twice sets the mark and takes it away
  // again.
  if (place >= 0) all.splice(place, 1)
  else all.push(row)
}

const found = ({ rows }: Call, wanted: Code): KeptComment =>
  rows(comments).find(({ id }) => same(id, wanted)) ?? refuse('评论已删除')

export default area(({ get, post, once }) => {
  /** A like, a collection or a comment, of a post or of a comment. */
  once('/api/v3/fabulous/save', (call) => {
    const { rows, data, number } = call
    // The post must exist even when the like is meant for a comment on it.
    const { id: momentsId } =
      rows(posts).find(({ id }) => same(id, data.momentsId)) ?? refuse('动态已删除')
    const type = number('type')
    if (type === COMMENT) return write(call, momentsId)
    // Only a like looks at pid; a collection goes to the post even if one is sent.
    if (type === LIKE && data.pid)
      return toggle(call, commentLikes, { commentId: found(call, data.pid).id })
    if (type !== LIKE && type !== COLLECT) refuse('操作不支持')
    return toggle(call, fabulous, { momentsId, type })
  })

  function write(call: Call, momentsId: number) {
    const { rows, user, data, now, newId } = call
    const { content } = readFields(call, { content: text('请输入评论内容') })
    // A pid or replyId that leads to no comment ends the call before anything is kept.
    const answered = data.pid ? found(call, data.pid) : undefined
    // A reply to a reply hangs on the first comment: if comment 8 has pid 5, an answer to 8 gets
    // pid 5 as well. Whom it addresses is kept apart, in toUserId.
    const comment: KeptComment = {
      id: newId(),
      momentsId,
      uid: user.id,
      content,
      writtenAt: now,
      pid: answered && (answered.pid ?? answered.id),
      toUserId: data.replyId ? found(call, data.replyId).uid : undefined,
      praised: 0,
    }
    rows(comments).push(comment)
    return shownComment(call, comment)
  }

  get('/api/v3/fabulous/list', (call) => {
    // Replies are left out here, as they have a pid; listV1 gives them for one comment.
    const all = call
      .rows(comments)
      .filter(({ momentsId, pid }) => momentsId === call.number('momentsId') && !pid)
      .toSorted((a, b) => b.writtenAt - a.writtenAt)
    return call.page(all).map((comment) => shownComment(call, comment))
  })

  get('/api/v3/fabulous/listV1', (call) =>
    call
      .page(repliesTo(call, found(call, call.number('pid'))))
      .map((reply) => shownComment(call, reply)),
  )

  get('/api/v3/fabulous/seeFabulousInfo', (call) =>
    shownComment(call, found(call, call.number('id')), Infinity),
  )

  /** The author of the post, or of the comment that is answered, has read it. */
  post('/api/v3/fabulous/updateIsSee', (call) => {
    // Sets the flag on the kept comment itself, so repeating the call changes nothing.
    found(call, call.data.id).isSeen = true
  })
})
