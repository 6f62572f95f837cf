import { pastBehaviour } from '../../demo/material/behaviour'
import { same } from '@/rules/loose'
import type { Platform } from '../../platform'
import { table } from '../../table'
import { withCards } from './cardRecords'
import { materials } from './materials'
import type { KeptBehaviour } from './keptBehaviour'

export const behaviours = table<KeptBehaviour>('behaviours', () => [], { stays: true })

/** What the demo's customers did in the weeks before. */
export const before = table<KeptBehaviour>('pastBehaviours', pastBehaviour, { stays: true })

/**
 * What rankings count: whatever names it gives, each token is one visitor, and of what he does alike on
 * one day the first counts.
 */
export function countedOnce<Row>(
  rows: Row[],
  recordOf: (row: Row) => KeptBehaviour,
  alike: (row: Row) => unknown[] = () => [],
): Row[] {
  const known = new Set<string>()
  return rows.filter((row) => {
    const { writer, createDate } = recordOf(row)
    const deed = JSON.stringify([writer, createDate.slice(0, 10), ...alike(row)])
    return !writer || (!known.has(deed) && known.add(deed))
  })
}

/** Whoever signs in is known by what his phone reports from then on: what he did there before is his, too. */
function named(records: KeptBehaviour[]): KeptBehaviour[] {
  const users = new Map<number, KeptBehaviour['uid']>()
  const known = records.toReversed().map((record) => {
    const { writer, uid } = record
    if (!writer) return record
    if (uid) users.set(writer, uid)
    return uid ? record : { ...record, uid: users.get(writer) ?? uid }
  })
  return known.toReversed()
}

const WORDS = ['code', 'parentCode', 'typeName', 'content', 'params', 'pageUri', 'startTime']

const plainFields = (fields: object = {}) =>
  Object.entries(fields).flatMap(([name, value]) => {
    if (value === null || typeof value === 'object') return []
    return [[name, WORDS.includes(name) ? String(value) : value]]
  })

/** Anybody can report anything. What is no plain value counts as missing, and words are text. */
const readable = ({ play, ...record }: KeptBehaviour): KeptBehaviour => ({
  ...Object.fromEntries(plainFields(record)),
  play: Object.fromEntries(plainFields(play)),
})

const MATERIAL = 8
const PAGE = 14

/**
 * All that is on record, the oldest first. A page that reports itself though it shows a material speaks of
 * the material: what is sent on from there is read as that.
 */
export function recorded({ rows }: Pick<Platform, 'rows'>): KeptBehaviour[] {
  const codes = new Set<unknown>(rows(materials).map(({ code }) => code))
  return [...rows(before), ...withCards({ rows }, named(rows(behaviours).map(readable)))].map(
    (record) =>
      same(record.type, PAGE) && codes.has(record.bindId) ? { ...record, type: MATERIAL } : record,
  )
}
