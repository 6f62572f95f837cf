import { same } from '@/rules/loose'
import { area } from '../../platform'
import { table } from '../../table'
import { articles } from '../../tables/course/articles'

export interface Visit {
  /** 1 product, 2 article, 3 special topic. */
  type: string
  bindId: string
  uid?: number
  time: number
}

export const visits = table<Visit>('visits')

export default area(({ post }) => {
  post('/api/browse', ({ rows, text, visitor, now }) => {
    const visit = { type: text('type'), bindId: text('bindId'), uid: visitor?.id, time: now }
    rows(visits).push(visit)
    const article = rows(articles).find(({ id }) => visit.type === '2' && same(id, visit.bindId))
    if (article) article.browse = Number(article.browse) + 1
  })
})
