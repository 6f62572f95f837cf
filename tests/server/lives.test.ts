/*
 * Lives through each kind of simulated life with a few fixed seeds, and expects `live` to resolve
 * to undefined for each of them.
 */
import { expect, test } from 'vitest'
import { bills } from './lives/bills'
import { bookings } from './lives/bookings'
import { books } from './lives/books'
import { orders } from './lives/orders'
import { refunds } from './lives/refunds'
import { live } from './lives/world'

/** Each seed is a life of its own: another number finds other faults. */
test.each([
  ['orders', orders, [2, 3, 16]],
  ['refunds of single goods', refunds(true), [3, 15, 29]],
  ['refunds of whole orders', refunds(false), [1, 2]],
  ['visits and appointments', bookings, [1, 8, 20]],
  ['levels and events', bills, [3, 15, 18]],
  ['the books of a store', books, [1, 2]],
] as const)('whatever people do, %s keep their rules', async (_, kind, seeds) => {
  // The seeds of a kind run one after another, and the first that fails ends the test.
  for (const seed of seeds) expect(await live(kind, seed)).toBeUndefined()
})
