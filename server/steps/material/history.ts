/*
 * Turns visits, forwards, deeds and business results of one shared subject into a single dated
 * list of sentences. Each source is mapped to the same entry shape, with visitorOf adding who
 * acted and through whom he came; then the lists are joined, cut to 30 days and sorted. Two
 * spreads are in play: the one passed in decides what is told, while the whole one of the subject
 * is used to look up forwards and those they reached.
 */
import { same } from '@/rules/loose'
import type { Call } from '../../platform'
import { referrals } from '../../tables/account/accounts'
import { businessOf, isLocked, isNewcomer, SENT_FORM } from './figures'
import { isStaff, nameOf, personOf } from './persons'
import { spreadOf, type Spread, type Subject } from './spread'
import { knownSubject, nameOfSubject } from './subjects'

/** A deed as staff read it: visits, what visitors did, and what they brought the business. */
interface Entry {
  /**
   * Compared and sorted as text, so every source has to deliver the same sortable date format.
   */
  time: string
  kind: typeof VISIT | typeof DEED | typeof BUSINESS
  row: object
}
const VISIT = 1
const DEED = 2
const BUSINESS = 3
/** The kind of what is itself bought. */
const PRODUCT = 1

/**
 * The least that a visit, a forward, a deed and a business row share, so that entry can take any
 * of them.
 */
interface Doer {
  who: string
  uid?: number
  time: string
}

const verbs: Record<number, string> = { 2: '收藏了', 3: '点赞了', 4: '浏览了', 5: '分享了' }
/** On a card or a product that stands beside. */
const TAP = 14

/** What people did with something shared in the last 30 days, the newest first, each in a sentence. */
export function historyOf(call: Call, subject: Subject, spread: Spread, isPart: boolean): Entry[] {
  // The spread passed in may be a part; senders and reached visitors are looked up in the full
  // one.
  const whole = spreadOf(call, subject)
  const title = nameOfSubject(call, subject)
  const sentence = (kind: number, content?: string) => content || `${verbs[kind] ?? ''}《${title}》`
  // The extra fields come last, so a deed's own type replaces that of the subject.
  const entry = (doer: Doer, kind: Entry['kind'], more: object): Entry => ({
    time: doer.time,
    kind,
    row: {
      ...visitorOf(call, doer, spread, whole),
      type: subject.type,
      createDate: doer.time,
      ...more,
    },
  })

  const visits = spread.visits.map((visit) =>
    entry(visit, VISIT, {
      behaviorType: 4,
      content: sentence(4),
      readTime: visit.readTime,
      payDuration: visit.payDuration,
      ipRegion: visit.record.ipRegion,
    }),
  )
  const forwards = spread.forwards.map((forward) => {
    const came = whole.visits.filter(({ parent }) => parent === forward.code)
    // Keyed by visitor: three visits by two people give a total of 2 and two avatars.
    const reached = new Map(came.map((visit) => [visit.who, visit]))
    return entry(forward, DEED, {
      behaviorType: 5,
      content: sentence(5),
      code: forward.code,
      total: reached.size,
      avatarList: [...reached.values()].map(({ uid }) => personOf(call, uid).avatar ?? ''),
    })
  })
  // Forms that were sent in are told once, with the business that they bring.
  const deeds = spread.deeds
    .filter(({ record }) => !same(record.behaviorType, SENT_FORM))
    .map((deed) => {
      const { behaviorType, content, params, type } = deed.record
      // The record of a tap names the thing tapped, so it is looked up like a subject. Content
      // that was recorded wins over the sentence made here.
      const tapped = same(behaviorType, TAP) ? knownSubject(call, deed.record) : undefined
      const told = tapped && !content ? `点击了《${nameOfSubject(call, deed.record)}》` : content
      return entry(deed, DEED, {
        behaviorType,
        params: params || (tapped && JSON.stringify([{ pic: tapped.pic, title: tapped.title }])),
        type,
        content: sentence(Number(behaviorType), told),
      })
    })

  const { bought, leads, signUps } = businessOf(call, spread, { subject, isPart })
  // Business rows carry only a uid; as text it serves as the key by which visitorOf looks for the
  // visits.
  const business = (rows: Omit<Doer, 'who'>[], behaviorType: number, content: string) =>
    rows.map((row) =>
      entry({ ...row, who: String(row.uid ?? '') }, BUSINESS, { behaviorType, content }),
    )

  // A lead without a date has an empty time, which sorts before any date, so it falls out here.
  const since = call.daysAgo(30)
  return [
    ...visits,
    ...forwards,
    ...deeds,
    ...business(
      bought,
      9,
      same(subject.type, PRODUCT) ? `购买了《${title}》` : `购买了《${title}》里的商品`,
    ),
    ...business(leads, SENT_FORM, `在《${title}》填写了表单`),
    ...business(signUps, 10, `报名了《${title}》`),
  ]
    .filter(({ time }) => time >= since)
    .toSorted((a, b) => b.time.localeCompare(a.time))
}

/** Who has done it, how often he has come, and by whom. */
function visitorOf(call: Call, { who, uid }: Doer, { visits }: Spread, { forwards }: Spread) {
  // Visits come from the narrower spread, forwards from the whole one. The first visit in the list
  // decides who brought him and whether he was new.
  const own = visits.filter((visit) => visit.who === who)
  const first = own[0]
  const sharer = forwards.find(({ code }) => code === first?.parent)?.uid
  // Without a referral this becomes NaN, which equals no staff id, so no lock name is given.
  const owner = Number(call.rows(referrals).find((row) => row.uid === uid)?.pid)
  // Two visits on one day make isMany true but leave isRepeat false; that takes two different
  // days.
  return {
    ...personOf(call, uid),
    isMany: own.length > 1,
    isRepeat: new Set(own.map(({ time }) => time.slice(0, 10))).size > 1,
    isNews: !!first && isNewcomer(call, first),
    isLock: !!first && isLocked(call, first, forwards),
    lockName: isStaff(call, owner) ? nameOf(call, owner) : undefined,
    spreadUserId: sharer,
    spreadName: nameOf(call, sharer),
  }
}
