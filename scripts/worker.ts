/*
 * Assembles the service worker's source once the bundle is complete. Starting from the entry
 * chunks and the home page's chunk, it follows their imports to collect what the app loads first,
 * then lists every script, style and font. Both lists go in front of src/kit/worker.js as
 * constants, together with a version hashed from them and the page. The base address must be known
 * first, since it prefixes every path.
 */
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { Plugin, Rollup } from 'vite'

const HOME = 'src/views/pages/index/index.vue'

/** Builds the service worker, which knows every file of this build and which of them the app starts with. */
export function serviceWorker(): Plugin {
  let base = '/'
  return {
    name: 'service-worker',
    apply: 'build',
    configResolved: (config) => void (base = config.base),
    generateBundle: {
      order: 'post',
      // With order 'post' this runs after the other plugins' ordinary hooks, so what they add to
      // the bundle can be found here.
      handler(_, bundle) {
        const chunks = Object.values(bundle).filter((file) => file.type === 'chunk')
        const first = chunks.filter(
          (chunk) => chunk.isEntry || chunk.facadeModuleId?.endsWith(HOME),
        )
        // The bare base stands for the page itself: base '/' and a chunk 'assets/a.js' give ['/',
        // '/assets/a.js'].
        const shell = [base, ...paths(withImports(first, bundle))]
        const files = paths(Object.keys(bundle).filter((name) => /\.(js|css|woff2)$/.test(name)))
        const known = { SHELL: shell, FILES: files }
        // The other names change with what they hold.
        const page = bundle['index.html']
        const start = page?.type === 'asset' ? String(page.source) : ''
        const VERSION = createHash('sha256')
          .update(JSON.stringify(known) + start)
          .digest('hex')
          .slice(0, 12)
        const constants = Object.entries({ VERSION, ...known }).map(
          ([name, value]) => `const ${name} = ${JSON.stringify(value)}\n`,
        )
        const source = constants.join('') + readFileSync('src/kit/worker.js', 'utf8')
        this.emitFile({ type: 'asset', fileName: 'worker.js', source })
      },
    },
  }

  function paths(names: string[]): string[] {
    return names.map((name) => base + name)
  }
}

/** The chunks with all that they load at once, styles included. */
function withImports(chunks: Rollup.OutputChunk[], bundle: Rollup.OutputBundle): string[] {
  const found = new Set<string>()
  const add = (name: string) => {
    const file = bundle[name]
    // Checking before adding ends the recursion when chunks import each other in a circle. Dynamic
    // imports are not in file.imports, so they stay out.
    if (found.has(name) || file?.type !== 'chunk') return
    found.add(name)
    file.imports.forEach(add)
    for (const style of file.viteMetadata?.importedCss ?? []) found.add(style)
  }
  chunks.forEach((chunk) => add(chunk.fileName))
  return [...found]
}
