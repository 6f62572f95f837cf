import type { BehaviourRecord, MemberDetail, MemberRow } from '@/records/member'
import type { Loose } from '@/records/loose'
import { same } from '../loose'

type Named = Pick<MemberRow, 'manageMarkName' | 'nickName'>

/** What lists call a customer. */
export const memberName = ({ manageMarkName, nickName }: Named): string =>
  manageMarkName || nickName || '未知用户'

/** Whose customer somebody is: his adviser's, else his holder's, else of the one he belongs to. */
export function belongsTo(row: MemberRow, own: Loose | undefined) {
  const found = (
    [
      ['text-good', row.advisorId, row.advisorName],
      ['text-[#2a82fd]', row.customerUserId, row.customerUserName],
      ['text-[#96600f]', row.parentId, row.prealName || row.pname],
    ] as const
  ).find(([, id]) => id)
  if (!found) return undefined
  const [colour, id, name] = found
  if (same(id, own)) return { colour, text: '@我' }
  return name ? { colour, text: `@${name}` } : undefined
}

/** Seconds in words; up to a minute in seconds alone. */
export const durationText = (seconds: number): string =>
  seconds > 60 ? `${Math.floor(seconds / 60)}分${seconds % 60}秒` : `${seconds}秒`

/** How long a visit lasted: of lessons and materials what was played counts first. */
export function stayText({ behaviorType, type, payDuration, readTime }: BehaviourRecord): string {
  if (!same(behaviorType, 4)) return ''
  const isPlayed = same(type, 15) || same(type, 8)
  if (isPlayed && Number(payDuration) > 0) return `播放了${durationText(Number(payDuration))}`
  return Number(readTime) > 0 ? `停留了${durationText(Number(readTime))}` : ''
}

/** Up to three pictures of an article that somebody read. */
export function picturesOf({ type, behaviorAppParams }: BehaviourRecord): string[] {
  const about = behaviorAppParams?.[0]
  if (!about || !same(type, 3)) return []
  const { pic, images } = about
  if (images && images.length > 3) return images.slice(0, 3)
  return pic ? [pic, ...(images ?? []).slice(0, 2)] : []
}

/** What stands as a card below a record. */
export const cardOf = ({ type, behaviorAppParams }: BehaviourRecord) =>
  [1, 2, 7, 9, 10].includes(Number(type)) ? behaviorAppParams?.[0] : undefined

export const genderText = (gender: Loose | undefined): string =>
  same(gender, 1) ? '男' : same(gender, 2) ? '女' : '未知'

/** Whether somebody who acts for a store may act on this customer. */
export const isInStore = ({ merchant }: Pick<MemberDetail, 'merchant'>, store: Loose): boolean =>
  !store || same(merchant?.id, store)

/** Who brought a member, whose he is and who serves him; who did both is named once. */
export function relationsOf(row: MemberRow) {
  const { referrer, parentId, prealName, pname, advisorId, advisorName = '' } = row
  const isOwner = !!referrer && same(parentId, referrer.id)
  const brought = referrer?.realName || referrer?.nickName || ''
  const owner = prealName || pname || (isOwner ? brought : '')
  return [
    referrer && { kind: '推荐', name: isOwner ? '' : brought },
    parentId && !same(parentId, 0) && { kind: '归属', name: owner },
    advisorId && { kind: '服务', name: advisorName },
  ].filter((relation) => !!relation)
}

/** How far a member who came today has gone as a lead. */
export function stageOf({ clue, customerId }: MemberRow): string {
  if (!clue) return ''
  if (!customerId) return '已转线索'
  const big = Number(clue.bigStatus)
  if ((big === 2 || big === 3) && same(clue.smallStatus, 1)) return '已转商机'
  return { 3: '已成交', 4: '已搁置' }[big] ?? '已转客户'
}
