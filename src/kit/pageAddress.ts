import type { Page, Query } from './openPage'
import { decoded } from './webAddress'

/**
 * How a page and its query are written: in the app's own routes every value stands as it is, in the
 * browser's address bar each is encoded.
 */

/** Splits the text of a query; nothing is decoded, since nothing was encoded. */
export function readQuery(text: string): Query {
  const query: Query = {}
  for (const pair of text.split('&')) {
    if (!pair) continue
    const cut = pair.indexOf('=')
    query[cut < 0 ? pair : pair.slice(0, cut)] = cut < 0 ? '' : pair.slice(cut + 1)
  }
  return query
}

/** "#/product/detail/detail?id=1" */
export function addressOf({ route, query }: Pick<Page, 'route' | 'query'>): string {
  const pairs = Object.entries(query).map(
    ([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(value)}`,
  )
  return `#/${route}${pairs.length ? `?${pairs.join('&')}` : ''}`
}

export function readAddress(hash: string): { route: string; query: Query } {
  const [route = '', text = ''] = hash.replace(/^#?\/?/, '').split(/\?(.*)/s)
  const pairs = Object.entries(readQuery(text)).map((pair) => pair.map(decoded))
  return { route: decoded(route), query: Object.fromEntries(pairs) }
}
