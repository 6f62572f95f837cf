import type { Loose } from './loose'

/** An entry of a form inside a brochure. */
export interface LeadItem {
  label: string
  /** See `rules/material/answers`. */
  type: Loose
  /** 1: a mobile number. */
  dataType?: Loose
  required?: Loose | boolean
  /** The field of the tenant's form that it fills. */
  databaseLabel: Loose
  option?: (string | { label: string })[] | null
  fieldValue?: string
}

/** The form inside a brochure. */
export interface LeadForm {
  title?: { isShow?: Loose | boolean; value?: string }
  formItemList?: LeadItem[] | null
  buttonName?: string
  /** The tenant's form that it fills. */
  database: Loose
}

/** A field of a questionnaire. */
export interface Question {
  id: Loose
  fieldName: string
  fieldType: Loose
  dataType?: Loose
  isRequired?: Loose | boolean
  /** Its choices, joined by commas. */
  fieldValue?: string | null
}

export interface Questionnaire {
  id: Loose
  code?: string
  title?: string
  columnList?: Question[] | null
}
