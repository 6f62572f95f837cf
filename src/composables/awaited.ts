import { reactive, ref } from 'vue'
import { showToast } from '@/kit/dialogs'
import { onReconnect, thisPage } from '@/kit/page'
import { lackOf, type Reply } from '@/utils/request'
import type { Failure } from '@/utils/request/reply'
import { useAction } from './action'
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

  /** For a step that needs it: an answer that got lost is asked for again, and why it can't be had is told. */
  const isKnown = async (): Promise<boolean> =>
    isChosen() || (await latest) || (await load()) || showToast(lackOf(what, failure.value))

  /** For a tap whose way depends on it; further ones are dropped meanwhile. */
  const { run: whenKnown, busy: isWaiting } = useAction(async (step: () => unknown) => {
    if ((await isKnown()) && page.isTop) step()
  })
  return reactive({ hasFailed, failure, isMissing, isWaiting, load, isKnown, whenKnown })
}
