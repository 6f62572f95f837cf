import { reactive, ref } from 'vue'
import { showToast } from '@/kit/dialogs'
import { onReconnect, thisPage } from '@/kit/page'
import { lackOf, type Reply } from '@/utils/request'
import type { Failure } from '@/utils/request/reply'
import { useLatest } from './latest'

export type Awaited = ReturnType<typeof useAwaited>

/**
 * What a user has on file, such as his addresses or people: before it is known he is asked for no new one.
 * `take` chooses from it, and a `PageState` stands where nothing was chosen. Once `isChosen`, no step waits.
 */
export function useAwaited<Answer>(
  what: string,
  ask: () => Promise<Reply<Answer>>,
  take: (answer: Answer) => unknown,
  isChosen = () => false,
) {
  const page = thisPage()
  const read = useLatest(ask)
  const hasFailed = ref(false)
  const failure = ref<Failure>()
  /** The answer is there: where nothing was chosen by it, there is none. */
  const isMissing = ref(false)
  let latest: Promise<boolean> | undefined

  const load = () => (latest = answered())
  async function answered(): Promise<boolean> {
    hasFailed.value = isMissing.value = false
    const reply = await read()
    if (reply.ok) await take(reply.data)
    failure.value = reply.ok ? undefined : reply
    hasFailed.value = !reply.ok
    isMissing.value = reply.ok
    return reply.ok
  }
  onReconnect(() => void (hasFailed.value && load()))

  const isWaiting = ref(false)
  /**
   * For a step that needs it: an answer that got lost is asked for again, and why it can't be had is told. Of
   * two taps that would wait, or when another page has been opened meanwhile, only one goes on.
   */
  async function isKnown(): Promise<boolean> {
    if (isChosen()) return true
    if (isWaiting.value) return false
    isWaiting.value = true
    try {
      const isThere = (await latest) || (await load())
      return page.isTop && (isThere || showToast(lackOf(what, failure.value)))
    } finally {
      isWaiting.value = false
    }
  }

  /** For a tap whose way depends on it. */
  const whenKnown = async (step: () => unknown) => void ((await isKnown()) && step())
  return reactive({ hasFailed, failure, isMissing, isWaiting, load, isKnown, whenKnown })
}
