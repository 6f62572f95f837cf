import type { Plugin, Rollup } from 'vite'

/** So many files that others use too a page loads at most, beside those that the app starts with. */
const MOST = 4
/** What a file costs, in characters of code, and what each above the most does. */
const FILE = 5_000
const TOO_MANY = 2_000_000
/** The tabs and what people open by links: products, orders, stores, articles. */
const OFTEN = [
  'pages/\\w+/(index|user)',
  'product/detail/detail',
  'mine/order/order',
  'mine/orderDet/orderDet',
  'merchant/merchantDetail/index',
  'topic/content/content',
]
const isOften = (id: string) => new RegExp(`/src/views/(${OFTEN.join('|')})\\.vue$`).test(id)
/** Such a page counts as so many others. */
const OFTEN_COUNTS = 15
const FILES = Array.from({ length: 31 }, (_, file) => file)
/** What the app starts with comes in two files: this module, with all it needs, runs first. */
const FIRST = '/src/first.ts'
/** What the builder adds itself to load files. */
const BUILDER = /^\0(vite\/preload|rolldown)/

/** All later styles are small enough to come at once, with the first page that has any. */
const STYLE = /\.css$|[?&]type=style/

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
      const late = [...new Set(modules.flatMap((module) => module.dynamicallyImportedIds))].sort()
      const parts = sharedParts(graph, start, late)
      const counts = late.map((id) => (isOften(id) ? OFTEN_COUNTS : 1))
      for (const [place, file] of filesOf(parts, counts).entries())
        for (const id of parts[place]!.modules) names.set(id, `shared-${file}`)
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

/** Modules that the same pages use; they stay together. */
interface Part {
  modules: string[]
  size: number
  /** The pages and late parts of pages that need it, by their places in one list. */
  users: number[]
  /** Further parts that it loads, by their places. */
  needs: number[]
}

/** What more than one page uses, beside what the app starts with. */
function sharedParts(graph: Graph, start: Set<string>, late: string[]): Part[] {
  const usersOf = new Map<string, number[]>()
  for (const [user, id] of late.entries()) {
    for (const used of reached(id, graph))
      if (!start.has(used)) usersOf.set(used, [...(usersOf.get(used) ?? []), user])
  }
  const byUsers = new Map<string, string[]>()
  for (const [id, users] of usersOf) {
    if (users.length < 2 || STYLE.test(id)) continue
    byUsers.set(users.join(), [...(byUsers.get(users.join()) ?? []), id])
  }
  const usersOfPart = (ids: string[]) => usersOf.get(ids[0]!)!
  const sizeOf = (ids: string[]) => sum(ids, (id) => graph.get(id)!.code?.length ?? 0)
  // Dividing them ends best where it begins with what most pages need.
  const parts = [...byUsers.values()].sort(
    (one, other) =>
      usersOfPart(other).length - usersOfPart(one).length || sizeOf(other) - sizeOf(one),
  )
  const placeOf = new Map(parts.flatMap((ids, place) => ids.map((id) => [id, place] as const)))
  return parts.map((modules, place) => {
    const imported = modules.flatMap((id) => graph.get(id)!.importedIds)
    const needs = new Set(imported.flatMap((id) => placeOf.get(id) ?? []))
    needs.delete(place)
    return {
      modules,
      size: sizeOf(modules),
      users: usersOfPart(modules),
      needs: [...needs],
    }
  })
}

const sum = <T>(list: T[], of: (item: T) => number) =>
  list.reduce((total, item) => total + of(item), 0)

/** The file of each part: from one file for all, parts are moved as long as pages get lighter by it. */
function filesOf(parts: Part[], counts: number[]): number[] {
  const fileOf = parts.map(() => 0)
  let least = weight(parts, fileOf, counts)

  /** Moves parts that lie in one file to the best of the others; false when they lie best where they are. */
  function move(places: number[], files: Iterable<number>): boolean {
    const before = fileOf[places[0]!]!
    const put = (file: number) => places.forEach((place) => (fileOf[place] = file))
    let best = before
    for (const file of files) {
      if (file === before) continue
      put(file)
      const now = weight(parts, fileOf, counts)
      if (now < least) [least, best] = [now, file]
    }
    put(best)
    return best !== before
  }
  const withNew = (files: Iterable<number>) => {
    const next = FILES.find((file) => !fileOf.includes(file))
    return new Set(next === undefined ? files : [...files, next])
  }

  const pages = counts.map((count) => ({ count, needed: [] as number[] }))
  for (const [place, { users }] of parts.entries())
    for (const user of users) pages[user]!.needed.push(place)
  // There are few files: what counts most has its choice.
  pages.sort((one, other) => other.count - one.count)
  for (let isMoving = true; isMoving;) {
    isMoving = false
    for (const place of parts.keys()) if (move([place], withNew(fileOf))) isMoving = true
    // What a page needs of a large file may only be worth a move as a whole.
    for (const { needed } of pages) {
      const itsFiles = () => needed.map((place) => fileOf[place]!)
      for (const file of new Set(itsFiles())) {
        const some = needed.filter((place) => fileOf[place] === file)
        if (some.length && move(some, withNew(itsFiles()))) isMoving = true
      }
    }
  }
  return fileOf
}

/** What all pages load together, with a charge for each file; endless when two files need each other. */
function weight(parts: Part[], fileOf: number[], counts: number[]): number {
  const sizes = FILES.map(() => 0)
  // Sets of files are the bits of a number: this runs some ten thousand times.
  const along = FILES.map(() => 0)
  parts.forEach(({ size, needs }, place) => {
    const file = fileOf[place]!
    sizes[file]! += size
    for (const next of needs) if (fileOf[next] !== file) along[file]! |= 1 << fileOf[next]!
  })
  for (const through of FILES)
    for (const file of FILES) if ((along[file]! >> through) & 1) along[file]! |= along[through]!
  if (FILES.some((file) => (along[file]! >> file) & 1)) return Infinity

  const loaded: number[] = []
  parts.forEach(({ users }, place) => {
    const file = fileOf[place]!
    for (const user of users) loaded[user]! |= along[file]! | (1 << file)
  })
  let total = 0
  loaded.forEach((files, user) => {
    let [count, size] = [0, 0]
    for (let rest = files; rest; rest &= rest - 1) {
      size += sizes[31 - Math.clz32(rest & -rest)]! + FILE
      count++
    }
    total += size * counts[user]! + Math.max(0, count - MOST) * TOO_MANY
  })
  return total
}
