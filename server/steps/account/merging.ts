import type { User } from '@/records/user'
import { isOn, same } from '@/rules/loose'
import { formerAccounts, rename } from '../../formerAccounts'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { tables, type Table } from '../../table'
import { referrals } from '../../tables/account/accounts'
import { addresses, type OwnedAddress } from '../../tables/account/addresses'
import { pushSwitches } from '../../tables/account/pushSwitches'
import { relatives, type KeptRelative } from '../../tables/account/relatives'
import { deeds, FOLLOW } from '../../tables/material/deeds'
import { staff } from '../../tables/member/staff'
import { orders } from '../../tables/order/orders'
import { keepRunning, storesRunBy } from '../member/work'

/** Who earns on what he has bought himself. */
const BUYER = 4

const without = <Row>(rows: Row[], isGone: (row: Row) => boolean) =>
  void rows.splice(0, Infinity, ...rows.filter((row) => !isGone(row)))

/** What somebody has once: where both accounts have it, the older one's stays. */
function keepOnce<T>(platform: Platform, table: Table<T>, moved: Set<unknown>): void {
  if (!table.onceBy) return
  const all = platform.rows(table)
  const known = new Map<string, T>()
  for (const row of all.toSorted((a, b) => Number(moved.has(a)) - Number(moved.has(b)))) {
    const name = table.onceBy(row).join()
    const twin = known.get(name)
    if (!twin) known.set(name, row)
    else if (moved.has(row)) {
      table.join?.(twin, row, platform)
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
  for (const table of tables.values()) keepOnce(platform, table, moved)
  keepDefaults(platform, older.id, moved)
  keepEarners(platform, older.id)
  joinParts(newer, older)
  keepRunning(platform, older, ran)
}
