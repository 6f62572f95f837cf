import { extras } from '../../people'
import { dateText, type Platform } from '../../platform'
import { table } from '../../table'
import { GROUP_SIZE } from './activities'
import { offers, type Offer } from './offers'

const HOUR = 3_600_000

const FORMING = 0
const COMPLETE = 1
const FAILED = 3

/** People who buy together. Its leader is in it like everybody else once he has paid. */
export interface Group {
  id: number
  offerId: number
  /** Its leader. */
  uid: number
  state: number
  endDate: string
  /** In the order in which they paid; a demo member has no order. */
  members: { uid: number; date: string; orderId?: number }[]
}

/** Each day brings new ones: those of yesterday have run out. Group 1 is that of an order of the demo. */
export const groups = table<Group>(
  'groups',
  (platform) => {
    const { now } = platform
    const others = extras(platform)
    const day = Math.floor(now() / (24 * HOUR)) * 100
    const bySize = { 7300: 24, 7301: 1, 7302: 3 }
    const open = Object.entries(bySize).flatMap(([offerId, count]) =>
      Array.from({ length: count }, (_, index): Group => {
        const opened = now() - (index % 20) * HOUR
        const members = others.slice(index % 12, (index % 12) + 1 + (index % (GROUP_SIZE - 1)))
        return {
          id: day + (Number(offerId) % 10) * 30 + index,
          offerId: Number(offerId),
          uid: members[0]!.id,
          state: FORMING,
          endDate: dateText(opened + 24 * HOUR),
          members: members.map(({ id }) => ({ uid: id, date: dateText(opened) })),
        }
      }),
    )
    const date = platform.daysAgo(1)
    const members = [
      { uid: 1003, date, orderId: 5037 },
      ...others.slice(0, 2).map(({ id }) => ({ uid: id, date })),
    ]
    return [{ id: 1, offerId: 7300, uid: 1003, state: COMPLETE, endDate: date, members }, ...open]
  },
  { stays: true },
)

export const groupOf = ({ rows }: Pick<Platform, 'rows'>, id: unknown): Group | undefined =>
  rows(groups).find((group) => group.id === Number(id))

const hasRunOut = ({ endDate }: Group, now: number) => endDate <= dateText(now)

export const isForming = (group: Group, now: number): boolean =>
  group.state === FORMING && !hasRunOut(group, now)

export const isMemberOf = (group: Group, uid?: number): boolean =>
  group.members.some((member) => member.uid === uid)

/** Why somebody can't pay for a place in it. */
export function joinProblem(
  group: Group | undefined,
  uid: number,
  now: number,
): string | undefined {
  // Until its leader has paid nobody else knows of it.
  if (!group || (!group.members.length && group.uid !== uid)) return '该团不存在'
  if (isMemberOf(group, uid)) return '您已经在该团中'
  if (group.state === COMPLETE) return '该团参与人数已满'
  return isForming(group, now) ? undefined : '该团已结束，请参加其他拼团'
}

/** A group lasts a day, but not longer than its offer. */
const endOf = (platform: Platform, { endTime }: Offer): string => {
  const inADay = dateText(platform.now() + 24 * HOUR)
  return inADay < endTime ? inADay : endTime
}

/** The empty group of somebody who means to lead one; until he has paid it stays the same. */
export function openGroup(platform: Platform, offer: Offer, uid: number): Group {
  const { rows, newId, now } = platform
  const former = rows(groups).find(
    (group) => group.uid === uid && group.offerId === offer.id && !group.members.length,
  )
  if (former && isForming(former, now())) return former
  const group: Group = {
    id: newId(),
    offerId: offer.id,
    uid,
    state: FORMING,
    endDate: endOf(platform, offer),
    members: [],
  }
  rows(groups).push(group)
  return group
}

/** Somebody has paid for his place; the last one completes the group. */
export function join(platform: Platform, group: Group, uid: number, orderId?: number): void {
  const offer = platform.rows(offers).find(({ id }) => id === group.offerId)
  if (!group.members.length && offer) group.endDate = endOf(platform, offer)
  group.members.push({ uid, date: dateText(platform.now()), orderId })
  if (group.members.length >= GROUP_SIZE) group.state = COMPLETE
}

/** Ends the groups whose time has run out, and answers them. */
export function endGroups({ rows, now }: Platform): Group[] {
  const ended = rows(groups).filter((group) => group.state === FORMING && hasRunOut(group, now()))
  for (const group of ended) group.state = FAILED
  return ended
}
