import { defineConfig } from 'vitest/config'
import app from './vite.config.ts'

/** The journeys: what people do in a real browser, against the built app. */
export default defineConfig({
  resolve: app.resolve,
  test: {
    include: ['tests/browser/**/*.journey.ts'],
    globalSetup: 'tests/browser/setup.ts',
    // Each has a browser of its own, which takes a core and more.
    maxWorkers: '50%',
    // A browser on a busy machine may miss a beat; a fault fails every time.
    retry: 2,
    testTimeout: 60_000,
    hookTimeout: 60_000,
  },
})
