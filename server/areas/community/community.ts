import type { Poll, Post } from '@/records/post'
import { same } from '@/rules/loose'
import { people } from '../../people'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import {
  fabulous,
  homes,
  postTopics,
  posts,
  votes,
  type KeptPoll,
  type KeptPost,
} from '../../tables/community/posts'
import { memberships } from '../../tables/member/memberships'
import { listed, products } from '../../tables/product/products'

const AGES: [minutes: number, unit: string][] = [
  [1440, '天前'],
  [60, '小时前'],
  [1, '分钟前'],
]

function ago(writtenAt: number, now: number): string {
  const minutes = (now - writtenAt) / 60_000
  const step = AGES.find(([least]) => minutes >= least)
  return step ? Math.floor(minutes / step[0]) + step[1] : '刚刚'
}

function author({ rows, now }: Call, uid: number): Post['userDTO'] {
  const { avatar, nickName = '' } = rows(people).find(({ id }) => id === uid) ?? {}
  const [provinceName, cityName] = homes[uid] ?? []
  const membership = rows(memberships).find((each) => each.uid === uid)
  const isMember = !!membership && membership.expireTime > dateText(now)
  const levelGrade = isMember ? membership.levelGrade : 0
  return { id: uid, avatar, nickName, levelGrade, provinceName, cityName }
}

/** A poll as the asking customer sees it: with its results and his own choice. */
function shownPoll({ rows, now, visitor }: Call, { endTime, options, ...poll }: KeptPoll): Poll {
  const cast = rows(votes).filter(({ pollId }) => pollId === poll.id)
  const own = cast.find(({ uid }) => uid === visitor?.id)
  const counted = options.map((option) => ({
    ...option,
    count: option.count + cast.filter(({ code }) => code === option.code).length,
    isVote: own?.code === option.code ? 1 : 0,
  }))
  const all = counted.reduce((sum, { count }) => sum + count, 0)
  const share = (count: number) => (all ? ((count / all) * 100).toFixed(1).replace('.0', '') : 0)
  return {
    ...poll,
    isEnd: endTime <= dateText(now),
    isVote: own ? 1 : 0,
    optionJson: JSON.stringify(
      counted.map((option) => ({ ...option, proportion: share(option.count) })),
    ),
  }
}

function shown(call: Call, post: KeptPost): Post {
  const { rows, visitor, now } = call
  const likes = rows(fabulous).filter(({ momentsId, type }) => momentsId === post.id && type === 2)
  return {
    id: post.id,
    time: ago(post.writtenAt, now),
    content: post.content,
    url: post.url,
    source: post.source,
    userDTO: author(call, post.uid),
    qyDialogu: rows(postTopics).find(({ id }) => id === post.topicId),
    qyPoll: post.poll && shownPoll(call, post.poll),
    products: rows(products)
      .filter(({ id }) => post.productIds.includes(id))
      .map((product) => listed(product, call)),
    count: {
      browseCount: post.browseCount,
      fabulousCount: post.fabulousCount + likes.length,
      commentCount: String(post.commentCount),
    },
    isPraise: likes.some(({ uid }) => uid === visitor?.id) ? 1 : 0,
  }
}

export default area(({ get, post }) => {
  /** The newest first (order 12), or what people look at and like most. */
  get('/api/v3/moments/page', (call) => {
    const { rows, number } = call
    const weight = ({ browseCount, fabulousCount }: KeptPost) => browseCount + fabulousCount * 20
    const sorted = rows(posts).toSorted((a, b) =>
      number('orderType') === 1 ? weight(b) - weight(a) : b.writtenAt - a.writtenAt,
    )
    return { list: call.page(sorted).map((each) => shown(call, each)), total: sorted.length }
  })

  post('/api/v3/fabulous/save', ({ rows, user, data, number }) => {
    const liked = rows(posts).find(({ id }) => same(id, data.momentsId)) ?? refuse('动态已删除')
    const type = number('type')
    const all = rows(fabulous)
    const place = all.findIndex(
      (row) => row.uid === user.id && row.momentsId === liked.id && row.type === type,
    )
    if (place >= 0) all.splice(place, 1)
    else all.push({ uid: user.id, momentsId: liked.id, type })
  })

  post('/api/v3/poll/saveDetails', (call) => {
    const { rows, user, data, now } = call
    const poll = rows(posts).find(({ poll }) => same(poll?.id, data.pollId))?.poll
    if (!poll) refuse('投票不存在')
    if (poll.endTime <= dateText(now)) refuse('投票已结束')
    const option = poll.options.find(({ code }) => same(code, data.pollOptionCode))
    if (!option) refuse('请选择投票选项')
    if (rows(votes).some(({ uid, pollId }) => uid === user.id && pollId === poll.id)) {
      refuse('您已投过票')
    }
    rows(votes).push({ uid: user.id, pollId: poll.id, code: option.code })
    return shownPoll(call, poll)
  })
})
