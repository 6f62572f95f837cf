import type * as records from '@/records/member'
import { dateText } from '../../platform'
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
    pic: `${OUTSIDE}/static/level/${index + 1}.png`,
    editorContent: `<p>${level.brief}。</p>`,
    ...level,
  })),
)

export interface KeptMembership extends records.Membership {
  uid: number
  cardNo: string
  expireTime: string
}

const DAY = 86_400_000

export const memberships = table<KeptMembership>(
  'memberships',
  ({ now }) => [
    { uid: 1003, levelGrade: 2, cardNo: 'MV20230003918', expireTime: dateText(now() + 200 * DAY) },
    { uid: 1004, levelGrade: '1', cardNo: 'MV20230004127', expireTime: dateText(now() + 12 * DAY) },
    // He let it run out: the member's prices are no longer his.
    { uid: 1002, levelGrade: 1, cardNo: 'MV20220002553', expireTime: dateText(now() - 9 * DAY) },
  ],
  { daily: true },
)
