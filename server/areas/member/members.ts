/*
 * Tells the visitor his level, found by matching the levelGrade of his membership to a level's
 * number; level goes out as that level's id, or 0 without one, and a guest gets undefined.
 */
import { same } from '@/rules/loose'
import { area } from '../../platform'
import { levels, memberships } from '../../tables/member/memberships'

/** What a customer is to the tenant. */
export default area(({ get }) => {
  get('/api/user/levelDetails', ({ rows, visitor }) => {
    const membership = rows(memberships).find(({ uid }) => uid === visitor?.id)
    const level = rows(levels).find(({ level }) => same(level, membership?.levelGrade))
    if (!visitor) return undefined
    const { realName, avatar, nickName } = visitor
    return {
      ...membership,
      level: level?.id ?? 0,
      levelName: level?.title,
      realName,
      avatar,
      nickName,
    }
  })
})
