import { pieces, type Piece } from '../../demo/community/posts'
import { dateText } from '../../platform'
import { OUTSIDE, table } from '../../table'

export interface KeptPoll {
  id: number
  title: string
  endTime: string
  /** `count`: votes cast before the demo began; those of the app's users are rows of `votes`. */
  options: { code: number; name: string; count: number }[]
}

export interface KeptPost {
  id: number
  uid: number
  writtenAt: number
  /** Rich text. */
  content: string
  url?: string
  source?: number
  topicId?: number
  poll?: KeptPoll
  productIds: number[]
  browseCount: number
  fabulousCount: number
  commentCount: number
}

export const postTopics = table('postTopics', () =>
  ['春茶上新', '今天吃什么', '包装那点事'].map((title, index) => ({ id: 8601 + index, title })),
)

const HOUR = 3_600_000
const FIRST = 8501

export const posts = table<KeptPost>('posts', (platform) => {
  const topics = platform.rows(postTopics)
  const address = ({ pictures, video }: Piece) =>
    video
      ? `${OUTSIDE}/static/video/${video}.mp4`
      : pictures?.map((name) => `${OUTSIDE}/static/${name}.png`).join(',')
  return pieces.map((piece, index) => ({
    id: FIRST + index,
    uid: piece.uid,
    writtenAt: platform.now() - piece.age * HOUR,
    content: piece.text.map((line) => `<p>${line}</p>`).join(''),
    url: address(piece),
    source: piece.source === undefined ? undefined : FIRST + piece.source,
    topicId: topics.find(({ title }) => title === piece.topic)?.id,
    poll: piece.poll && {
      id: 8701 + index,
      title: piece.poll.title,
      endTime: dateText(platform.now() + piece.poll.daysLeft * 24 * HOUR),
      options: Object.entries(piece.poll.options).map(([name, count], code) => ({
        code,
        name,
        count,
      })),
    },
    productIds: piece.productIds ?? [],
    browseCount: piece.seen,
    fabulousCount: piece.liked,
    commentCount: piece.commented ?? 0,
  }))
})

/** Who likes (type 2) or keeps (type 5) which post. */
export const fabulous = table<{ uid: number; momentsId: number; type: number }>('fabulous', () => [
  { uid: 1001, momentsId: FIRST + 1, type: 2 },
])

export const votes = table<{ uid: number; pollId: number; code: number }>('votes', () => [
  { uid: 1001, pollId: 8707, code: 0 },
])

/** Where the authors live, as they tell it. */
export const homes: Record<number, [province: string, city: string]> = {
  1001: ['浙江省', '杭州市'],
  1011: ['江苏省', '苏州市'],
  1012: ['广东省', '东莞市'],
  1014: ['浙江省', '杭州市'],
}
