/*
 * Turns a contest's data into texts and checks: prices, the fields of its form, the first wrong
 * answer, and how a sign-up stands. Columns and answers are read from JSON text, matched by
 * `code`, and judged by one shared test of what counts as filled. A refund's state goes before the
 * sign-up's own, and cancellation before a payment still due.
 */
import type { ContestDetail, ContestPrice, PersonField, SignUp } from '@/records/contest'
import type { Loose } from '@/records/loose'
import { readDate } from '../dates'
import { isOn, readJson, same } from '../loose'
import { cents, priceText } from '../money'
import { isIdentityNumber, isMobile } from '../person'

/** The states of a contest. */
export const NOT_OPEN = 1
export const OPEN = 2
export const OVER = 5

export const amountText = (amount?: Loose | null): string =>
  cents(amount) > 0 ? priceText(amount) : '免费'

export const unitPrice = (price: ContestPrice | undefined, isMember: boolean): Loose | undefined =>
  isMember ? price?.vipMoney : price?.money

// Who takes part

export const columnsOf = (contest?: Pick<ContestDetail, 'params'>): PersonField[] =>
  readJson<{ columnList?: PersonField[] }>(contest?.params, {}).columnList ?? []

export const fieldsOf = (params?: string): PersonField[] => readJson<PersonField[]>(params, [])

/**
 * A code that no field carries gives '', which `isFilled` takes for no answer, so a required
 * column stays open.
 */
export const valueOf = (fields: PersonField[], code: string): string =>
  String(fields.find((field) => field.code === code)?.value ?? '')

/** What is known of somebody as a contest's form asks for it. */
export const alignedTo = (columns: PersonField[], fields: PersonField[]): PersonField[] =>
  columns.map((column) => ({ ...column, value: valueOf(fields, column.code) }))

/**
 * Compared with null and '' rather than tested for truth, so that an answer of 0 counts as given.
 */
const isFilled = ({ value }: PersonField) => value != null && value !== ''

export const lacksAnswers = (fields: PersonField[]): boolean =>
  fields.some((field) => isOn(field.required) && !isFilled(field))

/** What is wrong with the answers first. */
export function problemOf(fields: PersonField[]): string | undefined {
  for (const field of fields) {
    const { title, code, required } = field
    if (!isFilled(field)) {
      if (isOn(required)) return `请填写${title}`
      // An optional field left empty must not reach the format checks below, which would refuse
      // it.
      continue
    }
    const value = String(field.value)
    if (code === 'phone' && !isMobile(value)) return '请填写正确的手机号码'
    if (code === 'cardNo' && !isIdentityNumber(value)) return '请填写正确的身份证号码'
  }
  return undefined
}

export function answerText(field: PersonField): string {
  if (!isFilled(field)) return '--'
  // 1 and "1" read as '男', and whatever else is filled in as '女'.
  if (field.code === 'sex') return isOn(field.value) ? '男' : '女'
  return String(field.value)
}

// How a sign-up stands

export const CANCELLED = 10
const signUpStates: Record<string, string> = {
  1: '待审核',
  2: '报名成功',
  3: '报名失败',
  6: '众筹中',
  7: '众筹失败',
}
const refundStates: Record<string, string> = {
  30: '售后待审核',
  32: '售后审核失败',
  39: '退款申请',
  40: '退款待支付',
  41: '退款中',
  42: '退款失败',
  43: '退款成功',
}

export function signUpText({ enlistState, payState }: SignUp): string {
  // A cancelled sign-up can still have `payState` on: with 10 and 1 this line is passed over, and
  // since 10 has no entry in `signUpStates`, '已取消' comes out.
  if (!same(enlistState, CANCELLED) && isOn(payState)) return '待付款'
  return signUpStates[String(enlistState)] ?? '已取消'
}

/** The same, unless the money is on its way back. */
export const signUpOrRefundText = (signUp: SignUp): string =>
  Number(signUp.refundState)
    ? (refundStates[String(signUp.refundState)] ?? '售后中')
    : signUpText(signUp)

type Times = Pick<SignUp, 'startTime' | 'endTime' | 'enlistStartTime' | 'enlistEndTime'>

/** What is going on now: somebody can still sign up, it runs, it is over. */
export function marksOf(times: Times, now = Date.now()): string[] {
  // A missing time becomes NaN, and comparisons with NaN are false, so it yields no mark.
  const at = (text?: string) => readDate(text).getTime()
  // Both ends are excluded: at the very moment of `endTime` only '已结束' holds, not '活动中'. Sign-up
  // and contest may overlap and give two marks.
  const isBetween = (start?: string, end?: string) => at(start) < now && now < at(end)
  const { startTime, endTime, enlistStartTime, enlistEndTime } = times
  const marks = [
    isBetween(enlistStartTime, enlistEndTime) && '报名中',
    isBetween(startTime, endTime) && '活动中',
    now >= at(endTime) && '已结束',
  ]
  return marks.filter((mark) => mark !== false)
}

/** How many people can still be named. */
export const freePlaces = ({ personCount, enlistExtendDTOS }: SignUp): number =>
  Math.max(0, (Number(personCount) || 0) - (enlistExtendDTOS?.length ?? 0))
