import { existsSync, readFileSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import type { Plugin } from 'vite'

const views = resolve('src/views')

/** Tells each page of a build which pages it leads to, so that their files can be fetched in idle time. */
export function leadsTo(): Plugin {
  return {
    name: 'leads-to',
    apply: 'build',
    enforce: 'post',
    transform(code, id) {
      if (!id.startsWith(views) || !id.endsWith('.vue') || id.includes('/components/')) return
      const routes = [...routesIn(id)].filter((route) => existsSync(`${views}/${route}.vue`))
      return { code: `${code}\nexport const leadsTo = ${JSON.stringify(routes)}`, map: null }
    },
  }
}

/** Routes that a file names, and the components that it draws. */
function routesIn(file: string, seen = new Set<string>()): Set<string> {
  const routes = new Set<string>()
  if (seen.has(file) || !existsSync(file)) return routes
  seen.add(file)
  const text = readFileSync(file, 'utf8')
  for (const [, route] of text.matchAll(/['"`/]([a-zA-Z]+(?:\/[a-zA-Z-]+){1,3})(?=['"`?])/g)) {
    routes.add(route!)
  }
  for (const [, from] of text.matchAll(/from '((?:@|\.)[^']+\.vue)'/g)) {
    const part = from!.startsWith('@/')
      ? resolve('src', from!.slice(2))
      : resolve(dirname(file), from!)
    for (const route of routesIn(part, seen)) routes.add(route)
  }
  return routes
}
