import type * as records from '@/records/member'
import { isMember } from '@/rules/member/member'
import { customers } from '../../demo/member/customers'
import type { Platform } from '../../platform'
import { OUTSIDE, table } from '../../table'

/** What a customer can be at the tenant, the lowest level first. */
export interface Level extends records.Level {
  brief: string
  pic: string
  /** Rich text: what the level brings. */
  editorContent: string
}

export const levels = table<Level>('levels', () =>
  [
    { title: '银叶会员', brief: '会员价购物，每月一张无门槛券' },
    { title: '金叶会员', brief: '会员价购物，到店理疗九折，生日双倍积分' },
  ].map((level, index) => ({
    id: 51 + index,
    level: index + 1,
    pic: `${OUTSIDE}/static/icon/${['sports-medal', 'crown'][index]}.png`,
    editorContent: `<p>${level.brief}。</p>`,
    gradesEquity: JSON.stringify([{ bind: 'consume', value: 95 - index * 10 }]),
    ...level,
  })),
)

export interface KeptMembership extends records.Membership {
  uid: number
  cardNo: string
  expireTime: string
}

/** Of two levels the higher one that still holds counts, with its own end. */
function joinLevels(kept: KeptMembership, newer: KeptMembership, { now }: Platform): void {
  const grade = (row: KeptMembership) => (isMember(row, now()) ? Number(row.levelGrade) : 0)
  const isLonger = grade(newer) === grade(kept) && newer.expireTime > kept.expireTime
  if (grade(newer) > grade(kept) || isLonger)
    Object.assign(kept, { levelGrade: newer.levelGrade, expireTime: newer.expireTime })
}

export const memberships = table<KeptMembership>(
  'memberships',
  ({ daysAgo }) => [
    { uid: 1003, levelGrade: 2, cardNo: 'MV20230003918', expireTime: daysAgo(-200) },
    { uid: 1004, levelGrade: '1', cardNo: 'MV20230004127', expireTime: daysAgo(-12) },
    // He let it run out: the member's prices are no longer his.
    { uid: 1002, levelGrade: 1, cardNo: 'MV20220002553', expireTime: daysAgo(9) },
    ...customers.flatMap(({ id, levelGrade }) =>
      levelGrade ? { uid: id, levelGrade, cardNo: `MV2023000${id}`, expireTime: daysAgo(-90) } : [],
    ),
  ],
  { ownerOf: ({ uid }) => uid, onceBy: ({ uid }) => [uid], join: joinLevels },
)

/** What pages call the level that somebody holds: "LV2"; empty without a valid one. */
export function levelName({ rows, now }: Pick<Platform, 'rows' | 'now'>, uid: number): string {
  const held = rows(memberships).find((row) => row.uid === uid)
  return isMember(held, now()) ? `LV${held!.levelGrade}` : ''
}
