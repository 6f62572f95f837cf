import { dateText, readDate } from '../dates'

/** The day of a moment: "3月5日", with its year where it isn't this one. */
export function dayText(moment: string | Date): string {
  const date = moment instanceof Date ? moment : readDate(moment)
  const isThisYear = date.getFullYear() === new Date().getFullYear()
  return dateText(date, isThisYear ? 'M月D日' : 'Y年M月D日')
}

/** The heading of a row: its day, unless the row before has the same. */
export const headingOf = (rows: { createDate: string }[], index: number): string => {
  const day = dayText(rows[index]!.createDate)
  return index && dayText(rows[index - 1]!.createDate) === day ? '' : day
}
