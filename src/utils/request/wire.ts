import type { NetworkRequest } from '@/kit/network'
import { environment, public as settings } from './environment'
import { getStorage, setStorage } from './storage'

/** How calls go out. It knows no page and draws nothing, so that the first calls can leave early. */

export type Data = Record<string, unknown>
export type Method = NetworkRequest['method']

export interface Asked {
  method: Method
  path: string
  data?: Data
  /** Goes out under the tenant that shares are made with. */
  isShared?: boolean
  /** Of a call that is taken back by being made again: whether this one takes it back. */
  takesBack?: boolean
}

const FORM = 'application/x-www-form-urlencoded'
const JSON_TEXT = 'application/json;charset=UTF-8'

/** The current tenant; the build's own one is kept when none is stored. */
export function tenant(): string {
  const stored = getStorage<string>('appId')
  if (stored) return stored
  const own = environment().appId ?? ''
  setStorage('appId', own)
  return own
}

/** Fields that hold nothing are left out: missing ones, "undefined" and a single blank. */
function cleaned(data: Data): [string, unknown][] {
  return Object.entries(data).filter(
    ([, value]) => value !== undefined && value !== null && value !== 'undefined' && value !== ' ',
  )
}

function formText(fields: [string, unknown][]): string {
  const texts = fields.map(([key, value]) => [
    key,
    typeof value === 'object' ? JSON.stringify(value) : String(value),
  ])
  return new URLSearchParams(texts).toString()
}

export const visitorTokenRequest = (tenantId: string): NetworkRequest => ({
  address: `${environment().apiUrl}/api/access_token`,
  method: 'GET',
  headers: { 'content-type': FORM, appId: tenantId },
})

export function requestOf(
  { method, path, data = {}, isShared }: Asked,
  token: string,
): NetworkRequest {
  const isJson = path.includes('/v3')
  const fields = cleaned(data)
  const query = method === 'GET' && fields.length ? formText(fields) : ''
  return {
    address: `${environment().apiUrl}${path}${query && (path.includes('?') ? '&' : '?')}${query}`,
    method,
    headers: {
      'content-type': isJson ? JSON_TEXT : FORM,
      appId: isShared ? settings.appId : tenant(),
      authorityToken: token,
    },
    body:
      method === 'GET'
        ? undefined
        : isJson
          ? JSON.stringify(Object.fromEntries(fields))
          : formText(fields),
  }
}
