import type { Loose } from '@/records/loose'
import { area } from '../platform'
import { table } from '../table'

/** The door that a user came through, and what brought him there. */
export const arrivals = table<{
  uid: number
  portType: number
  resourceType: Loose
  time: number
}>('arrivals')

export default area(({ post }) => {
  post('/api/v3/application/behavior/saveUserResourcePort', ({ rows, user, number, data, now }) => {
    const { resourceType = '' } = data
    rows(arrivals).push({ uid: user.id, portType: number('portType'), resourceType, time: now })
  })
})
