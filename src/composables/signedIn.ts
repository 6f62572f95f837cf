import { watch } from 'vue'
import { onReconnect, onRenew, thisPage } from '@/kit/page'
import { navigateTo } from '@/kit/pages'
import { isAuth, isLogins, signIns } from '@/utils/request'
import { useTurns } from './latest'

/** Opens a route; one that needs somebody signed in leads a visitor to the sign-in page first. */
export function jumpUrl(route: string, needsSignIn = false): void {
  if (!needsSignIn || isLogins(true)) navigateTo(route)
}

/**
 * Follows as whom something was read: what a visitor was told is asked `again` once he is back as
 * somebody, unless the page has begun to by itself.
 */
export function useReader(again: () => unknown, flush: 'pre' | 'sync' = 'pre') {
  const page = thisPage()
  let reader: ReturnType<typeof isAuth> | undefined
  let isReading = false
  const isAnother = () => reader !== undefined && reader !== isAuth()
  watch(signIns, () => void (isAnother() && !isReading && !page.isClosed && again()), { flush })
  return {
    /** Answers whether another one, or nobody, was told the last time. */
    begins(): boolean {
      isReading = true
      return isAnother()
    },
    ends(): void {
      isReading = false
      reader = isAuth()
    },
  }
}

/**
 * A page's own way to read what is not the same for everybody, asked again as it was asked last, also
 * once the network has what it has lost. It comes before the records and lists that it reads, which follow the user by themselves.
 * What is `onlyShown` is also asked for when it has grown old.
 */
export function useOwnReading<Args extends unknown[], T>(
  read: (...args: Args) => Promise<T>,
  { onlyShown = false } = {},
) {
  const takeTurn = useTurns()
  let last: Args | undefined
  const again = () => last && load(...last)
  const reader = useReader(again, 'sync')
  onReconnect(() => void again())
  if (onlyShown) onRenew(() => void again())
  async function load(...args: Args): Promise<T> {
    const isMine = takeTurn()
    last = args
    reader.begins()
    const answer = await read(...args)
    if (isMine()) reader.ends()
    return answer
  }
  return load
}
