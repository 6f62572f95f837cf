/*
 * Invents the comments under the seeded posts, and keeps the likes that users give them. The posts
 * must be there first, in the order of `pieces`, because each post finds its number of comments by
 * its place.
 */
import { customers } from '../../demo/member/customers'
import { answers, pieces, remarks } from '../../demo/community/posts'
import { table } from '../../table'
import { posts } from './posts'

export interface KeptComment {
  id: number
  momentsId: number
  uid: number
  content: string
  writtenAt: number
  /** The comment that it stands under; missing for one on the post itself. */
  pid?: number
  toUserId?: number
  /** Likes from before the demo began; those of the app's users are rows of `commentLikes`. */
  praised: number
  isSeen?: boolean
}

const MINUTE = 60_000
const FIRST = 860_000

export const comments = table<KeptComment>(
  'comments',
  ({ rows, now }) => {
    const made: KeptComment[] = []
    rows(posts).forEach((post, place) => {
      const writers = customers.map(({ id }) => id)
      const add = (comment: Omit<KeptComment, 'id' | 'momentsId' | 'writtenAt' | 'praised'>) => {
        const id = FIRST + made.length
        const age = now() - post.writtenAt
        // The first comment lies 95 percent of the post's age back, the seventh 47.5 percent, so
        // comments draw nearer to now but stay later than their post.
        const writtenAt = now() - age * (0.95 / (1 + (made.length % 40) / 6))
        made.push({ id, momentsId: post.id, writtenAt, praised: (id * 7) % 23, ...comment })
        return id
      }
      // Replies count too: both loops use it up, so a post gets exactly this many comments in all.
      let left = pieces[place]?.commented ?? 0
      // Starts at a multiple of 3, so a post's first comment is one that gets replies, as far as
      // `left` allows.
      for (let turn = place * 3; left > 0; turn++) {
        const uid = writers[turn % writers.length]!
        const pid = add({ uid, content: remarks[turn % remarks.length]! })
        left--
        // Every third one is talked about, one of them at length.
        const talk = turn % 3 ? 0 : turn % 9 ? 2 : 6
        for (let step = 0; step < talk && left > 0; step++, left--) {
          // The post's author and another customer take turns. The first reply names no addressee,
          // as it answers the comment itself.
          const isAuthor = step % 2 === 0
          add({
            uid: isAuthor ? post.uid : writers[(turn + step * 5) % writers.length]!,
            content: answers[(turn + step) % answers.length]!,
            pid,
            toUserId: step ? (isAuthor ? uid : post.uid) : undefined,
          })
        }
      }
    })
    // No comment may look younger than a minute, however new its post.
    const last = now() - MINUTE
    return made.map((comment) => ({ ...comment, writtenAt: Math.min(comment.writtenAt, last) }))
  },
  { stays: true },
)

export const commentLikes = table<{ uid: number; commentId: number }>('commentLikes', () => [], {
  stays: true,
  onceBy: ({ uid, commentId }) => [uid, commentId],
})
