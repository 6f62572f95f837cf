import { addressText } from '../delivery'
import type { Address } from '@/records/address'
import type { Loose } from '@/records/loose'
import type {
  AnsweredColumn,
  AnsweredForm,
  AnswerEntry,
  AttachmentFile,
  PackagingRequest,
} from '@/records/packaging'
import { isOn, readJson, same } from '../loose'

/** A request for packaging: its answers, and what either side can do about it. */

export const fieldTypes = {
  text: 1,
  single: 2,
  several: 3,
  long: 4,
  moment: 10,
  address: 11,
  files: 12,
} as const

export const requestStates = {
  cancelled: 0,
  toQuote: 1,
  quoted: 2,
  accepted: 3,
  ordered: 4,
} as const
const S = requestStates

export const requestTabs = [
  { label: '全部', state: undefined },
  { label: '待报价', state: S.toQuote },
  { label: '已报价', state: S.quoted },
  { label: '已确认', state: S.accepted },
  { label: '已取消', state: S.cancelled },
  { label: '已完成', state: S.ordered },
]

export const stateLabel = ({ state }: Pick<PackagingRequest, 'state'>): string =>
  requestTabs.find((tab) => same(tab.state, state))?.label ?? ''

export const requestSteps = ['提交需求', '厂商报价', '确认报价', '报价完成']
/** How far a request is on them. */
export const stepOf = ({ state }: Pick<PackagingRequest, 'state'>): number =>
  Math.max(1, Number(state) || 0)

// Answers

export const isOfType = (column: AnsweredColumn, type: keyof typeof fieldTypes): boolean =>
  same(column.fieldType, fieldTypes[type])

export const filesOf = ({ submitValue }: Pick<AnsweredColumn, 'submitValue'>): AttachmentFile[] =>
  readJson<AttachmentFile[]>(submitValue, [])

/** What an answer says; files have their names. Nothing was filled in when it is empty. */
export function answerText(column: AnsweredColumn): string {
  if (isOfType(column, 'files'))
    return filesOf(column)
      .map(({ name }) => name)
      .join('、')
  if (!isOfType(column, 'address')) return column.submitValue ?? ''
  return addressText(readJson<Partial<Address>>(column.submitValue, {}))
}

const KB = 1024
export const sizeText = (bytes: number): string =>
  bytes / KB < KB ? `${(bytes / KB).toFixed(2)}KB` : `${(bytes / KB / KB).toFixed(2)}MB`

/** The answers of all forms as they are sent. */
export const entriesOf = (forms: AnsweredForm[]): AnswerEntry[] =>
  forms.flatMap(({ id: formId, answerList }) =>
    answerList.map((columns) => ({
      formId,
      columnVos: columns.map(({ id: fieldId, submitValue: fieldValue, ...column }) => ({
        fieldId,
        fieldName: column.fieldName,
        fieldType: column.fieldType,
        dataType: column.dataType,
        fieldValue,
        isQuote: column.isQuote,
      })),
    })),
  )

/** The forms of a request with what was answered to each. */
export function answersOf({ formVos, text }: PackagingRequest): AnsweredForm[] {
  const entries = readJson<AnswerEntry[]>(text, [])
  return (formVos ?? []).map((form) => ({
    ...form,
    answerList: entries
      .filter(({ formId }) => same(formId, form.id))
      .map(({ columnVos = [] }) =>
        columnVos.map(({ fieldId: id, fieldValue: submitValue, ...column }) => ({
          ...column,
          id,
          submitValue,
        })),
      ),
  }))
}

/** What a list tells of the first form's answers: which columns head them and stand below. */
export function productsOf(request: PackagingRequest) {
  const [form] = answersOf(request)
  const isChips = !!form?.title?.includes('芯片')
  const [head, ...lines] = isChips ? [0, 2, 1] : [1, 3, 2]
  return (form?.answerList ?? []).map((columns, index) => ({
    name: `${isChips ? '芯片' : '产品'} No.${index + 1}`,
    title: columns[head!] ? answerText(columns[head!]!) : '',
    lines: lines.flatMap((place) => {
      const column = columns[place]
      return column ? `${column.fieldName}：${answerText(column) || '-'}` : []
    }),
  }))
}

// What can be done

type Progress = Pick<PackagingRequest, 'state' | 'isConfirm' | 'toType' | 'isContract' | 'orderId'>

const isIn = ({ state }: Progress, ...states: number[]) => states.some((each) => same(state, each))
const isConcluded = ({ isContract }: Progress) => !same(isContract ?? 0, 0)

/** Until the contract is concluded either side can give up, and the maker can quote anew. */
export const isOpen = (request: Progress): boolean =>
  isIn(request, S.toQuote, S.quoted) || (isIn(request, S.accepted) && !isConcluded(request))

/** The maker has signed, and the buyer has not yet. */
export const awaitsSignature = (request: Progress): boolean =>
  isIn(request, S.accepted) &&
  isOn(request.isConfirm) &&
  isOn(request.toType) &&
  !isConcluded(request)

/** Both have signed, yet no order came of it: the buyer asks for it again. */
export const lacksOrder = (request: Progress): boolean =>
  isIn(request, S.accepted) && same(request.toType, 2) && !request.orderId

export const buyerSigns = (request: Progress): boolean =>
  awaitsSignature(request) || lacksOrder(request)

/** The maker has accepted the terms and is to sign first. */
export const makerSigns = (request: Progress): boolean =>
  isIn(request, S.accepted) &&
  isOn(request.isConfirm) &&
  !awaitsSignature(request) &&
  !lacksOrder(request)

export const isRequestIn = (request: Progress, state: Loose): boolean => same(request.state, state)
