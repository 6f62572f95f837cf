import { same } from '@/rules/loose'
import { people, peopleToTry } from '../people'
import { area } from '../platform'
import { refuse } from '../table'
import { articles } from '../tables/articles'
import { banners } from '../tables/banners'
import { configuration } from '../tables/config'

export default area(({ get }) => {
  get('/api/config', ({ rows }) => ({
    ...rows(configuration)[0],
    demo_people: JSON.stringify(peopleToTry(rows(people))),
  }))

  get('/api/banner', ({ rows, data }) =>
    rows(banners).filter((banner) =>
      data.groupId ? same(banner.groupId, data.groupId) : banner.code === data.code,
    ),
  )

  get('/api/content/list', ({ rows, page, data }) => {
    const found = rows(articles).filter(({ code, hidden }) =>
      data.code ? code === data.code : !hidden,
    )
    const newestFirst = found.toSorted((a, b) => b.createDate.localeCompare(a.createDate))
    return page(newestFirst).map(({ text, ...row }) => row)
  })

  get('/api/content/detail', ({ rows, data }) => {
    const article =
      rows(articles).find(({ id }) => same(id, data.id)) ?? refuse('内容不存在或已下架')
    article.browse = Number(article.browse) + 1
    return article
  })
})
