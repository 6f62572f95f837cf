import type { Loose } from '@/records/loose'
import { readDate } from '@/rules/dates'
import { same } from '@/rules/loose'
import type { Platform } from '../../platform'
import { recorded } from '../../tables/material/behaviour'
import type { KeptBehaviour } from '../../tables/material/keptBehaviour'

/** What is shared: 8 a material by its code, 1 a product, 2 an activity … by its id. */
export interface Subject {
  type: Loose
  bindId: Loose
}

interface Act extends Subject {
  code: string
  /** Whoever isn't signed in is known by the code of his visit. */
  who: string
  uid?: number
  /** When it began. */
  time: string
  record: KeptBehaviour
}
/** Somebody has opened it; a page that was covered meanwhile is still one visit. */
export interface Visit extends Act {
  /** The code of the forward that brought him. */
  parent: string
  /** The product that he has landed on, where a link or a poster's code leads to one. */
  productId?: Loose
  readTime: number
  payDuration: number
  duration: number
}
/** Somebody has sent it on. */
export interface Forward extends Act {
  /** The code of the forward by which he had come himself. */
  parent: string
}
export interface Spread {
  visits: Visit[]
  forwards: Forward[]
  /** What else visitors did: likes, taps on cards and products, forms. */
  deeds: Act[]
}

const VISIT = 4
const FORWARD = 5
const STEPS = [VISIT, FORWARD]
const PRODUCT = 1
/** What a page reports that shows nothing of its own. */
const PAGE = 14
/** One sending can be reported twice; whoever sends on later goes on with his code, nobody else does. */
const AT_ONCE = 3000
/** 2 collects, 3 likes. */
const LIKINGS = [2, 3]

const about =
  ({ type, bindId }: Subject) =>
  (record: Subject) =>
    same(record.type, type) && same(record.bindId, bindId)

/** How something went from one to the next, the oldest first. Every figure about it is counted here. */
export function spreadOf(platform: Pick<Platform, 'rows'>, subject: Subject): Spread {
  const all = recorded(platform)
  const isOwn = about(subject)
  const own = all.filter(isOwn)
  const isStep = ({ behaviorType }: KeptBehaviour) => STEPS.includes(Number(behaviorType))
  const codes = new Set(own.filter(isStep).map(({ code }) => code))
  const related = all.filter(({ code }) => codes.has(code))
  // Who signs in while he reads is known by his later records.
  const users = new Map(related.flatMap(({ code, uid }) => (uid ? [[code, Number(uid)]] : [])))

  const act = (record: KeptBehaviour): Act => {
    const uid = Number(record.uid) || users.get(record.code)
    const time = record.startTime || record.createDate
    return { ...subject, code: record.code, uid, who: String(uid ?? record.code), time, record }
  }
  // A post's link leads to a page that isn't about it: the code of the forward tells who came by it.
  const sent = new Set(
    own.filter(({ behaviorType }) => same(behaviorType, FORWARD)).map(({ code }) => code),
  )
  const isByLink = ({ type, code, parentCode }: KeptBehaviour) =>
    same(type, PAGE) && sent.has(parentCode) && !codes.has(code)
  const found = new Map<string, KeptBehaviour[]>()
  for (const record of all)
    if (same(record.behaviorType, VISIT) && (isOwn(record) || isByLink(record)))
      found.set(record.code, [...(found.get(record.code) ?? []), record])

  const landedOn = new Map(
    related
      .filter(({ type, behaviorType }) => same(type, PRODUCT) && same(behaviorType, VISIT))
      .map(({ code, bindId }) => [code, bindId]),
  )

  const visits = [...found.values()].map((records): Visit => {
    const sum = (value: (record: KeptBehaviour) => unknown) =>
      records.reduce((total, record) => total + (Number(value(record)) || 0), 0)
    const most = (value: (record: KeptBehaviour) => unknown) =>
      Math.max(...records.map((record) => Number(value(record)) || 0))
    return {
      ...act(records[0]!),
      parent: records.find(({ parentCode }) => parentCode)?.parentCode ?? '',
      productId: landedOn.get(records[0]!.code),
      readTime: sum(({ readTime }) => readTime),
      payDuration: most(({ play }) => play?.payDuration),
      duration: most(({ play }) => play?.duration),
    }
  })

  const latest = new Map<string, number>()
  const isNew = ({ code, createDate }: KeptBehaviour) => {
    const time = readDate(createDate).getTime()
    const isAnother = time - (latest.get(code) ?? 0) > AT_ONCE
    latest.set(code, time)
    return isAnother
  }
  const sendings = own.filter((record) => same(record.behaviorType, FORWARD) && isNew(record))
  const senders = new Map(sendings.toReversed().map((record) => [record.code, act(record).who]))
  const isSenders = (record: KeptBehaviour) => senders.get(record.code) === act(record).who
  const forwards = sendings.filter(isSenders).map((record): Forward => {
    const forward = act(record)
    // What was sent from the share sheet belongs under the visit that its sender had made before.
    const visit =
      visits.find(({ code }) => code === forward.code) ??
      visits.findLast(({ who, time }) => who === forward.who && time <= record.createDate)
    const parent = record.parentCode || visit?.parent || ''
    return { ...forward, parent: parent === forward.code ? '' : parent }
  })

  // A like is for the thing itself; a tap on a card or a product belongs to what it stands beside.
  const deeds = all
    .filter(
      (record) =>
        !isStep(record) &&
        (isOwn(record) ||
          (codes.has(record.code) && !LIKINGS.includes(Number(record.behaviorType)))),
    )
    .map(act)
  return { visits, forwards, deeds }
}

/** What came of some forwards: all who came by them, and by those who sent it on. */
export function spreadBy({ visits, forwards, deeds }: Spread, from: Forward[]): Spread {
  const codes = new Set(from.map(({ code }) => code))
  for (let size = 0; size !== codes.size;) {
    size = codes.size
    for (const { code, parent } of forwards) if (codes.has(parent)) codes.add(code)
  }
  const came = visits.filter(({ parent }) => codes.has(parent))
  const visited = new Set(came.map(({ code }) => code))
  return {
    visits: came,
    forwards: forwards.filter(({ code }) => codes.has(code)),
    deeds: deeds.filter(({ code }) => visited.has(code)),
  }
}

/** What came of one forward. Links of one code can't be told apart: who comes counts for the last sending before. */
export function spreadOfOne(whole: Spread, forward: Forward): Spread {
  const { code, time } = forward
  const sendings = whole.forwards.filter((each) => each.code === code)
  const [first] = sendings
  const next = sendings.find((each) => each.time > time)
  const isOfIt = (visit: Visit) =>
    visit.parent !== code ||
    ((forward === first || visit.time >= time) && (!next || visit.time < next.time))
  return spreadBy({ ...whole, visits: whole.visits.filter(isOfIt) }, [forward])
}

/** How often something was looked at, as its report says. */
export const viewsOf = (platform: Pick<Platform, 'rows'>, type: number, bindId: Loose): number =>
  spreadOf(platform, { type, bindId }).visits.length
