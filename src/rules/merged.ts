/** A field that two people have changed, and not to the same value. */
export interface Clash {
  /** The names of its fields and the keys of its rows, from the outside in. */
  path: string[]
  own: unknown
  now: unknown
  /** The rows of lists that hold it, as the user has them. */
  rows: unknown[]
}

export interface ListRules {
  /**
   * What tells the rows of a list apart, where it isn't their id; those without it are known by all that
   * they hold.
   */
  keyOf?: (row: Record<string, unknown>, place: number) => unknown
  /** Fields that are one value, though a list or a record holds it: a region, the two days of a period. */
  whole?: string[]
}

interface Merging<T> extends ListRules {
  /** What he has sent last: where it stands there by now, he goes on from it, though its answer was lost. */
  sent?: T
  /** Paths of clashes, as `pathText` writes them, in which the other's value holds. */
  givenWay?: Set<string>
}

export const pathText = (path: string[]): string => path.join('/')

/** A value as its user began with it, as he has sent it last, as he has it, and as it is meanwhile. */
interface Versions<T = unknown> {
  base: T
  sent: T
  own: T
  now: T
}

/** Where it stands. */
type Place = Pick<Clash, 'path' | 'rows'>

/**
 * What becomes of a record that its user has changed while others did: `base` is what he began with, `own`
 * what he made of it, `now` what it is meanwhile. What he hasn't touched is as it is now; lists keep what
 * others have added and lose what they have taken out. Where both have changed a field, his value stands,
 * and the clash is told, as are rows that he has changed and others have taken out.
 */
export function merged<T>(
  base: T,
  own: T,
  now: T,
  { keyOf = (row) => row.id, whole = [], givenWay, sent = base }: Merging<T> = {},
  start: string[] = [],
): { value: T; clashes: Clash[]; gone: unknown[] } {
  const clashes: Clash[] = []
  const gone: unknown[] = []

  function merge(value: Versions, place: Place): unknown {
    const { base, sent, own, now } = value
    if (alike(own, base) && alike(own, sent)) return now
    if ([base, sent, own].some((known) => meansTheSame(now, known))) return own
    if (!whole.includes(place.path.at(-1)!)) {
      if (Array.isArray(own) && Array.isArray(now)) return mergeLists(inEach(value, listOf), place)
      if (isRecord(own) && isRecord(now)) return mergeRecords(inEach(value, fieldsOf), place)
    }
    if (alike(own, base) || givenWay?.has(pathText(place.path))) return now
    clashes.push({ ...place, own, now })
    return own
  }

  function mergeRecords(records: Versions<Fields>, { path, rows }: Place): Fields {
    const names = new Set([...Object.keys(records.now), ...Object.keys(records.own)])
    const fields = [...names].map((name) => {
      const field = inEach(records, (record) => record[name])
      return [name, merge(field, { path: [...path, name], rows })]
    })
    return Object.fromEntries(fields.filter(([, value]) => value !== undefined))
  }

  function mergeLists(lists: Versions<unknown[]>, { path, rows }: Place): unknown[] {
    const byKeys = inEach(lists, byKey)
    const { base, sent, own, now } = byKeys
    // What he has added or taken out himself, and sent, others haven't.
    for (const key of base.keys()) if (!sent.has(key) && !now.has(key)) base.delete(key)
    for (const [key, row] of sent) if (!base.has(key) && now.has(key)) base.set(key, row)

    const kept = [...own].flatMap(([key, mine]) => {
      if (now.has(key)) {
        const row = inEach(byKeys, (list) => list.get(key))
        return [merge(row, { path: [...path, key], rows: [...rows, mine] })]
      }
      if (!base.has(key)) return [mine]
      // Somebody has taken it out.
      if (!alike(mine, base.get(key))) gone.push(base.get(key))
      return []
    })
    const added = [...now].filter(([key]) => !own.has(key) && !base.has(key))
    return [...kept, ...added.map(([, row]) => row)]
  }

  const byKey = (rows: unknown[]): Map<string, unknown> =>
    new Map(
      rows.map((row, place) => {
        const key = isRecord(row) ? keyOf(row, place) : undefined
        return [String(isEmpty(key) ? textOf(row) : key), row]
      }),
    )

  const value = merge({ base, sent, own, now }, { path: start, rows: [] }) as T
  return { value, clashes, gone }
}

const inEach = <A, B>({ base, sent, own, now }: Versions<A>, of: (value: A) => B): Versions<B> => ({
  base: of(base),
  sent: of(sent),
  own: of(own),
  now: of(now),
})

type Fields = Record<string, unknown>
const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value)
const fieldsOf = (value: unknown): Fields => (isRecord(value) ? value : {})
const listOf = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])
const isEmpty = (value: unknown) => value == null || value === ''

/** 128 and "128.00", or a number with blanks in it: a server writes down what it got in its own way. */
function meansTheSame(one: unknown, other: unknown): boolean {
  if (typeof one === 'object' || typeof other === 'object') return alike(one, other)
  const [a, b] = [one, other].map((value) => String(value ?? '').replace(/\s/g, ''))
  return a === b || (!!a && !!b && Number(a) === Number(b))
}

/** Whether two values say the same: 5 and "5" do, and a field that is missing says what an empty one does. */
export const alike = (one: unknown, other: unknown): boolean => textOf(one) === textOf(other)

const textOf = (value: unknown): string =>
  JSON.stringify(value ?? '', (_, part) =>
    typeof part === 'number'
      ? String(part)
      : isRecord(part)
        ? Object.fromEntries(
            Object.entries(part)
              .filter(([, field]) => !isEmpty(field))
              .sort(([a], [b]) => (a < b ? -1 : 1)),
          )
        : part,
  )
