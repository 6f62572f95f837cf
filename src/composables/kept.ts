import { reactive } from 'vue'
import type { ListRules } from '@/rules/merged'
import { useForm } from './form'

/**
 * What somebody has chosen or typed on a page, these `fields` of its data, or these refs: it is there again
 * after the phone has loaded the app anew. What is filled with a record, or asks before it is left, is a form.
 */
export function useKept<Values extends object>(
  values: Values,
  fields?: (keyof Values)[],
  rules?: ListRules,
) {
  const { suggest, isTouched } = useForm(reactive(values) as Values, { ...rules, fields })
  return { suggest, isTouched }
}
