import type { User } from '@/records/user'
import { same } from '@/rules/loose'
import { people } from '../../people'
import type { Call } from '../../platform'
import { arrivals, referrals } from '../../tables/account/accounts'
import { recorded } from '../../tables/material/behaviour'
import { sources } from '../member/visitors'
import { rewardInvitation } from './officers'

/** Notes who has brought a user, as his app names him; the first one stays. */
export function refer(call: Call, user: User): void {
  noteReferrer(call, user)
  rewardInvitation(call.platform, user)
}

function noteReferrer({ rows, text }: Call, { id }: User): void {
  const pid = text('parentId') || text('pid')
  const isKnown = rows(people).some((person) => same(person.id, pid))
  if (!isKnown || same(pid, id) || rows(referrals).some(({ uid }) => uid === id)) return
  const shareCode = text('shareCode')
  rows(referrals).push({ uid: id, pid, shareCode })
  noteSource({ rows }, id, shareCode)
}

/** Whoever registers on his way has read what was shared before anybody knew him. */
function noteSource({ rows }: Pick<Call, 'rows'>, id: number, shareCode: string): void {
  const arrival = rows(arrivals).find(({ uid }) => uid === id)
  if (!arrival || arrival.resourceType || !shareCode) return
  const shared = recorded({ rows }).find(({ code }) => code === shareCode)
  arrival.resourceType = String((shared && sources[shared.type]) ?? '')
}
