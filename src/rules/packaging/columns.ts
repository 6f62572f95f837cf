import type { PackagingColumn } from '@/records/packaging'
import { isOn, readJson, same } from '../loose'
import { isMobile } from '../person'
import { answerText, isOfType } from './requests'

const formats: [dataType: number, isRight: (text: string) => boolean, message: string][] = [
  [1, isMobile, '请填写正确的手机号'],
  [3, (text) => /^(\d{15}|\d{17}[\dXx])$/.test(text), '请填写正确的身份证号'],
  [4, (text) => /^[\w.%+-]+@[a-z\d.-]+\.[a-z]{2,}$/i.test(text), '请填写正确的邮箱号'],
  [5, (text) => /^\d+$/.test(text), '请填写数字'],
]

/** What is wrong with the value of a column that shows. */
export function columnProblem(column: PackagingColumn): string | undefined {
  const { fieldName, isRequired, dataType } = column
  const text = answerText(column)
  if (!text) return isOn(isRequired) ? `请填写${fieldName}` : undefined
  const [, isRight, message] = formats.find(([type]) => same(type, dataType)) ?? []
  return isRight && !isRight(text) ? `${fieldName}格式错误，${message}` : undefined
}

export const phrasesOf = ({ fieldValue }: PackagingColumn): string[] =>
  fieldValue?.split(',').filter(Boolean) ?? []

/** Typed commas part the phrases of a text like those that a tap has added. */
export const tidied = (column: PackagingColumn): PackagingColumn =>
  isOfType(column, 'long') && column.fieldValue
    ? { ...column, submitValue: column.submitValue?.replaceAll('，', ',') }
    : column

/** What a company's papers say, by the words in the names of the columns that ask for it. */
interface Company {
  title?: string
  address?: { address?: string }
  contacts?: string
  contactNumber?: string
}
export const asksForCompany = (columns: PackagingColumn[]): boolean =>
  columns.some(({ fieldName }) => fieldName.includes('企业名称'))

export function fillCompany(columns: PackagingColumn[], company: Company): void {
  const values: [word: string, value?: string][] = [
    ['企业名称', company.title],
    ['企业地址', readJson<{ address?: string }>(company.address, {}).address],
    ['企业联系人', company.contacts],
    ['联系电话', company.contactNumber],
  ]
  for (const column of columns)
    for (const [word, value = ''] of values) {
      // A phone at the end is that of whoever asks.
      const isOwnPhone = word === '联系电话' && column === columns.at(-1)
      if (column.fieldName.includes(word) && !isOwnPhone) column.submitValue = value
    }
}
