import { people } from './people'
import type { Platform } from './platform'
import type { Table } from './table'

/** What of the rows outlives a restart. */
export interface SavedRows {
  /** The one that the daily tables speak of. */
  day: string
  dailyTables: string[]
  rows: Record<string, unknown[]>
  /** Ids of the demo rows that each table has been given. */
  given?: Record<string, unknown[]>
}

const idOf = (row: unknown) => (row as { id?: unknown }).id

/** The rows of all tables: what was saved, and what the demo adds when a table is looked at first. */
export class KeptRows {
  private readonly byTable: Record<string, unknown[]>
  private readonly given: Record<string, unknown[]>
  private readonly lookedAt = new Set<string>()
  private readonly dailyTables: Set<string>
  private readonly settings = new Set<string>()
  private day: string

  constructor(
    private readonly platform: Platform,
    saved?: SavedRows,
  ) {
    this.byTable = saved?.rows ?? {}
    this.given = saved?.given ?? {}
    this.dailyTables = new Set(saved?.dailyTables)
    this.day = saved?.day ?? platform.today()
    this.beginDay()
  }

  of = <T>(table: Table<T>): T[] => {
    if (!this.lookedAt.has(table.name)) this.lookAt(table)
    return this.byTable[table.name] as T[]
  }

  /** What speaks of today is made anew when it is looked at next. */
  beginDay(): void {
    const today = this.platform.today()
    if (today === this.day) return
    this.day = today
    for (const name of [...this.dailyTables, ...this.settings]) {
      delete this.byTable[name]
      this.lookedAt.delete(name)
    }
  }

  toSave(): SavedRows {
    const isKept = ([name]: [string, unknown]) => !this.settings.has(name)
    return {
      day: this.day,
      dailyTables: [...this.dailyTables],
      rows: Object.fromEntries(Object.entries(this.byTable).filter(isKept)),
      given: this.given,
    }
  }

  private lookAt<T>(table: Table<T>): void {
    const { name, daily, settings } = table
    this.lookedAt.add(name)
    if (daily) this.dailyTables.add(name)
    if (settings) this.settings.add(name)
    // What the rows share with the code would change for other platforms too.
    const demo = structuredClone(this.demoRows(table))
    const kept = settings ? undefined : this.byTable[name]
    if (kept) this.bringUpToDate(table, kept as T[], demo)
    else this.byTable[name] = demo
    this.given[name] = demo.map(idOf)
  }

  /** Kept rows are joined by those that the demo has got since they were saved. */
  private bringUpToDate<T>(table: Table<T>, kept: T[], demo: T[]): void {
    for (const row of kept) table.renew?.(row)
    const known = this.given[table.name] ?? kept.map(idOf)
    kept.push(...demo.filter((row) => idOf(row) && !known.includes(idOf(row))))
  }

  /** Some are made from what their people are called; nothing new is told of who has left since. */
  private demoRows<T>(table: Table<T>): T[] {
    const { platform } = this
    if (table.name === people.name) return table.demo(platform)
    const here = this.of(people)
    const left = people.demo(platform).filter(({ id }) => !here.some((person) => person.id === id))
    if (!left.length) return table.demo(platform)
    const rows = (asked: Table<unknown>) =>
      asked.name === people.name ? [...here, ...left] : this.of(asked)
    const before: Platform = Object.create(platform, { rows: { value: rows } })
    return table.demo(before).filter((row) => !left.some(({ id }) => id === table.ownerOf?.(row)))
  }
}
