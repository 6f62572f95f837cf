import { isMember } from '@/rules/member/member'
import { problemOf, unitPrice } from '@/rules/course/contests'
import { readJson, same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { listOf, text } from '../../fields'
import { dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import {
  contestOf,
  enlists,
  isLiving,
  named,
  settle,
  stateOf,
  stepsOf,
  type KeptContest,
  type KeptSignUp,
  type Named,
} from '../../tables/course/contests'
import { memberships } from '../../tables/member/memberships'

/** What somebody answers to a question of a contest. */
export const personField = { title: text(), code: text(), value: text('', 100) }

/** What the caller has of a contest. */
export const ownSignUp = ({ rows, visitor, platform }: Call, contest: KeptContest) =>
  rows(enlists).find(
    (row) => row.uid === visitor?.id && row.matchId === contest.id && stepsOf(platform, row).isHeld,
  )

/** Those whom a call names, each with his own phone. */
export function readPeople(call: Call, contest: KeptContest, others: Named[] = []): Named[] {
  const sent = readJson<unknown[]>(call.data.params, [])
  const people = sent.map((fields) => named(call.platform, contest, listOf(personField)(fields)))
  if (!people.length) refuse('请添加报名人员')
  for (const { fields } of people) {
    const problem = problemOf(fields)
    if (problem) refuse(problem)
  }
  const phones = [...others, ...people].map(({ phone }) => phone)
  if (new Set(phones).size < phones.length) refuse('一个活动同一个手机号只支持报名一次')
  return people
}

export function signUp(call: Call): number {
  const { rows, user, number, newId, now } = call
  const contest = contestOf(call, number('matchId'))
  if (stateOf(contest, dateText(now)) !== 2) refuse('活动不在报名时间内')
  const price = contest.prices.find(({ id }) => same(id, call.data.id)) ?? refuse('请选择报名项目')
  const membership = rows(memberships).find(({ uid }) => uid === user.id)
  const money = cents(unitPrice(price, isMember(membership, now)))
  const people = readPeople(call, contest)
  const places = Number(price.personCount)
  if (money && people.length > places) refuse(`最多添加${places}名人员`)

  const former = ownSignUp(call, contest)
  // Whoever asks again had no answer, or has not paid: it stays one sign-up.
  if (former?.isSettled) refuse('您已报名该活动，可在“我的活动”中查看')
  const made: KeptSignUp = {
    id: newId(),
    uid: user.id,
    matchId: contest.id,
    enlistTime: dateText(now),
    enlistState: 1,
    isSettled: false,
    ...former,
    priceId: price.id,
    personCount: Math.max(places, people.length),
    money,
    people,
  }
  if (former) Object.assign(former, made)
  else rows(enlists).push(made)
  return made.id
}

/** The order that pays for a sign-up: always the same one. What is free is settled with it. */
export function orderOf({ platform, newId }: Call, signUp: KeptSignUp): number {
  if (!isLiving(signUp)) refuse('报名已取消，请重新报名')
  if (!stepsOf(platform, signUp).isHeld) refuse('报名已截止')
  signUp.orderId ??= newId()
  if (!signUp.money) settle(platform, signUp)
  return signUp.orderId
}
