import { expect, test } from 'vitest'
import { orders } from './lives/orders'
import { live } from './lives/world'

/** Each seed is a life of its own: another number finds other faults. */
test.each([2, 3, 16])('whatever people do, orders keep their rules: life %i', async (seed) => {
  expect(await live(orders, seed)).toBeUndefined()
})
