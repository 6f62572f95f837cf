/*
 * Builds the community records that a call returns: authors, polls, posts, comments, topics and
 * teams. Counts and personal marks are worked out from the stored rows on each call, and the
 * larger records are put together from the smaller ones, as a post is from its author, poll and
 * place. A call without a visitor still works: his id is then undefined, equals no stored uid, and
 * the personal marks come out as 0.
 */
import type { Author, Poll, Post, PostComment, Team, Topic } from '@/records/post'
import { ago } from '../../days'
import { distance } from '../../earth'
import { readFields, text } from '../../fields'
import { people, personOf } from '../../people'
import { dateText, type Call } from '../../platform'
import { deeds, FOLLOW } from '../../tables/material/deeds'
import { memberships } from '../../tables/member/memberships'
import { listed, products } from '../../tables/product/products'
import { commentLikes, comments, type KeptComment } from '../../tables/community/comments'
import {
  fabulous,
  homes,
  polls,
  posts,
  postTopics,
  votes,
  type KeptPoll,
  type KeptPost,
  type Located,
  type Topic as KeptTopic,
} from '../../tables/community/posts'
import { teamMembers, type KeptTeam } from '../../tables/community/teams'

/** What a call's user sees of the community's records. */

export function shownAuthor({ rows, now }: Call, uid: number): Author {
  const { avatar, nickName = '' } = personOf({ rows }, uid)
  const [provinceName, cityName] = homes[uid] ?? []
  const membership = rows(memberships).find((each) => each.uid === uid)
  // Both times are compared as text, so expireTime must have the format that dateText gives. A
  // membership that has run out shows level 0, the same as none.
  const isMember = !!membership && membership.expireTime > dateText(now)
  const levelGrade = isMember ? membership.levelGrade : 0
  return { id: uid, avatar, nickName, levelGrade, provinceName, cityName }
}

/** A poll as the asking customer sees it: with its results and his own choice. */
export function shownPoll({ rows, now, visitor }: Call, kept: KeptPoll): Poll {
  const { id, title, endTime, options } = kept
  const cast = rows(votes).filter(({ pollId }) => pollId === id)
  const own = cast.find(({ uid }) => uid === visitor?.id)
  // The stored count is a base to which the cast votes are added: 10 stored and 2 cast show 12.
  // The option's own count is replaced in the copy, not in the table.
  const counted = options.map((option) => ({
    ...option,
    count: option.count + cast.filter(({ code }) => code === option.code).length,
    isVote: own?.code === option.code ? 1 : 0,
  }))
  const all = counted.reduce((sum, { count }) => sum + count, 0)
  // Shares have one decimal, with a bare '.0' cut off: 1 of 3 gives '33.3' and 1 of 2 gives '50'.
  // The check for a total of 0 avoids a division that would show NaN.
  const share = (count: number) => (all ? ((count / all) * 100).toFixed(1).replace('.0', '') : 0)
  return {
    id,
    title,
    isEnd: endTime <= dateText(now),
    isVote: own ? 1 : 0,
    optionJson: JSON.stringify(
      counted.map((option) => ({ ...option, proportion: share(option.count) })),
    ),
  }
}

/** Where the call's user stands, as far as it says so. */
export function standpoint({ number }: Call) {
  const [lng, lat] = [number('poiLongitude'), number('poiLatitude')]
  // A coordinate of 0 counts as not given, and one without the other is no standpoint.
  return lng && lat ? { lng, lat } : undefined
}

export const metresTo = (from: { lng: number; lat: number }, place: Located): number =>
  distance(from, { lng: place.poiLongitude, lat: place.poiLatitude })

/**
 * Naming the fields one by one keeps the rest of a stored row out of the records into which this
 * is spread.
 */
export const placeOf = (kept: Located): Located => ({
  poiName: kept.poiName,
  poiAddress: kept.poiAddress,
  poiLongitude: kept.poiLongitude,
  poiLatitude: kept.poiLatitude,
  poiRegionalism: kept.poiRegionalism,
})

/** The place that a call names, for what it saves. */
export function placeSent(call: Call): Located {
  const { poiName, poiAddress, poiRegionalism } = readFields(call, {
    poiName: text('', 100),
    poiAddress: text('', 200),
    poiRegionalism: text('', 100),
  })
  // Without a name the coordinates are dropped as well, so no place is saved that couldn't be
  // shown.
  if (!poiName) return {}
  return {
    poiName,
    poiAddress,
    poiLongitude: call.number('poiLongitude'),
    poiLatitude: call.number('poiLatitude'),
    poiRegionalism: poiRegionalism || undefined,
  }
}

export function shownPost(call: Call, post: KeptPost): Post {
  const { rows, visitor, now } = call
  // One table holds several kinds of marks: type 2 feeds the likes and isPraise, type 5 feeds
  // isCollection. Likes are added to the post's stored fabulousCount, so 12 stored and 3 marks
  // show 15.
  const marks = rows(fabulous).filter(({ momentsId }) => momentsId === post.id)
  const likes = marks.filter(({ type }) => type === 2)
  const isMine = ({ uid }: { uid: number }) => uid === visitor?.id
  const poll = rows(polls).find(({ id }) => id === post.pollId)
  // Without a standpoint, or for a post without a named place, poiDistance is 0, which therefore
  // doesn't prove that the post is near.
  const from = standpoint(call)
  return {
    id: post.id,
    type: post.isQuestion ? 2 : 1,
    time: ago(post.writtenAt, now),
    content: post.content,
    url: post.url,
    source: post.source,
    userDTO: shownAuthor(call, post.uid),
    qyDialogu: rows(postTopics).find(({ id }) => id === post.topicId),
    qyPoll: poll && shownPoll(call, poll),
    products: rows(products)
      .filter(({ id }) => post.productIds.includes(id))
      .map((product) => listed(product, call)),
    count: {
      browseCount: post.browseCount,
      fabulousCount: post.fabulousCount + likes.length,
      commentCount: String(rows(comments).filter(({ momentsId }) => momentsId === post.id).length),
    },
    isPraise: likes.some(isMine) ? 1 : 0,
    isCollection: marks.some((mark) => mark.type === 5 && isMine(mark)) ? 1 : 0,
    ...placeOf(post),
    poiDistance: from && post.poiName ? metresTo(from, post) : 0,
  }
}

/** The replies under a comment, in the order in which they were written. */
export const repliesTo = ({ rows }: Call, comment: KeptComment): KeptComment[] =>
  rows(comments)
    .filter(({ pid }) => pid === comment.id)
    .toSorted((a, b) => a.writtenAt - b.writtenAt)

/** A comment with the first of its replies. */
export function shownComment(call: Call, comment: KeptComment, replies = 3): PostComment {
  const { rows, visitor, now } = call
  const post = rows(posts).find(({ id }) => id === comment.momentsId)
  const writer = (uid: number) => ({
    ...shownAuthor(call, uid),
    isLandlord: uid === post?.uid ? 1 : 0,
  })
  const likes = rows(commentLikes).filter(({ commentId }) => commentId === comment.id)
  // A reply gets no answers of its own, and this ends the recursion below after one level. The
  // list is cut to `replies` while commentsNo counts all of them: 5 answers with the default 3
  // show 3 and report 5.
  const answers = comment.pid ? [] : repliesTo(call, comment)
  return {
    id: comment.id,
    content: comment.content,
    time: ago(comment.writtenAt, now),
    userDTO: writer(comment.uid),
    toUserDTO: comment.toUserId ? writer(comment.toUserId) : null,
    isPraise: likes.some(({ uid }) => uid === visitor?.id) ? 1 : 0,
    praiseNO: comment.praised + likes.length,
    plist: answers.slice(0, replies).map((answer) => shownComment(call, answer)),
    commentsNo: answers.length,
    momentsId: comment.momentsId,
    momentsDto: { id: comment.momentsId },
  }
}

/** With some of its posts where the list shows them. */
export function shownTopic({ rows }: Call, topic: KeptTopic, withPosts = 0): Topic {
  // Participants are counted once however much they write: posts by 4, 4 and 9 make 2. The default
  // withPosts of 0 leaves momentsList empty.
  const own = rows(posts).filter(({ topicId }) => topicId === topic.id)
  return {
    ...topic,
    participantsNO: new Set(own.map(({ uid }) => uid)).size,
    momentsList: own.slice(0, withPosts).map(({ id, content }) => ({ id, content })),
  }
}

/**
 * A deed keeps its target as text, so the uid must be turned into a string or the strict
 * comparison would never match.
 */
export const follows = ({ rows, visitor }: Call, uid: number): boolean =>
  rows(deeds).some(
    (deed) =>
      deed.uid === visitor?.id &&
      deed.behavior === FOLLOW &&
      deed.type === 11 &&
      deed.bindId === String(uid),
  )

export function shownTeam(call: Call, team: KeptTeam): Team {
  const { rows, visitor, now } = call
  const members = rows(teamMembers).filter(({ teamId }) => teamId === team.id)
  const written = rows(posts).filter(({ teamId }) => teamId === team.id)
  // A captain who isn't among the people leaves teamUserDTO undefined, while userId still names
  // him.
  const captain = rows(people).find(({ id }) => id === team.uid)
  // Compares calendar days, not the last 24 hours: a post from 23:50 no longer counts at 00:10.
  const isToday = ({ writtenAt }: KeptPost) =>
    dateText(writtenAt, 'Y-M-D') === dateText(now, 'Y-M-D')
  return {
    ...placeOf(team),
    id: team.id,
    title: team.title,
    description: team.description,
    url: team.url,
    auditStatus: team.auditStatus,
    auditContent: team.auditContent,
    userId: team.uid,
    teamUserDTO: captain && {
      id: captain.id,
      avatar: captain.avatar,
      realName: captain.realName,
      nickName: captain.nickName,
    },
    memberNum: members.length,
    momentsNum: written.length,
    dayMomentsNum: written.filter(isToday).length,
    isJoin: members.some(({ uid }) => uid === visitor?.id) ? 1 : 0,
    isCreate: team.uid === visitor?.id ? 1 : 0,
  }
}
