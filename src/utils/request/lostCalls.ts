import { randomText } from '@/kit/random'
import type { Asked } from './wire'

/** So long the platform keeps what it has answered. */
const TEN_MINUTES = 600_000

/** Asked by GET, and yet they change something: the platform serves them with `getOnce`. */
const changing = ['/api/v3/coupon/exchange', '/api/orderRefund/cancel']
/** Asked by POST, and yet they only read. Whether a payment has arrived is asked again and again anyway. */
const reading = [
  '/api/activity/toPay',
  '/api/activity/userActivityData',
  '/api/distribution/config',
  '/api/merchant/isMerchant',
  '/api/order/deliverExtend',
  '/api/order/isnew',
  '/api/order/userInformation',
  '/api/orderdurg/drugStatus',
  '/api/orderdurg/drugorder',
  '/api/receipt/collectionLogs',
  '/api/rostering/v3/register/msg',
  '/api/rrLogs/balanceLogs',
  '/api/rrLogs/extendNew',
  '/api/userDrugPeople/getPartnerAndDoctor',
  '/api/v3/switch/account',
]
export const changesSomething = ({ method, path }: Asked): boolean =>
  method === 'GET' ? changing.includes(path) : !reading.includes(path)

/** What undoes or replaces which calls: whoever makes one of them again after it means another one. */
const undoing: Record<string, string[]> = {
  '/api/orderRefund/cancel': ['/api/orderRefund/save'],
  '/api/order/cancel': ['/api/rostering/v3/create', '/api/v3/morvane/order/chip/order'],
  '/api/orderRefund/whole': ['/api/rostering/v3/create'],
  '/api/rostering/v3/cancel/appointment': ['/api/rostering/v3/appointment'],
  '/api/reservation/service/cancel': ['/api/reservation/service/create'],
  '/api/v3/enlist/cancel': ['/api/v3/enlist/create'],
  '/api/purchase/quantity': ['/api/purchase/cart'],
  '/api/purchase/deletes': ['/api/purchase/cart'],
  // What lay in the cart is bought.
  '/api/order/save': ['/api/purchase/cart'],
  '/api/address/delete': ['/api/address/save'],
  '/api/userDrugPeople/delete': ['/api/userDrugPeople/save', '/api/userDrugPeople/newSave'],
  '/api/v3/material/delete': ['/api/v3/material/save'],
  '/api/v3/industry/label/delete': ['/api/v3/industry/label'],
  '/api/v3/industry/labelGroup/delete': ['/api/v3/industry/labelGroup', '/api/v3/industry/label'],
  '/api/levelStrategy/buyNowStrategy': ['/api/levelStrategy/buyNowStrategy'],
  '/api/levelStrategy/manualChangeLevel': ['/api/levelStrategy/manualChangeLevel'],
  '/manage/v3/product/delete': ['/manage/v3/product'],
  '/manage/user/delete': ['/manage/user/code/save'],
  '/manage/dept/delete': ['/manage/dept/save'],
}

type Sent = Pick<Asked, 'path' | 'data' | 'takesBack'>

function isUndone(lost: Sent, by: Sent): boolean {
  if (by.takesBack !== undefined && contentOf(lost) === contentOf(by)) return true
  if (!undoing[by.path]?.includes(lost.path)) return false
  // The level of one customer takes no other one's place.
  return lost.path !== by.path || String(lost.data?.userId) === String(by.data?.userId)
}

const contentOf = ({ path, data }: Sent) => JSON.stringify([path, data])

const lost = new Map<string, Sent & { person: string; callId: string; since: number }>()

/** Others have ended what calls to this path had asked for: whoever sends the same now asks anew. */
export function forgetLost(path: string): void {
  for (const [name, one] of lost) if (one.path === path) lost.delete(name)
}

/** The same for whoever sends it without having read how it stands: `hasEnded` reads that where a call was lost. */
export async function forgetEnded(path: string, hasEnded: () => Promise<boolean>): Promise<void> {
  const isLost = [...lost.values()].some((one) => one.path === path)
  if (isLost && (await hasEnded())) forgetLost(path)
}

/**
 * Every call that changes something has an id of its own. One whose answer was lost keeps it: the same
 * content, sent again by the same person, is the same call, which the platform does once, unless he has
 * undone meanwhile what it did.
 */
export function callIdOf(person: string, { method, path, data, isShared, takesBack }: Asked) {
  const now = Date.now()
  for (const [name, { since }] of lost) if (now - since >= TEN_MINUTES) lost.delete(name)
  const content = JSON.stringify([person, method, path, data, isShared, takesBack])
  const callId = lost.get(content)?.callId ?? randomText()
  lost.delete(content)
  return {
    callId,
    wasLost: () => void lost.set(content, { path, data, takesBack, person, callId, since: now }),
    wasDone() {
      for (const [name, one] of lost)
        if (one.person === person && isUndone(one, { path, data, takesBack })) lost.delete(name)
    },
  }
}
