import { same } from '@/rules/loose'
import { area } from '../../platform'
import { materialCategories, materials } from '../../tables/material/materials'

/** What the tenant has to share with its customers. */
export default area(({ get }) => {
  get('/api/v3/material/category', ({ rows, data }) =>
    rows(materialCategories).filter(({ rootCode }) => rootCode === data.rootCode),
  )

  get('/api/v3/material/library', ({ rows, data, page, text }) => {
    const codes = text('codes').split(',').filter(Boolean)
    const found = rows(materials).filter(
      ({ code, categoryId, rootCode }) =>
        (!codes.length || codes.includes(code)) &&
        (!data.categoryId || same(categoryId, data.categoryId)) &&
        (!data.rootCode || rootCode === data.rootCode),
    )
    return { list: page(found), total: found.length }
  })
})
