import { storeFilter } from '@/utils/empowerment/stores'
import { useFilter, type Filter } from '../filter'

const periods = ['今日', '昨日', '近7日', '近30天', '本月', '本季度', '本年度']
export const TODAY = 0
export const THIS_MONTH = 4

/** How pages about money are narrowed down: they begin with this month, and "重置" leaves today. */
export const moneyPeriods = {
  dates: periods.map((label, index) => ({ value: index + 1, label })),
  period: { dateIndex: THIS_MONTH },
  reset: { dateIndex: TODAY },
}

/** What their calls send; some name two days of one's own by a code besides. */
export function periodFields({ period }: Pick<Filter, 'period'>, ownCode?: number) {
  const { timeType: dateType, startTime: start, endTime: end } = period
  return dateType ? { dateType } : { dateType: ownCode, start, end }
}

/** The period that a finance page shows; all of them begin with the one that was confirmed last. */
export function useFinancePeriod(keeps: 'always' | 'untilReset' = 'always') {
  const filter = useFilter({ ...moneyPeriods, preset: 'cwSetDefaultConfig', keeps })
  return {
    filter,
    /** What calls send: the period, and the store that the user acts for unless it is all of them. */
    fields: (ownCode?: number) => ({
      ...periodFields(filter, ownCode),
      ...storeFilter(),
    }),
  }
}
