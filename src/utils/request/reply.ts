import type { NetworkAnswer } from '@/kit/network'
import { parse } from '@/rules/loose'
import { refusalBy } from '@/rules/refusals'

/**
 * Every call settles: with the payload, or with a failure. Whoever waits for it has been told of that one;
 * where a page only reads, it shows itself what it lacks.
 */
export type Reply<T> = { ok: true; data: T } | Failure

export interface Failure {
  ok: false
  why: Why
  /** In the server's words, where it has any. */
  message: string
}

/** Why a call has failed: whoever asks what to do about it reads this. */
export type Why =
  /** Nobody has decided anything: it may be had a moment later, or have been done all the same. */
  | 'lost'
  /** The server says no, for now. */
  | 'refused'
  /** There is no such thing any more. */
  | 'gone'
  /** It is not for this user. */
  | 'barred'
  /** The server doesn't know him any more, or has never done. */
  | 'signedOut'

export const failure = (why: Why, message = ''): Failure => ({ ok: false, why, message })

/** Asking again doesn't change it: the server's words take the record's place. */
export const isFinal = (failed?: Failure): boolean =>
  failed?.why === 'gone' || failed?.why === 'barred'

/** The server has decided: there is nothing to wait for, as there is with an answer that got lost. */
export const isRefusal = (failed?: Failure): boolean => failed?.why === 'refused' || isFinal(failed)

/** The server does not take the token: the sign-in has lapsed, or there was none. */
export const isRejected = (code: unknown): boolean => code === 10020 || code === 10021

/** Too many calls, or a server or gateway that has given up: what was asked for may yet be done. */
const isUndecided = (status: number) => status === 429 || status >= 500

interface Envelope {
  code: number
  msg?: string
  data?: unknown
}

/** Unpacks the server's envelope. */
export function open<T>({ status, text }: NetworkAnswer): Reply<T> {
  let body: Partial<Envelope> & { message?: string }
  try {
    body = parse(text) ?? {}
  } catch {
    return failure('lost')
  }
  if (status !== 200)
    return failure(isUndecided(status) ? 'lost' : refusalBy(body.message), body.message)
  const code = Number(body.code)
  if (Number.isNaN(code)) return failure('lost', body.msg)
  if (code !== 0) return failure(isRejected(code) ? 'signedOut' : refusalBy(body.msg), body.msg)
  // An answer without a record is null, whether or not it names one.
  const { data = null } = body
  try {
    return { ok: true, data: withoutGaps(payload(data) as T) }
  } catch {
    return failure('lost')
  }
}

/** A record may come as JSON text. */
export const payload = (data: unknown): unknown =>
  typeof data === 'string' && data.startsWith('{') ? parse(data) : data

/** A missing row costs a list that row, not its page. */
function withoutGaps<T>(data: T): T {
  if (Array.isArray(data)) return data.filter((row) => row != null) as T
  const { list } = (data ?? {}) as { list?: unknown }
  return Array.isArray(list) ? { ...data, list: withoutGaps(list) } : data
}
