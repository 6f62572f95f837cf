/*
 * Lists the questionnaires by code and title alone, and gives out a whole one by its code or
 * refuses.
 */
import { area } from '../../platform'
import { refuse } from '../../table'
import { questionnaires } from '../../tables/material/questionnaires'

export default area(({ get }) => {
  get('/api/v3/custom/form/list', ({ rows, page }) => {
    // Kept whole, because the total counts every questionnaire and not just the page.
    const all = rows(questionnaires)
    return { list: page(all).map(({ code, title }) => ({ code, title })), total: all.length }
  })
  get(
    '/api/v3/custom/form/info',
    ({ rows, data }) =>
      rows(questionnaires).find(({ code }) => code === data.code) ?? refuse('问卷不存在或已结束'),
  )
})
