interface Drag {
  target: EventTarget
  x: number
  y: number
  /** The mouse has left the place of a mere click. */
  isMoving: boolean
  /** A control goes along with it. */
  isTaken: boolean
}

const CLICK = 6
let drag: Drag | undefined

/**
 * Lets a mouse do what a finger does: carousels, pickers and previews know touches only, so they
 * hear its drags as such.
 */
export function dragByMouse(): void {
  addEventListener('pointerdown', begin)
  addEventListener('pointermove', move)
  addEventListener('pointerup', end)
  // A browser's own dragging of pictures would end ours.
  addEventListener('dragstart', (event) => drag && event.preventDefault())
}

function begin(event: PointerEvent): void {
  const target = event.target as HTMLElement
  if (event.pointerType !== 'mouse' || event.button !== 0) return
  if (target.closest('input, textarea, [contenteditable=true]')) return
  drag = { target, x: event.clientX, y: event.clientY, isMoving: false, isTaken: false }
  touch('touchstart', event)
}

function move(event: PointerEvent): void {
  if (!drag) return
  // Let go outside the window.
  if (!event.buttons) return end(event)
  drag.isMoving ||= Math.hypot(event.clientX - drag.x, event.clientY - drag.y) > CLICK
  if (drag.isMoving) drag.isTaken = touch('touchmove', event) || drag.isTaken
}

function end(event: PointerEvent): void {
  if (!drag) return
  touch('touchend', event)
  if (drag.isTaken) {
    // What was dragged was not clicked.
    const noClick = (click: Event) => click.stopPropagation()
    addEventListener('click', noClick, { capture: true, once: true })
    setTimeout(() => removeEventListener('click', noClick, { capture: true }))
  }
  drag = undefined
}

/** Answers whether a control has taken it for its own. */
function touch(type: 'touchstart' | 'touchmove' | 'touchend', event: MouseEvent): boolean {
  const { target } = drag!
  const { clientX, clientY, pageX, pageY, screenX, screenY } = event
  const point = { identifier: 0, target, clientX, clientY, pageX, pageY, screenX, screenY }
  const touches = type === 'touchend' ? [] : [point]
  return !target.dispatchEvent(
    Object.assign(new Event(type, { bubbles: true, cancelable: true }), {
      touches,
      targetTouches: touches,
      changedTouches: [point],
    }),
  )
}
