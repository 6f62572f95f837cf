import { reactive, ref } from 'vue'
import { onReconnect } from '@/kit/page'
import { lackOf, type Reply } from '@/utils/request'
import { isRefusal, type Failure } from '@/utils/request/reply'
import { useAsking } from './asking'
import { useLatest } from './latest'
import { onSignIn } from './signedIn'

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
  const read = useLatest(ask)
  const hasFailed = ref(false)
  const failure = ref<Failure>()
  /** The answer is there: where nothing was chosen by it, there is none. */
  const isMissing = ref(false)

  const asking = useAsking(async () => {
    hasFailed.value = isMissing.value = false
    const reply = await read()
    if (reply.ok) await take(reply.data)
    failure.value = reply.ok ? undefined : reply
    hasFailed.value = !reply.ok
    isMissing.value = reply.ok
  })
  const { load } = asking
  onReconnect(() => void (hasFailed.value && load()))
  // A visitor has nothing on file: his answer says nothing of whoever signs in.
  onSignIn(load)

  const isWaiting = ref(false)
  /** Of two taps that would wait only the first goes on. */
  async function waitsFor(isRefused?: () => boolean): Promise<boolean> {
    if (isChosen()) return true
    if (isWaiting.value) return false
    isWaiting.value = true
    try {
      return await asking.isKnown(
        () => isMissing.value || isChosen(),
        () => lackOf(what, failure.value),
        isRefused,
      )
    } finally {
      isWaiting.value = false
    }
  }

  /** For a step that needs it. */
  const isKnown = () => waitsFor()
  /** For a step that only leads on: a question that is refused leads the way of those who have none. */
  const isAnswered = () => waitsFor(() => isRefusal(failure.value))

  /** For a tap whose way depends on it. */
  const whenKnown = async (step: () => unknown) => void ((await isAnswered()) && step())
  return reactive({
    hasFailed,
    failure,
    isMissing,
    isWaiting,
    load,
    isKnown,
    isAnswered,
    whenKnown,
  })
}
