import type { User } from '@/records/user'
import { same } from '@/rules/loose'
import { people } from '../../people'
import type { Call } from '../../platform'
import { referrals } from '../../tables/account/accounts'

/** Notes who has brought a user, as his app names him; the first one stays. */
export function refer({ rows, text }: Call, { id }: User): void {
  const pid = text('parentId') || text('pid')
  const isKnown = rows(people).some((person) => same(person.id, pid))
  if (!isKnown || same(pid, id) || rows(referrals).some(({ uid }) => uid === id)) return
  rows(referrals).push({ uid: id, pid, shareCode: text('shareCode') })
}
