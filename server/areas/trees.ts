import { same } from '@/rules/loose'
import { area } from '../platform'
import { trees } from '../tables/trees'

export default area(({ get }) => {
  get(
    '/api/v3/unified/tree/list',
    ({ rows, data }) => rows(trees).find(({ type }) => same(type, data.type))?.branches ?? [],
  )
})
