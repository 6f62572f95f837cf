import type { NetworkAnswer } from '@/kit/network'
import { parse } from '@/rules/loose'

/**
 * Every call settles: with the payload, or with a failure that the user has already been told of. What
 * gets no answer stays silent here; `useAction` speaks for what a tap has sent.
 */
export type Reply<T> = { ok: true; data: T } | Failure

export interface Failure {
  ok: false
  code: number
  message: string
  /** That of the transport, 0 when no answer came. */
  status: number
  /** Why this user gets no answer at all: his page says so, where the record would stand. */
  bar?: string
}

export const NO_ANSWER = -1
export const failure = (code: number, message = '', status = 0): Failure => ({
  ok: false,
  code,
  message,
  status,
})

/** Why a record can't be had, in the server's words; a broken road has none that would help. */
export const reasonOf = ({ bar, status, message }: Failure): string | undefined =>
  bar || (status === 200 && message ? message : undefined)

/** Nobody has decided anything: it may be had a moment later. */
export const isLost = ({ code, status }: Failure): boolean => code === NO_ANSWER || status >= 500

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
    return failure(NO_ANSWER, '', status)
  }
  if (status !== 200) return failure(status, body.message, status)
  if (Number(body.code) !== 0) return failure(Number(body.code), body.msg, status)
  // An answer without a record is null, whether or not it names one.
  const { data = null } = body
  try {
    return { ok: true, data: withoutGaps(payload(data) as T) }
  } catch {
    return failure(NO_ANSWER, '', status)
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
