import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { pageTable, pageTitle } from '@/app/pageTable'

test('the app has its 445 pages, each once, with their window settings', () => {
  expect(new Set(pageTable.map((page) => page.route)).size).toBe(445)
  const count = (test: (page: (typeof pageTable)[number]) => unknown) =>
    pageTable.filter(test).length
  expect({
    ownBar: count((page) => page.ownBar),
    white: count((page) => page.textStyle === 'white'),
    coloured: count((page) => page.barColor),
    centred: count((page) => page.titleAlign === 'center'),
    left: count((page) => page.titleAlign === 'left'),
    untitled: count((page) => !page.title.trim()),
  }).toEqual({ ownBar: 42, white: 21, coloured: 19, centred: 37, left: 4, untitled: 29 })
  expect(pageTable.filter((page) => page.tab).map((page) => page.route)).toEqual([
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
