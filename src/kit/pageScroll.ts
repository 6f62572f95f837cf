import { onBeforeUnmount, onMounted, type Ref } from 'vue'
import type { Page } from './openPage'

/** A page has reached its bottom so far before the end of its content. */
const REACH = 30

/** What stands above the place may still come after it, and would push it down. */
const COMES_LATE = 2000

const USABLE = 'a[href], button, input, textarea, iframe, [tabindex]'

const reachesEnd = ({ scrollHeight, scrollTop, clientHeight }: HTMLElement) =>
  scrollHeight - scrollTop - clientHeight <= REACH

/** Tells a page how far it is scrolled and when it nears its end, and leads it back to where it stood. */
export function usePageScroll(
  page: Page,
  scroller: Readonly<Ref<HTMLElement | null>>,
  inner: Readonly<Ref<HTMLElement | null>>,
  isThere: () => boolean,
) {
  let isAtEnd = false
  /** Where the page stood when the phone loaded the app anew, until it rests there or somebody scrolls. */
  let formerTop = page.scrollTop
  let resting: ReturnType<typeof setTimeout> | undefined

  function scrolled(): void {
    const box = scroller.value
    // A page that was still gliding when it was closed.
    if (!box) return
    if (!formerTop) page.scrollTop = box.scrollTop
    page.fire('pageScroll', { scrollTop: Math.max(0, box.scrollTop) })
    const wasAtEnd = isAtEnd
    isAtEnd = reachesEnd(box)
    if (isAtEnd && !wasAtEnd) page.fire('reachBottom')
  }

  function returnToPlace(box: HTMLElement): void {
    box.scrollTop = formerTop
    clearTimeout(resting)
    if (box.scrollTop >= formerTop - 1) resting = setTimeout(scrollsHimself, COMES_LATE)
  }

  function scrollsHimself(): void {
    formerTop = 0
  }

  /**
   * Content that grows moves the end away. Where it leaves too little to scroll, or whoever scrolls has
   * reached the new end already, more is asked for at once.
   */
  function grown(): void {
    const box = scroller.value
    if (!box?.clientHeight || !isThere()) return
    // Where nothing can be used, the page itself takes the focus: the arrows scroll it.
    if (box.querySelector(USABLE)) box.removeAttribute('tabindex')
    else box.tabIndex = 0
    if (formerTop) returnToPlace(box)
    isAtEnd = reachesEnd(box)
    if (isAtEnd) page.fire('reachBottom')
  }
  const watcher = typeof ResizeObserver === 'undefined' ? undefined : new ResizeObserver(grown)

  onMounted(() => {
    page.scroller = scroller.value!
    watcher?.observe(inner.value!)
  })
  onBeforeUnmount(() => watcher?.disconnect())

  return { scrolled, scrollsHimself }
}
