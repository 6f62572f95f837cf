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
  for (const row of [0, 2, 3, 5]) {
    server.splice(server.indexOf(row), 1)
    list.takeOut(row)
  }
  await list.more()
  expect(list.rows).toEqual([1, 4, 6])
  server.unshift(20, 21)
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
  expect(new Set(asked)).toEqual(new Set(['茶']))
  await list.restart()
  expect(asked.at(-1)).toBe('茶壶')
})

test('who signs in far down a list finds it as long as it was, and his', async () => {
  const fetch = async ({ url, headers }: Request) => {
    const end = Number(new URL(url).searchParams.get('page')) * 3
    const reader = headers.get('authorityToken')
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
