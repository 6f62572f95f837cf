/*
 * Plays a small server against a list that loads three rows a page, and checks which rows the list
 * ends up with. Each test answers requests from its own fetch, connects it before the list is
 * drawn, and creates the list in the setup of a component that shows nothing. Between calls the
 * tests change the server's rows, the search text or the signed-in user, then judge by the rows
 * held and the requests made.
 */
import { expect, test, vi } from 'vitest'
import { defineComponent, h, watch } from 'vue'
import { createPlatform } from '@server/index'
import { usePagedList, type PagedList } from '@/composables/pagedList'
import { keepUser, setStorage } from '@/utils/request'
import { connect } from './support/app'
import { draw } from './support/draw'

test('rows that come and go, and text that is only typed, leave later pages whole', async () => {
  const server = Array.from({ length: 11 }, (_, index) => index)
  const asked: (string | null)[] = []
  const fetch = async ({ url }: Request) => {
    const { searchParams } = new URL(url)
    asked.push(searchParams.get('search'))
    const end = Number(searchParams.get('page')) * 3
    return Response.json({ code: 0, data: server.slice(end - 3, end) })
  }
  connect(Object.assign(createPlatform(), { fetch }))
  setStorage('AUTH_TOKEN', 'token')
  let search = '茶'
  let list!: PagedList<number>
  const List = defineComponent(() => {
    list = usePagedList<number>('/api/rows', () => ({ search }), { limit: 3 })
    return () => ''
  })
  await draw(() => h(List))
  await list.reload()
  search = '茶壶'
  await list.more()
  // Rows 1 and 4 are left of six. The server now holds 1, 4, 6, 7, 8, 9, 10, and its third page
  // would be 10 alone, so going on by counting pages would lose 6 to 9.
  for (const row of [0, 2, 3, 5]) {
    server.splice(server.indexOf(row), 1)
    list.takeOut(row)
  }
  await list.more()
  expect(list.rows).toEqual([1, 4, 6])
  server.unshift(20, 21)
  // 21 goes in before 20, and the list must end as the server has them, with 20 on top.
  list.putIn(21)
  list.putIn(20)
  // Taken out while the next page is under way.
  const more = list.more()
  server.splice(server.indexOf(4), 1)
  list.takeOut(4)
  await more
  await vi.waitUntil(() => !list.isLoading)
  while (list.hasMore) await list.more()
  expect(list.rows).toEqual([20, 21, 1, 6, 7, 8, 9, 10])
  // The text changed to 茶壶 after the first reading, yet later pages still ask for 茶; the new text
  // counts from restart on.
  expect(new Set(asked)).toEqual(new Set(['茶']))
  await list.restart()
  expect(asked.at(-1)).toBe('茶壶')
})

test('who signs in far down a list finds it as long as it was, and his', async () => {
  const fetch = async ({ url, headers }: Request) => {
    const end = Number(new URL(url).searchParams.get('page')) * 3
    const reader = headers.get('authorityToken')
    // Page 2 ends at 6, so it holds 4, 5 and 6, each marked with the token that asked for it.
    return Response.json({ code: 0, data: [2, 1, 0].map((left) => `${reader} ${end - left}`) })
  }
  connect(Object.assign(createPlatform(), { fetch }))
  setStorage('AUTH_TOKEN', 'visitor')
  let list!: PagedList<string>
  const List = defineComponent(() => {
    list = usePagedList<string>('/api/rows', undefined, { limit: 3 })
    return () => ''
  })
  await draw(() => h(List))
  await list.reload()
  await list.more()
  const lengths = new Set<number>()
  // A synchronous watcher sees each length on the way, so a list emptied or cut to one page for a
  // moment would leave a 0 or a 3 in the set.
  watch(
    () => list.rows.length,
    (length) => lengths.add(length),
    { immediate: true, flush: 'sync' },
  )
  keepUser({ id: 1003, token: 'hers' })
  await vi.waitUntil(() => list.rows[0] === 'hers 1')
  expect(list.rows.at(-1)).toBe('hers 6')
  expect([...lengths]).toEqual([6])
})

test('a list that is read again keeps its length; another question begins with one page', async () => {
  let named = 'old'
  let isCutOff = false
  const fetch = async ({ url }: Request) => {
    const { searchParams } = new URL(url)
    const end = Number(searchParams.get('page')) * 3
    // The first page still comes through; those after it fail.
    if (isCutOff && end > 3) return Response.error()
    const rows = [2, 1, 0].map((left) => ({ id: end - left, named })).filter(({ id }) => id < 12)
    return Response.json({ code: 0, data: rows })
  }
  connect(Object.assign(createPlatform(), { fetch }))
  setStorage('AUTH_TOKEN', 'token')
  let search = ''
  let list!: PagedList<{ id: number; named: string }>
  const List = defineComponent(() => {
    list = usePagedList('/api/rows', () => ({ search }), { limit: 3 })
    return () => ''
  })
  await draw(() => h(List))
  await list.reload()
  await list.more()
  await list.more()
  const seen = new Set<string>()
  watch(
    () => `${list.rows.length} ${list.rows[0]?.named}`,
    (rows) => seen.add(rows),
    { flush: 'sync' },
  )
  named = 'new'
  // Shown twice in a row, and a row that goes meanwhile.
  void list.reload()
  await list.reload()
  // The nine old rows were replaced in one step: a list built up page by page would have left 3
  // new and 6 new here as well.
  expect([...seen]).toEqual(['9 new'])
  const again = list.reload()
  await vi.waitUntil(() => list.isLoading)
  // The server still has row 5, so it is back when the reading ends.
  list.takeOut(list.rows[4]!)
  await again
  await vi.waitUntil(() => !list.isLoading)
  expect(list.rows.map(({ id }) => id)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9])

  named = 'newer'
  isCutOff = true
  await list.reload()
  // Page 1 can be had under its newer name, but a reading that breaks off leaves the old rows
  // standing.
  expect([list.hasFailed, list.rows.length, list.rows[0]!.named]).toEqual([true, 9, 'new'])
  isCutOff = false
  await list.retry()
  expect([list.hasFailed, list.rows.length, list.rows[8]!.named]).toEqual([false, 9, 'newer'])

  search = '茶'
  await list.reload()
  // A changed search is another question, so nine rows shrink to one page.
  expect(list.rows.length).toBe(3)
  await list.more()
  await list.restart()
  expect(list.rows.length).toBe(3)
})
