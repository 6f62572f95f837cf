import type { TestProject } from 'vitest/node'
import { buildApp, findBrowser } from './phone'

declare module 'vitest' {
  interface ProvidedContext {
    browser: string
    app: string
  }
}

/** Once for all journeys: a browser, and the app as its users get it. */
export default function setup({ provide }: TestProject) {
  provide('browser', findBrowser())
  const app = buildApp()
  provide('app', app.folder)
  return app.remove
}
