import { watch } from 'vue'
import { askBeforeClosing, askBeforeLeaving } from './leaving'
import { addressOf, readAddress } from './pageAddress'
import { navigateBack, navigateTo, pageRow, reLaunch, stack, stackVersion } from './pages'
import { randomText } from './random'

/**
 * The browser's address bar follows the page stack. The stack is the truth; the browser's history
 * follows it one finished step at a time, since going back and writing an address at once would leave
 * the bar on the wrong page.
 */

/** Entries of one run belong to one stack. A reload or a pasted address begins another. */
let run = ''
/** Which entry of this run the browser stands on, from 1; 0 on an entry of another run. */
let held = 0
let isFollowing = false
let arrived: (() => void) | undefined

const heldNow = (): number => (history.state?.run === run ? history.state.depth : 0)

/** Opens the page of the address bar, or the home tab where there is none, and follows the stack. */
export function startFromAddress(home: string, mall: string): void {
  const open = () => {
    run = randomText()
    held = 1
    const { route, query } = readAddress(location.hash)
    const known = route === 'pages/tabBar/index' ? mall : route
    if (pageRow(known)) reLaunch(`/${known}`, query)
    else reLaunch(`/${home}`)
  }
  addEventListener('popstate', () => {
    if (arrived) return arrived()
    const former = held
    held = heldNow()
    const steps = former - held
    if (!held) void leaveFor(open, askBeforeClosing)
    else if (held < former) void leaveFor(() => navigateBack(steps))
    else if (held > former) forward()
  })
  open()
  watch(stackVersion, () => void follow(), { flush: 'post' })
  void follow()
}

/** The user's way back is open unless the page keeps him; then the bar returns to it. */
async function leaveFor(step: () => void, ask = askBeforeLeaving): Promise<void> {
  if (await ask()) step()
  else void follow()
}

function forward(): void {
  const { route, query } = readAddress(location.hash)
  if (!navigateTo(`/${route}`, query)) void follow()
}

async function follow(): Promise<void> {
  if (isFollowing) return
  isFollowing = true
  try {
    while (!isInStep()) {
      if (held > stack.length) await goBack(held - stack.length)
      else if (held < stack.length) write('pushState', held + 1)
      else write('replaceState', held)
    }
  } catch (error) {
    // Some browsers take only so many steps in half a minute; the next step catches up.
    console.warn('the address bar did not follow', error)
  } finally {
    isFollowing = false
  }
}

const isInStep = () =>
  held === stack.length && heldNow() === held && history.state.address === addressOf(stack.at(-1)!)

function write(step: 'pushState' | 'replaceState', depth: number): void {
  const address = addressOf(stack[depth - 1]!)
  history[step]({ run, depth, address }, '', address)
  held = depth
}

/** Waits until the browser has gone back; one that never says so must not stop the others. */
async function goBack(steps: number): Promise<void> {
  const hasArrived = await new Promise<boolean>((resolve) => {
    arrived = () => resolve(true)
    setTimeout(() => resolve(false), 1000)
    jumpBack(steps)
  })
  arrived = undefined
  // The user may have gone further back meanwhile.
  held = hasArrived ? heldNow() : held - steps
}

/** Web pages in frames leave entries of their own between ours; where the browser can, they are skipped. */
function jumpBack(steps: number): void {
  const { navigation } = window as { navigation?: Navigation }
  const entry = navigation?.entries()[navigation.currentEntry!.index - steps]
  if (!navigation || !entry) return history.go(-steps)
  const { committed, finished } = navigation.traverseTo(entry.key)
  for (const step of [committed, finished]) step?.catch(() => {})
}
