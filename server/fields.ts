import type { Loose } from '@/records/loose'
import { readJson, same } from '@/rules/loose'
import { cents } from '@/rules/money'
import { isMobile } from '@/rules/person'
import type { Call } from './call'
import { refuse } from './table'

/** Takes one value that a call has sent, or refuses the call with a message for its user. */
export type Field<T> = (value: unknown) => T

type Read<F> = { [K in keyof F]: F[K] extends Field<infer T> ? T : never }

/** The named fields of a record; what else it holds is left behind. */
export function readRecord<F extends Record<string, Field<unknown>>>(
  record: Record<string, unknown>,
  fields: F,
): Read<F> {
  const read = Object.entries(fields).map(([name, field]) => [name, field(record[name])])
  return Object.fromEntries(read) as Read<F>
}

/** Those of the fields that were sent; the others stay as they are. */
export const readSent = <F extends Record<string, Field<unknown>>>(
  record: Record<string, unknown>,
  fields: F,
): Partial<Read<F>> =>
  readRecord(
    record,
    Object.fromEntries(Object.entries(fields).filter(([name]) => record[name] !== undefined)),
  ) as Partial<Read<F>>

/** `const { name, tel } = readFields(call, { name: text('请填写姓名'), tel: mobile() })` */
export const readFields = <F extends Record<string, Field<unknown>>>(
  { data }: Pick<Call, 'data'>,
  fields: F,
): Read<F> => readRecord(data, fields)

/** Of people; companies, stores and goods have longer ones. */
export const LONGEST_NAME = 30

const plain = (value: unknown) =>
  typeof value === 'string' || typeof value === 'number' ? String(value).trim() : ''

/** Without a message it may be missing, and is "" then. */
export const text =
  (message = '', longest = 500): Field<string> =>
  (value) => {
    const read = plain(value)
    if (read.length > longest) refuse(`最多输入${longest}个字`)
    return read || (message ? refuse(message) : '')
  }

export const mobile =
  (message = '请填写正确的手机号'): Field<string> =>
  (value) =>
    isMobile(plain(value)) ? plain(value) : refuse(message)

/** A whole number of things. */
export const count =
  (message: string, least = 1): Field<number> =>
  (value) => {
    const read = plain(value) === '' ? Number.NaN : Number(value)
    return Number.isSafeInteger(read) && read >= least ? read : refuse(message)
  }

/** Money in whole cents. */
export const money =
  (message: string, least = 1): Field<number> =>
  (value) => {
    const read = /^\d{1,9}(\.\d{1,2})?$/.test(plain(value)) ? cents(plain(value)) : -1
    return read >= least ? read : refuse(message)
  }

/** One of these codes, as it is written here. */
export const oneOf =
  <T extends Loose>(codes: readonly T[], message: string): Field<T> =>
  (value) =>
    codes.find((code) => same(code, plain(value))) ?? refuse(message)

/** Nobody types or chooses more. */
const LONGEST_LIST = 500

/** Records that are alike, as a list or as its JSON text; `message` refuses an empty one. */
export const listOf =
  <F extends Record<string, Field<unknown>>>(fields: F, message = ''): Field<Read<F>[]> =>
  (value) => {
    const sent = readJson<unknown[]>(value, [])
    if (sent.length > LONGEST_LIST) refuse(`最多提交${LONGEST_LIST}项`)
    const rows = sent.map((row) => readRecord(readJson<Record<string, unknown>>(row, {}), fields))
    return rows.length || !message ? rows : refuse(message)
  }
