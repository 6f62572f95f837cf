import { reactive } from 'vue'
import { onReconnect } from '@/kit/page'
import type { FilterGroup } from '@/records/filter'
import { readJson } from '@/rules/loose'
import { useKept } from '../kept'
import { useRequest } from '../request'

const ALL = '全部'

/** The price bounds and the values that a list of products is filtered by. */
export function useProductFilters() {
  const { getRequest } = useRequest()
  const filters = reactive({
    /** The bounds as they are typed. */
    gePrice: '',
    lePrice: '',
    /** One value can be chosen of each. */
    groups: [] as (FilterGroup & { params: string[] })[],
    /** The chosen values by the codes of their groups. */
    chosen: {} as Record<string, string | undefined>,
    /** Those that lists ask for. */
    confirmed: {} as Record<string, string | undefined>,
  })
  useKept(filters, ['gePrice', 'lePrice', 'chosen', 'confirmed'])
  let groupCode: string | undefined
  onReconnect(() => void (groupCode && !filters.groups.length && load(groupCode)))

  async function load(code: string): Promise<void> {
    groupCode = code
    const reply = await getRequest<FilterGroup[]>('/api/v3/morvane/product/search', { groupCode })
    if (!reply.ok) return
    filters.groups = readJson<FilterGroup[]>(reply.data, []).map((group) => ({
      ...group,
      params: [ALL, ...(group.paramValue ?? '').split(',').filter(Boolean)],
    }))
  }

  return Object.assign(filters, {
    load,

    /** Chosen values count from now on. */
    confirm(): void {
      filters.confirmed = { ...filters.chosen }
    },

    reset(): void {
      Object.assign(filters, { gePrice: '', lePrice: '', chosen: {}, confirmed: {} })
    },

    /** What a new list asks for. Bounds typed the wrong way round are exchanged. */
    asked(): Record<string, string | undefined> {
      const { gePrice, lePrice } = filters
      if (gePrice && lePrice && Number(lePrice) < Number(gePrice)) {
        Object.assign(filters, { gePrice: lePrice, lePrice: gePrice })
      }
      const values = Object.entries(filters.confirmed).filter(([, value]) => value !== ALL)
      return {
        ...Object.fromEntries(values.map(([code, value]) => [`p_${code}`, value])),
        gePrice: filters.gePrice || undefined,
        lePrice: filters.lePrice || undefined,
      }
    },
  })
}

export type ProductFilters = ReturnType<typeof useProductFilters>
