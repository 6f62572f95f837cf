import { table } from '../../table'

/** Answers to the forms that a tenant has made for himself. */
export const formAnswers = table<{
  id: number
  formId: string
  uid?: number
  valueList: { fieldId: number; fieldName: string; fieldValue?: string }[]
}>('formAnswers')
