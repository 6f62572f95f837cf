/** How far back the pages of a store look, with the days of each choice. */
export const daysBack = [
  { title: '近3天', days: 3 },
  { title: '近7天', days: 7 },
  { title: '近15天', days: 15 },
  { title: '近30天', days: 30 },
  { title: '近3个月', days: 91 },
  { title: '近半年', days: 183 },
  { title: '近一年', days: 365 },
]

/** The periods of the finance pages, each with the server's code for it. */
export const fixedPeriods = ['今日', '昨日', '近7日', '近30天', '本月', '本季度', '本年度']

/** One of the fixed periods, or two days where `dateIndex` is -1. */
export interface FinancePeriod {
  dateIndex: number
  startTime: string
  endTime: string
}
export const ownDays = -1
export const thisMonth: FinancePeriod = { dateIndex: 4, startTime: '', endTime: '' }
export const today: FinancePeriod = { dateIndex: 0, startTime: '', endTime: '' }

export const periodText = ({ dateIndex, startTime, endTime }: FinancePeriod): string =>
  fixedPeriods[dateIndex] ?? `${startTime}至${endTime}`

/** What a call sends for a period; some name two days of one's own by a code besides. */
export const periodFields = (
  { dateIndex, startTime: start, endTime: end }: FinancePeriod,
  ownCode?: number,
) => (fixedPeriods[dateIndex] ? { dateType: dateIndex + 1 } : { dateType: ownCode, start, end })

/** The period with another first or last day, or why that can't be. */
export function withDay(
  period: FinancePeriod,
  field: 'startTime' | 'endTime',
  day: string,
): FinancePeriod | string {
  const other = period[field === 'startTime' ? 'endTime' : 'startTime'] || day
  const [startTime, endTime] = field === 'startTime' ? [day, other] : [other, day]
  if (startTime > endTime)
    return field === 'startTime' ? '开始时间不能小于结束时间' : '结束时间不能小于开始时间'
  return { dateIndex: ownDays, startTime, endTime }
}
