import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { table } from '@server/table'

test('kept records are joined by what the demo has got since; what was removed stays away', () => {
  const of = (...ids: number[]) => table('teas', () => ids.map((id) => ({ id })))
  const first = createPlatform()
  first.rows(of(1, 2)).splice(0, 1)
  const later = createPlatform({ saved: structuredClone(first.state()) })
  expect(later.rows(of(1, 2, 3))).toEqual([{ id: 2 }, { id: 3 }])
})
