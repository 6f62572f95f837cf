import type { CheckIn } from '@/records/contest'
import { problemOf } from '@/rules/course/contests'
import { same } from '@/rules/loose'
import { isMobile } from '@/rules/person'
import { listOf, mobile, readFields } from '../../fields'
import { area, dateText, type Call } from '../../platform'
import { personField } from '../../steps/course/signUps'
import { refuse } from '../../table'
import { codes } from '../../tables/codes'
import {
  contests,
  enlists,
  isLiving,
  lookUps,
  stateOf,
  stepsOf,
  type Named,
} from '../../tables/course/contests'

const PAGE = 'signIn/login/index'

const tokenOf = ({ request }: Call) => request.headers.get('authorityToken') ?? ''

/** Whom a phone number belongs to among those who were let in to a contest. */
function findNamed({ rows }: Call, matchId: number, phone: string): Named | undefined {
  return rows(enlists)
    .filter((row) => row.matchId === matchId && row.isSettled && row.enlistState === 2)
    .flatMap(({ people }) => people)
    .find((person) => person.phone === phone)
}

/** Whoever comes to a contest says at its door that he is there. */
export default area(({ get, post, platform }) => {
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
    const sent = listOf(personField)(data.enlistInfos)
    // What was answered before stays.
    const fields = person.fields.map((field) => ({
      ...field,
      value: field.value || sent.find(({ code }) => code === field.code)?.value,
    }))
    const problem = problemOf(fields.map((field) => ({ ...field, required: 1 })))
    if (problem) refuse(problem)
    Object.assign(person, { fields, isIn: true })
  })

  platform.roles.push({
    title: '活动签到码',
    rows: ({ rows, newId, now }) =>
      rows(contests)
        .filter((contest) => stateOf(contest, dateText(now())) < 5)
        .map(({ id, title }) => {
          const door = rows(codes).find(
            ({ page, scene }) => page === PAGE && scene.startsWith(`${id}_`),
          )
          const scene = `${id}_mvtenant0000001`
          const print = () => void rows(codes).push({ key: `door${newId()}`, page: PAGE, scene })
          const steps: Record<string, () => void> = door ? {} : { 印签到码: print }
          return { text: `${title}${door ? `：打开 /#/${PAGE}?scene=${door.key}` : ''}`, steps }
        }),
  })
})
