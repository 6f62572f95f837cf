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
  /** Whose a row is, in a table that tells of single people: it goes when he closes his account. */
  ownerOf?(row: T): unknown
}

export function table<T>(
  name: string,
  demo: (platform: Platform) => T[] = () => [],
  { daily = false, settings = false, renew }: Partial<Omit<Table<T>, 'name' | 'demo'>> = {},
): Table<T> {
  return { name, demo, daily, settings, renew }
}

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
