import { computed, reactive, ref, watch } from 'vue'
import { thisPage } from '@/kit/page'
import type { MaterialDetail } from '@/records/material'
import { sayWords, type Data } from '@/utils/request'
import { usePagedList } from '../pagedList'
import { useRecord } from '../record'
import { onSignIn } from '../signedIn'

interface Options {
  /** The film that the page was opened for. */
  code?: string
  /** Where the tenant's others come from. */
  path: string
  query: Data
  mayAsk?: () => boolean
  /** Without the one that was opened the others are there all the same. */
  goesOn?: boolean
  take?: (opened: MaterialDetail) => void
}

/** Films to swipe through: the one that was opened, then the tenant's others. */
export function useFilms({ code: named, path, query, mayAsk, goesOn, take }: Options) {
  // Where the phone has loaded the app anew, the film that was in view comes first.
  const { former } = thisPage().keep('film', (): string | undefined => film.value?.code)
  const code = former ?? named
  const opened = useRecord<MaterialDetail>('/api/v3/material/library/detail', () => ({ code }), {
    take,
  })
  const others = usePagedList<MaterialDetail>(path, () => query, {
    shape: (rows) => rows.filter((film) => film.code !== code),
  })
  const films = computed(() => [...(opened.value ? [opened.value] : []), ...others.rows])
  const current = ref(0)
  const film = computed(() => films.value[current.value])
  const hasLoaded = ref(false)
  const state = computed(() => {
    // Where it goes on without the opened one, that one's fate is nothing to tell before the others'.
    const isKnown = !goesOn || hasLoaded.value
    const failed = isKnown ? [opened, others].find(({ hasFailed }) => hasFailed) : undefined
    return {
      value: films.value.length ? films.value : undefined,
      hasFailed: !!failed,
      failure: failed?.failure,
      isMissing: hasLoaded.value,
      load,
    }
  })

  async function load() {
    if (code && !(await opened.load()) && !goesOn) return void (hasLoaded.value = opened.isMissing)
    if (!mayAsk || mayAsk()) await others.reload()
    hasLoaded.value = true
    if (opened.failure) sayWords(opened.failure)
  }
  // A visitor was shown the opened one alone.
  onSignIn(() => void (hasLoaded.value && mayAsk?.() && others.reload()))
  watch(current, (index) => index > films.value.length - 2 && void others.more())

  return reactive({ films, film, current, state, load })
}
