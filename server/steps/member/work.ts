import type { User } from '@/records/user'
import { isOn } from '@/rules/loose'
import type { Platform } from '../../platform'
import { giveRoles, type Role } from '../../tables/member/roles'
import {
  joinWork,
  roleCodes,
  runsStore,
  staff,
  type Staff,
  type Work,
} from '../../tables/member/staff'
import { occupations } from '../../tables/store/occupations'
import { stations } from '../../tables/store/stations'
import { stores } from '../../tables/store/stores'

/** People work for the company that has hired them, for stores of their own, or for both. */

type Records = Pick<Platform, 'rows'>

/** By which company somebody has opened which store himself. */
const opened = ({ rows }: Records, uid: number) => [
  ...rows(occupations)
    .filter((each) => each.uid === uid)
    .map(({ merchantId, fullName }) => ({ id: merchantId, company: fullName })),
  ...rows(stations)
    .filter((each) => each.uid === uid)
    .map(({ id, account }) => ({ id, company: account?.merchantName })),
]

/** The stores that are somebody's own. */
export const ownStores = (records: Records, uid: number): { id: number; title: string }[] =>
  opened(records, uid).flatMap(({ id }) => {
    const store = records.rows(stores).find((each) => each.id === id)
    return store ? { id: store.id, title: store.title ?? '' } : []
  })

/** What a merchant may do in his own stores. */
export const merchantsWork: Work = {
  roleList: [{ name: '店长', roleCode: roleCodes.店长 }],
  permissions: ['merchant:page', 'app.btn.shop.wx'],
}

/** Gives a colleague these roles in place of his former ones; his own stores stay his. */
export function giveWork(records: Records, record: Staff, roles: Role[]): void {
  giveRoles(record, roles)
  record.runs = undefined
  for (const { id } of ownStores(records, record.id)) runOwn(record, id)
}

/** Whoever works for a company in another role runs his own store all the same, and no other by it. */
export function runOwn(record: Staff, storeId: number): void {
  if (record.runs || !record.permissions.includes('merchant:page'))
    record.runs = [...(record.runs ?? []), storeId]
  joinWork(record, merchantsWork)
}

/** Which of the stores that he works in somebody runs. */
export const storesRunBy = (records: Records, { id, listMerchant = [] }: User): number[] =>
  listMerchant.map((store) => store.id).filter((store) => runsStore(records, id, store))

/** Two accounts were one person's: he runs the stores that he ran by either of them, and no other. */
export function keepRunning({ rows }: Records, { id, listMerchant }: User, ran: number[]): void {
  const record = rows(staff).find((each) => each.id === id)
  if (!record || isOn(record.superAdmin)) return
  const isAll = listMerchant?.every((store) => ran.includes(store.id))
  record.runs = isAll ? undefined : ran
}

/** Each of the staff has one record, whatever he was before; nobody else has any. */
export function keepStaff({ rows }: Records, uid: number, record?: Staff): void {
  const others = rows(staff).filter(({ id }) => id !== uid)
  rows(staff).splice(0, Infinity, ...others, ...(record ? [record] : []))
}

/** He works for nobody but himself: in his own stores, or as a customer like others where he has none. */
export function workAlone(records: Records, person: User): void {
  const { id, realName, nickName } = person
  const own = ownStores(records, id)
  const [first] = own
  Object.assign(person, { isStaff: !!first, listMerchant: own })
  if (!first) return keepStaff(records, id)
  const record: Staff = {
    id,
    superAdmin: 0,
    identity: 2,
    realName,
    nickName,
    companyName: opened(records, id)[0]?.company || first.title,
    permissions: [],
  }
  joinWork(record, merchantsWork)
  keepStaff(records, id, record)
}
