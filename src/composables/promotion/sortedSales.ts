import { useKept } from '@/composables/kept'
import { usePage } from '@/kit/page'
import { salePeriods } from '@/rules/promotion/promotion'
import type { Data } from '@/utils/request'
import { usePagedList, type PagedList } from '../pagedList'

const MONTH = 2

interface Choice {
  /** An index of `salePeriods`. */
  period: number
  sort: number
}

export interface SortedSales<Row> {
  data: Choice
  list: PagedList<Row>
  /** Asks anew for another period or order. */
  choose: (choice: Partial<Choice>) => void
}

/** What was sold in a period, for a `SortedSales`. */
export function useSortedSales<Row>(
  path: string,
  query: () => Data = () => ({}),
): SortedSales<Row> {
  const { data } = usePage<Choice>({ period: MONTH, sort: 0 })
  useKept(data)
  const list = usePagedList<Row>(path, () => ({
    dayType: salePeriods[data.period]!.dayType,
    sort: data.sort || undefined,
    ...query(),
  }))
  const choose = (choice: Partial<Choice>) => {
    Object.assign(data, choice)
    void list.restart()
  }
  return { data, list, choose }
}
