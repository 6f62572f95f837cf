import { reactive } from 'vue'
import type { CodedName, EntryLists, FiledEntry, LakalaEntry } from '@/records/lakala'
import { readJson } from '@/rules/loose'
import { lakalaForm, type EntryForm } from '@/rules/store/lakalaEntry'
import type { Data } from '@/utils/request'
import type { Loaded } from '../record'
import { useRequest } from '../request'

interface Known {
  lists: EntryLists
  /** What is filed already; nothing for a new application. */
  entry?: FiledEntry
  form: EntryForm
}

/**
 * An application at Lakala with the lists that its codes come from. `filed` says where it is asked for,
 * nothing for a new one; `take` gets it once all is there.
 */
export function useLakalaEntry(
  filed: () => [path: string, query?: Data] | undefined,
  take?: (known: Known) => void,
) {
  const { getRequest } = useRequest()
  const list = (name: string) => getRequest<CodedName[] | null>(`/api/lakala/${name}/all`)
  const state: Loaded<Known> = reactive({ hasFailed: false, load })

  async function load(): Promise<void> {
    Object.assign(state, { hasFailed: false, isMissing: false })
    const asked = filed()
    const [areas, bankAreas, categories, reply] = await Promise.all([
      list('area'),
      list('bank/area'),
      list('category'),
      asked && getRequest<FiledEntry | null>(...asked),
    ])
    if (!areas.ok || !bankAreas.ok || !categories.ok || (reply && !reply.ok)) {
      Object.assign(state, { hasFailed: true, failure: reply?.ok === false ? reply : undefined })
      return
    }
    const entry = reply?.data ?? undefined
    if (asked && !entry?.params) {
      state.isMissing = true
      return
    }
    const lists = {
      areas: areas.data ?? [],
      bankAreas: bankAreas.data ?? [],
      categories: categories.data ?? [],
    }
    const form = lakalaForm(readJson<Partial<LakalaEntry>>(entry?.params, {}), lists)
    state.value = { lists, entry, form }
    take?.(state.value)
  }
  return state
}
