/*
 * Opens pages whose first request may have been sent ahead, and counts the calls the platform got:
 * one means that the page used the early answer.
 */
import { expect, test } from 'vitest'
import { openApp } from './support/app'

test.each([
  ['/pages/shop/index', '/api/template/getTemplate'],
  ['/product/detail/detail?id=2001', '/api/product/detail'],
  ['/merchant/merchantDetail/index?id=12', '/api/merchant/detail'],
  ['/topic/content/content?id=321', '/api/content/detail'],
])('%s takes the answer that was asked for ahead, and asks no second time', async (route, path) => {
  const platform = await openApp({ route, user: 1002 })
  expect(platform.calls.filter((call) => call.path === path)).toHaveLength(1)
})
