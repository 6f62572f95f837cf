import { same } from '@/rules/loose'
import type { Platform } from '../../platform'
import { deeds } from './deeds'
import type { KeptBehaviour } from './keptBehaviour'

/** A card among people's deeds, and in the records of behaviour. */
const DEED = 23
export const CARD = 7
export const VIEW = 4
const FORWARD = 5
/** Only a forward goes by another number among the deeds. */
const FORWARD_DEED = 6

/** The links to a card name who has sent it, and no forward: all that one person has sent go by one code. */
const codeOf = (bindId: unknown, uid: unknown) => `card${bindId}by${uid}`

/** What people did with cards, which phones report by a road of its own, in the words of all other records. */
export const cardRecords = ({ rows }: Pick<Platform, 'rows'>): KeptBehaviour[] =>
  rows(deeds)
    .filter(({ type }) => type === DEED)
    .map(({ id, uid, behavior, bindId, createDate }) => {
      const isForward = behavior === FORWARD_DEED
      return {
        id,
        uid,
        behaviorType: isForward ? FORWARD : behavior,
        type: CARD,
        bindId,
        code: isForward ? codeOf(bindId, uid) : '',
        parentCode: '',
        createDate,
      }
    })

/** All records, with what people did with cards; who came by a card that was sent to him came by that forward. */
export function withCards(
  platform: Pick<Platform, 'rows'>,
  records: KeptBehaviour[],
): KeptBehaviour[] {
  // A view is on record as the visit of its page.
  const ofCards = cardRecords(platform).filter(({ behaviorType }) => behaviorType !== VIEW)
  if (!ofCards.length) return records
  const sent = new Set(ofCards.map(({ code }) => code).filter(Boolean))
  const linked = records.map((record) => {
    const code = codeOf(record.bindId, record.shareUid)
    return same(record.type, CARD) && sent.has(code) ? { ...record, parentCode: code } : record
  })
  const visits = new Map(
    linked
      .filter(({ type, behaviorType }) => same(type, CARD) && same(behaviorType, VIEW))
      .map(({ bindId, uid, code }) => [`${bindId} ${uid}`, code]),
  )
  // A like belongs to the visit that it was given on.
  const placed = ofCards.map((record) => ({
    ...record,
    code: record.code || visits.get(`${record.bindId} ${record.uid}`) || '',
  }))
  return [...linked, ...placed].toSorted((a, b) => a.createDate.localeCompare(b.createDate))
}
