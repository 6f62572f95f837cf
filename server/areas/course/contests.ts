import type { Contest, ContestDetail } from '@/records/contest'
import { freePlaces } from '@/rules/course/contests'
import { same } from '@/rules/loose'
import { readFields, text } from '../../fields'
import { area, dateText, type Call } from '../../platform'
import { orderOf, ownSignUp, readPeople, signUp } from '../../steps/course/signUps'
import { viewsOf } from '../../steps/material/spread'
import { refuse } from '../../table'
import {
  callOff,
  contestCategories,
  contestOf,
  contests,
  enlists,
  signUpRecord,
  stateOf,
  stepsOf,
  type KeptContest,
  type KeptSignUp,
} from '../../tables/course/contests'
import { COLLECT, deeds } from '../../tables/material/deeds'
import { cancel, openPayment } from '../../tables/order/payments'

const CONTEST = 2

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
    collect: 80 + (id % 100) + count(COLLECT),
    isCollect: all.some(({ uid, behavior }) => behavior === COLLECT && uid === visitor?.id),
    person: 12 + signUps.reduce((sum, { people }) => sum + people.length, 0),
    enlistId: ownSignUp(call, contest)?.id,
  }
}

const findOwn = (call: Call, id: unknown): KeptSignUp =>
  call.own(enlists).find((signUp) => same(signUp.id, id as number)) ?? refuse('报名记录不存在')

/** What the organiser can do with a sign-up that is settled. */
function reviewOf(signUp: KeptSignUp): Record<string, () => void> {
  const refund = () => void (signUp.refundState = signUp.money ? 43 : undefined)
  const decide = {
    通过: () => void (signUp.enlistState = 2),
    拒绝: () => {
      Object.assign(signUp, { enlistState: 3, reason: '名额已满，欢迎下次参加' })
      refund()
    },
  }
  return { ...(signUp.enlistState === 1 && decide), ...(signUp.refundState && { 退款: refund }) }
}

export default area(({ get, post, once, platform }) => {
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

  once('/api/v3/enlist/create', signUp)
  post('/api/v3/enlist/launchCrowd', (call) => orderOf(call, findOwn(call, call.data.enlistId)))
  post('/api/match/again-pay', (call) => orderOf(call, findOwn(call, call.data.id)))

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

  platform.roles.push({
    title: '活动报名',
    rows: ({ rows }) =>
      rows(enlists)
        .filter(({ isSettled, refundState }) => isSettled && refundState !== 43)
        .map((signUp) => ({
          text: `${contestOf(platform, signUp.matchId).title}：${signUp.people.map(({ fields }) => fields[0]?.value).join('、')}`,
          steps: reviewOf(signUp),
        }))
        .filter(({ steps }) => Object.keys(steps).length),
  })
})
