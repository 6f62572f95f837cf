import { fileURLToPath } from 'node:url'
import tailwindcss from '@tailwindcss/vite'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vitest/config'
import { leadsTo } from './scripts/leads.ts'
import { preload } from './scripts/preload.ts'
import { testCache } from './scripts/testCache.ts'
import { together } from './scripts/together.ts'
import { vantStyles } from './scripts/vantStyles.ts'
import { serviceWorker } from './scripts/worker.ts'
import { platformServer } from './server/vite-plugin.ts'

const folder = (path: string) => fileURLToPath(new URL(path, import.meta.url))

export default defineConfig({
  plugins: [
    vantStyles(),
    vue(),
    tailwindcss(),
    platformServer(),
    leadsTo(),
    together(),
    preload(),
    serviceWorker(),
    testCache(),
  ],
  resolve: { alias: { '@': folder('./src'), '@server': folder('./server') } },
  build: { target: ['chrome111', 'safari16.4', 'firefox128'], reportCompressedSize: false },
  server: { host: true, port: 5173 },
  test: {
    environment: 'jsdom',
    include: ['tests/**/*.test.ts'],
    exclude: ['tests/browser/**'],
    silent: 'passed-only',
    setupFiles: ['tests/support/setup.ts'],
    // Tests read words, not signs, and the signs' library takes its time.
    alias: [{ find: /^\..*\/signs$/, replacement: folder('./tests/support/noSigns.ts') }],
    // The files of a worker share one app; `tests/support/setup.ts` puts back what a test has changed.
    isolate: false,
    sequence: { shuffle: true },
    // What waits in vain says so after ten seconds; the rest takes its time on a busy machine.
    testTimeout: 120_000,
    // What many have landed isn't held up by one rare race; at one's own desk nothing is tried twice.
    retry: process.env.CI ? 1 : 0,
    // What was made of a file for the last run serves the next one.
    experimental: { fsModuleCache: true },
  },
})
