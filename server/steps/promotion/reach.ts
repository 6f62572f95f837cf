import { same } from '@/rules/loose'
import { isWithin } from '@/rules/periods'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { recorded } from '../../tables/material/behaviour'
import { formAnswers } from '../../tables/store/formAnswers'
import { customersOf, earningsOf, settled } from './books'

type Records = Pick<Platform, 'rows'>

const SHARE = 5
const VISIT = 4

/** What somebody's shares have brought, since ever or within some days. */
export function reachOf(records: Records, uid: number, first = '', last = '') {
  const all = recorded(records).filter(({ createDate }) => isWithin(createDate, first, last))
  const shares = all.filter((record) => same(record.behaviorType, SHARE) && same(record.uid, uid))
  const visits = all.filter(
    ({ behaviorType, shareUid }) => same(behaviorType, VISIT) && same(shareUid, uid),
  )
  const own = new Set(customersOf(records, uid))
  const customers = records
    .rows(people)
    .filter(({ id, registerTime }) => own.has(id) && isWithin(registerTime, first, last))
  return {
    shareCount: shares.length,
    // A page that was covered meanwhile is still one visit.
    browseCount: new Set(visits.map(({ code }) => code)).size,
    customerCount: customers.length,
  }
}

/** The forms that his customers have sent in. */
export function leadsOf(records: Records, uid: number): number {
  const own = new Set(customersOf(records, uid))
  return records.rows(formAnswers).filter((answer) => answer.uid && own.has(answer.uid)).length
}

/** How far his shares have led: to views, bound customers, forms that these have sent in, and orders. */
export function funnelOf(records: Records, uid: number) {
  const { browseCount, customerCount } = reachOf(records, uid)
  return {
    flow: browseCount,
    lock: customerCount,
    clue: leadsOf(records, uid),
    deal: settled(earningsOf(records, uid)).length,
  }
}
