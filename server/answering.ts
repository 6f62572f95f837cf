import type { Context } from 'hono'
import { readJson } from '@/rules/loose'
import { Call } from './call'
import { asNamedNow } from './formerAccounts'
import type { Handler } from './paths'
import type { Platform } from './platform'
import { OUTSIDE, Refusal, refuse } from './table'

/** How a call is read, and how what a path makes of it is written: in the platform's envelope. */

/** The app's own ids are half as long. */
const LONGEST_CALL_ID = 64

export async function answerOf(
  platform: Platform,
  path: string,
  { req }: Context,
  handle: Handler,
): Promise<Response> {
  const origin = outsideOrigin(req.url)
  const envelope = (code: number, msg: string, data: unknown) =>
    new Response(written({ code, msg, data }, origin, platform.writes), {
      headers: { 'content-type': 'application/json;charset=UTF-8' },
    })
  try {
    const { callId = '', ...data } = await readData(req.raw)
    if (isTooDeep(data)) refuse('提交的内容层级过多')
    if (String(callId).length > LONGEST_CALL_ID) refuse('请求编号过长')
    if (platform.notesCalls) platform.calls.push({ method: req.method, path: req.path, data })
    platform.catchUp()
    const sent = asNamedNow(platform, { ...asKept(data, origin), ...req.param() })
    const call = new Call(platform, req.raw, sent, String(callId))
    if (needsToken(path)) call.refuseStrangers()
    const answer = await handle(call)
    return answer instanceof Response ? answer : envelope(0, 'success', answer ?? null)
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return envelope(error.code, error.message, null)
  }
}

/** The app's calls carry a token, but for the one that fetches it; outside pages have none. */
export const needsToken = (path: string) =>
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

/** The app is served on localhost, outside pages and pictures on 127.0.0.1: two origins, one process. */
function outsideOrigin(address: string): string {
  const { protocol, hostname, port, origin } = new URL(address)
  return hostname === 'localhost' ? `${protocol}//127.0.0.1:${port}` : origin
}

/** The app sends our own addresses back as it has got them; kept like this they hold wherever we are. */
function asKept<T>(sent: T, origin: string): T {
  if (typeof sent === 'string') return sent.replaceAll(origin, OUTSIDE) as T
  if (Array.isArray(sent)) return sent.map((one) => asKept(one, origin)) as T
  if (sent?.constructor !== Object) return sent
  const fields = Object.entries(sent).map(([name, value]) => [name, asKept(value, origin)])
  return Object.fromEntries(fields) as T
}

const written = (body: object, origin: string, writes: Platform['writes']) =>
  JSON.stringify(body, writes)
    .replaceAll(OUTSIDE, origin)
    .replaceAll(encodeURIComponent(OUTSIDE), encodeURIComponent(origin))
