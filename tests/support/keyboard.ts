/*
 * Turns labels into touches on the `.van-key` elements, one after another, looking the keys up
 * afresh and letting the page settle after each.
 */
import { settled } from './app'

/** Presses keys of the open number keyboard. */
export async function keys(...names: string[]) {
  for (const name of names) {
    const all = [...document.querySelectorAll<HTMLElement>('.van-key')]
    const key = all.find(({ textContent }) => textContent === name)!
    for (const type of ['touchstart', 'touchend']) {
      const touches = [{ clientX: 0, clientY: 0 }]
      key.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { touches }))
    }
    await settled()
  }
}
