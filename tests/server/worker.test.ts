/*
 * Runs the bundle hook of `serviceWorker` by hand on a bundle of one page, and checks that what it
 * emits depends on that page's text.
 */
import { expect, test } from 'vitest'
import { serviceWorker } from '../../scripts/worker'

/** The service worker of a build whose start page says this. */
function workerOf(page: string): string {
  const { generateBundle } = serviceWorker() as any
  const files: { source: string }[] = []
  const bundle = { 'index.html': { type: 'asset', source: page } }
  // The hook gets `emitFile` through `this`, and the list collects its output.
  generateBundle.handler.call({ emitFile: (file: never) => files.push(file) }, {}, bundle)
  return files[0]!.source
}

test('a release that changes the start page alone has a service worker of its own', () => {
  expect(workerOf('a')).toBe(workerOf('a'))
  expect(workerOf('a')).not.toBe(workerOf('b'))
})
