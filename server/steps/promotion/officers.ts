import type { Platform } from '../../platform'
import { countedOnce, recorded } from '../../tables/material/behaviour'
import type { KeptBehaviour } from '../../tables/material/keptBehaviour'
import { orders } from '../../tables/order/orders'
import type { Figures } from '../../tables/promotion/officers'
import { customersOf } from './books'

/** All that an officer has done. */
export function figuresOf(
  records: Pick<Platform, 'rows'>,
  { uid, before }: { uid: number; before: Figures },
): Figures {
  const deeds = recorded(records)
  const count = (isHis: (deed: KeptBehaviour) => boolean) =>
    countedOnce(deeds.filter(isHis), (deed) => deed).length
  const own = customersOf(records, uid)
  const bought = records.rows(orders).filter((order) => order.payTime && own.includes(order.uid))
  return {
    share: before.share + count((d) => d.behaviorType === 5 && Number(d.uid) === uid),
    browse: before.browse + count((d) => d.behaviorType === 4 && Number(d.shareUid) === uid),
    invite: before.invite + own.length,
    niche: before.niche,
    deal: before.deal + bought.length,
  }
}
