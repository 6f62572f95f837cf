import type { User } from '@/records/user'
import { dateText, type Platform } from '../../platform'
import { changePoints } from '../../tables/loyalty/points'
import { countedOnce, recorded } from '../../tables/material/behaviour'
import type { KeptBehaviour } from '../../tables/material/keptBehaviour'
import { orders } from '../../tables/order/orders'
import { officers, rewards, type Figures } from '../../tables/promotion/officers'
import { inviterOf } from '../../tables/promotion/earners'
import { customersOf } from './books'
import { leadsOf } from './reach'

/** The points that an officer gets for a customer who registers. */
const FOR_CUSTOMER = 5

/**
 * An officer is rewarded once for whoever registers on his way. Without a phone somebody may turn out to be
 * an older customer, or the officer himself.
 */
export function rewardInvitation(platform: Platform, { id, mobile, registerTime }: User): void {
  const { rows } = platform
  const uid = inviterOf(platform, id)
  const isNew = !!mobile && registerTime?.slice(0, 10) === platform.today()
  const isRewarded = rows(rewards).some(
    ({ sourceUid, countType }) => sourceUid === id && countType === 'INVITE',
  )
  if (!uid || !isNew || isRewarded || !rows(officers).some((officer) => officer.uid === uid)) return
  rows(rewards).push({
    uid,
    sourceUid: id,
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
