/*
 * Draws the pictures that the tables name and checks the answer to a request for one. The names
 * are collected from the records themselves, so a new record in these tables is covered without a
 * change here.
 */
import { expect, test } from 'vitest'
import { people } from '@server/people'
import { picture } from '@server/pictures'
import { named } from '@server/pictures/named'
import { banners } from '@server/tables/banners'
import { configuration } from '@server/tables/config'
import { articles } from '@server/tables/course/articles'
import { categories } from '@server/tables/product/categories'
import { products } from '@server/tables/product/products'
import { stores } from '@server/tables/store/stores'
import { ask } from './client'

/** A name that the icon set lacks throws; a number or text that is missing shows up in the drawing. */
const isBroken = (drawing: string) => /undefined|NaN|null/.test(drawing)

test('every picture that a record names is drawn', async () => {
  const { platform } = ask()
  const tables = [people, articles, banners, categories, configuration, products, stores]
  const records = JSON.stringify(tables.map((table) => platform.rows<unknown>(table)))
  // Searches the JSON text; stopping at a quote or backslash keeps a match inside its own string,
  // even in HTML with escaped quotes. The Set drops repeats.
  const paths = new Set(records.match(/(?<=\/static\/)[^"\\]+(?=\.png)/g))
  // Keeps the test from passing on an empty list should the pattern stop matching.
  expect(paths.size).toBeGreaterThan(200)
  // A name that nobody has drawn must give a whole picture too, not throw.
  const asked = [...paths, ...Object.keys(named), 'some/unknown_name']
  expect(asked.filter((path) => isBroken(picture(path)))).toEqual([])
})

test('a picture comes in any size that is asked for, and other pages may draw it', async () => {
  const { platform } = ask()
  const address = 'http://127.0.0.1/static/product/tin_herb_jade_龙井.png?x-oss-process=style/w375'
  const response = await platform.fetch(
    new Request(address, { headers: { origin: 'http://a.test' } }),
  )
  expect(response.headers.get('access-control-allow-origin')).toBe('*')
  expect(response.headers.get('content-type')).toBe('image/svg+xml')
  // The label shows just the first character of 龙井.
  expect(await response.text()).toContain('>龙</text>')
})
