import type { Platform } from '../../platform'
import { recorded } from '../../tables/material/behaviour'
import { orders } from '../../tables/order/orders'
import type { Figures } from '../../tables/promotion/officers'
import { customersOf } from './books'

/** All that an officer has done. */
export function figuresOf(
  records: Pick<Platform, 'rows'>,
  { uid, before }: { uid: number; before: Figures },
): Figures {
  const deeds = recorded(records)
  const own = customersOf(records, uid)
  const bought = records.rows(orders).filter((order) => order.payTime && own.includes(order.uid))
  return {
    share: before.share + deeds.filter((d) => d.behaviorType === 5 && Number(d.uid) === uid).length,
    browse:
      before.browse +
      deeds.filter((d) => d.behaviorType === 4 && Number(d.shareUid) === uid).length,
    invite: before.invite + own.length,
    niche: before.niche,
    deal: before.deal + bought.length,
  }
}
