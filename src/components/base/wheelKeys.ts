import type { Directive } from 'vue'

const OPTION = '.van-picker-column__item'
const STOPS = `button, [role=tab], ${OPTION}--selected`
const go = (part?: Element | null) => (part as HTMLElement)?.focus({ preventScroll: true })

/** The options of a wheel are buttons, so what holds them is a group and no list. */
function groupOptions(panel: HTMLElement): void {
  for (const wheel of panel.querySelectorAll('.van-picker-column__wrapper'))
    wheel.setAttribute('role', 'group')
}
export const vWheels: Directive<HTMLElement> = { mounted: groupOptions, updated: groupOptions }

/**
 * Among wheels the keyboard goes to the buttons and to what each wheel stands on: the arrows turn it, "Enter"
 * confirms. For whatever holds the wheels and their buttons.
 */
export function turnWheels(event: KeyboardEvent) {
  const panel = event.currentTarget as HTMLElement
  const place = event.target as HTMLElement
  const isOption = place.matches(OPTION)
  if (event.key === 'Tab') {
    const stops = [...panel.querySelectorAll<HTMLElement>(STOPS)].filter(
      (stop) => stop.offsetParent,
    )
    const index = stops.indexOf(place)
    go(stops.at(event.shiftKey ? Math.max(index, 0) - 1 : (index + 1) % stops.length))
  } else if (isOption && /^Arrow(Up|Down)$/.test(event.key)) {
    const next = event.key === 'ArrowUp' ? place.previousElementSibling : place.nextElementSibling
    ;(next as HTMLElement | null)?.click()
    go(next)
  } else if (event.key === 'Enter' && !place.matches('button')) {
    if (isOption) panel.querySelector<HTMLElement>('.van-picker__confirm')?.click()
    else place.click()
  } else return
  event.preventDefault()
}
