import type { Plugin } from 'vitest/config'

/** Code that names its files by a pattern changes when a file is added: the tests' cache passes it over. */
export const testCache = (): Plugin => ({
  name: 'test-cache',
  configureVitest({ experimental_defineCacheKeyGenerator: keyOf }) {
    keyOf(({ sourceCode }) => (sourceCode.includes('import.meta.glob') ? false : undefined))
  },
})
