import { Hono } from 'hono'
import { dateText } from '@/rules/dates'
import { answerOf } from './answering'
import type { Role } from './backstage'
import type { Fault } from './faults'
import { filesInMemory, type Files } from './files'
import { KeptRows, type SavedRows } from './keptRows'
import type { Handler, Method } from './paths'

// What areas, steps and tables need of the platform has this one door.
export { dateText }
export { Call } from './call'
export { area } from './paths'

const DAY = 86_400_000

export interface SavedPlatform extends SavedRows {
  lastId: number
}

export interface PlatformOptions {
  now?: () => number
  saved?: SavedPlatform
  /**
   * Called after every call, since each may have changed something. One that was sent to do so is
   * answered when the promise ends, and fails with it: what somebody was told is there after any end of
   * the server.
   */
  changed?: (isAwaited: boolean) => Promise<void> | void
  /** Where films and other uploads are kept. */
  files?: Files
  /** Whether what was asked for is noted, as tests read it. */
  notesCalls?: boolean
}

/** The stand-in for the platform server: its records, its clock and its paths. */
export class Platform {
  readonly app = new Hono()
  readonly faults: Fault[] = []
  readonly notesCalls: boolean
  /** Paths that were asked for though nobody built them. */
  readonly unknownPaths: string[] = []
  /** Every answered call, newest last. */
  readonly calls: { method: string; path: string; data: Record<string, any> }[] = []
  /** What the backstage page can do for the other side; areas add theirs. */
  readonly roles: Role[] = []
  /** What time brings about by itself; it is caught up with before every call. */
  readonly chores: ((platform: Platform) => void)[] = []
  /** How a field is written into an answer, where that is not as it is kept. */
  writes?: (name: string, value: unknown) => unknown
  readonly now: () => number
  readonly files: Files
  /** The living rows of a table: push, change or splice them. */
  rows: KeptRows['of']
  private readonly kept: KeptRows
  private readonly served = new Set<string>()
  private lastId: number

  constructor(private readonly options: PlatformOptions = {}) {
    this.now = options.now ?? Date.now
    this.files = options.files ?? filesInMemory()
    this.notesCalls = options.notesCalls ?? true
    this.lastId = options.saved?.lastId ?? 100_000
    this.kept = new KeptRows(this, options.saved)
    this.rows = this.kept.of
  }

  newId = (): number => ++this.lastId

  /** For what whoever knows the id may take: nobody can guess it. */
  secretId = (): number => {
    const [high = 0, low = 0] = crypto.getRandomValues(new Uint32Array(2))
    return (high % 0x10_0000) * 0x1_0000_0000 + low
  }

  today(): string {
    return this.daysAgo(0).slice(0, 10)
  }

  /** The moment so many days ago as records write it; a day to come when negative. */
  daysAgo = (days: number): string => dateText(this.now() - days * DAY)

  /** Does what time has brought about since the last call. */
  catchUp(): void {
    this.kept.beginDay()
    for (const chore of this.chores) chore(this)
  }

  /** What outlives a restart. */
  state(): SavedPlatform {
    return { ...this.kept.toSave(), lastId: this.lastId }
  }

  /** "GET /api/config" … */
  get servedNames(): string[] {
    return [...this.served]
  }

  get servedPaths(): Set<string> {
    return new Set(this.servedNames.map((name) => name.split(' ')[1]!))
  }

  serve(method: Method, path: string, handle: Handler): void {
    const name = `${method} ${path}`
    if (this.served.has(name)) throw new Error(`two areas answer ${name}`)
    this.served.add(name)
    this.app.on(method, path, async (context) => {
      try {
        return await answerOf(this, path, context, handle)
      } finally {
        await this.options.changed?.(method !== 'GET' || context.req.query('callId') !== undefined)
      }
    })
  }

  fetch = async (request: Request): Promise<Response> => this.app.fetch(request)
}
