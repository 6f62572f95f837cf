import { nextTick, onScopeDispose, watch } from 'vue'
import { showToast } from '@/kit/dialogs'
import { onReconnect, onRenew, thisPage } from '@/kit/page'
import { navigateTo, type Page } from '@/kit/pages'
import { isAuth, isLogins, lackOf, signIns } from '@/utils/request'
import { useTurns } from './latest'

/** Opens a route; one that needs somebody signed in leads a visitor to the sign-in page first. */
export function jumpUrl(route: string, needsSignIn = false): void {
  if (!needsSignIn || isLogins(true)) navigateTo(route)
}

/** What stands on a page and was told to a certain reader. */
interface Told {
  isAnothers: () => boolean
  /** Until it is told to whoever is here now, or can't be had. */
  renewed: () => Promise<unknown>
}
const toldOn = new WeakMap<Page, Set<Told>>()

/**
 * For a tap that turns over what the page says, such as a like: what was told to a visitor is told anew
 * first. Answers whether it says the same then; else the tap has what it wanted already.
 */
export function useStillSays() {
  const page = thisPage()
  const ofOthers = () => [...(toldOn.get(page) ?? [])].filter((told) => told.isAnothers())
  return async (says: () => unknown): Promise<boolean> => {
    if (!ofOthers().length) return true
    const before = says()
    await Promise.all(ofOthers().map((told) => told.renewed()))
    // Rows hand their new records on to their components.
    await nextTick()
    if (!page.isTop) return false
    return ofOthers().length ? showToast(lackOf('内容')) : says() === before
  }
}

/**
 * Follows as whom something was read: what a visitor was told is asked `again` once he is back as
 * somebody, unless the page has begun to by itself.
 */
export function useReader(again: () => unknown, flush: 'pre' | 'sync' = 'pre') {
  const page = thisPage()
  let reader: ReturnType<typeof isAuth> | undefined
  let asker: typeof reader
  let toldTo: typeof reader
  let reading: Promise<void> | undefined
  let end = () => {}
  const isAnother = () => reader !== undefined && reader !== isAuth()
  watch(signIns, () => void (isAnother() && !reading && !page.isClosed && again()), { flush })

  const all = toldOn.get(page) ?? new Set()
  toldOn.set(page, all)
  const isAnothers = () => toldTo !== undefined && toldTo !== isAuth()
  const told: Told = {
    isAnothers,
    async renewed() {
      await reading
      if (isAnothers()) await again()
    },
  }
  all.add(told)
  onScopeDispose(() => all.delete(told))

  return {
    /** Answers whether another one, or nobody, was told the last time. */
    begins(): boolean {
      asker = isAuth()
      reading ??= new Promise((resolve) => (end = resolve))
      return isAnother()
    },
    ends(): void {
      reading = undefined
      end()
      reader = isAuth()
    },
    /** What stands on the page now is what the latest asker was told. */
    tells: () => void (toldTo = asker),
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
