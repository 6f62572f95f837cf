import type { Plugin, Rollup } from 'vite'

/** So many files a page is made of at most, beside those that the app starts with. */
const MOST = 5
/** What the app starts with comes in two files: this module, with all it needs, runs first. */
const FIRST = '/src/first.ts'
/** What the builder adds itself to load files. */
const BUILDER = /^\0(vite\/preload|rolldown)/

/** All later styles are small enough to come at once, with the first page that has any. */
const STYLE = /\.css$|[?&]type=style/

/** Modules that come in one file. */
interface File {
  modules: string[]
  size: number
  /** The pages and late parts that load the file. */
  users: Set<string>
  needs: Set<File>
}

/** Puts modules that are used together into one file: on a poor network each file costs more than its size. */
export function together(): Plugin {
  const names = new Map<string, string>()
  let base = '/'
  return {
    name: 'together',
    apply: 'build',
    config: () => ({
      build: {
        rolldownOptions: {
          output: {
            codeSplitting: {
              includeDependenciesRecursively: false,
              groups: [
                {
                  debugName: 'together',
                  name: (module) => (BUILDER.test(module) ? 'first' : names.get(module)),
                },
              ],
            },
          },
        },
      },
    }),
    configResolved: (config) => void (base = config.base),
    /** It runs as soon as it is here; the script that stands in the page waits for its other half. */
    transformIndexHtml: {
      order: 'post',
      handler(_, { chunk, bundle }) {
        const first = chunk?.imports.find((name) => bundle?.[name]?.name === 'first')
        const attrs = { type: 'module', async: true, crossorigin: true, src: `${base}${first}` }
        return first ? [{ tag: 'script', attrs, injectTo: 'head-prepend' }] : []
      },
    },
    buildEnd() {
      const modules = [...this.getModuleIds()].map((id) => this.getModuleInfo(id)!)
      const graph = new Map(modules.map((module) => [module.id, module]))
      const first = modules.find(({ id }) => id.endsWith(FIRST))
      const start = reached(modules.find(({ isEntry }) => isEntry)!.id, graph)
      for (const id of start) names.set(id, 'app')
      for (const id of first ? reached(first.id, graph) : []) names.set(id, 'first')
      files(graph, start).forEach((file, index) => {
        if (file.users.size > 1) for (const id of file.modules) names.set(id, `shared-${index}`)
      })
      for (const id of graph.keys()) if (STYLE.test(id) && !start.has(id)) names.set(id, 'styles')
    },
  }
}

type Graph = Map<string, Rollup.ModuleInfo>

/** The module with all that it imports at once. */
function reached(id: string, graph: Graph, found = new Set<string>()): Set<string> {
  const module = graph.get(id)
  if (!module || found.has(id)) return found
  found.add(id)
  for (const next of module.importedIds) reached(next, graph, found)
  return found
}

/** One file for what the same pages use; then files are merged until no page needs too many. */
function files(graph: Graph, start: Set<string>): File[] {
  const late = new Set([...graph.values()].flatMap((module) => module.dynamicallyImportedIds))
  const usersOf = new Map<string, string[]>()
  for (const user of late) {
    for (const id of reached(user, graph))
      if (!start.has(id)) usersOf.set(id, [...(usersOf.get(id) ?? []), user])
  }
  const byUsers = new Map<string, File>()
  const fileOf = new Map<string, File>()
  for (const [id, users] of usersOf) {
    const key = users.join()
    const file = byUsers.get(key) ?? {
      modules: [],
      size: 0,
      users: new Set(users),
      needs: new Set(),
    }
    byUsers.set(key, file)
    fileOf.set(id, file)
    file.modules.push(id)
    file.size += graph.get(id)!.code?.length ?? 0
  }
  for (const [id, file] of fileOf) {
    for (const next of graph.get(id)!.importedIds) {
      const needed = fileOf.get(next)
      if (needed && needed !== file) file.needs.add(needed)
    }
  }
  let all = [...byUsers.values()]
  for (;;) {
    const heavy = heavyUsers(all)
    if (!heavy.size) return all
    const parts = cheapestToMerge(all, heavy)
    const file: File = {
      modules: [...parts].flatMap(({ modules }) => modules),
      size: sum([...parts], ({ size }) => size),
      users: usersOfAny(parts),
      needs: new Set([...parts].flatMap(({ needs }) => [...needs]).filter((f) => !parts.has(f))),
    }
    all = [...all.filter((other) => !parts.has(other)), file]
    for (const { needs } of all) for (const part of parts) if (needs.delete(part)) needs.add(file)
    for (const { users } of below(file)) for (const user of file.users) users.add(user)
  }
}

const sum = <T>(list: T[], of: (item: T) => number) =>
  list.reduce((total, item) => total + of(item), 0)

const usersOfAny = (files: Iterable<File>) => new Set([...files].flatMap(({ users }) => [...users]))

/** Pages that need more files than they may. */
function heavyUsers(all: File[]): Set<string> {
  const counts = new Map<string, number>()
  for (const { users } of all)
    for (const user of users) counts.set(user, (counts.get(user) ?? 0) + 1)
  return new Set([...counts].filter(([, count]) => count > MOST).map(([user]) => user))
}

/** All that a file loads along. */
function below(file: File, found = new Set<File>()): Set<File> {
  for (const next of file.needs) {
    if (found.has(next)) continue
    found.add(next)
    below(next, found)
  }
  return found
}

/** The files whose merging makes pages load the fewest needless bytes for each file that it saves heavy ones. */
function cheapestToMerge(all: File[], heavy: Set<string>): Set<File> {
  const pairs: { price: number; one: File; other: File }[] = []
  const shared = all.filter(({ users }) => users.size > 1)
  shared.forEach((one, index) => {
    const its = [...one.users].filter((user) => heavy.has(user))
    if (!its.length) return
    for (const other of shared.slice(index + 1)) {
      const saved = its.filter((user) => other.users.has(user)).length
      if (!saved) continue
      let both = 0
      for (const user of one.users) if (other.users.has(user)) both++
      const needless = one.size * (other.users.size - both) + other.size * (one.users.size - both)
      pairs.push({ price: needless / saved, one, other })
    }
  })
  pairs.sort((first, second) => first.price - second.price)
  let best = { price: Infinity, parts: new Set<File>() }
  for (const { price, one, other } of pairs) {
    if (price >= best.price) break
    const parts = new Set([one, other])
    const along = new Set([...below(one), ...below(other)])
    // What stands between the two joins them, or the files would need each other.
    for (const file of along) {
      const its = below(file)
      if (its.has(one) || its.has(other)) parts.add(file)
    }
    const users = usersOfAny(parts)
    const loaded = new Set([...parts, ...along])
    const needless = sum([...loaded], (file) => file.size * (users.size - file.users.size))
    const saved = sum([...heavy], (user) => {
      if (!users.has(user)) return 0
      const before = [...loaded].filter((file) => file.users.has(user)).length
      return before - (loaded.size - parts.size + 1)
    })
    if (saved > 0 && needless / saved < best.price) best = { price: needless / saved, parts }
  }
  return best.parts
}
