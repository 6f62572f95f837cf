/*
 * Searches the map once on mounting and again after typing pauses. Each search takes a turn, and
 * only the holder of the latest one may touch the shared refs or call `came`.
 */
import { onMounted, onScopeDispose, ref, watch } from 'vue'
import { late } from '@/kit/late'
import { searchPlaces, type FoundPlace, type Position } from '@/utils/qqmap'
import { getStorage } from '@/utils/request'
import { useTurns } from './latest'

/** Where the user was on the map last. */
export const lastPosition = (): Position | undefined => getStorage('loctionAddressMap')?.location

/** Places around here, or those that typed words name. */
export function usePlaceSearch(
  near: () => Position | undefined = () => undefined,
  came?: (found: FoundPlace[]) => void,
) {
  const words = ref('')
  const places = ref<FoundPlace[]>()
  const hasFailed = ref(false)

  const takeTurn = useTurns()
  async function search() {
    const isMine = takeTurn()
    hasFailed.value = false
    const found = await late(
      async () => {
        const answer = await searchPlaces(words.value.trim(), near() ?? lastPosition())
        // An empty list is truthy and passes as an answer; only a missing one counts as a failure.
        if (!answer) throw new Error('the places around here')
        return answer
      },
      {
        lost: () => void (isMine() && (hasFailed.value = true)),
        isOver: () => !isMine(),
      },
    )
    if (!isMine()) return
    hasFailed.value = false
    places.value = found
    came?.(found)
  }
  onMounted(search)

  let typing: ReturnType<typeof setTimeout>
  watch(words, () => {
    // Three letters typed 100 ms apart lead to one search, 300 ms after the last.
    clearTimeout(typing)
    typing = setTimeout(search, 300)
  })
  onScopeDispose(() => {
    // Taking a turn without searching outdates a search still running, so its answer is dropped.
    takeTurn()
    clearTimeout(typing)
  })
  return { words, places, hasFailed, search }
}
