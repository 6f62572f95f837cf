import { nextTick, watch, type Directive } from 'vue'
import { closeLayer } from './leaving'
import { stackVersion, topPage } from './pages'
import { randomText } from './random'

/**
 * Who uses the keyboard, or hears the screen, stands where it is: on the page on top, or on what lies open
 * over it. Whatever is there again has the focus where it was.
 */

/** What lies open, in the order of the document: the last is on top. */
const dialogs: HTMLElement[] = []
const FOLLOWS = Node.DOCUMENT_POSITION_FOLLOWING
const PLACE = '[aria-modal], .page-frame'
/** Where the focus last was in a place, with all that stands around it: that may be gone by now. */
const lastIn = new WeakMap<Element, HTMLElement[]>()
let resting = new Set<HTMLElement>()

const frameOnTop = () => topPage()?.scroller?.closest<HTMLElement>('.page-frame') ?? undefined

function placeOnTop(): HTMLElement | undefined {
  const frame = frameOnTop()
  const overPages = dialogs.findLast((dialog) => !dialog.closest('.page-frame'))
  return overPages ?? dialogs.findLast((dialog) => frame?.contains(dialog)) ?? frame
}

function standOnTop(): void {
  const place = placeOnTop()
  if (!place) return
  letRest(place)
  if (document.activeElement?.closest(PLACE) !== place) stand(lastIn.get(place) ?? [place])
}

/** What a dialog covers takes no focus and is not read; the title bar beside it can be used. */
function letRest(place: HTMLElement): void {
  const covered = new Set<HTMLElement>()
  const isWhole = (part: Element) => part.matches('.page-frame, .page-view, #app')
  for (let part = place; !isWhole(part) && part.parentElement; part = part.parentElement)
    for (const other of part.parentElement.children as Iterable<HTMLElement>)
      if (other !== part && !other.matches('.dialog-host, .van-overlay, [role=status]'))
        covered.add(other)
  for (const part of resting) if (!covered.has(part)) part.inert = false
  for (const part of covered) part.inert = true
  resting = covered
}

/** A text field that takes the focus by itself opens the phone's keyboard: one stands before it. */
const opensKeyboard = (part: HTMLElement) =>
  part.matches(':read-write') && !matchMedia('(any-pointer: fine)').matches

/** Takes the first of these places that there still is. */
function stand(places: HTMLElement[]): void {
  for (const place of places) {
    if (!place.isConnected || opensKeyboard(place)) continue
    if (place.tabIndex < 0 && !place.hasAttribute('tabindex')) {
      place.tabIndex = -1
      place.addEventListener('blur', () => place.removeAttribute('tabindex'), { once: true })
    }
    place.focus({ preventScroll: true })
    if (document.activeElement === place) return
  }
}

/** What is open takes the focus, and gives it back when it closes: `<section v-dialog>`, or `v-dialog="isOpen"`. */
export const vDialog: Directive<HTMLElement, boolean | undefined> = {
  created(panel) {
    panel.setAttribute('role', 'dialog')
    panel.setAttribute('aria-modal', 'true')
    panel.tabIndex = -1
  },
  mounted: (panel, { value = true }) => value && open(panel),
  updated(panel, { value = true, oldValue = true }) {
    if (value !== oldValue) (value ? open : close)(panel)
  },
  beforeUnmount: close,
}

function open(panel: HTMLElement): void {
  if (!panel.hasAttribute('aria-label')) nameByTitle(panel)
  dialogs.push(panel)
  dialogs.sort((one, other) => (one.compareDocumentPosition(other) & FOLLOWS ? -1 : 1))
  void nextTick(standOnTop)
}

/** The first words of a dialog are its title. */
function nameByTitle(panel: HTMLElement): void {
  const title = panel.querySelector('h2, b, p')
  if (!title) return
  title.id ||= `title-${randomText(8)}`
  panel.setAttribute('aria-labelledby', title.id)
}

function close(panel: HTMLElement): void {
  const place = dialogs.indexOf(panel)
  if (place < 0) return
  dialogs.splice(place, 1)
  lastIn.delete(panel)
  void nextTick(standOnTop)
}

export function followFocus(): void {
  watch(stackVersion, () => void nextTick(standOnTop), { flush: 'post' })
  addEventListener('focusin', ({ target }) => {
    const place = (target as Element).closest(PLACE)
    // Older browsers let the keyboard into pages that lie below.
    if (place?.matches('.page-frame.covered')) return standOnTop()
    // The title bar beside a dialog is no place to come back to.
    if (!place || place !== placeOnTop()) return
    const parts: HTMLElement[] = []
    for (let part = target as HTMLElement; part !== place; part = part.parentElement!)
      parts.push(part)
    lastIn.set(place, [...parts, place as HTMLElement])
  })
  addEventListener('focusout', ({ target }) =>
    // What it was on may just have left the page: a cancelled order, a used button.
    setTimeout(() => (target as Element).isConnected || standOnTop()),
  )
  addEventListener('keydown', (event) => {
    // Somebody who writes Chinese ends a choice of signs with it.
    if (event.key === 'Escape' && !event.isComposing && !event.defaultPrevented) closeLayer()
  })
}
