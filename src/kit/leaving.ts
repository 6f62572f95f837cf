import { hasInjectionContext, inject, onScopeDispose, shallowReactive, watch, type Ref } from 'vue'
import { dialogs, modals, showModal } from './dialogs'
import { asks } from './messaging'
import { pageKey } from './page'
import { navigateBack, topPage, type Page } from './pages'
import { openScanner } from './scanner'

interface Layer {
  page?: Page
  close: () => void
}
const layers = shallowReactive<Layer[]>([])

/**
 * What lies open over a page closes on the user's way back, before the page does. The answered
 * function says that it has closed.
 */
export function closeOnBack(close: () => void, page = ownPage()): () => void {
  const layer = { page: page ?? topPage(), close }
  layers.push(layer)
  return () => {
    const index = layers.indexOf(layer)
    if (index >= 0) layers.splice(index, 1)
  }
}

/** What a page pops up late lies on that page, though the user has gone on. */
const ownPage = () => (hasInjectionContext() ? inject(pageKey, undefined) : undefined)

/** The same for a pop-up that its component opens and closes by a flag. */
export function useCloseOnBack(isOpen: Ref<boolean>): void {
  const page = ownPage()
  let hasClosed = () => {}
  watch(
    isOpen,
    (open) => {
      hasClosed()
      if (open) hasClosed = closeOnBack(() => (isOpen.value = false), page)
    },
    { immediate: true },
  )
  onScopeDispose(() => hasClosed())
}

/** How much lies open on a page: so many steps back stay on it. */
export function openOn(page: Page): number {
  const own = layers.filter((layer) => layer.page === page).length
  return own + (page.isTop ? openDialogs() : 0)
}

const openDialogs = () =>
  [asks[0], openScanner.value, dialogs.sheet, modals[0]].filter(Boolean).length

/** Closes the dialog on top, if there is one. */
function closeDialog(): boolean {
  if (asks[0]) asks[0].settle('refused')
  else if (openScanner.value) openScanner.value.settle()
  else if (dialogs.sheet) dialogs.sheet.settle(-1)
  else if (modals[0]) modals[0].settle({ confirm: false, cancel: false })
  else return false
  return true
}

/** Closes what lies on top of the page; answers whether anything did. */
export function closeLayer(): boolean {
  if (closeDialog()) return true
  const layer = layers.findLast(({ page }) => page === topPage())
  layer?.close()
  return !!layer
}

/** The user's way back: it closes what lies on top first, and asks the page's question. */
export async function askBeforeLeaving(): Promise<boolean> {
  return !closeLayer() && askQuestion()
}

/** The user opens another address: what lies open goes with its page. */
export async function askBeforeClosing(): Promise<boolean> {
  while (closeDialog());
  return askQuestion()
}

/** Asks the top page's question, if it has one. The way back of code is never asked. */
async function askQuestion(): Promise<boolean> {
  const question = topPage()?.leaveQuestion
  if (!question) return true
  return (await showModal({ title: '', content: question })).confirm
}

let lastBack = -Infinity
export const forgetLastBack = (): void => void (lastBack = -Infinity)

/**
 * What the back button of a bar does. The second of two fast taps means no other page, however late a
 * slow phone gets to it.
 */
export async function backByUser(tap?: Event): Promise<void> {
  const tappedAt = tap?.timeStamp ?? performance.now()
  if (tappedAt - lastBack < 300) return
  lastBack = tappedAt
  if (await askBeforeLeaving()) navigateBack()
}

/** The app starts once more, at its home tab, and knows nothing of what was open. */
export function startAnew(): void {
  history.replaceState(null, '', location.pathname)
  location.reload()
}

/** Gives the browser back to the site that opened the app; answers whether one did. */
export function leaveApp(): boolean {
  const { referrer } = document
  if (!referrer || new URL(referrer).origin === location.origin) return false
  location.assign(referrer)
  return true
}
