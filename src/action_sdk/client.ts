import { send } from '@/kit/network'
import { readStored, removeStored, writeStored } from '@/kit/storage'
import { deviceInfo } from '@/kit/system'
import { parse } from '@/rules/loose'
import { env, environment } from '@/utils/request/environment'
import { isRejected, payload } from '@/utils/request/reply'
import { currentTenant } from '@/utils/request/session'

/**
 * The road of behaviour records: beside the ordinary one, with a token of its own, and silent. What
 * goes wrong here is nobody's concern but the console's.
 */

const JSON_TEXT = 'application/json;charset=UTF-8'
const FORM = 'application/x-www-form-urlencoded'

/** What this layer stores belongs to the current tenant. */
const keyOf = (key: string) => `${env.NODE_ENV}_${currentTenant()}_${key}`

interface Entry {
  data: unknown
  /** In seconds since the epoch. */
  time: number
  /** In seconds; 0 for ever. */
  expire: number
}

export function setStorage(key: string, data: unknown, expire = 0): void {
  writeStored(keyOf(key), { data, time: Date.now() / 1000, expire } satisfies Entry)
}

export function getStorage<T>(key: string): T | null {
  const entry = readStored(keyOf(key)) as Entry | ''
  if (!entry) return null
  if (!entry.expire || Date.now() / 1000 - entry.time <= entry.expire) return entry.data as T
  removeStored(keyOf(key))
  return null
}

type Fields = Record<string, unknown>

interface Envelope {
  code?: number
  msg?: string
  message?: string
  data?: any
}

/** The server's envelope; nothing when no answer has come. */
async function exchange(
  method: 'GET' | 'POST',
  path: string,
  data: Fields,
  token = '',
): Promise<Envelope | undefined> {
  const filled = Object.entries(data).filter(([, value]) => value != null && value !== '')
  const query = new URLSearchParams(filled.map(([key, value]) => [key, String(value)]))
  const answer = await send({
    address: `${environment().apiUrl}${path}${method === 'GET' && filled.length ? `?${query}` : ''}`,
    method,
    headers: {
      'content-type': path.includes('/v3') ? JSON_TEXT : FORM,
      appId: currentTenant(),
      ...(token && { authorityToken: token }),
    },
    body: method === 'POST' ? JSON.stringify(Object.fromEntries(filled)) : undefined,
  })
  try {
    const body = answer && (parse(answer.text) as Envelope)
    return body && { ...body, data: payload(body.data) }
  } catch {
    return undefined
  }
}

/** Records sent at the same time share one fetch, by tenant. */
const fetches = new Map<string, Promise<string>>()

async function getToken(): Promise<string> {
  const stored = getStorage<string>('ACTION_TOKEN')
  if (stored) return stored
  const tenant = currentTenant()
  const fetching = fetches.get(tenant) ?? fetchToken(tenant)
  fetches.set(tenant, fetching)
  const token = await fetching
  fetches.delete(tenant)
  return token
}

async function fetchToken(tenant: string): Promise<string> {
  const reply = await exchange('GET', '/api/access_token', {})
  const token = String(reply?.data ?? '')
  if (token && tenant === currentTenant()) setStorage('ACTION_TOKEN', token)
  return token
}

async function call<T>(
  method: 'GET' | 'POST',
  path: string,
  data: Fields,
  isSecondTry = false,
): Promise<T | undefined> {
  const token = await getToken()
  const reply = token ? await exchange(method, path, data, token) : undefined
  if (!reply || reply.code === 0) return reply?.data
  if (isRejected(reply.code) && !isSecondTry) {
    if (getStorage('ACTION_TOKEN') === token) removeStored(keyOf('ACTION_TOKEN'))
    return call(method, path, data, true)
  }
  console.warn(`behaviour: ${path} was refused`, reply.msg ?? reply.message)
  return undefined
}

/** A plain server path, asked with this layer's token. */
export const getRequestAPI = <T>(path: string, data: Fields): Promise<T | undefined> =>
  call<T>('GET', path, data)

/** Sends a behaviour record through the gateway, with what the device says of itself. */
export function postRequest(uri: string, body: Fields): void {
  void call('POST', '/api/v3/application/public', {
    uri,
    code: 'sys.behavior.service',
    body: { ...body, ...deviceInfo() },
  })
}
