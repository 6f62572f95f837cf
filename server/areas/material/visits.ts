/*
 * Records a visit with its type, subject, time and visitor, whose uid stays undefined for a guest;
 * a visit of type 2 also raises the browse count of its article.
 */
import { same } from '@/rules/loose'
import { area } from '../../platform'
import { articles } from '../../tables/course/articles'
import { visits } from '../../tables/material/visits'

export default area(({ post }) => {
  post('/api/browse', ({ rows, text, visitor, now }) => {
    const visit = { type: text('type'), bindId: text('bindId'), uid: visitor?.id, time: now }
    rows(visits).push(visit)
    const article = rows(articles).find(({ id }) => visit.type === '2' && same(id, visit.bindId))
    if (article) article.browse = Number(article.browse) + 1
  })
})
