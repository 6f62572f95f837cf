/*
 * Turns the demo's `pieces` into posts and polls, next to the topics, likes and votes that belong
 * to them. Posts, polls and comments are tied by a piece's index: its post is 8501 plus the index,
 * its poll 8701 plus the same index, so the order of `pieces` must not change without the ids
 * written elsewhere. Times are counted back or ahead from the moment a table is filled.
 */
import { pieces, type Piece } from '../../demo/community/posts'
import { dateText } from '../../platform'
import { OUTSIDE, table } from '../../table'

/** A place as posts and teams name it; all of it is missing where none was given. */
export interface Located {
  poiName?: string
  poiAddress?: string
  poiLongitude?: number
  poiLatitude?: number
  /** The codes of province, city and district, joined by ",". */
  poiRegionalism?: string
}

export interface KeptPoll {
  id: number
  uid: number
  title: string
  endTime: string
  /** `count`: votes cast before the demo began; those of the app's users are rows of `votes`. */
  options: { code: number; name: string; count: number }[]
}

export interface KeptPost extends Located {
  id: number
  uid: number
  isQuestion?: boolean
  writtenAt: number
  /** Rich text. */
  content: string
  /**
   * One video, or the addresses of all pictures joined by ",".
   */
  url?: string
  /**
   * The id of another post. Pieces give an index instead, and 0 is a valid one: it becomes 8501,
   * which is why the table tests for undefined.
   */
  source?: number
  topicId?: number
  /** Its category. */
  treeId?: string
  pollId?: number
  productIds: number[]
  teamId?: number
  browseCount: number
  fabulousCount: number
}

export interface Topic {
  id: number
  title: string
  subtitle?: string
  posterUrl?: string
}

/**
 * `picture` is taken out of the row and only its address is kept; the third topic has none, so its
 * `posterUrl` stays undefined.
 */
export const postTopics = table<Topic>('postTopics', () =>
  [
    { title: '春茶上新', subtitle: '头采、手炒、刚到的，都晒在这里。', picture: 'herb' },
    { title: '今天吃什么', subtitle: '一日三餐，邻居帮你想。', picture: 'pot-of-food' },
    // Without a cover or a word about it.
    { title: '包装那点事' },
  ].map(({ picture, ...topic }, index) => ({
    id: 8601 + index,
    ...topic,
    posterUrl: picture && `${OUTSIDE}/static/article/${picture}.png`,
  })),
)

const HOUR = 3_600_000
const FIRST = 8501
/**
 * Added to the index of the piece, not of the poll, so poll ids have gaps where pieces have no
 * poll. The seventh piece, index 6, has poll 8707.
 */
const FIRST_POLL = 8701

/**
 * An option's `code` is its position, from 0, among the entries of the piece's poll; votes refer
 * to it, so reordering the options would give votes to others.
 */
export const polls = table<KeptPoll>(
  'polls',
  ({ now }) =>
    pieces.flatMap(({ poll, uid }, index) =>
      poll
        ? {
            id: FIRST_POLL + index,
            uid,
            title: poll.title,
            endTime: dateText(now() + poll.daysLeft * 24 * HOUR),
            options: Object.entries(poll.options).map(([name, count], code) => ({
              code,
              name,
              count,
            })),
          }
        : [],
    ),
  { stays: true },
)

/**
 * Gives no `poiRegionalism`. Without a place the result is empty, so spreading it adds no keys.
 */
export const placed = ({ place }: Pick<Piece, 'place'>): Located =>
  place
    ? {
        poiName: place.name,
        poiAddress: place.address,
        poiLongitude: place.lng,
        poiLatitude: place.lat,
      }
    : {}

export const posts = table<KeptPost>(
  'posts',
  (platform) => {
    const topics = platform.rows(postTopics)
    // A video wins over pictures; a piece with neither has no address.
    const address = ({ pictures, video }: Piece) =>
      video
        ? `${OUTSIDE}/static/video/${video}.mp4`
        : pictures?.map((name) => `${OUTSIDE}/static/${name}.png`).join(',')
    // The topic is found by its exact title. Renaming one in `postTopics` alone would leave its
    // posts without a topic.
    return pieces.map((piece, index) => ({
      id: FIRST + index,
      uid: piece.uid,
      isQuestion: piece.isQuestion,
      writtenAt: platform.now() - piece.age * HOUR,
      content: piece.text.map((line) => `<p>${line}</p>`).join(''),
      url: address(piece),
      source: piece.source === undefined ? undefined : FIRST + piece.source,
      topicId: topics.find(({ title }) => title === piece.topic)?.id,
      pollId: piece.poll && FIRST_POLL + index,
      productIds: piece.productIds ?? [],
      teamId: piece.teamId,
      ...placed(piece),
      browseCount: piece.seen,
      fabulousCount: piece.liked,
    }))
  },
  { stays: true },
)

/** Who likes (type 2) or keeps (type 5) which post. */
export const fabulous = table<{ uid: number; momentsId: number; type: number }>(
  'fabulous',
  () => [{ uid: 1001, momentsId: FIRST + 1, type: 2 }],
  { stays: true, onceBy: ({ uid, momentsId, type }) => [uid, momentsId, type] },
)

/**
 * The key holds user and poll but not the `code`, so a second choice in the same poll meets the
 * key of the first.
 */
export const votes = table<{ uid: number; pollId: number; code: number }>(
  'votes',
  () => [{ uid: 1001, pollId: 8707, code: 0 }],
  { stays: true, onceBy: ({ uid, pollId }) => [uid, pollId] },
)

/** Where the authors live, as they tell it. */
export const homes: Record<number, [province: string, city: string]> = {
  1001: ['浙江省', '杭州市'],
  1011: ['江苏省', '苏州市'],
  1012: ['广东省', '东莞市'],
  1014: ['浙江省', '杭州市'],
}
