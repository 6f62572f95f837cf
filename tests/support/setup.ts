import { afterEach, vi } from 'vitest'
import { closeApp } from './app'

// What jsdom lacks of a browser.
Element.prototype.scrollTo ??= () => {}
Element.prototype.animate ??= () => ({ finished: Promise.resolve(), cancel() {} }) as never
window.matchMedia ??= (() => ({
  matches: false,
  addEventListener() {},
  removeEventListener() {},
})) as never

afterEach(async () => {
  await closeApp()
  localStorage.clear()
  vi.useRealTimers()
})
