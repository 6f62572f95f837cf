import type { User } from '@/records/user'
import { people, tokens } from '../../people'
import type { Platform } from '../../platform'
import type { Staff } from '../../tables/member/staff'
import { keepStaff, ownStores, workAlone } from './work'

type Records = Pick<Platform, 'rows'>
type Store = { id: number; title: string }

/** What he did with the rights of the business ends with them. */
function endTokens({ rows }: Records, uid: number): void {
  const left = rows(tokens).filter((token) => !token.business || token.uid !== uid)
  rows(tokens).splice(0, Infinity, ...left)
}

/** The company has nothing more to do with him; what is his own stays his. */
export function dismiss(records: Records, uid: number): void {
  endTokens(records, uid)
  const person = records.rows(people).find(({ id }) => id === uid)
  if (!person) return keepStaff(records, uid)
  Object.assign(person, { projectId: undefined, companyName: undefined })
  workAlone(records, person)
}

/** He works for his employer's company; the stores that it lets him act for join those that are his own. */
export function hire(records: Records, person: User, employer: User, given: Store[]): void {
  const { projectId, companyName } = employer
  const own = ownStores(records, person.id)
  const others = given.filter(({ id }) => !own.some((store) => store.id === id))
  const listMerchant = [...own, ...others.map(({ id, title }) => ({ id, title }))]
  Object.assign(person, { isStaff: true, projectId, companyName, listMerchant })
}

/** Somebody else takes a colleague's place, with the stores that he had from the company. */
export function replace(records: Records, record: Staff, successor: User, employer: User): void {
  const former = records.rows(people).find(({ id }) => id === record.id)
  const formersOwn = ownStores(records, record.id)
  const given = former?.listMerchant?.filter(({ id }) => !formersOwn.some((own) => own.id === id))
  hire(records, successor, employer, given ?? [])
  dismiss(records, record.id)
  record.id = successor.id
  keepStaff(records, successor.id, record)
}
