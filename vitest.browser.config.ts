import { defineConfig } from 'vitest/config'
import app from './vite.config.ts'

/** The journeys: what people do in a real browser, against the built app. */
export default defineConfig({
  resolve: app.resolve,
  test: {
    include: ['tests/browser/**/*.journey.ts'],
    globalSetup: 'tests/browser/setup.ts',
    setupFiles: ['tests/browser/eachFile.ts'],
    // The files of a worker share the server's code; each has a platform of its own.
    isolate: false,
    sequence: { shuffle: { files: true } },
    // A page takes a core and more while it loads.
    maxWorkers: '50%',
    // A step that waits in vain says so after half a minute.
    testTimeout: 300_000,
    hookTimeout: 60_000,
    retry: process.env.CI ? 1 : 0,
    expect: { poll: { timeout: 30_000 } },
  },
})
