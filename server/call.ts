import type { User } from '@/records/user'
import { brief } from './lines'
import { people, tokens, type Token } from './people'
import type { Platform } from './platform'
import { refuse, type Table } from './table'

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
