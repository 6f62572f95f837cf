/*
 * Checks which requests the product list sends and which answers it accepts. Each test opens the
 * list on its own platform; `asked` reads the last recorded call to the list, and `seen` tells
 * what the screen made of the answers. Sorting takes effect at once, whereas the material chosen
 * in the sheet waits for its confirmation.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { topPage } from '@/kit/pages'
import { fault, loadAnew, openApp, seen, sees, settled, tap, type } from '../support/app'

const LIST = '/api/v3/morvane/product/list'
const open = (platform = createPlatform()) =>
  openApp({ route: '/pages/product/index', user: 1001, platform })

/** What the list asked for last. */
const asked = ({ calls }: Awaited<ReturnType<typeof open>>) =>
  calls.findLast(({ path }) => path === LIST)!.data

test('the price tab turns the order round; the sheet filters once it is confirmed', async () => {
  const platform = await open()
  await sees('件已售')
  for (const sort of ['ltPrice', 'gtPrice', 'ltPrice']) {
    await tap('价格')
    expect(asked(platform)).toMatchObject({ page: '1', orgType: '5_7', sort })
  }

  await tap('筛选')
  // The bounds are typed the wrong way round, 10 as the lowest and 5 as the highest, and are
  // expected swapped: gePrice 5 and lePrice 10.
  await type('最低价', '10')
  await type('最高价', '5')
  await tap('牛皮纸')
  await tap('销量')
  expect(asked(platform)).toMatchObject({ sort: 'stock', gePrice: '5', lePrice: '10' })
  expect(asked(platform)).not.toHaveProperty('p_caizhi')

  await tap('确定')
  const narrowed = { sort: 'stock', p_caizhi: '牛皮纸', gePrice: '5', lePrice: '10' }
  expect(asked(platform)).toMatchObject(narrowed)
  await loadAnew()
  expect(asked(platform)).toMatchObject(narrowed)

  await tap('筛选')
  await tap('重置')
  expect(asked(platform)).toEqual({ page: '1', limit: '10', orgType: '5_7', sort: 'stock' })
})

test('an answer to the former order neither replaces nor extends the list', async () => {
  const platform = await open()
  await sees('件已售')
  // The answer sorted by sales is held back 50 ms and so arrives after the one sorted by price.
  // Waiting 70 ms outlasts it; a shorter wait would pass without the late answer ever having come.
  fault(platform, { path: LIST, kind: 'slow', ms: 50, times: 1 })
  await tap('销量')
  await tap('价格')
  const cheapestFirst = seen()
  await new Promise((resolve) => setTimeout(resolve, 70))
  await settled()
  expect(seen()).toBe(cheapestFirst)
})

test('a page that failed can be asked for again', async () => {
  const platform = await open()
  await sees('件已售')
  const before = seen().match(/件已售/g)!.length
  fault(platform, { path: LIST, kind: 'fail', times: 1 })
  topPage()!.fire('reachBottom')
  await sees('加载失败')
  topPage()!.fire('reachBottom')
  await tap('重试')
  // The retry repeats page 2: neither the failure nor the second reach of the bottom may move the
  // count on to page 3.
  expect(asked(platform)).toMatchObject({ page: '2' })
  expect(seen().match(/件已售/g)!.length).toBeGreaterThan(before)
})
