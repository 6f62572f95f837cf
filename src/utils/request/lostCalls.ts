import { randomText } from '@/kit/random'
import type { Asked } from './wire'

/** So long the platform keeps what it has answered. */
const TEN_MINUTES = 600_000

/** Asked by GET, and yet they change something: the platform serves them with `getOnce`. */
const changing = ['/api/v3/coupon/exchange', '/api/orderRefund/cancel']
export const changesSomething = ({ method, path }: Asked): boolean =>
  method !== 'GET' || changing.includes(path)

const lost = new Map<string, { callId: string; since: number }>()

/**
 * Every call that changes something has an id of its own. One whose answer was lost keeps it: the same
 * content, sent again by the same person, is the same call, which the platform does once.
 */
export function callIdOf(content: string) {
  const now = Date.now()
  for (const [name, { since }] of lost) if (now - since >= TEN_MINUTES) lost.delete(name)
  const callId = lost.get(content)?.callId ?? randomText()
  lost.delete(content)
  return { callId, keep: () => void lost.set(content, { callId, since: now }) }
}
