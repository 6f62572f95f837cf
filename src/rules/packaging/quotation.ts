import type { Loose } from '@/records/loose'
import type {
  AnsweredColumn,
  Deliver,
  FormPrice,
  Instalment,
  PackagingRequest,
  PriceLine,
  Quotation,
} from '@/records/packaging'
import { dateText, readDate } from '../dates'
import { isOn, readJson, same } from '../loose'
import { cents, yuan } from '../money'
import { answersOf } from './requests'

/** What a maker asks for packaging: a price for each answer, extra charges, a day and instalments. */

export interface PricedColumn extends AnsweredColumn {
  priceList?: PriceLine[]
}
export interface PricedAnswer {
  title: string
  /** Its price, worked out or typed, and what its lines come to. */
  amount: Loose
  saleAmount: Loose
  answerList: PricedColumn[]
}
export interface QuotationBlock {
  id: Loose
  title: string
  answerList: PricedAnswer[]
}

/** The block of charges that belong to no answer. */
const EXTRA = '0'
const EXTRA_NAME = '附加费用'
export const isExtra = ({ id }: Pick<QuotationBlock, 'id'>): boolean => same(id, EXTRA)

// Amounts

/** A typed price, total, quantity or rate: a number from 0. Anything else counts as empty. */
export const figure = (typed: Loose | null | undefined): number | undefined =>
  /^\s*\d+(\.\d*)?\s*$/.test(String(typed ?? '')) ? Number(typed) : undefined

export const sumOf = (amounts: Loose[]): number =>
  amounts.reduce<number>((sum, amount) => sum + cents(figure(amount)), 0) / 100

/** How many pieces an answer is about; nothing where it doesn't say. */
export const quantityOf = (columns: AnsweredColumn[]): number | undefined =>
  figure(
    columns.findLast(({ isQuote, dataType }) => !isOn(isQuote) && same(dataType, 5))?.submitValue,
  )

export const lineTotal = (quantity: number, unit: number): number => cents(quantity * unit) / 100

const linesOf = (columns: PricedColumn[]) => columns.flatMap(({ priceList }) => priceList ?? [])
export const linesTotal = (columns: PricedColumn[]): number =>
  sumOf(linesOf(columns).map(({ amount }) => amount))

/** What all answers cost together. */
export const blocksTotal = (blocks: Pick<QuotationBlock, 'answerList'>[]): number =>
  sumOf(blocks.flatMap(({ answerList }) => answerList.map(({ amount }) => amount)))

/** An answer that costs less than its lines come to. */
export const isDiscounted = ({ amount, saleAmount }: PricedAnswer): boolean =>
  cents(amount) > 0 && cents(amount) < cents(saleAmount)

const ratesOf = (stages: Instalment[]) => stages.map(({ rate }) => figure(rate) ?? 0)
/** Whether the instalments make 100 %. */
export const areWhole = (stages: Instalment[]): boolean =>
  Math.abs(ratesOf(stages).reduce((sum, rate) => sum + rate, 0) - 100) < 1e-9

/**
 * The instalments with their places and amounts. Rates that make 100 make the whole total: the last
 * instalment takes what the others leave.
 */
export function withAmounts(stages: Instalment[], total: Loose): Instalment[] {
  const rates = ratesOf(stages)
  const isWhole = areWhole(stages)
  let left = cents(total)
  return stages.map((stage, index) => {
    let part = Math.round((rates[index]! / 100) * (figure(total) ?? 0) * 100)
    if (isWhole) part = index === stages.length - 1 ? left : Math.min(part, left)
    left -= part
    return { ...stage, state: index + 1, amount: part / 100 }
  })
}

/** What so many chips cost: 0.408 apiece, in whole cents. */
export const chipsTotal = (count: number): string => yuan(Math.round((count * 408) / 10))

// Pricing

const line = ({ id, fieldName }: AnsweredColumn, fieldValue = ''): PriceLine => ({
  fieldId: id,
  fieldName,
  fieldValue,
  unit: '',
  amount: '',
})
export const emptyLine = (column: AnsweredColumn): PriceLine => line(column)

/** The lines that a column starts with: one for each thing that was chosen or named. */
export function firstLines(column: AnsweredColumn): PriceLine[] {
  const { fieldType, submitValue } = column
  const isText = [1, 2, 3, 4, 5].includes(Number(fieldType))
  return isText && submitValue
    ? submitValue.split(',').map((part) => line(column, part))
    : [line(column)]
}

/** What is priced of a request, with the prices that it has. */
export function blocksOf(request: PackagingRequest): QuotationBlock[] {
  const priced = answersOf(request).filter(({ isQuote }) => isOn(isQuote))
  const extra = { id: '', fieldName: EXTRA_NAME, fieldType: 1, dataType: 0, isQuote: 1 }
  const blocks = [
    ...priced,
    { id: EXTRA, title: EXTRA_NAME, answerList: [[{ ...extra, submitValue: '' }]] },
  ]
  const prices = quotationOf(request)?.forms
  return blocks.map(({ id, title, answerList }) => {
    const entries = prices?.filter(({ formId }) => same(formId, id))
    return {
      id,
      title,
      answerList: answerList.map((columns, place) =>
        pricedAnswer(title, columns, entries?.[place]),
      ),
    }
  })
}

function pricedAnswer(title: string, columns: AnsweredColumn[], price?: FormPrice): PricedAnswer {
  const answerList = columns.map((column): PricedColumn => {
    if (!price || !isOn(column.isQuote)) return column
    const isOwn = ({ fieldId }: PriceLine) => same(fieldId ?? '', column.id)
    return { ...column, priceList: price.columnVos.filter(isOwn) }
  })
  return { title, amount: price?.amount || 0, saleAmount: linesTotal(answerList), answerList }
}

/** The quotation that a request has got. */
export function quotationOf({ content }: PackagingRequest): Quotation | undefined {
  const quotation = readJson<Partial<Quotation>>(content, {})
  return Array.isArray(quotation.forms) ? (quotation as Quotation) : undefined
}

// Delivery

export const newStages = (rates: [Loose, Loose] = ['', '']): Instalment[] =>
  ['首付款', '第二期'].map((title, index) => ({
    title,
    state: index + 1,
    payDate: '',
    rate: rates[index]!,
    amount: '',
  }))

/** The delivery that was quoted; before that a plan from what the buyer has asked for. */
export function deliverOf(request: PackagingRequest): Deliver {
  const quoted = quotationOf(request)?.forms.at(-1)?.deliver
  if (quoted) return { ...quoted, stages: quoted.stages ?? [] }
  const isStores = Number(request.formMerchantId) > 0
  return {
    deliveryDate: wishedDate(request),
    type: 2,
    stages: newStages(isStores ? [0, 100] : [50, 50]),
  }
}

function wishedDate(request: PackagingRequest): string {
  const columns = answersOf(request).flatMap(({ answerList }) => answerList.flat())
  const wish = columns.find(
    ({ fieldName, submitValue }) => /交货(日期|时间)/.test(fieldName) && submitValue,
  )
  return dateText(readDate(wish?.submitValue), 'Y-M-D')
}

/** The delivery as it is sent. */
export const sentDelivery = (deliver: Deliver, total: Loose): Deliver => ({
  ...deliver,
  stages: same(deliver.type, 2) ? withAmounts(deliver.stages, total) : [],
})

/** The whole quotation as it is sent. */
export const builtQuotation = (
  blocks: QuotationBlock[],
  deliver: Deliver,
  total: Loose,
): Quotation => ({
  amount: yuan(cents(total)),
  forms: [
    ...blocks.flatMap(({ id: formId, answerList }) =>
      answerList.map(({ amount, answerList: columns }) => ({
        formId,
        amount: amount || 0,
        columnVos: linesOf(columns.filter(({ isQuote }) => isOn(isQuote))),
      })),
    ),
    { formId: EXTRA, amount: '', columnVos: [], deliver: sentDelivery(deliver, total) },
  ],
})
