import { dateText, type Platform } from '../../platform'
import { changePoints } from '../../tables/loyalty/points'
import { countedOnce, recorded } from '../../tables/material/behaviour'
import type { KeptBehaviour } from '../../tables/material/keptBehaviour'
import { orders } from '../../tables/order/orders'
import { officers, rewards, type Figures } from '../../tables/promotion/officers'
import { customersOf } from './books'
import { leadsOf } from './reach'

/** The points that an officer gets for a customer who registers. */
const FOR_CUSTOMER = 5

/** Somebody has registered by what another one had sent him: an officer is rewarded for it. */
export function rewardInvitation(platform: Platform, uid: number, sourceUid: number): void {
  if (!platform.rows(officers).some((officer) => officer.uid === uid)) return
  platform.rows(rewards).push({
    uid,
    sourceUid,
    state: 1,
    rewardNum: FOR_CUSTOMER,
    effectTime: dateText(platform.now()),
    countType: 'INVITE',
    rewardType: 1,
  })
  const what = { source: 99, sourceStr: '品牌推荐官奖励', note: '推荐会员' }
  changePoints(platform, uid, FOR_CUSTOMER, what)
}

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
    niche: before.niche + leadsOf(records, uid),
    deal: before.deal + bought.length,
  }
}
