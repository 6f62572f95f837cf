import type { Loose } from '@/records/loose'
import { table } from '../../table'

/** Answers to the forms that a tenant has made for himself. */
export const formAnswers = table<{
  id: number
  formId: string
  uid?: number
  /** The brochure that the form stands in. */
  libraryId?: Loose
  /** Whoever was signed in, as the app says. */
  belongUid?: Loose
  createDate?: string
  valueList: { fieldId: number; fieldName: string; fieldValue?: string }[]
}>('formAnswers', () => [], { stays: true })
