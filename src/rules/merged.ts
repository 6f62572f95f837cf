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

  function merge(
    base: unknown,
    own: unknown,
    now: unknown,
    sent: unknown,
    path: string[],
    rows: unknown[] = [],
  ): unknown {
    if (alike(own, base) && alike(own, sent)) return now
    if ([base, sent, own].some((known) => meansTheSame(now, known))) return own
    const isWhole = whole.includes(path.at(-1)!)
    if (!isWhole && Array.isArray(own) && Array.isArray(now))
      return mergeLists(listOf(base), own, now, listOf(sent), path, rows)
    if (!isWhole && isRecord(own) && isRecord(now))
      return mergeRecords(fieldsOf(base), own, now, fieldsOf(sent), path, rows)
    if (alike(own, base) || givenWay?.has(pathText(path))) return now
    clashes.push({ path, own, now, rows })
    return own
  }

  function mergeRecords(
    base: Fields,
    own: Fields,
    now: Fields,
    sent: Fields,
    path: string[],
    rows: unknown[],
  ): Fields {
    const names = new Set([...Object.keys(now), ...Object.keys(own)])
    const fields = [...names].map((name) => [
      name,
      merge(base[name], own[name], now[name], sent[name], [...path, name], rows),
    ])
    return Object.fromEntries(fields.filter(([, value]) => value !== undefined))
  }

  function mergeLists(
    base: unknown[],
    own: unknown[],
    now: unknown[],
    sent: unknown[],
    path: string[],
    rows: unknown[],
  ): unknown[] {
    const [before, mine, others, last] = [byKey(base), byKey(own), byKey(now), byKey(sent)]
    // What he has added or taken out himself, and sent, others haven't.
    for (const key of before.keys()) if (!last.has(key) && !others.has(key)) before.delete(key)
    for (const [key, row] of last) if (!before.has(key) && others.has(key)) before.set(key, row)
    const kept = [...mine].flatMap(([key, row]) => {
      const [former, theirs] = [before.get(key), others.get(key)]
      if (others.has(key))
        return [merge(former, row, theirs, last.get(key), [...path, key], [...rows, row])]
      if (!before.has(key)) return [row]
      // Somebody has taken it out.
      if (!alike(row, former)) gone.push(former)
      return []
    })
    const added = [...others].filter(([key]) => !mine.has(key) && !before.has(key))
    return [...kept, ...added.map(([, row]) => row)]
  }

  const byKey = (rows: unknown[]): Map<string, unknown> =>
    new Map(
      rows.map((row, place) => {
        const key = isRecord(row) ? keyOf(row, place) : undefined
        return [String(isEmpty(key) ? textOf(row) : key), row]
      }),
    )

  return { value: merge(base, own, now, sent, start) as T, clashes, gone }
}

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
