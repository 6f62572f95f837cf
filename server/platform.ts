import { Hono } from 'hono'
import type { User } from '@/records/user'
import { dateText } from '@/rules/dates'
import { readJson } from '@/rules/loose'
import type { Role } from './backstage'
import { filesInMemory, type Files } from './files'
import { brief } from './lines'
import { asNamedNow } from './formerAccounts'
import { people, tokens, type Token } from './people'
import { OUTSIDE, Refusal, refuse, type Table } from './table'

/**
 * What a person or a test does to a path: answer late or otherwise, fail, refuse the token, never answer
 * and do nothing, or do the work and lose the answer.
 */
export interface Fault {
  path: string
  kind: 'slow' | 'fail' | 'refuse' | 'rejected' | 'silent' | 'lost' | 'answer'
  ms?: number
  message?: string
  /** What is answered in place of the records. */
  data?: unknown
  /** How many calls it hits; all of them when missing. */
  times?: number
}

const DAY = 86_400_000
/** The app's own ids are half as long. */
const LONGEST_CALL_ID = 64

export interface SavedPlatform {
  /** The one that the daily tables speak of. */
  day: string
  dailyTables: string[]
  lastId: number
  rows: Record<string, unknown[]>
  /** Ids of the demo rows that each table has been given. */
  given?: Record<string, unknown[]>
}

export interface PlatformOptions {
  now?: () => number
  saved?: SavedPlatform
  /**
   * Called after every call, since each may have changed something. One that was sent to do so is
   * answered when the promise ends: what somebody was told is there after any end of the server.
   */
  changed?: (isAwaited: boolean) => Promise<void> | void
  outside?: string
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
  readonly outside: string
  readonly files: Files
  private readonly rowsByTable: Record<string, unknown[]>
  private readonly given: Record<string, unknown[]>
  private readonly lookedAt = new Set<string>()
  private readonly dailyTables: Set<string>
  private readonly settings = new Set<string>()
  private day: string
  private readonly served = new Set<string>()
  private lastId: number

  constructor(private readonly options: PlatformOptions = {}) {
    this.now = options.now ?? Date.now
    this.outside = options.outside ?? 'http://127.0.0.1'
    this.files = options.files ?? filesInMemory()
    this.notesCalls = options.notesCalls ?? true
    this.rowsByTable = options.saved?.rows ?? {}
    this.given = options.saved?.given ?? {}
    this.lastId = options.saved?.lastId ?? 100_000
    this.dailyTables = new Set(options.saved?.dailyTables)
    this.day = options.saved?.day ?? this.today()
    this.beginDay()
  }

  /** What speaks of today is made anew when it is looked at next. */
  private beginDay(): void {
    const today = this.today()
    if (today === this.day) return
    this.day = today
    for (const name of [...this.dailyTables, ...this.settings]) {
      delete this.rowsByTable[name]
      this.lookedAt.delete(name)
    }
  }

  /** The living rows of a table: push, change or splice them. */
  rows = <T>(of: Table<T>): T[] => {
    if (!this.lookedAt.has(of.name)) this.lookAt(of)
    return this.rowsByTable[of.name] as T[]
  }

  /** Kept rows are joined by those that the demo has got since they were saved. */
  private lookAt<T>(of: Table<T>): void {
    this.lookedAt.add(of.name)
    if (of.daily) this.dailyTables.add(of.name)
    if (of.settings) this.settings.add(of.name)
    // What the rows share with the code would change for other platforms too.
    const demo = structuredClone(this.demoRows(of))
    const idOf = (row: unknown) => (row as { id?: unknown }).id
    const kept = of.settings ? undefined : this.rowsByTable[of.name]
    if (kept) {
      for (const row of kept) of.renew?.(row as T)
      const known = this.given[of.name] ?? kept.map(idOf)
      kept.push(...demo.filter((row) => idOf(row) && !known.includes(idOf(row))))
    } else this.rowsByTable[of.name] = demo
    this.given[of.name] = demo.map(idOf)
  }

  /** Some are made from what their people are called; nothing new is told of who has left since. */
  private demoRows<T>(of: Table<T>): T[] {
    if (of.name === people.name) return of.demo(this)
    const here = this.rows(people)
    const left = people.demo(this).filter(({ id }) => !here.some((person) => person.id === id))
    if (!left.length) return of.demo(this)
    const rows = (asked: Table<unknown>) =>
      asked.name === people.name ? [...here, ...left] : this.rows(asked)
    const before: Platform = Object.create(this, { rows: { value: rows } })
    return of.demo(before).filter((row) => !left.some(({ id }) => id === of.ownerOf?.(row)))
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

  /** What outlives a restart. */
  state(): SavedPlatform {
    const isKept = ([name]: [string, unknown]) => !this.settings.has(name)
    return {
      day: this.day,
      dailyTables: [...this.dailyTables],
      lastId: this.lastId,
      rows: Object.fromEntries(Object.entries(this.rowsByTable).filter(isKept)),
      given: this.given,
    }
  }

  /** "GET /api/config" … */
  get servedNames(): string[] {
    return [...this.served]
  }

  get servedPaths(): Set<string> {
    return new Set(this.servedNames.map((name) => name.split(' ')[1]!))
  }

  fetch = async (request: Request): Promise<Response> => this.app.fetch(request)

  /** Answers `handle`'s result in the platform's envelope, under the road's rules. */
  serve(method: Method, path: string, handle: Handler): void {
    const name = `${method} ${path}`
    if (this.served.has(name)) throw new Error(`two areas answer ${name}`)
    this.served.add(name)
    this.app.on(method, path, async (context) => {
      try {
        const { callId = '', ...data } = await readData(context.req.raw)
        if (isTooDeep(data)) refuse('提交的内容层级过多')
        if (String(callId).length > LONGEST_CALL_ID) refuse('请求编号过长')
        if (this.notesCalls) this.calls.push({ method, path: context.req.path, data })
        this.beginDay()
        for (const chore of this.chores) chore(this)
        const kept = this.asKept(data, this.outsideOrigin(context.req.raw))
        const sent = asNamedNow(this, { ...kept, ...context.req.param() })
        const call = new Call(this, context.req.raw, sent, String(callId))
        if (needsToken(path)) call.refuseStrangers()
        const answer = await handle(call)
        if (answer instanceof Response) return answer
        return this.envelope({ code: 0, msg: 'success', data: answer ?? null }, context.req.raw)
      } catch (error) {
        if (!(error instanceof Refusal)) throw error
        return this.envelope({ code: error.code, msg: error.message, data: null }, context.req.raw)
      } finally {
        const changes = method !== 'GET' || context.req.query('callId') !== undefined
        await this.options.changed?.(changes)
      }
    })
  }

  /** The app sends our own addresses back as it has got them; kept like this they hold wherever we are. */
  private asKept<T>(sent: T, origin: string): T {
    if (typeof sent === 'string') return sent.replaceAll(origin, OUTSIDE) as T
    if (Array.isArray(sent)) return sent.map((one) => this.asKept(one, origin)) as T
    if (sent?.constructor !== Object) return sent
    const fields = Object.entries(sent).map(([name, value]) => [name, this.asKept(value, origin)])
    return Object.fromEntries(fields) as T
  }

  private envelope(body: object, request: Request): Response {
    const origin = this.outsideOrigin(request)
    const text = JSON.stringify(body, this.writes)
      .replaceAll(OUTSIDE, origin)
      .replaceAll(encodeURIComponent(OUTSIDE), encodeURIComponent(origin))
    return new Response(text, { headers: { 'content-type': 'application/json;charset=UTF-8' } })
  }

  /** The app is served on localhost, outside pages and pictures on 127.0.0.1: two origins, one process. */
  outsideOrigin(request: Request): string {
    const url = new URL(request.url)
    if (url.hostname === 'localhost') return `${url.protocol}//127.0.0.1:${url.port}`
    return this.options.outside ?? url.origin
  }
}

export type Method = 'GET' | 'POST' | 'PUT'
export type Handler = (call: Call) => unknown

/** One call of the app: what it sent, and who sent it. */
export class Call {
  constructor(
    readonly platform: Platform,
    readonly request: Request,
    /** Query, body and path parameters in one record; forms and queries hold texts. */
    readonly data: Record<string, any>,
    /** The same when the app sends a call again whose answer it has lost. */
    readonly callId = '',
  ) {}

  get now(): number {
    return this.platform.now()
  }

  get tenant(): string {
    return this.request.headers.get('appId') ?? ''
  }

  get path(): string {
    return new URL(this.request.url).pathname
  }

  refuseStrangers(): void {
    void this.token
  }

  /** The token that was sent. One that was never given out is refused. */
  private get token(): Token {
    const sent = this.request.headers.get('authorityToken')
    return (
      this.rows(tokens).find((row) => row.token === sent) ?? refuse('登录已失效，请重新登录', 10021)
    )
  }

  /** Who is signed in; a visitor is known by his token. */
  get sender(): number | string {
    return this.token.uid ?? this.token.token
  }

  /** By what the call came, also of somebody whom nobody knows; it tells nothing of the token. */
  get writer(): number {
    return (this.token.id ??= this.newId())
  }

  /** Whoever signed in, or nobody for a visitor. */
  get visitor(): User | undefined {
    const { uid } = this.token
    return this.rows(people).find((person) => person.id === uid)
  }

  /** The signed-in user; the call of a visitor is sent to sign in. */
  get user(): User {
    return this.visitor ?? refuse('请先登录', 10020)
  }

  /** Who acts for a business: the call needs the token that a switch into the business role gives. */
  get staff(): User {
    return this.token.business ? this.user : refuse('请先切换到商家身份', 10020)
  }

  rows = <T>(of: Table<T>): T[] => this.platform.rows(of)

  /** Those of the signed-in user. */
  own = <T extends { uid?: number }>(of: Table<T>): T[] => {
    const { id } = this.user
    return this.rows(of).filter(({ uid }) => uid === id)
  }

  daysAgo = (days: number): string => this.platform.daysAgo(days)

  newId = (): number => this.platform.newId()

  /** One page of a list by the call's `page` (from 1) and `limit`. */
  page = <T>(list: T[]): T[] => {
    const limit = Math.max(1, Number(this.data.limit ?? this.data.size ?? 10))
    const page = Math.max(1, Number(this.data.page ?? 1))
    return list.slice((page - 1) * limit, page * limit)
  }

  /** What is typed or reported in a line; articles and lists have readers of their own. */
  text = (field: string): string => brief(String(this.data[field] ?? ''))

  /** A list is none, however long it would take to find out. */
  number = (field: string): number => {
    const value: unknown = this.data[field]
    return (typeof value !== 'object' && Number(value)) || 0
  }
}

export interface Paths {
  get: (path: string, handle: Handler) => void
  post: (path: string, handle: Handler) => void
  put: (path: string, handle: Handler) => void
  /** A POST that creates, books or toggles something: it is done once, however often it comes. */
  once: (path: string, handle: Handler) => void
  /** The same of a GET, which `utils/request/lostCalls` names. */
  getOnce: (path: string, handle: Handler) => void
  /** The same of a PUT. */
  putOnce: (path: string, handle: Handler) => void
  /** The same of a POST that also changes the record that `id` or `code` names: values that are set count as they come. */
  createOnce: (path: string, handle: Handler) => void
  platform: Platform
}

/** A file of `areas/`: the paths of one area of the platform. */
export type Area = (paths: Paths) => void
export const area = (build: Area): Area => build

/** The app's calls carry a token, but for the one that fetches it; outside pages have none. */
const needsToken = (path: string) =>
  /^\/(api|manage|area|baiduAI)\//.test(path) && path !== '/api/access_token'

/** Query and body in one record. Uploads are read by their own path. */
async function readData(request: Request): Promise<Record<string, any>> {
  const data: Record<string, any> = Object.fromEntries(new URL(request.url).searchParams)
  if (request.method === 'GET') return data
  const kind = request.headers.get('content-type') ?? ''
  if (kind.includes('multipart')) return data
  const body = await request.clone().text()
  if (!body) return data
  const sent = kind.includes('json')
    ? readJson<Record<string, any>>(body, {})
    : Object.fromEntries(new URLSearchParams(body))
  return { ...data, ...sent }
}

/** What is nested without end can't be saved. Lists and records also travel as their JSON text. */
function isTooDeep(sent: unknown, levels = 50): boolean {
  const isJson = typeof sent === 'string' && /^\s*[[{]/.test(sent)
  const value = isJson ? readJson<unknown>(sent, null) : sent
  if (typeof value !== 'object' || !value) return false
  return !levels || Object.values(value).some((inner) => isTooDeep(inner, levels - 1))
}

export { dateText }
