/*
 * Ranks sharers or their departments by what their forwards brought in a period. countedSpread
 * first gathers all forwards and visits and thins out repeated visits; the forwards are then
 * grouped by person or department, and each group gets its figures from the part of the spread
 * that is its own. Filtering by days comes last, on the moments that figuresOf returns, and the
 * page is cut only after the place of the caller is known.
 */
import { isOn } from '@/rules/loose'
import { daysOf, isWithin } from '@/rules/periods'
import type { Call } from '../../platform'
import { countedOnce } from '../../tables/material/behaviour'
import { materials } from '../../tables/material/materials'
import { staff } from '../../tables/member/staff'
import { figuresOf, type Figures } from './figures'
import { isStaff, personOf } from './persons'
import { spreadBy, spreadOf, type Forward, type Spread, type Subject, type Visit } from './spread'
import { MATERIAL } from './subjects'

const periods = ['today', 'week', 'month'] as const

/**
 * Who brought how much, by one thing that was shared or by all materials: people, or the departments that
 * they work in. The rank is that of whoever asks, or of his department.
 */
export function rankingOf(call: Call, byTeam: boolean, subject?: Subject) {
  const period = periods[Number(call.data.dateType) - 1]
  // The type counts from 1, so 2 means week; any other value leaves both bounds empty.
  const days = period ? daysOf(period, call.now) : (['', ''] as const)
  const deptOf = (uid?: number) => call.rows(staff).find(({ id }) => id === uid)?.deptName
  const keyOf = ({ uid }: Pick<Forward, 'uid'>) => (byTeam ? deptOf(uid) : uid)

  const whole = countedSpread(call, subject)
  const groups = new Map<string | number, Forward[]>()
  for (const forward of whole.forwards) {
    const key = keyOf(forward)
    // In a ranking by department, forwards of people without one are skipped. With userType on,
    // only staff are ranked.
    if (!key || (isOn(call.data.userType) && !isStaff(call, forward.uid))) continue
    groups.set(key, [...(groups.get(key) ?? []), forward])
  }

  const rows = [...groups].map(([key, own]) => {
    const figures = figuresOf(call, spreadBy(whole, own))
    // Reach, person and lock hold one moment per visitor, fixed before the days are applied:
    // whoever is listed first with a visit before the period adds nothing to them, though his
    // later visits still count as browse.
    const count = (name: keyof Figures) =>
      figures[name].filter((time) => isWithin(time, ...days)).length
    const uid = Number(key)
    // Shares go through countedOnce by the thing shared, so this number can be lower than that of
    // the forwards.
    const sendings = countedOnce(
      own,
      ({ record }) => record,
      ({ bindId }) => [bindId],
    )
    return {
      key,
      ...(byTeam
        ? { deptName: String(key) }
        : { ...personOf(call, uid), mobile: undefined, isStaff: isStaff(call, uid) }),
      share: sendings.filter(({ time }) => isWithin(time, ...days)).length,
      browse: count('browse'),
      reach: count('reach'),
      person: count('person'),
      lock: count('lock'),
    }
  })
  const field = (call.text('orderField') || 'browse') as 'browse'
  // Groups with neither shares nor visits in the period get no place.
  const sorted = rows
    .filter(({ share, browse }) => share || browse)
    .toSorted((a, b) => b[field] - a[field])
  const mine = keyOf({ uid: call.staff.id })
  const place = sorted.findIndex(({ key }) => key === mine)
  // Whoever isn't in the list has index -1, which gives rank 0 and no data. The place is that in
  // the full order, not on the page.
  return { list: call.page(sorted), data: sorted[place], rank: place + 1 }
}

function countedSpread(call: Call, subject?: Subject): Spread {
  const spreads = subject
    ? [spreadOf(call, subject)]
    : call.rows(materials).map(({ code }) => spreadOf(call, { type: MATERIAL, bindId: code }))
  // Deeds stay empty, as no column of the ranking is drawn from them.
  const forwards = spreads.flatMap((spread) => spread.forwards)
  const visits = spreads.flatMap((spread) => spread.visits)
  return { visits: countedVisits(visits, forwards), forwards, deeds: [] }
}

/** Visits as rankings count them: a visitor looks once a day at a thing that somebody has sent him. */
function countedVisits(visits: Visit[], forwards: Forward[]): Visit[] {
  // Visits are told apart by sender, not by forward: two forwards of one thing by the same person
  // count as one source.
  const senders = new Map(forwards.map(({ code, uid }) => [code, uid]))
  const once = countedOnce(
    visits,
    ({ record }) => record,
    ({ parent, bindId }) => [senders.get(parent), bindId],
  )
  return once.map((visit) => {
    const { writer } = visit.record
    // With a writer on the record, later counts of distinct visitors go by that token instead; the
    // uid stays.
    return writer ? { ...visit, who: `token ${writer}` } : visit
  })
}
