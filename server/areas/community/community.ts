/*
 * Publishes and lists posts, sums up what a user has received for them, and runs the polls
 * attached to them. The lists turn the fields of a call into conditions, sort what passes, page it
 * and only then shape each post for the reader. Polls are made on their own and linked by a post's
 * pollId, and votes are kept in a table apart from the counts in the options. Totals therefore add
 * both.
 */
import { same } from '@/rules/loose'
import { listOf, readFields, text } from '../../fields'
import { people } from '../../people'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { comments } from '../../tables/community/comments'
import {
  fabulous,
  polls,
  posts,
  postTopics,
  votes,
  type KeptPost,
} from '../../tables/community/posts'
import {
  metresTo,
  placeSent,
  shownAuthor,
  shownPoll,
  shownPost,
  standpoint,
} from '../../steps/community/shown'
import { teamMembers } from '../../tables/community/teams'
import { levels } from '../../tables/member/memberships'

/**
 * Tags go before searching, so that a word like "p" isn't found in the markup.
 */
const plain = (html: string) => html.replace(/<[^>]*>/g, '')
/**
 * One like weighs as much as 20 views: 300 views and 10 likes make 500. Only the counts in the
 * post itself enter, not the marks in fabulous.
 */
const weight = ({ browseCount, fabulousCount }: KeptPost) => browseCount + fabulousCount * 20
const newestFirst = (a: KeptPost, b: KeptPost) => b.writtenAt - a.writtenAt

/** Whether a post holds the words that somebody looks for. */
const holds =
  ({ rows }: Call, words: string) =>
  (post: KeptPost) =>
    plain(post.content).includes(words) ||
    !!rows(polls)
      .find(({ id }) => id === post.pollId)
      ?.title.includes(words)

/** The posts that the fields of a call ask for, unsorted. */
function asked(call: Call): KeptPost[] {
  // Each field adds a condition only when it is filled, and a post must meet all of them; a call
  // without any gets every post.
  const { rows, number, text } = call
  const from = standpoint(call)
  const within = number('distance')
  const conditions: ((post: KeptPost) => boolean)[] = []
  // 1000 views and 50 likes just reach this bound.
  if (number('isEssence') === 2) conditions.push((post) => weight(post) >= 2000)
  if (text('treeId')) conditions.push(({ treeId }) => same(treeId, text('treeId')))
  if (number('userGroupId')) conditions.push(({ teamId }) => teamId === number('userGroupId'))
  if (number('userId')) conditions.push(({ uid }) => uid === number('userId'))
  if (number('dialogueId')) conditions.push(({ topicId }) => topicId === number('dialogueId'))
  if (number('searchType') === 2) conditions.push(({ pollId }) => !!pollId)
  if (text('content')) conditions.push(holds(call, text('content').trim()))
  // Distance counts only when it is known where the user stands, and then posts without a place
  // name drop out.
  if (within && from) conditions.push((post) => !!post.poiName && metresTo(from, post) <= within)
  // Within this line holds is each condition, not the function of that name above.
  return rows(posts).filter((post) => conditions.every((holds) => holds(post)))
}

export default area(({ get, once, createOnce }) => {
  /** The newest first, or what people look at and like most (order 1). */
  get('/api/v3/moments/page', (call) => {
    // Any order other than 1 means the newest first.
    const isOverall = call.number('orderType') === 1
    const sorted = asked(call).toSorted(isOverall ? (a, b) => weight(b) - weight(a) : newestFirst)
    return { list: call.page(sorted).map((each) => shownPost(call, each)), total: sorted.length }
  })

  /** Here the orders are: overall, latest, most viewed, most commented. */
  get('/api/v3/moments/list', (call) => {
    // Replies count as well as first comments. It goes through all comments at each comparison, so
    // this order costs the most.
    const commented = ({ id }: KeptPost) =>
      call.rows(comments).filter(({ momentsId }) => momentsId === id).length
    // The place in this array is the orderType: 0 and 2 both give the newest first, and a number
    // beyond 4 falls back to that too.
    const orders = [
      newestFirst,
      (a: KeptPost, b: KeptPost) => weight(b) - weight(a),
      newestFirst,
      (a: KeptPost, b: KeptPost) => b.browseCount - a.browseCount,
      (a: KeptPost, b: KeptPost) => commented(b) - commented(a),
    ]
    const sorted = asked(call).toSorted(orders[call.number('orderType')] ?? newestFirst)
    return call.page(sorted).map((each) => shownPost(call, each))
  })

  /** What the signed-in user has collected, the last first. */
  get('/api/v3/moments/collectionList', (call) => {
    // Rows stand in the order in which they were added, so reversing them puts the last collection
    // first. The type 5 matches COLLECT in comments.ts, and a collected post that no longer exists
    // is skipped.
    const kept = call
      .own(fabulous)
      .filter(({ type }) => type === 5)
      .toReversed()
      .flatMap(({ momentsId }) => call.rows(posts).find(({ id }) => id === momentsId) ?? [])
    return call.page(kept).map((each) => shownPost(call, each))
  })

  get('/api/v3/moments/info', (call) => {
    const read = call.rows(posts).find(({ id }) => id === call.number('id'))
    if (!read) return refuse('动态已删除')
    // Counted on the kept post before it is shown, so the answer includes this view, and the
    // post's weight rises with it.
    read.browseCount++
    return shownPost(call, read)
  })

  once('/api/v3/moments/save', (call) => {
    const { rows, user, data, number, now, newId } = call
    const { content, url, treeId, productsList } = readFields(call, {
      content: text('请输入内容', 20_000),
      url: text('', 5000),
      treeId: text(),
      productsList: listOf({ productId: Number }),
    })
    const teamId = number('userGroupId') || undefined
    // Only members may post to a team; a missing or zero team id means a post outside any team.
    if (teamId && !call.own(teamMembers).some((member) => member.teamId === teamId))
      refuse('加入团队后才能发布')
    // An unknown topic, or a poll that isn't the user's own, is left out without a refusal.
    rows(posts).push({
      id: newId(),
      uid: user.id,
      writtenAt: now,
      content,
      url: url || undefined,
      treeId: treeId || undefined,
      topicId: rows(postTopics).find(({ id }) => same(id, data.dialogueId))?.id,
      pollId: call.own(polls).find(({ id }) => same(id, data.pollId))?.id,
      productIds: productsList.map(({ productId }) => productId),
      teamId,
      ...placeSent(call),
      browseCount: 0,
      fabulousCount: 0,
    })
  })

  get('/api/v3/other/getUser', (call) => {
    const { rows, number } = call
    const person = rows(people).find(({ id }) => id === number('userId'))
    if (!person) return refuse('用户不存在')
    const { avatar, levelGrade } = shownAuthor(call, person.id)
    const own = rows(posts).filter(({ uid }) => uid === person.id)
    // Likes set on this person's posts, by whomever; collectionNo below goes the other way and
    // counts what he himself has collected.
    const likes = rows(fabulous).filter(
      ({ type, momentsId }) => type === 2 && own.some(({ id }) => id === momentsId),
    )
    // praiseNo adds the marks to the counts in the posts: 3 marks and counts of 10 and 4 give 17.
    return {
      avatar,
      brief: '',
      levelGrade,
      levelName: rows(levels).find(({ level }) => same(level, levelGrade))?.title,
      count: {
        collectionNo: rows(fabulous).filter(({ uid, type }) => uid === person.id && type === 5)
          .length,
        praiseNo: likes.length + own.reduce((sum, { fabulousCount }) => sum + fabulousCount, 0),
      },
    }
  })

  // Polls

  createOnce('/api/v3/poll/save', (call) => {
    const { rows, user, data, newId } = call
    const { title, endTime, optionJson } = readFields(call, {
      title: text('请输入投票标题', 20),
      endTime: text('请选择投票截止时间'),
      optionJson: listOf({ name: text('请输入选项描述', 15) }),
    })
    if (optionJson.length < 2) refuse('投票必须超过2个选项')
    // The code is the option's place from 0 on, and votes refer to it. That is why a poll with
    // votes can't be edited: its codes could come to mean other options.
    const options = optionJson.map(({ name }, code) => ({ code, name, count: 0 }))
    // The last moment of the chosen day still counts.
    const poll = { title, endTime: `${endTime.slice(0, 10)} 23:59:59`, options }
    if (!data.id) {
      const made = { id: newId(), uid: user.id, ...poll }
      rows(polls).push(made)
      return shownPoll(call, made)
    }
    // Only the user's own poll can be changed; it keeps its id and owner while title, end and
    // options are replaced.
    const known = call.own(polls).find(({ id }) => same(id, data.id)) ?? refuse('投票不存在')
    if (rows(votes).some(({ pollId }) => pollId === known.id)) refuse('已有人投票，不能修改')
    return shownPoll(call, Object.assign(known, poll))
  })

  get('/api/v3/poll/pollListV2', (call) => {
    const { rows, text } = call
    // The list goes through posts, so a poll that no post carries isn't shown, and one in two
    // posts appears twice.
    const listed = rows(posts)
      .toSorted(newestFirst)
      .flatMap((post) => {
        const poll = rows(polls).find(({ id }) => id === post.pollId)
        if (!poll?.title.includes(text('search').trim())) return []
        // Options with counts 5 and 3 and two kept votes make 10 participants.
        const before = poll.options.reduce((sum, { count }) => sum + count, 0)
        const cast = rows(votes).filter(({ pollId }) => pollId === poll.id).length
        return { title: poll.title, momentsId: post.id, participantsNO: before + cast }
      })
    return call.page(listed)
  })

  once('/api/v3/poll/saveDetails', (call) => {
    const { rows, user, data, now } = call
    const poll = rows(polls).find(({ id }) => same(id, data.pollId))
    if (!poll) return refuse('投票不存在')
    // Compared as text, which needs dateText to write dates as endTime does. At the very second of
    // the end the poll is already closed.
    if (poll.endTime <= dateText(now)) refuse('投票已结束')
    const option = poll.options.find(({ code }) => same(code, data.pollOptionCode))
    if (!option) return refuse('请选择投票选项')
    // One vote for each user and poll, whichever option it went to.
    if (rows(votes).some(({ uid, pollId }) => uid === user.id && pollId === poll.id)) {
      refuse('您已投过票')
    }
    // The option's own count stays as it is; adding to it as well would count the vote twice in
    // the list above.
    rows(votes).push({ uid: user.id, pollId: poll.id, code: option.code })
    return shownPoll(call, poll)
  })
})
