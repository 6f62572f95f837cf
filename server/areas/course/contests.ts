import type { CheckIn, Contest, ContestDetail, PersonField } from '@/records/contest'
import { freePlaces, problemOf, unitPrice } from '@/rules/course/contests'
import { readJson, same } from '@/rules/loose'
import { isMember } from '@/rules/member/member'
import { cents } from '@/rules/money'
import { isMobile } from '@/rules/person'
import { listOf, mobile, readFields, text } from '../../fields'
import { area, dateText, type Call } from '../../platform'
import { refuse } from '../../table'
import { codes } from '../../tables/codes'
import {
  callOff,
  contestOf,
  contestCategories,
  contests,
  enlists,
  isLiving,
  lookUps,
  named,
  participants,
  settle,
  signUpRecord,
  stateOf,
  stepsOf,
  type KeptContest,
  type KeptSignUp,
  type Named,
} from '../../tables/course/contests'
import { deeds } from '../../tables/material/deeds'
import { viewsOf } from '../../steps/material/spread'
import { memberships } from '../../tables/member/memberships'
import { cancel, openPayment } from '../../tables/order/payments'

const CONTEST = 2
const answer = { title: text(), code: text(), value: text('', 100) }

/** What the caller has of a contest. */
const ownSignUp = ({ rows, visitor, platform }: Call, contest: KeptContest) =>
  rows(enlists).find(
    (row) => row.uid === visitor?.id && row.matchId === contest.id && stepsOf(platform, row).isHeld,
  )

function listed(call: Call, contest: KeptContest): Contest {
  const { prices, params, ...row } = contest
  const state = stateOf(contest, dateText(call.now))
  return { ...row, state, isEnlist: !!ownSignUp(call, contest) }
}

function detail(call: Call, contest: KeptContest): ContestDetail {
  const { rows, visitor } = call
  const { id, pic, brief, params } = contest
  const all = rows(deeds).filter((deed) => deed.type === CONTEST && same(deed.bindId, id))
  const count = (behavior: number) => all.filter((deed) => deed.behavior === behavior).length
  const signUps = rows(enlists).filter(
    (row) => row.matchId === id && stepsOf(call.platform, row).isHeld,
  )
  return {
    ...listed(call, contest),
    params,
    imageList: ['', '_1', '_2'].map((view) => ({ url: pic.replace('.png', `${view}.png`) })),
    text: `<p>${brief}。</p><p><img src="${pic.replace('.png', '_2.png')}" style="width:100%"></p><p>请提前十分钟到场，凭报名手机号在门口扫码签到。活动开始前可随时取消，费用原路退回。</p>`,
    popularity: 1200 + (id % 100) * 37 + count(4),
    share: 40 + (id % 100) + count(6),
    collect: 80 + (id % 100) + count(2),
    isCollect: all.some(({ uid, behavior }) => behavior === 2 && uid === visitor?.id),
    person: 12 + signUps.reduce((sum, { people }) => sum + people.length, 0),
    enlistId: ownSignUp(call, contest)?.id,
  }
}

const findOwn = (call: Call, id: unknown): KeptSignUp =>
  call.own(enlists).find((signUp) => same(signUp.id, id as number)) ?? refuse('报名记录不存在')

/** Those whom a call names, each with his own phone. */
function readPeople(call: Call, contest: KeptContest, others: Named[] = []): Named[] {
  const sent = readJson<unknown[]>(call.data.params, [])
  const people = sent.map((fields) => named(call.platform, contest, listOf(answer)(fields)))
  if (!people.length) refuse('请添加报名人员')
  for (const { fields } of people) {
    const problem = problemOf(fields)
    if (problem) refuse(problem)
  }
  const phones = [...others, ...people].map(({ phone }) => phone)
  if (new Set(phones).size < phones.length) refuse('一个活动同一个手机号只支持报名一次')
  return people
}

function create(call: Call): number {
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
  const signUp: KeptSignUp = {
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
  if (former) Object.assign(former, signUp)
  else rows(enlists).push(signUp)
  return signUp.id
}

/** The order that pays for a sign-up: always the same one. What is free is settled with it. */
function launch(call: Call, signUp: KeptSignUp): number {
  if (!isLiving(signUp)) refuse('报名已取消，请重新报名')
  if (!stepsOf(call.platform, signUp).isHeld) refuse('报名已截止')
  signUp.orderId ??= call.newId()
  if (!signUp.money) settle(call.platform, signUp)
  return signUp.orderId
}

const tokenOf = ({ request }: Call) => request.headers.get('authorityToken') ?? ''

/** Whom a phone number belongs to among those who were let in to a contest. */
function findNamed({ rows }: Call, matchId: number, phone: string): Named | undefined {
  return rows(enlists)
    .filter((row) => row.matchId === matchId && row.isSettled && row.enlistState === 2)
    .flatMap(({ people }) => people)
    .find((person) => person.phone === phone)
}

export default area(({ get, post, once, createOnce, platform }) => {
  get('/api/match/category/list', ({ rows, data }) =>
    // None of them is divided.
    rows(contestCategories).filter(() => same(data.pid, 0)),
  )
  get('/api/match/list', (call) => {
    const { rows, data, text: sent } = call
    const shown = rows(contests)
      .filter(({ categoryId }) => !data.categoryId || same(categoryId, data.categoryId))
      .map((contest) => listed(call, contest))
    const found = shown.filter(
      ({ state, title }) =>
        (!data.state || same(state, data.state)) && title.includes(sent('search').trim()),
    )
    return call
      .page(found)
      .map((contest) => ({ ...contest, browse: viewsOf(call, CONTEST, contest.id) }))
  })
  get('/api/match/detail', (call) => detail(call, contestOf(call, call.number('id'))))
  get('/api/match/price', (call) => contestOf(call, call.number('id')).prices)

  // Sign-ups

  once('/api/v3/enlist/create', create)
  post('/api/v3/enlist/launchCrowd', (call) => launch(call, findOwn(call, call.data.enlistId)))
  post('/api/match/again-pay', (call) => launch(call, findOwn(call, call.data.id)))

  get('/api/match/enlist/list', (call) =>
    call
      .page(call.own(enlists).toReversed())
      .map((signUp) => ({ ...signUpRecord(platform, signUp), enlistExtendDTOS: undefined })),
  )
  get('/api/match/enlist/detailV2', (call) => signUpRecord(platform, findOwn(call, call.data.id)))

  once('/api/v3/enlist/cancel', (call) => {
    const { cancelReason } = readFields(call, { cancelReason: text('请输入取消原因', 200) })
    const signUp = findOwn(call, call.data.id)
    if (!stepsOf(platform, signUp).mayCancel) refuse('该报名不能取消')
    if (signUp.orderId) cancel(openPayment(call, 'order', signUp.orderId))
    callOff(signUp, cancelReason)
  })

  once('/api/v3/enlist/addPerson', (call) => {
    const signUp = findOwn(call, call.data.id)
    const people = readPeople(call, contestOf(call, signUp.matchId), signUp.people)
    const free = freePlaces(signUpRecord(platform, signUp))
    if (!stepsOf(platform, signUp).mayAdd) refuse('该报名已取消或活动已结束')
    if (people.length > free) refuse(`当前项目最多可选择${free}人`)
    signUp.people.push(...people)
  })

  // People whom a customer signs up

  const shown = ({ uid, ...participant }: { uid: number; id: number }) => participant
  get('/api/v3/matchParticipant/list', (call) => call.own(participants).map(shown))
  get('/api/v3/matchParticipant/info/:id', (call) => {
    const found = call.own(participants).find(({ id }) => same(id, call.data.id))
    return found && shown(found)
  })
  createOnce('/api/v3/matchParticipant', (call) => {
    const { data, user, rows, newId } = call
    const fields = listOf(
      { ...answer, required: (value) => (same(value as number, 1) ? 1 : 0) },
      '请填写报名信息',
    )(data.params)
    const problem = problemOf(fields as PersonField[])
    if (problem) refuse(problem)
    const sent = {
      ...readFields(call, { realName: text('', 40), mobile: text(), idNumber: text() }),
      params: JSON.stringify(fields),
    }
    const known = call.own(participants).find(({ id }) => same(id, data.id))
    if (data.id && !known) refuse('该人员不存在')
    if (known) Object.assign(known, sent)
    else rows(participants).push({ id: newId(), uid: user.id, ...sent })
  })

  // At the door

  post('/api/sms/enlist/sign', (call) => void readFields(call, { mobile: mobile() }))

  /** Without a code nobody learns more than whether he himself is expected. */
  get('/api/v3/enlist/select', (call): CheckIn | undefined => {
    const { visitor, text: sent, number, rows } = call
    const phone = sent('mobile')
    if (!isMobile(phone)) return undefined
    if (sent('code') && !/^\d{4,6}$/.test(sent('code'))) refuse('验证码错误')
    if (!sent('code') && phone !== visitor?.mobile) return undefined
    const person = findNamed(call, number('matchId'), phone)
    if (!person) return undefined
    rows(lookUps).push({ token: tokenOf(call), personId: person.id })
    return { id: person.id, signIn: person.isIn ? 1 : 0, params: JSON.stringify(person.fields) }
  })

  post('/api/v3/enlist/sign/v2', (call) => {
    const { rows, data } = call
    const signUp = rows(enlists).find(({ people }) => people.some(({ id }) => same(id, data.id)))
    const person = signUp?.people.find(({ id }) => same(id, data.id))
    const isKnown = rows(lookUps).some(
      ({ token, personId }) => token === tokenOf(call) && personId === person?.id,
    )
    if (!signUp || !person || !isKnown) return refuse('请先查询您的报名信息')
    if (!isLiving(signUp)) refuse('报名已取消，不能签到')
    if (!stepsOf(platform, signUp).mayCheckIn) refuse('活动未在进行中，暂不能签到')
    const sent = listOf(answer)(data.enlistInfos)
    // What was answered before stays.
    const fields = person.fields.map((field) => ({
      ...field,
      value: field.value || sent.find(({ code }) => code === field.code)?.value,
    }))
    const problem = problemOf(fields.map((field) => ({ ...field, required: 1 })))
    if (problem) refuse(problem)
    Object.assign(person, { fields, isIn: true })
  })

  platform.roles.push(
    {
      title: '活动报名',
      rows: ({ rows }) =>
        rows(enlists)
          .filter(({ isSettled, refundState }) => isSettled && refundState !== 43)
          .map((signUp) => {
            const { enlistState, refundState, money, people } = signUp
            const refund = () => (signUp.refundState = money ? 43 : undefined)
            const review = {
              通过: () => void (signUp.enlistState = 2),
              拒绝: () => {
                Object.assign(signUp, { enlistState: 3, reason: '名额已满，欢迎下次参加' })
                refund()
              },
            }
            const names = people.map(({ fields }) => fields[0]?.value).join('、')
            return {
              text: `${contestOf(platform, signUp.matchId).title}：${names}`,
              steps: {
                ...(enlistState === 1 && review),
                ...(refundState && { 退款: () => void refund() }),
              } as Record<string, () => void>,
            }
          })
          .filter(({ steps }) => Object.keys(steps).length),
    },
    {
      title: '活动签到码',
      rows: ({ rows, newId }) =>
        rows(contests)
          .filter((contest) => stateOf(contest, dateText(platform.now())) < 5)
          .map(({ id, title }) => {
            const page = 'signIn/login/index'
            const door = rows(codes).find(
              (code) => code.page === page && code.scene.startsWith(`${id}_`),
            )
            const print = () => {
              const key = `door${newId()}`
              rows(codes).push({ key, page, scene: `${id}_mvtenant0000001` })
            }
            return {
              text: `${title}${door ? `：打开 /#/${page}?scene=${door.key}` : ''}`,
              steps: door ? {} : ({ 印签到码: print } as Record<string, () => void>),
            }
          }),
    },
  )
})
