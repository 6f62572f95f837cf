import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { table } from '@server/table'
import { ask } from './client'

test('kept records are joined by what the demo has got since; what was removed stays away', () => {
  const of = (...ids: number[]) => table('teas', () => ids.map((id) => ({ id })))
  const first = createPlatform()
  first.rows(of(1, 2)).splice(0, 1)
  const later = createPlatform({ saved: structuredClone(first.state()) })
  expect(later.rows(of(1, 2, 3))).toEqual([{ id: 2 }, { id: 3 }])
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
