import { watch } from 'vue'
import { askBeforeClosing, askBeforeLeaving, openOn } from './leaving'
import { keepOpenPages, reopenKept, type PagesOwner } from './keptPages'
import { addressOf, readAddress } from './pageAddress'
import {
  navigateBack,
  navigateTo,
  reLaunch,
  stack,
  stackVersion,
  topPage,
  type Page,
} from './pages'
import { randomText } from './random'
import { pageRow } from './routes'

/**
 * The browser's address bar follows the page stack. The stack is the truth; the browser's history
 * follows it one finished step at a time, since going back and writing an address at once would leave
 * the bar on the wrong page.
 */

/** Entries of one run belong to one stack. A pasted address begins another; a reload goes on with it. */
let run = ''
/** Which entry of this run the browser stands on, from 1; 0 on an entry of another run. */
let held = 0
let isFollowing = false
let arrived: (() => void) | undefined

let owner: PagesOwner
/** Entries of somebody else's, or of another tenant, stay in the history; their pages don't open any more. */
const isHis = (): boolean => owner.isStill(history.state?.owner ?? owner.name())

const heldNow = (): number => (history.state?.run === run ? history.state.depth : 0)

interface Entry {
  page: Page
  /** A step back from here stays on the page. */
  isOver: boolean
}

/**
 * What the history holds: each page, and once more for what lies open on it, or for the question of the
 * lowest one. Without these entries the way back would leave the app there.
 */
function entries(): Entry[] {
  return stack.flatMap((page, place) => {
    const count = openOn(page) + (place === 0 && page.leaveQuestion ? 1 : 0)
    return Array.from({ length: 1 + count }, (_, over) => ({ page, isOver: over > 0 }))
  })
}

/** Opens the page of the address bar, or the home tab where there is none, and follows the stack. */
export function startFromAddress(home: string, mall: string, whose: PagesOwner): void {
  owner = whose
  const open = () => {
    run = randomText()
    held = 1
    const { route, query } = readAddress(location.hash)
    const known = route === 'pages/tabBar/index' ? mall : route
    if (isHis() && pageRow(known)) reLaunch(`/${known}`, query)
    else reLaunch(`/${home}`)
  }
  addEventListener('popstate', () => {
    if (arrived) return arrived()
    const former = held
    held = heldNow()
    if (!held) void openOther(open)
    else if (held < former) {
      const page = entries()[held - 1]?.page
      void leaveFor(() => goBackTo(page))
    } else if (held > former) forward()
  })
  const formerRun = reopenKept(history.state, owner)
  if (formerRun) {
    run = formerRun
    held = heldNow()
  } else open()
  keepOpenPages(() => run, owner)
  watch([stackVersion, entries, owner.name], () => void follow(), { flush: 'post' })
  void follow()
}

/** The bar keeps the address that the user has given until its page is open, or he stays after all. */
async function openOther(open: () => void): Promise<void> {
  isFollowing = true
  const closes = await askBeforeClosing()
  isFollowing = false
  if (closes) open()
  void follow()
}

/** The user's way back is open unless the page keeps him; then the bar returns to it. */
async function leaveFor(step: () => void): Promise<void> {
  if (await askBeforeLeaving()) step()
  void follow()
}

function goBackTo(page?: Page): void {
  const above = page ? stack.length - 1 - stack.indexOf(page) : 0
  // The lowest page has asked whether he will leave it, and he will.
  if (above || topPage()?.leaveQuestion) navigateBack(above || 1)
}

function forward(): void {
  const { route, query } = readAddress(location.hash)
  // What lay open there has been closed.
  if (history.state.isOver || !isHis() || !navigateTo(`/${route}`, query)) void follow()
}

async function follow(): Promise<void> {
  if (isFollowing) return
  isFollowing = true
  try {
    for (;;) {
      // An editor that is there again asks as soon as it has begun. The entry for its question stays until
      // then: one that is written without a tap, WebKit passes over on the way back.
      if (held > entries().length) await stack[0]?.opened
      const wanted = entries()
      if (isInStep(wanted)) return
      if (held > wanted.length) await goBack(held - wanted.length)
      else if (held < wanted.length) write('pushState', wanted, held + 1)
      else write('replaceState', wanted, held)
    }
  } catch (error) {
    // Some browsers take only so many steps in half a minute; the next step catches up.
    console.warn('the address bar did not follow', error)
  } finally {
    isFollowing = false
  }
}

function isInStep(wanted: Entry[]): boolean {
  const { page, isOver } = wanted.at(-1)!
  const { state } = history
  return (
    held === wanted.length &&
    heldNow() === held &&
    state.address === addressOf(page) &&
    state.isOver === isOver &&
    state.owner === owner.name()
  )
}

function write(step: 'pushState' | 'replaceState', wanted: Entry[], depth: number): void {
  const { page, isOver } = wanted[depth - 1]!
  const address = addressOf(page)
  history[step]({ run, depth, address, isOver, owner: owner.name() }, '', address)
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
