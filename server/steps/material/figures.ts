import { same } from '@/rules/loose'
import { people } from '../../people'
import type { Platform } from '../../platform'
import { referrals } from '../../tables/account/accounts'
import { enlists } from '../../tables/course/contests'
import { orders } from '../../tables/order/orders'
import { formAnswers } from '../../tables/store/formAnswers'
import type { Forward, Spread, Subject, Visit } from './spread'
import { knownSubject } from './subjects'

type Rows = Pick<Platform, 'rows'>

/** What is counted of something shared: the moment of each case, so that totals, charts and ranks agree. */
export interface Figures {
  share: string[]
  sharePerson: string[]
  browse: string[]
  reach: string[]
  person: string[]
  lock: string[]
  thumbs: string[]
  /** Sent on by those who had come by a share. */
  userShare: string[]
  card: string[]
  product: string[]
  service: string[]
  buyProduct: string[]
  submitForm: string[]
  submitEnlist: string[]
}

const firstOfEach = <Row extends { who: string }>(rows: Row[]): Row[] => {
  const seen = new Set<string>()
  return rows.filter(({ who }) => !seen.has(who) && seen.add(who))
}
const times = (rows: { time: string }[]) => rows.map(({ time }) => time)

/** Whether he signed up when he came, or later. */
export const isNewcomer = ({ rows }: Rows, { uid, time }: Visit): boolean => {
  const registered = rows(people).find(({ id }) => id === uid)?.registerTime
  return !!registered && registered.slice(0, 10) >= time.slice(0, 10)
}

/** Whether a visitor belongs to the one whose forward brought him. */
export function isLocked({ rows }: Rows, { uid, parent }: Visit, forwards: Forward[]): boolean {
  const sharer = forwards.find(({ code }) => code === parent)?.uid
  return !!sharer && rows(referrals).some((row) => row.uid === uid && same(row.pid, sharer))
}

/** What a visitor's phone tells of a form that he has sent in. */
export const SENT_FORM = 15

/**
 * Orders, leads and sign-ups of those who came, from the time that they did. Whose link has brought a lead
 * is known by the visit: many send a form in without signing in.
 */
export function businessOf(
  platform: Rows,
  spread: Spread,
  { subject, isPart }: { subject?: Subject; isPart?: boolean },
) {
  const { rows } = platform
  const known = subject && knownSubject(platform, subject)
  const came = new Map(
    firstOfEach(spread.visits).flatMap(({ uid, time }) => (uid ? [[uid, time] as const] : [])),
  )
  const sold = [
    ...(known?.productIds ?? []),
    ...spread.visits.flatMap(({ productId }) => productId ?? []),
  ]
  const isAfter = (uid: number | undefined, time = '') => !!uid && time >= (came.get(uid) ?? '~')
  const bought = rows(orders).filter(
    ({ uid, payTime, products }) =>
      payTime &&
      isAfter(uid, payTime) &&
      products.some(({ id }) => sold.some((one) => same(one, id))),
  )
  const answers = known?.libraryId
    ? rows(formAnswers).filter(({ libraryId }) => same(libraryId, known.libraryId as number))
    : []
  const sentForms = spread.deeds.filter(({ record }) => same(record.behaviorType, SENT_FORM))
  const signUps = same(subject?.type, 2)
    ? rows(enlists).filter(({ uid, matchId }) => came.has(uid) && same(matchId, subject!.bindId))
    : []
  return {
    bought: bought.map(({ uid, payTime }) => ({ uid, time: payTime! })),
    leads: isPart
      ? sentForms.map(({ uid, time }) => ({ uid, time }))
      : answers.map(({ uid, createDate }) => ({ uid, time: createDate ?? '' })),
    signUps: signUps.map(({ uid }) => ({ uid, time: came.get(uid)! })),
  }
}

export function figuresOf(
  platform: Rows,
  spread: Spread,
  asked: { subject?: Subject; isPart?: boolean } = {},
): Figures {
  const { visits, forwards, deeds } = spread
  const visitors = firstOfEach(visits)
  const did = (behaviour: number, type?: number) =>
    times(
      deeds.filter(
        ({ record }) => same(record.behaviorType, behaviour) && (!type || same(record.type, type)),
      ),
    )
  const { bought, leads, signUps } = businessOf(platform, spread, asked)
  return {
    share: times(forwards),
    sharePerson: times(firstOfEach(forwards)),
    browse: times(visits),
    reach: times(visitors),
    person: times(visitors.filter((visit) => isNewcomer(platform, visit))),
    lock: times(visitors.filter((visit) => isLocked(platform, visit, forwards))),
    thumbs: did(3),
    userShare: times(forwards.filter(({ parent }) => parent)),
    card: did(14, 7),
    product: did(14, 1),
    service: did(14, 20),
    buyProduct: times(bought),
    submitForm: times(leads),
    submitEnlist: times(signUps),
  }
}

/** The four measures of lists. */
export const measured = ({ browse, reach, person, lock }: Figures) => ({
  browse: browse.length,
  reach: reach.length,
  person: person.length,
  lock: lock.length,
})
