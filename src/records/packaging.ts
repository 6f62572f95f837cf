import type { Loose } from './loose'

/** Packaging that is made to order: what is asked for, what it costs, how far it is. */

/** One of the forms of a kind of packaging. */
export interface PackagingForm {
  id: number
  title: string
  icon?: string
  brief?: string
  btnName?: string
  /** 1: the request needs an answer to it. */
  isRequire?: Loose
  /** How many answers it takes; any number when -1. */
  submitNum?: Loose
  /** 1: it is priced. */
  isQuote?: Loose
}

/** What somebody has filled in. */
export interface AnsweredColumn {
  id: Loose
  fieldName: string
  /** 1 text, 2 one option, 3 several, 4 long text, 10 date with time, 11 address, 12 files. */
  fieldType: Loose
  /** What the value must look like: 1 mobile, 3 identity number, 4 e-mail, 5 digits. */
  dataType?: Loose
  submitValue?: string
  /** 1: it gets price lines. */
  isQuote?: Loose
}

export interface PackagingColumn extends AnsweredColumn {
  isRequired?: Loose
  brief?: string
  /** Options as JSON text, quick phrases or file extensions with a "," between them. */
  fieldValue?: string
  txtLen?: Loose
  /** Names the link to the picture `reference`. */
  referenceBtn?: string
  reference?: string
  /** A document to fill in. */
  templateUri?: string
  /** JSON text: { showRules }. */
  rules?: string
}

export interface ColumnOption {
  title: string
  note?: string
  icon?: string
  brief?: string
  /** 1: it takes a text of one's own. */
  isText?: Loose
  isChecked?: boolean
  submitValue?: string
}

export interface AttachmentFile {
  name: string
  size: number
  path: string
}

export interface AnsweredForm<Column = AnsweredColumn> extends PackagingForm {
  answerList: Column[][]
  isHide?: boolean
}

/** An answer as it is sent and kept. */
export interface AnswerEntry {
  formId: Loose
  columnVos: (Omit<AnsweredColumn, 'id' | 'submitValue'> & {
    fieldId: Loose
    fieldValue?: string
  })[]
}

export interface PackagingRequest {
  id: number
  code: string
  /** 0 given up, 1 to be quoted, 2 quoted, 3 accepted, 4 ordered. */
  state: Loose
  createDate: string
  quoteDate?: string
  nickName?: string
  avatar?: string
  /** The store that makes it, and the one that it is made for. */
  merchantId?: Loose
  formMerchantId?: Loose
  /** JSON text: a list of `AnswerEntry`. */
  text?: string
  formVos?: PackagingForm[]
  /** JSON text: the `Quotation`. */
  content?: string
  /** 1: the contract's terms are settled. */
  isConfirm?: Loose
  /** Signatures: 0 none, 1 the maker's, 2 both. */
  toType?: Loose
  /** 0 while the contract is not concluded. */
  isContract?: Loose
  orderId?: Loose
}

export interface Quotation {
  amount: Loose
  /** An entry for each answer, one for extra charges, and last the one that holds `deliver`. */
  forms: FormPrice[]
}

export interface FormPrice {
  formId: Loose
  amount: Loose
  columnVos: PriceLine[]
  deliver?: Deliver
}

export interface PriceLine {
  /** The column that it belongs to; extra charges have none. */
  fieldId: Loose
  fieldName: string
  /** What is priced. */
  fieldValue: string
  /** Of one piece. */
  unit: Loose
  amount: Loose
}

export interface Deliver {
  deliveryDate: string
  /** 1 paid at once, 2 in instalments. */
  type: Loose
  stages: Instalment[]
}

export interface Instalment {
  title: string
  /** Its place, from 1. */
  state: Loose
  payDate: string
  /** In per cent of the total. */
  rate: Loose
  amount: Loose
}

/** A term of a contract that its maker can word. */
export interface ContractTerm {
  type: 'string' | 'radio' | 'nodes' | 'table' | (string & {})
  name: string
  code: string
  value?: string | Record<string, string>[]
  child?: ContractTerm[]
  nodes?: string[]
}
