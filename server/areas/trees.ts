/*
 * Answers a request for a tree by its `type`: the clinic's departments come from their own table,
 * everything else from `trees`.
 */
import { same } from '@/rules/loose'
import { area } from '../platform'
import { departments, leaves } from '../tables/clinic/departments'
import { trees } from '../tables/trees'

const DEPARTMENTS = 2

export default area(({ get }) => {
  get('/api/v3/unified/tree/list', ({ rows, data }) => {
    if (same(data.type, DEPARTMENTS)) return leaves(rows(departments))
    // A type without a tree gives an empty list, not an error.
    return rows(trees).find(({ type }) => same(type, data.type))?.branches ?? []
  })
})
