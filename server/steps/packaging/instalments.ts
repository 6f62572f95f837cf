/*
 * Declares instalments as a list whose fields, even amounts, are text.
 */
import { listOf, text } from '../../fields'

export const instalments = listOf({
  title: text(),
  state: text(),
  payDate: text(),
  rate: text(),
  amount: text(),
})
