import type { LeadItem, Question } from '@/records/form'
import type { Loose } from '@/records/loose'
import { isMobile } from '../person'

/** Fields that tenants put into their forms, by type, and how their answers are sent. */
export const LINE = 1
export const ONE_OF = 2
export const SOME_OF = 3
export const LINES = 4
export const DROP_DOWN = 5
export const PICTURES = 7
export const DAY = 8
export const PLACE = 9
const ALL = [LINE, ONE_OF, SOME_OF, LINES, DROP_DOWN, PICTURES, DAY, PLACE]

export interface AnsweredPlace {
  name: string
  address: string
  longitude: number
  latitude: number
}
/** Texts, chosen labels and picture addresses, or a place. */
export type Answer = string | string[] | AnsweredPlace | null | undefined

/** What a form shows of a field. */
export interface Field {
  label: string
  type: number
  isPhone: boolean
  required: boolean
  choices: string[]
}

const isSet = (value: Loose | boolean | null | undefined) => !!value && value !== '0'

/** A field without a control can't be answered, so nobody is asked to. */
export const leadField = (item: LeadItem, controls = ALL): Field => ({
  label: item.label ?? '',
  type: controls.includes(Number(item.type)) ? Number(item.type) : 0,
  isPhone: Number(item.dataType) === 1,
  required: isSet(item.required) && controls.includes(Number(item.type)),
  choices: (item.option ?? []).map((choice) =>
    typeof choice === 'string' ? choice : choice.label,
  ),
})

export const questionField = (question: Question): Field => ({
  label: question.fieldName ?? '',
  type: Number(question.fieldType),
  isPhone: Number(question.dataType) === 1,
  required: isSet(question.isRequired),
  choices: (question.fieldValue ?? '').split(',').filter(Boolean),
})

export const isAnswered = (answer: Answer): boolean =>
  Array.isArray(answer) ? answer.length > 0 : !!answer

/**
 * What keeps a form from being sent. Where it is `strict`, a phone number has to be one, and remarks may
 * stay empty all the same.
 */
export function formRefusal(fields: Field[], answers: Record<number, Answer>, strict = false) {
  for (const [index, { label, type, required }] of fields.entries()) {
    const answer = answers[index]
    if (!required || (strict && !isAnswered(answer) && label.includes('备注'))) continue
    if (!isAnswered(answer)) return `请填写${label}`
    if (strict && type === LINE && label.includes('手机') && !isMobile(String(answer)))
      return '请输入11位有效手机号'
  }
  return undefined
}

/** Province, city and district in an address, each up to its own ending. */
export const regionsIn = (address: string): string[] =>
  address.match(/.+?(?:省|市|自治区|自治州|县|区)/g) ?? []

/** As a brochure's form sends it. */
export function leadValue({ type, choices }: Field, answer: Answer): string {
  if (!isAnswered(answer)) return ''
  if (Array.isArray(answer))
    return type === SOME_OF
      ? JSON.stringify(choices.filter((choice) => answer.includes(choice)))
      : answer.join(',')
  if (typeof answer === 'string') return answer
  return regionsIn(answer!.address).join(',') || answer!.address
}

/** As a questionnaire sends it. */
export function questionValue(answer: Answer): string {
  if (!isAnswered(answer)) return ''
  if (Array.isArray(answer)) return answer.join(',')
  return typeof answer === 'string' ? answer : `${answer!.longitude},${answer!.latitude}`
}
