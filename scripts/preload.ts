import type { Plugin } from 'vite'

const LINK = 'link.rel = isCss ? "stylesheet" : scriptRel;'

/**
 * What a late file needs is asked for beside it: by imports, since WebKit never asks again for what a
 * preload has lost, not even when the app is loaded anew.
 */
export function preload(): Plugin {
  return {
    name: 'preload',
    apply: 'build',
    config: () => ({
      build: {
        // The start's other half stands in the page as a script.
        modulePreload: {
          resolveDependencies: (_, files, { hostType }) => (hostType === 'html' ? [] : files),
        },
      },
    }),
    transform: {
      filter: { id: /vite\/preload-helper/ },
      handler(code) {
        if (!code.includes(LINK)) this.error('The builder preloads in another way by now.')
        return code.replace(
          LINK,
          `if (!isCss) return void import(dep.href).catch(() => {}); ${LINK}`,
        )
      },
    },
  }
}
