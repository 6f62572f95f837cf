import { onScopeDispose, ref } from 'vue'

/** How long a part is held before it can be dragged (ms), and how far a finger may stray meanwhile (px). */
const HOLD = 300
const STRAY = 8

/**
 * Puts the parts of a field in order: one that is held for a moment follows the finger from place to
 * place. `handles` goes to each part, all of them children of one element; `move` answers whether
 * the place is one to go to.
 */
export function useDragOrder(move: (from: number, to: number) => boolean) {
  const dragged = ref(-1)
  /** The tap that ends a drag means nothing else. */
  let hasDragged = false
  let end = () => {}
  onScopeDispose(() => end())

  function press(event: PointerEvent, index: number): void {
    end()
    hasDragged = false
    const field = (event.currentTarget as Element).parentElement!
    const timer = setTimeout(() => {
      dragged.value = index
      hasDragged = true
    }, HOLD)

    function follow({ clientX, clientY }: PointerEvent): void {
      const way = Math.hypot(clientX - event.clientX, clientY - event.clientY)
      if (dragged.value < 0) return way > STRAY ? end() : undefined
      const below = document.elementFromPoint(clientX, clientY)
      const place = [...field.children].findIndex((part) => part.contains(below))
      if (place >= 0 && place !== dragged.value && move(dragged.value, place)) dragged.value = place
    }
    const listening = new AbortController()
    end = () => {
      clearTimeout(timer)
      listening.abort()
      dragged.value = -1
    }
    // Parts change their places in the document: only the window hears the finger all the way.
    addEventListener('pointermove', follow, listening)
    addEventListener('pointerup', end, listening)
    addEventListener('pointercancel', end, listening)
  }

  const handles = (index: number) => ({
    pointerdown: (event: PointerEvent) => press(event, index),
    // The page stays where it is, and the browser offers nothing of its own for a picture.
    touchmove: (event: TouchEvent) => dragged.value >= 0 && event.preventDefault(),
    contextmenu: (event: Event) => event.preventDefault(),
    dragstart: (event: Event) => event.preventDefault(),
    clickCapture(event: Event) {
      if (hasDragged) event.stopPropagation()
      hasDragged = false
    },
  })

  return { dragged, handles }
}
