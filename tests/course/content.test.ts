/*
 * Follows articles from their list to their own page, and checks what the platform recorded on the
 * way. The tests read titles, codes and counts from the platform's rows instead of spelling them
 * out, so they hold for whichever articles are there. What an article page offers depends on the
 * query it was opened with, above all on whether that names a category.
 */
import { expect, test } from 'vitest'
import { createPlatform } from '@server/index'
import { banners } from '@server/tables/banners'
import { articles } from '@server/tables/course/articles'
import { behaviours } from '@server/tables/material/behaviour'
import { topPage } from '@/kit/pages'
import { openApp, route, screen, seen, sees, settled, tap } from '../support/app'

test('a category lists its articles; one opens, counts its reader and leads to the others', async () => {
  const platform = await openApp({
    route: '/topic/contentList/contentList?code=zfbf&title=政府帮扶',
  })
  const filed = platform.rows(articles).filter(({ code }) => code === 'zfbf')
  const [first, second] = filed.toSorted((a, b) => b.createDate.localeCompare(a.createDate))
  // Taken as a number before the tap, because first is the platform's own row and its count
  // changes when the article opens.
  const before = Number(first!.browse)
  await tap(first!.title)
  expect(route()).toBe('topic/content/content')
  await sees('查看全文')
  await tap('查看全文')
  expect(seen()).not.toContain('查看全文')
  expect(Number(first!.browse)).toBe(before + 1)
  // Opened from a list the article names no category, and recommends nothing.
  expect(seen()).not.toContain('为您推荐')
  expect(second).toBeDefined()
})

test('an article of a category recommends up to three others of it', async () => {
  const platform = await openApp()
  const { id, code } = platform.rows(articles).find((article) => article.code === 'zfbf')!
  const { navigateTo } = await import('@/kit/pages')
  // The code in the query is what brings the recommendations; an article opened from the list goes
  // without it.
  navigateTo('/topic/content/content', { id, code })
  await sees('为您推荐')
  const others = platform.rows(articles).filter((row) => row.code === code && row.id !== id)
  const shown = others.filter(({ title }) => screen().queryByText(title))
  // Counts whichever titles are on the screen and leaves their choice open: five others give 3,
  // two give 2.
  expect(shown).toHaveLength(Math.min(3, others.length))
})

test('the card of an article names the share that its readers come from', async () => {
  const platform = await openApp({ route: '/topic/content/content?id=301', user: 1001 })
  const card = await topPage()!.shareCard('share')
  // Lets the request that records the share finish before its row is looked up.
  await settled()
  const share = platform.rows(behaviours).find(({ behaviorType }) => behaviorType === 5)!
  expect(share).toMatchObject({ type: 3, bindId: 301, uid: 1001 })
  // The code of the recorded share goes into the path, which ties later readers to this very
  // share.
  expect(card!.path).toContain(`&parentCode=${share.code}`)
})

test('banners of live rooms open on the list of articles', async () => {
  const platform = createPlatform()
  // Copies an existing banner for the fields that don't matter here; type 6 is what leads to the
  // live page.
  platform
    .rows(banners)
    .push({ ...platform.rows(banners)[0]!, code: 'zfbf', type: 6, title: '直播' })
  await openApp({ route: '/topic/contentList/contentList?code=zfbf', platform })
  await tap('直播')
  expect(route()).toBe('service/live/live')
})
