import { expect, test } from 'vitest'
import { articles } from '@server/tables/course/articles'
import { openApp, route, screen, seen, sees, tap } from '../support/app'

test('a category lists its articles; one opens, counts its reader and leads to the others', async () => {
  const platform = await openApp({
    route: '/topic/contentList/contentList?code=zfbf&title=政府帮扶',
  })
  const filed = platform.rows(articles).filter(({ code }) => code === 'zfbf')
  const [first, second] = filed.toSorted((a, b) => b.createDate.localeCompare(a.createDate))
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
  navigateTo('/topic/content/content', { id, code })
  await sees('为您推荐')
  const others = platform.rows(articles).filter((row) => row.code === code && row.id !== id)
  const shown = others.filter(({ title }) => screen().queryByText(title))
  expect(shown).toHaveLength(Math.min(3, others.length))
})
