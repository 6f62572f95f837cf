import { fileURLToPath } from 'node:url'
import type { Plugin } from 'vite'

const LOADER = fileURLToPath(new URL('../src/kit/lateFiles.ts', import.meta.url))

/** Every `import()` names the files that it needs, and goes through `src/kit/lateFiles.ts`. */
export function preload(): Plugin {
  return {
    name: 'preload',
    apply: 'build',
    config: () => ({
      build: {
        modulePreload: {
          // The start's other half stands in the page as a script.
          resolveDependencies: (file, needs, { hostType }) =>
            hostType === 'html' ? [] : [...new Set([file, ...needs])],
        },
      },
    }),
    transform: {
      filter: { id: /vite\/preload-helper/ },
      handler: () => `export { importLate as __vitePreload } from ${JSON.stringify(LOADER)}`,
    },
  }
}
