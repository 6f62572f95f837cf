/*
 * Checks the two uses of the address list: a tap makes an address the default one, or, when the
 * list was opened with isChoose=1, hands it to the page beneath and closes the list.
 */
import { expect, test } from 'vitest'
import { addresses } from '@server/areas/addresses'
import { topPage } from '@/kit/pages'
import { openApp, route, sees, tap } from './support/app'

const defaults = (platform: Awaited<ReturnType<typeof openApp>>) =>
  platform.rows(addresses).map(({ id, isDefault }) => [id, isDefault])

test('a tapped address becomes the only default one', async () => {
  const platform = await openApp({ route: '/mine/address/address', user: 1001 })
  await sees('林建国')
  await tap('林建国')
  // All rows are compared, so the flag has to leave 501 as well as arrive at 502.
  expect(defaults(platform)).toEqual([
    [501, 0],
    [502, 1],
  ])
})

test('a chosen address goes to the page that asked, which is shown again', async () => {
  await openApp({ route: '/pages/index/index', user: 1001 })
  const { navigateTo } = await import('@/kit/pages')
  navigateTo('/mine/address/address?isChoose=1')
  await tap('林建国')
  expect(route()).toBe('pages/index/index')
  // The choice arrives in the `data` of the page that is now on top again.
  expect(topPage()?.data.address).toMatchObject({ id: 502, house: '平江路 18 号' })
})
