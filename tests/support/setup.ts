import { Blob, File } from 'node:buffer'
import { configure } from '@testing-library/dom'
import { afterAll, afterEach, vi } from 'vitest'
import { putBack, seen } from './app'
// It comes late, when a short test may be over.
import '../../src/components/base/signs'
// They take a `Date`: first loaded under a test's own clock, they would take no real one after it.
import '../../src/components/base/day-picker.vue'
import '../../src/components/base/filter-sheet.vue'
import '../../src/components/base/form/day-row.vue'
import '../../src/components/base/form/time-row.vue'
import '../../src/components/base/period-choice.vue'

// Files and forms are Node's own, which its requests and local addresses understand.
const { constructor: FormData } = await new Response(new URLSearchParams()).formData()
Object.assign(globalThis, { Blob, File, FormData })

configure({
  asyncUtilTimeout: 10_000,
  // What the page reads says more than its markup.
  getElementError: (message) => new Error(`${message}\n${seen()}`),
})

// What jsdom lacks of a browser.
Element.prototype.scrollTo ??= () => {}
Element.prototype.animate ??= () => ({ finished: Promise.resolve(), cancel() {} }) as never
window.matchMedia ??= (() => ({
  matches: false,
  addEventListener() {},
  removeEventListener() {},
})) as never

afterEach(putBack)
// What is still on its way when a file ends would be lost to all that follow it in its worker.
afterAll(() => vi.dynamicImportSettled())
