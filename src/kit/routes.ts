/*
 * Resolves an address to a row of the registered table and a query of strings. Lookups use the
 * table registered last, so registration has to come first. An unknown route gives a warning and
 * undefined, without throwing.
 */
import { readQuery } from './pageAddress'
import type { PageRow } from './pageRow'
import type { Query } from './openPage'

/** The app's pages by their routes. */
let rows = new Map<string, PageRow>()
let home = ''

export function registerPages(table: PageRow[], homeRoute: string): void {
  rows = new Map(table.map((row) => [row.route, row]))
  home = homeRoute
}

export const pageRow = (route: string): PageRow | undefined => rows.get(route)
export const homeAddress = (): string => `/${home}`

/** What an address leads to. */
export interface Target {
  row: PageRow
  query: Query
}

/** The page that an address names. Without a leading slash it is looked for beside the page `from`. */
export function findPage(
  address: string,
  query: Record<string, unknown> = {},
  from = '',
): Target | undefined {
  const cut = address.indexOf('?')
  const path = cut < 0 ? address : address.slice(0, cut)
  const route = path.startsWith('/') ? path.slice(1) : beside(from, path)
  const row = rows.get(route === 'pages/tabBar/index' ? home : route)
  if (!row) {
    console.warn(`no such page: ${route}`)
    return undefined
  }
  // Left in, these would become the texts "undefined" and "null"; 0, false and '' stay.
  const given = Object.entries(query).filter(([, value]) => value !== undefined && value !== null)
  const values = Object.fromEntries(given.map(([key, value]) => [key, String(value)]))
  // Separate values win over the address: "/a?id=1" with `{ id: 2 }` gives id "2".
  return { row, query: { ...readQuery(cut < 0 ? '' : address.slice(cut + 1)), ...values } }
}

function beside(from: string, path: string): string {
  // A full route that lacks only its slash wins over a relative reading.
  if (rows.has(path)) return path
  // From "product/detail/detail", "../list/list" gives "product/list/list".
  const steps = from.split('/').slice(0, -1)
  for (const step of path.split('/')) {
    if (step === '..') steps.pop()
    else if (step !== '.') steps.push(step)
  }
  return steps.join('/')
}
