/*
 * Checks what a platform keeps when another one is made from its state(), and what a client is
 * told when saving fails. Where one platform follows another, the state of the first is passed as
 * `saved` to the next, usually through structuredClone so that the two share no objects. Clocks
 * come in as `now`, so a test moves the days on by raising a variable.
 */
import { expect, test, vi } from 'vitest'
import { createPlatform } from '@server/index'
import { table } from '@server/table'
import { orders } from '@server/tables/order/orders'
import { stateOf } from '@server/tables/order/orderState'
import { roster } from '@server/tables/clinic/roster'
import { feedback } from '@server/tables/account/feedback'
import { postRequest } from '@/utils/request'
import { openApp } from '../support/app'
import { ask } from './client'

test('kept records are joined by what the demo has got since; what was removed stays away', () => {
  const of = (...ids: number[]) => table('teas', () => ids.map((id) => ({ id })))
  const first = createPlatform()
  // rows() hands out the kept array itself, so this splice takes id 1 out of the state. The next
  // platform's seed names 1, 2 and 3: 1 stays away, 2 was kept and 3 is new.
  first.rows(of(1, 2)).splice(0, 1)
  const later = createPlatform({ saved: structuredClone(first.state()) })
  expect(later.rows(of(1, 2, 3))).toEqual([{ id: 2 }, { id: 3 }])
})

test('a call whose answer was lost with the server is not done again by the next one', async () => {
  const first = ask(1001)
  const said = { name: '小满', mobile: '13800000001', text: '茶很好喝' }
  const path = '/api/feedback?callId=1'
  await first.send(path, said)
  // The state is taken after the call was done and the same callId is sent again, so the repeat
  // must be answered with code 0 and leave no second row.
  const second = ask(1001, { saved: structuredClone(first.platform.state()) })
  expect((await second.send(path, said)).code).toBe(0)
  expect(second.platform.rows(feedback)).toHaveLength(1)
})

test('what could not be saved has failed; sent again it is done, once', async () => {
  let isFull = true
  const changed = async () => {
    if (isFull) throw new Error('ENOSPC')
  }
  const platform = await openApp({ user: 1001, platform: createPlatform({ changed }) })
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const say = () =>
    postRequest('/api/feedback', { name: '小满', mobile: '13800000001', text: '好' })
  expect(await say()).toMatchObject({ ok: false, why: 'lost' })
  expect(log).toHaveBeenCalled()
  isFull = false
  expect(await say()).toMatchObject({ ok: true })
  // One row, so the attempt that failed has left none beside it.
  expect(platform.rows(feedback)).toHaveLength(1)
})

test('who sits where on a day, and who has come already, stays as it was when that day draws near', async () => {
  let time = new Date(2026, 5, 15, 10).getTime()
  const { platform, get } = ask(undefined, { now: () => time })
  const ofThursday = () => platform.rows(roster).filter(({ date }) => date === '2026-06-18')
  const before = ofThursday()
  expect(before.length).toBeGreaterThan(9)
  // The clock goes from the 15th to the 17th of June, one day before that Thursday. The call below
  // lets the server work at the new time before the rows are read again.
  time += 2 * 86_400_000
  await get('/api/aboutAs')
  expect(ofThursday()).toEqual(before)
})

test('orders that were saved with their state still stand there', () => {
  const first = createPlatform()
  const known = first.rows(orders).map((order) => [order.id, stateOf(order, first)])
  // Gives the rows another shape, with a `state` in place of `ending` and `prescription`. `known`
  // has to be read first, because the loop deletes `isPrepared` from the first platform's own
  // parts.
  const rows = first.rows(orders).map(({ ending, prescription, ...order }, place) => {
    for (const part of order.deliverList ?? []) delete part.isPrepared
    return { ...order, state: known[place]![1] }
  })
  const later = createPlatform({ saved: { ...first.state(), rows: { [orders.name]: rows } } })
  expect(later.rows(orders).map((order) => [order.id, stateOf(order, later)])).toEqual(known)
})

test('what speaks of today does so each day: while the server runs, and after any number of starts', async () => {
  let time = Date.now()
  const now = () => time
  const news = table('news', (platform) => [{ day: platform.today() }], { daily: true })
  const { platform, get } = ask(undefined, { now })
  platform.rows(news)
  time += 86_400_000
  await get('/api/aboutAs')
  expect(platform.rows(news)).toEqual([{ day: platform.today() }])

  // Nobody reads the news before this one ends.
  const second = createPlatform({ saved: structuredClone(platform.state()), now })
  time += 86_400_000
  const third = createPlatform({ saved: structuredClone(second.state()), now })
  expect(third.rows(news)).toEqual([{ day: third.today() }])
})
