/*
 * Adds a person to a customer's list, then checks the default and who may read what.
 */
import { expect, test } from 'vitest'
import type { Relative } from '@/records/relative'
import { ask } from './client'

const NEW = { name: '林小禾', tel: '13900000007', idCard: '33010620150601001X', label: '其他' }
const LIST = '/api/userDrugPeople/list'

test('a customer keeps his own people, one of them as the default', async () => {
  const { get, post, read } = ask(1001)
  const { id } = await post<Relative>('/api/userDrugPeople/newSave', { ...NEW, isDefault: 1 })
  const all = await get<Relative[]>(LIST)
  // Just one person carries the mark: the new default heads the list and the others show 0.
  expect(all.map((each) => [each.name, each.isDefault].join())).toEqual([
    '林小禾,1',
    '林小满,0',
    '王秀兰,0',
    '林建国,0',
  ])
  expect((await get<Relative>('/api/userDrugPeople/getDefault')).id).toBe(id)
  // Others' people are as good as none.
  expect((await read('/api/userDrugPeople/get', { id: 2804 })).code).toBe(500)
  // Who is not signed in gets a code of its own, 10020, apart from the 500 for somebody else's
  // record.
  expect((await ask().read(LIST)).code).toBe(10020)
})
