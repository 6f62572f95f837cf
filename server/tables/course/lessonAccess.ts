import type { User } from '@/records/user'
import { GRANTED, priceOf, UNLOCKED } from '@/rules/course/lessons'
import { isOn, same } from '@/rules/loose'
import { isMember } from '@/rules/member/member'
import { cents } from '@/rules/money'
import { customers } from '../../demo/member/customers'
import { people } from '../../people'
import { dateText, type Call, type Platform } from '../../platform'
import { refuse, table } from '../../table'
import { memberships } from '../member/memberships'
import { payable } from '../order/payments'
import { entries, lessonProgress, lessons, type KeptEntry, type KeptLesson } from './lessons'

export interface CourseOrder {
  id: number
  uid: number
  lessonId: number
  createDate: string
  payTime?: string
}
export const courseOrders = table<CourseOrder>('courseOrders', () => [], { stays: true })

/** Opens a course, or one lesson of it, for whoever uses it first. */
export interface CourseCode {
  id: number
  code: string
  lessonId: number
  catalogId?: number
  /** Whom it was granted; a printed one is anybody's. */
  uid?: number
  validDate?: string
  usedBy?: number
}
const lessonsWithCodes = [8402, 8403, 8404]
export const courseCodes = table<CourseCode>(
  'courseCodes',
  () =>
    lessonsWithCodes.flatMap((lessonId, course) =>
      customers.slice(0, 9 + course * 4).map(({ id }, index) => ({
        id: 8800 + course * 100 + index,
        code: `USED${course}${index}`,
        lessonId,
        usedBy: id,
      })),
    ),
  { stays: true },
)

payable<CourseOrder>('order', 'course', {
  find: ({ rows }, id) => rows(courseOrders).find((order) => order.id === id),
  mayPay: ({ uid }, user) => uid === user.id,
  title: () => '课程',
  due: ({ payTime, lessonId }, _asked, { rows }) =>
    payTime ? 0 : cents(priceOf(rows(lessons).find(({ id }) => id === lessonId)!)),
  lapsed: ({ uid, lessonId }, { rows, now }) =>
    refusalOf(
      { rows, now: now(), visitor: rows(people).find(({ id }) => id === uid) },
      rows(lessons).find(({ id }) => id === lessonId)!,
    ),
  paid: ({ now }, order) => void (order.payTime = dateText(now())),
})

/** Nobody pays for a course that he has already, by a payment, a code or his membership. */
function refusalOf(asker: Asker, lesson: KeptLesson): string | undefined {
  const { isPay, isLocked } = rightsOf(asker, lesson)
  return isPay || isLocked ? '您已拥有该课程' : undefined
}

/** The order that pays for a course; whoever has one that he hasn't paid gets the same. */
export function orderCourse(call: Call, lesson: KeptLesson): CourseOrder {
  const { user, rows, newId, now } = call
  const refusal = refusalOf(call, lesson)
  if (refusal) refuse(refusal)
  const former = call.own(courseOrders).find(({ lessonId }) => lessonId === lesson.id)
  if (former) return former
  const order = { id: newId(), uid: user.id, lessonId: lesson.id, createDate: dateText(now) }
  rows(courseOrders).push(order)
  return order
}

type Asker = Pick<Call, 'rows' | 'visitor' | 'now'>

const isLiving = ({ usedBy, validDate }: CourseCode, now: number) =>
  !usedBy && (!validDate || validDate > dateText(now))

/** Codes that were granted to somebody and wait for him. */
export const waitingCodes = ({ rows, visitor, now }: Asker, lesson: KeptLesson): CourseCode[] =>
  rows(courseCodes).filter(
    (code) =>
      !!code.uid && code.uid === visitor?.id && code.lessonId === lesson.id && isLiving(code, now),
  )

/** What a caller may see of a course. */
export function rightsOf(call: Asker, lesson: KeptLesson) {
  const { rows, visitor, now } = call
  const isHis = (uid?: number) => !!visitor && uid === visitor.id
  const membership = rows(memberships).find(({ uid }) => isHis(uid))
  const isBuy = rows(courseOrders).some(
    ({ uid, lessonId, payTime }) => isHis(uid) && lessonId === lesson.id && !!payTime,
  )
  const used = rows(courseCodes).filter(
    ({ usedBy, lessonId }) => isHis(usedBy) && lessonId === lesson.id,
  )
  const isPay = isBuy || (same(lesson.mode, 2) && isMember(membership, now))
  const isLocked = used.some(({ catalogId }) => !catalogId)
  const waiting = waitingCodes(call, lesson)

  const mayHave = ({ id, mode }: KeptEntry) =>
    !priceOf(lesson) ||
    isOn(mode) ||
    isPay ||
    isLocked ||
    used.some(({ catalogId }) => catalogId === id)
  const lockStatus = (entry: KeptEntry) => {
    if (mayHave(entry)) return UNLOCKED
    const isGranted = waiting.some(({ catalogId }) => !catalogId || catalogId === entry.id)
    return isGranted ? GRANTED : 0
  }
  return { isBuy, isPay, isLocked, mayHave, lockStatus }
}

/** Whoever has bought a course, opened it by a code or begun it, on top of those before. */
export function learnersOf({ rows }: Pick<Call, 'rows'>, { id, virtualSales }: KeptLesson): number {
  const isOfIt = ({ lessonId }: { lessonId: number }) => lessonId === id
  const learners = [
    ...rows(courseOrders).filter((order) => isOfIt(order) && order.payTime),
    ...rows(lessonProgress).filter(isOfIt),
  ].map(({ uid }) => uid)
  const byCode = rows(courseCodes).flatMap((code) => (isOfIt(code) && code.usedBy) || [])
  return virtualSales + new Set([...learners, ...byCode]).size
}

/** Uses a code for somebody. Whoever asks again, since the answer never reached him, has it already. */
export function redeem({ now }: Call, user: User, code: CourseCode | undefined): void {
  if (code?.usedBy === user.id) return
  const isOthers = !!code?.uid && code.uid !== user.id
  if (!code || isOthers) return refuse('兑换码不正确，请核对后重试')
  if (code.usedBy) refuse('兑换码已被使用')
  if (!isLiving(code, now)) refuse('兑换码已过期')
  code.usedBy = user.id
}

/** Makes a code: one to be typed in, or one that is granted to somebody and runs out. */
export function makeCode(
  { rows, newId, secretId }: Platform,
  of: Omit<CourseCode, 'id' | 'code' | 'usedBy'>,
): CourseCode {
  const code = { ...of, id: newId(), code: `KC${secretId()}` }
  rows(courseCodes).push(code)
  return code
}

export const nameOfCode = ({ rows }: Pick<Call, 'rows'>, { lessonId, catalogId }: CourseCode) => ({
  lessonName: rows(lessons).find(({ id }) => id === lessonId)?.title,
  catalogName: rows(entries).find(({ id }) => id === catalogId)?.title,
})
