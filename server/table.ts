import type { Platform } from './platform'

/** Stands in texts of records for the origin that serves pictures and outside pages. */
export const OUTSIDE = 'https://outside.morvane.test'

/** A kind of record that the platform keeps, with the rows that a new platform starts with. */
export interface Table<T> {
  name: string
  demo: (platform: Platform) => T[]
  /** The demo rows speak of today: they are made anew each day. */
  daily: boolean
  /** Set up by the demo alone: nothing of it outlives a restart or the day. */
  settings: boolean
  /** Brings a row up to date that an earlier version of the server has kept. */
  renew?(row: T): void
  /** Whose a row is: it goes when he closes his account. */
  ownerOf?(row: T): unknown
  /** What there is one row of: where two accounts of one person both have it, the older one's stays. */
  onceBy?(row: T): unknown[]
  /** What that row takes over from the newer account's. */
  join?(kept: T, newer: T, platform: Platform): void
}

type Options<T> = Partial<Omit<Table<T>, 'name' | 'demo'>>

/** Where rows name a person, the table says whether they go with him, and what tells them apart without an id. */
type OptionsOf<T> = [Extract<keyof T, 'uid' | 'userId'>] extends [never]
  ? [options?: Options<T>]
  : [
      options: Options<T> &
        // What others go on reading stays.
        ({ ownerOf(row: T): unknown } | { stays: true }) &
        ('id' extends keyof T ? unknown : { onceBy(row: T): unknown[] }),
    ]

/** All that there are, by name. */
export const tables = new Map<string, Table<any>>()

export function table<T>(
  name: string,
  demo: (platform: Platform) => T[] = () => [],
  ...[options]: OptionsOf<T>
): Table<T> {
  const made: Table<T> = { name, demo, daily: false, settings: false, ...options }
  tables.set(name, made)
  return made
}

/** The row that stays gets what only the other one knows. */
export const fillGaps = <T extends object>(kept: T, newer: T) =>
  void Object.assign(kept, { ...newer, ...kept })

/** An answer with a code other than 0; the app shows its text to the user. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly code = 500,
  ) {
    super(message)
  }
}

export function refuse(message: string, code?: number): never {
  throw new Refusal(message, code)
}
