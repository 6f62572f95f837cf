import type { User } from '@/records/user'
import { isOn, same } from '@/rules/loose'
import { isMember } from '@/rules/member/member'
import { cents, yuan } from '@/rules/money'
import { formerAccounts, rename } from '../../formerAccounts'
import { people } from '../../people'
import type { Platform } from '../../platform'
import type { Table } from '../../table'
import { arrivals, referrals } from '../../tables/account/accounts'
import { addresses, type OwnedAddress } from '../../tables/account/addresses'
import { companies } from '../../tables/account/companies'
import { pushSwitches } from '../../tables/account/pushSwitches'
import { relatives, type KeptRelative } from '../../tables/account/relatives'
import { reminders } from '../../tables/activity/offers'
import { carers } from '../../tables/clinic/experts'
import { commentLikes } from '../../tables/community/comments'
import { fabulous, votes } from '../../tables/community/posts'
import { teamMembers } from '../../tables/community/teams'
import { lessonProgress } from '../../tables/course/lessons'
import { collectionPeriods } from '../../tables/loyalty/collections'
import { takenTasks } from '../../tables/loyalty/tasks'
import { offlineBalances } from '../../tables/loyalty/wallet'
import { cards } from '../../tables/material/cards'
import { deeds } from '../../tables/material/deeds'
import { memberNotes } from '../../tables/member/members'
import { memberships, type KeptMembership } from '../../tables/member/memberships'
import { staff } from '../../tables/member/staff'
import { team } from '../../tables/member/team'
import { ignored } from '../../tables/member/visitors'
import { orders } from '../../tables/order/orders'
import { favourites, footprints } from '../../tables/product/noted'
import { applications, customerNotes } from '../../tables/promotion/distribution'
import { officers } from '../../tables/promotion/officers'
import { settlementCards } from '../../tables/promotion/withdrawals'
import { certifications } from '../../tables/store/certifications'
import { joinWork, keepRunning, storesRunBy } from '../member/work'

interface Once<Row = any> {
  table: Table<Row>
  /** Tells apart what he has several of. */
  key: (row: Row) => unknown[]
  /** What the older account's row takes over from the newer one's. */
  join?: (kept: Row, newer: Row, platform: Platform) => void
}
const once = <Row>(table: Table<Row>, key: Once<Row>['key'], join?: Once<Row>['join']): Once => ({
  table,
  key,
  join,
})

const perPerson = ({ uid }: { uid?: number }) => [uid]
const fillGaps = <Row extends object>(kept: Row, newer: Row) =>
  void Object.assign(kept, { ...newer, ...kept })

/** Of two levels the higher one that still holds counts, with its own end. */
const joinLevels: Once<KeptMembership>['join'] = (kept, newer, { now }) => {
  const grade = (row: KeptMembership) => (isMember(row, now()) ? Number(row.levelGrade) : 0)
  const isLonger = grade(newer) === grade(kept) && newer.expireTime > kept.expireTime
  if (grade(newer) > grade(kept) || isLonger)
    Object.assign(kept, { levelGrade: newer.levelGrade, expireTime: newer.expireTime })
}

/** Following comes first among the deeds that last until they are undone. */
const FOLLOW = 1
const LIKE = 3
/** Who earns on what he has bought himself. */
const BUYER = 4

/** What somebody has once: where both accounts have it, the older one's stays. */
const hadOnce: Once[] = [
  once(memberships, perPerson, joinLevels),
  once(offlineBalances, perPerson, (kept, { balance }) => {
    kept.balance = yuan(cents(kept.balance) + cents(balance))
  }),
  once(memberNotes, perPerson, fillGaps),
  once(carers, perPerson, fillGaps),
  once(referrals, perPerson),
  once(arrivals, perPerson),
  once(companies, perPerson),
  once(team, perPerson),
  once(staff, ({ id }) => [id], joinWork),
  once(officers, perPerson),
  once(
    applications,
    ({ uid, level }) => [uid, level],
    (kept, { isAccepted }) => {
      kept.isAccepted ||= isAccepted
    },
  ),
  once(settlementCards, perPerson),
  once(collectionPeriods, perPerson),
  once(cards, ({ userId }) => [userId]),
  once(certifications, ({ bindType, bindId }) => [bindType, bindId]),
  once(customerNotes, ({ by, uid }) => [by, uid]),
  once(ignored, ({ by, uid, behaviorType }) => [by, uid, behaviorType]),
  once(reminders, ({ uid, offerId }) => [uid, offerId]),
  once(favourites, ({ uid, productId }) => [uid, productId]),
  once(footprints, ({ uid, productId, day }) => [uid, productId, day]),
  once(fabulous, ({ uid, momentsId, type }) => [uid, momentsId, type]),
  once(commentLikes, ({ uid, commentId }) => [uid, commentId]),
  once(votes, ({ uid, pollId }) => [uid, pollId]),
  once(teamMembers, ({ uid, teamId }) => [uid, teamId]),
  once(lessonProgress, ({ uid, catalogId, type }) => [uid, catalogId, type]),
  once(
    takenTasks,
    ({ uid, taskId }) => [uid, taskId],
    (kept, { isPaid }) => {
      kept.isPaid ||= isPaid
    },
  ),
  once(deeds, ({ id, uid, behavior, type, bindId }) =>
    behavior > LIKE ? [id] : [uid, behavior, type, bindId],
  ),
]

const without = <Row>(rows: Row[], isGone: (row: Row) => boolean) =>
  void rows.splice(0, Infinity, ...rows.filter((row) => !isGone(row)))

function keepOnce(platform: Platform, { table, key, join }: Once, moved: Set<unknown>): void {
  const all = platform.rows(table)
  const known = new Map<string, unknown>()
  for (const row of all.toSorted((a, b) => Number(moved.has(a)) - Number(moved.has(b)))) {
    const name = key(row).join()
    const twin = known.get(name)
    if (!twin) known.set(name, row)
    else if (moved.has(row)) {
      join?.(twin, row, platform)
      all.splice(all.indexOf(row), 1)
    }
  }
}

/** He has one default address and one default patient, however many have come along. */
function keepDefaults({ rows }: Platform, uid: number, moved: Set<unknown>): void {
  for (const table of [addresses, relatives]) {
    const own = rows<OwnedAddress | KeptRelative>(table).filter((row) => row.uid === uid)
    if (own.some((row) => isOn(row.isDefault) && !moved.has(row)))
      for (const row of own) if (moved.has(row)) row.isDefault = 0
  }
}

/** Each earns once on an order; what his other account was to its buyer, he is himself. */
function keepEarners({ rows }: Platform, uid: number): void {
  for (const order of rows(orders)) {
    const [own, ...again] = order.earners?.filter((earner) => earner.uid === uid) ?? []
    if (own && order.uid === uid) own.type = BUYER
    order.earners = order.earners?.filter((earner) => !again.includes(earner))
  }
}

/** What he is to others joins what he was; his profile stays the older one. */
function joinParts(newer: User, older: User): void {
  const { isDistriUser, listMerchant = [], isStaff, projectId, companyName } = newer
  const stores = older.listMerchant ?? []
  const others = listMerchant.filter(({ id }) => !stores.some((store) => store.id === id))
  older.listMerchant = [...stores, ...others]
  older.isDistriUser = Math.max(Number(older.isDistriUser ?? 0), Number(isDistriUser ?? 0))
  if (isStaff && !older.isStaff) Object.assign(older, { isStaff, projectId, companyName })
}

/**
 * An account turns out to be an older one of the same person: all that it has, and all that others have
 * with it, is the older one's from now on.
 */
export function mergeAccount(platform: Platform, newer: User, older: User): void {
  const { rows } = platform
  const isStaff = rows(staff).some(({ id }) => id === older.id)
  if (isStaff) without(rows(pushSwitches), ({ uid }) => uid === newer.id)
  without(rows(people), (person) => person === newer)
  const ran = [newer, older].flatMap((person) => storesRunBy(platform, person))
  const moved = new Set<unknown>()
  for (const table of Object.values(platform.state().rows))
    for (const row of table as object[]) if (rename(row, newer.id, older.id)) moved.add(row)
  rows(formerAccounts).push({ id: newer.id, uid: older.id })

  // Nobody promotes or follows himself.
  without(rows(referrals), ({ uid, pid }) => same(uid, pid))
  without(rows(deeds), ({ uid, behavior, bindId }) => behavior === FOLLOW && same(uid, bindId))
  for (const one of hadOnce) keepOnce(platform, one, moved)
  keepDefaults(platform, older.id, moved)
  keepEarners(platform, older.id)
  joinParts(newer, older)
  keepRunning(platform, older, ran)
}
