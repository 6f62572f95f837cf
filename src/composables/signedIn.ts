import { nextTick, onScopeDispose, toRaw, watch } from 'vue'
import { showToast } from '@/kit/dialogs'
import { onReconnect, onRenew, thisPage } from '@/kit/page'
import { navigateTo, type Page } from '@/kit/pages'
import { isAuth, isLogins, lackOf, signIns } from '@/utils/request'
import { useTurns } from './latest'

/** Opens a route; one that needs somebody signed in leads a visitor to the sign-in page first. */
export function jumpUrl(route: string, needsSignIn = false): void {
  if (!needsSignIn || isLogins(true)) navigateTo(route)
}

/** What is kept for a person is asked for `again` once another one is here, or the visitor has signed in. */
export function onSignIn(again: () => unknown): void {
  const page = thisPage()
  watch(signIns, () => void (page.isClosed || again()))
}

/** What stands on a page and was told to a certain reader. */
interface Told {
  /** The record or list that holds it. */
  source: () => unknown
  isAnothers: () => boolean
  /** Until it is told to whoever is here now, or can't be had. */
  renewed: () => Promise<unknown>
}
const toldOn = new WeakMap<Page, Set<Told>>()

const isPlain = (value: unknown): value is object =>
  typeof value === 'object' && !!value && Object.getPrototypeOf(value) === Object.prototype

/** Whether something stands in an answer, at whatever depth. */
function holds(whole: unknown, part: unknown): boolean {
  if (toRaw(whole) === toRaw(part)) return true
  if (!Array.isArray(whole) && !isPlain(whole)) return false
  return Object.values(toRaw(whole)).some((each) => holds(each, part))
}

/**
 * For a tap that turns over a mark of what the page shows, such as a like: what was told to a visitor is
 * told anew first. Answers whether it says the same then; else the tap has what it wanted already.
 */
export function useStillSays() {
  const page = thisPage()
  return async <Marked extends object>(
    marked: () => Marked | undefined,
    mark: keyof Marked,
  ): Promise<boolean> => {
    const shown = marked()
    if (!shown) return true
    // What else the page shows has no say in it.
    const teller = [...(toldOn.get(page) ?? [])].find(({ source }) => holds(source(), shown))
    if (!teller?.isAnothers()) return true
    const before = !!shown[mark]
    await teller.renewed()
    // Rows hand their new records on to their components.
    await nextTick()
    if (!page.isTop) return false
    return teller.isAnothers() ? showToast(lackOf('内容')) : !!marked()?.[mark] === before
  }
}

/**
 * Follows as whom something was read: what a visitor was told is asked `again` once he is back as
 * somebody, unless the page has begun to by itself.
 */
export function useReader(
  again: () => unknown,
  { source = () => undefined, flush }: { source?: Told['source']; flush?: 'sync' } = {},
) {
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
    source,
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
  const reader = useReader(again, { flush: 'sync' })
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
