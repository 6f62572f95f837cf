import { reactive } from 'vue'
import { onReconnect } from '@/kit/page'
import type { FilterGroup } from '@/records/filter'
import { readJson } from '@/rules/loose'
import { useForm } from '../form'
import { useRequest } from '../request'

export const ALL = '全部'

/** A group of values, one of which can be chosen. */
export interface FilterChoice extends FilterGroup {
  params: string[]
  /** Empty until one is chosen. */
  chosen: string
}

/** The price bounds and the values that a list of products is filtered by. */
export function useProductFilters() {
  const { getRequest } = useRequest()
  const filters = reactive({
    /** The bounds as they are typed. */
    gePrice: '',
    lePrice: '',
    groups: [] as FilterChoice[],
  })
  useForm(filters, { fields: ['gePrice', 'lePrice'] })
  let confirmed: Record<string, string> = {}
  let groupCode: string | undefined
  onReconnect(() => void (groupCode && !filters.groups.length && load(groupCode)))

  async function load(code: string): Promise<void> {
    groupCode = code
    const reply = await getRequest<FilterGroup[]>('/api/v3/morvane/product/search', { groupCode })
    if (!reply.ok) return
    filters.groups = readJson<FilterGroup[]>(reply.data, []).map((group) => ({
      ...group,
      params: [ALL, ...(group.paramValue ?? '').split(',').filter(Boolean)],
      chosen: '',
    }))
  }

  return Object.assign(filters, {
    load,

    /** Chosen values count from now on. */
    confirm(): void {
      const chosen = filters.groups.filter(({ chosen }) => chosen && chosen !== ALL)
      confirmed = Object.fromEntries(chosen.map((group) => [`p_${group.paramCode}`, group.chosen]))
    },

    reset(): void {
      filters.gePrice = filters.lePrice = ''
      for (const group of filters.groups) group.chosen = ''
      confirmed = {}
    },

    /** What a new list asks for. Bounds typed the wrong way round are exchanged. */
    asked(): Record<string, string | undefined> {
      const { gePrice, lePrice } = filters
      if (gePrice && lePrice && Number(lePrice) < Number(gePrice)) {
        Object.assign(filters, { gePrice: lePrice, lePrice: gePrice })
      }
      return {
        ...confirmed,
        gePrice: filters.gePrice || undefined,
        lePrice: filters.lePrice || undefined,
      }
    },
  })
}

export type ProductFilters = ReturnType<typeof useProductFilters>
