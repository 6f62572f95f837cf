/*
 * Holds the table of pages against the view files on disk and against the routes written in the
 * source, so that a page renamed or dropped on one side alone is noticed. Folders are read
 * relative to the working directory, which must be the project root.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { pageTable, pageTitle } from '@/app/pageTable'

test('every page has its file and every file its row, each once; four are tabs', () => {
  const files = readdirSync('src/views', { recursive: true, encoding: 'utf8' })
    .map((file) => file.replaceAll('\\', '/'))
    .filter((file) => file.endsWith('.vue') && !file.includes('/components/'))
    .map((file) => file.slice(0, -'.vue'.length))
  const routes = pageTable.map(({ route }) => route)
  // Both lists are sorted and compared whole, so a route entered twice fails just as a missing one
  // does.
  expect(routes.toSorted()).toEqual(files.toSorted())
  expect(pageTable.filter(({ tab }) => tab).map(({ route }) => route)).toEqual([
    'pages/index/index',
    'pages/shop/index',
    'pages/product/index',
    'pages/user/user',
  ])
})

test('a page without a title is named by its path', () => {
  expect(
    [
      'pages/shop/index',
      'product/list/list',
      'product/map/map',
      'pages/webView/web',
      'no/such/page',
    ].map(pageTitle),
  ).toEqual(['集采工厂', ' ', 'map/map', 'pages/webView/web', 'no/such/page'])
})

test('every route that the code names is a page', () => {
  // The home tab's other name, which shared links carry.
  const routes = ['pages/tabBar', 'pages/tabBar/index', ...pageTable.map((page) => page.route)]
  const folders = new Set(routes.map((route) => route.split('/')[0]))
  // Takes a quoted path up to its closing quote or a question mark: '/pages/shop/index?id=1' gives
  // the route pages/shop/index and the folder pages. Below, paths whose first folder belongs to no
  // page are passed over.
  const named = /(['"`])\/?((\w+)(?:\/[\w-]+)+)(?=\?|\1)/g
  const lost = ['src', 'server'].flatMap((root) =>
    readdirSync(root, { recursive: true, encoding: 'utf8' })
      .filter((file) => /(?<!pageTable)\.(vue|ts)$/.test(file))
      .flatMap((file) =>
        [...readFileSync(`${root}/${file}`, 'utf8').matchAll(named)]
          .filter(([, , route, folder]) => folders.has(folder) && !routes.includes(route!))
          .map(([, , route]) => `${root}/${file}: ${route}`),
      ),
  )
  expect(lost).toEqual([])
})
