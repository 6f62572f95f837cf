/*
 * Builds a merchant list that is narrowed by search text, area and industry and can be sorted. The
 * list's parameters are computed from `directory` and the two filters, so a change counts with the
 * next request. Areas are loaded here, while the industry chips must be offered by the caller
 * through `offerChips`.
 */
import { reactive } from 'vue'
import { useKept } from '@/composables/kept'
import { usePagedList } from '@/composables/pagedList'
import { onReconnect } from '@/kit/page'
import type { ListedMerchant } from '@/records/store'
import { getAreaList } from '@/utils/areaList'

export interface Chip {
  value: string
  name: string
  isSelected: boolean
}

/** What a directory can be narrowed to; the chips count once they are applied. */
export interface ChipFilter {
  title: string
  chips: Chip[]
  applied: Chip[]
}

export const chipFilter = (title: string): ChipFilter => reactive({ title, chips: [], applied: [] })

/** Offers these to choose from. */
export function offerChips<Row>(
  filter: ChipFilter,
  rows: Row[],
  read: (row: Row) => [code: unknown, name: string],
): void {
  filter.chips = rows.map(read).map(([code, name]) => {
    // Codes become strings so that they match the applied values: 11 is compared as '11'.
    // Selection is rebuilt from `applied`, so a tick that wasn't applied is lost when chips are
    // offered again.
    const value = String(code)
    return { value, name, isSelected: filter.applied.some((chip) => chip.value === value) }
  })
}

/**
 * Applied values '11' and '12' give '11_12'; with none applied the result is undefined, not an
 * empty string.
 */
const joined = ({ applied }: ChipFilter) => applied.map(({ value }) => value).join('_') || undefined

/** The merchants of one kind: 5 packaging factories, 6 brand merchants. */
export function useDirectory(organizationType: 5 | 6) {
  const area = chipFilter('所在地区')
  const industry = chipFilter('所属行业')

  const directory = reactive({
    searchVal: '',
    /** What the list is ordered by; nothing at first. */
    orderField: undefined as 'heat' | 'salesVolume' | undefined,
    sortBy(field: 'heat' | 'salesVolume') {
      directory.orderField = field
      // `merchants` is declared further down, which works because it is read only when sorting is
      // called.
      return merchants.restart()
    },
  })
  useKept(directory, ['searchVal', 'orderField'])
  useKept(area, ['applied'])
  useKept(industry, ['applied'])
  const merchants = usePagedList<ListedMerchant>('/api/v3/morvane/merchant/page', () => ({
    organizationType,
    state: 1,
    search: directory.searchVal || undefined,
    provinces: joined(area),
    industryIds: joined(industry),
    orderField: directory.orderField,
    order: directory.orderField && 'desc',
  }))

  async function loadAreas() {
    offerChips(area, await getAreaList(true), ({ value, label }) => [value, label])
  }
  // Asks again only while there are no area chips.
  onReconnect(() => void (area.chips.length || loadAreas()))
  return { directory, merchants, area, industry, loadAreas }
}
