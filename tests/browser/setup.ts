import type { TestProject } from 'vitest/node'
import { buildApp, findBrowser, shareBrowser } from './phone'

declare module 'vitest' {
  interface ProvidedContext {
    browser: string
    app: string
  }
}

/** Once for all journeys: a browser, and the app as its users get it. */
export default async function setup({ provide }: TestProject) {
  const browser = await shareBrowser(findBrowser())
  provide('browser', browser.wsEndpoint())
  // `npm test` has built it meanwhile.
  const { BUILT_APP } = process.env
  const app = BUILT_APP ? { folder: BUILT_APP, remove() {} } : buildApp()
  provide('app', app.folder)
  return async () => {
    await browser.close()
    app.remove()
  }
}
