import { showLoading } from '@/kit/dialogs'
import { send as sendRequest, sendFile, type NetworkAnswer } from '@/kit/network'
import { topPage, type Page } from '@/kit/pages'
import { environment, public as settings } from './environment'
import { msg } from './notices'
import { currentUser, isRejected, redirectIndex, signInEnds, signOut } from './session'
import { getStorage, removeStorage, setStorage } from './storage'

/**
 * Every call settles: with the payload, or with a failure that the user has already been told of. What
 * gets no answer stays silent here; `useAction` speaks for what a tap has sent.
 */
export type Reply<T> =
  | { ok: true; data: T }
  /** `status` is that of the transport, 0 when no answer came. */
  | { ok: false; code: number; message: string; status: number }

export type Data = Record<string, unknown>
/** Covers the page with "加载中", or with a text of its own, until the call has ended. */
export type Loading = boolean | string
type Method = 'GET' | 'POST' | 'PUT'

const cover = (loading: Loading, page?: Page) =>
  loading ? showLoading(loading === true ? '加载中' : loading, true, page) : undefined

interface Envelope {
  code: number
  msg?: string
  data?: unknown
}

const FORM = 'application/x-www-form-urlencoded'
const JSON_TEXT = 'application/json;charset=UTF-8'
const NO_ANSWER = -1
const failure = (code: number, message = '', status = 0): Reply<never> => ({
  ok: false,
  code,
  message,
  status,
})

const isUserSide = (path: string) =>
  path.startsWith('/api') ||
  path === '/manage/company/industry' ||
  path === '/area/list' ||
  path.includes('/baiduAI')

/** The current tenant; the build's own one is kept when none is stored. */
function tenant(): string {
  const stored = getStorage<string>('appId')
  if (stored) return stored
  const own = environment().appId ?? ''
  setStorage('appId', own)
  return own
}

// Tokens

/** A business path without a business token goes out as a visitor; this token is kept by nobody else. */
let businessVisitorToken = ''

type TokenKey = 'AUTH_TOKEN' | 'S_AUTH_TOKEN' | 'B_AUTH_TOKEN'

const tokenKey = (path: string, isShared: boolean): TokenKey =>
  isUserSide(path) ? (isShared ? 'S_AUTH_TOKEN' : 'AUTH_TOKEN') : 'B_AUTH_TOKEN'

const storedToken = (key: TokenKey): string =>
  getStorage<string>(key) || (key === 'B_AUTH_TOKEN' ? businessVisitorToken : '')

/** Visitors' tokens that were given out since the app started. */
const newTokens = new Set<string>()

/** Waiting calls of one kind share one fetch. */
const fetches = new Map<string, Promise<Reply<string>>>()

/** The stored token, else a visitor's: of the given tenant, or of whichever is the current one. */
async function tokenFor(key: TokenKey, given?: string): Promise<Reply<string>> {
  const token = storedToken(key)
  if (token) return { ok: true, data: token }
  const tenantId = given ?? tenant()
  const name = `${key} ${tenantId}`
  const underWay =
    fetches.get(name) ?? fetchVisitorToken(key, tenantId).finally(() => fetches.delete(name))
  fetches.set(name, underWay)
  const fetched = await underWay
  return given || tenantId === tenant() ? fetched : tokenFor(key)
}

async function fetchVisitorToken(key: TokenKey, tenantId: string): Promise<Reply<string>> {
  const answer = await sendRequest({
    address: `${environment().apiUrl}/api/access_token`,
    method: 'GET',
    headers: { 'content-type': FORM, appId: tenantId },
  })
  if (!answer) {
    msg('access_token 获取失败')
    return failure(NO_ANSWER)
  }
  const reply = open<string>(answer)
  if (!reply.ok) {
    msg(reply.message)
    return reply
  }
  newTokens.add(reply.data)
  // Somebody may have signed in meanwhile; his token stays.
  const stored = storedToken(key)
  if (stored) return { ok: true, data: stored }
  if (key !== 'S_AUTH_TOKEN' && tenantId !== tenant()) return reply
  if (key === 'B_AUTH_TOKEN') businessVisitorToken = reply.data
  else setStorage(key, reply.data)
  return reply
}

/** Visitors' tokens are of no use under another tenant; a signed-in user keeps his own. */
export function forgetVisitorTokens(): void {
  businessVisitorToken = ''
  if (!currentUser()) removeStorage('AUTH_TOKEN')
}

/** The token for a path, fetched when none is stored; empty when none can be had. */
export async function getToken(tenantId = '', isShared = false, path = '/api'): Promise<string> {
  const reply = await tokenFor(tokenKey(path, isShared), tenantId || tenant())
  return reply.ok ? reply.data : ''
}

// Requests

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

/** A missing row costs a list that row, not its page. */
function withoutGaps<T>(data: T): T {
  if (Array.isArray(data)) return data.filter((row) => row != null) as T
  const { list } = (data ?? {}) as { list?: unknown }
  return Array.isArray(list) ? { ...data, list: withoutGaps(list) } : data
}

/** Unpacks the server's envelope. */
function open<T>({ status, text }: NetworkAnswer): Reply<T> {
  let body: Partial<Envelope> & { message?: string }
  try {
    body = JSON.parse(text) ?? {}
  } catch {
    return failure(NO_ANSWER, '', status)
  }
  if (status !== 200) return failure(status, body.message, status)
  if (Number(body.code) !== 0) return failure(Number(body.code), body.msg, status)
  const { data } = body
  if (typeof data !== 'string' || !data.startsWith('{'))
    return { ok: true, data: withoutGaps(data as T) }
  try {
    return { ok: true, data: withoutGaps(JSON.parse(data)) }
  } catch {
    return failure(NO_ANSWER, '', status)
  }
}

/** A call has ended without an answer this very moment, and nobody has told the user. */
let isUntold = false
export const hasJustFailed = (): boolean => isUntold

/** Whoever waits for the call goes on before the next timer. */
function endsInSilence<T>(reply: Reply<T>): Reply<T> {
  if (reply.ok || reply.message || isRejected(reply.code)) return reply
  isUntold = true
  setTimeout(() => (isUntold = false))
  return reply
}

interface Call {
  method: Method
  path: string
  data: Data
  /** Goes out under the tenant that shares are made with. */
  isShared: boolean
}

async function exchange<T>(
  { method, path, data, isShared }: Call,
  token: string,
): Promise<Reply<T>> {
  const isJson = path.includes('/v3')
  const fields = cleaned(data)
  const query = method === 'GET' && fields.length ? formText(fields) : ''
  const answer = await sendRequest({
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
  })
  return answer ? open<T>(answer) : failure(NO_ANSWER)
}

/**
 * The sign-in has lapsed. Only the token that was sent is dropped: a late answer to an old one
 * signs out nobody who has signed in since, and calls refused together open one sign-in page.
 */
function tokenRejected(key: TokenKey, token: string): void {
  if (storedToken(key) !== token) return
  businessVisitorToken = ''
  signOut()
  redirectIndex()
}

async function ordinary<T>(
  method: Method,
  path: string,
  data: Data,
  loading: Loading,
  /** Who asks: the mask is his. */
  page = topPage(),
): Promise<Reply<T>> {
  const key = tokenKey(path, false)
  const token = await tokenFor(key)
  if (!token.ok) return token
  const person = currentUser()
  const hide = cover(loading, page)
  const reply = await exchange<T>({ method, path, data, isShared: false }, token.data)
  hide?.()
  if (reply.ok) return reply
  if (!isRejected(reply.code)) {
    msg(reply.message)
    return endsInSilence(reply)
  }
  if (!person && !newTokens.has(token.data)) {
    // A visitor comes back after a long time: his old token says nothing of what he may see.
    if (storedToken(key) === token.data) removeStorage(key)
    return ordinary(method, path, data, loading, page)
  }
  tokenRejected(key, token.data)
  // What is only read is asked for again, as a visitor or once somebody has signed in: the page
  // that he comes back to is not empty.
  const isAskedAgain =
    method === 'GET' && key === 'AUTH_TOKEN' && (!!person || (await signInEnds()))
  return isAskedAgain ? ordinary(method, path, data, loading, page) : reply
}

const by =
  (method: Method) =>
  <T = any>(path: string, data: Data = {}, loading: Loading = false, page?: Page) =>
    ordinary<T>(method, path, data, loading, page)
export const getRequest = by('GET')
export const postRequest = by('POST')
export const putRequest = by('PUT')
export const putRequestJson = putRequest
export const postRequestJson = postRequest
export const postRequestLoding = <T = any>(path: string, data: Data = {}) =>
  postRequest<T>(path, data)
export const g = <T = any>(path: string, loading: Loading = false) =>
  getRequest<T>(path, {}, loading)
export const p = <T = any>(path: string, loading: Loading = false) =>
  postRequest<T>(path, {}, loading)

// Calls under the sharing tenant

/** Set by every accepted answer; a rejected token opens the sign-in page only when it is set. */
let maySignIn = false

async function sharing<T>(
  method: Method,
  path: string,
  data: Data,
  loading: Loading,
): Promise<Reply<T>> {
  const key = tokenKey(path, true)
  const token = await tokenFor(key, settings.appId)
  if (!token.ok) return token
  const hide = cover(loading)
  const reply = await exchange<T>({ method, path, data, isShared: true }, token.data)
  hide?.()
  if (!reply.ok && isRejected(reply.code)) {
    if (storedToken(key) === token.data) removeStorage(key)
    if (maySignIn) {
      maySignIn = false
      redirectIndex()
    }
    return reply
  }
  if (reply.ok || reply.status === 200) maySignIn = true
  if (!reply.ok) msg(reply.message)
  return endsInSilence(reply)
}

export const getRequestShared = <T = any>(
  path: string,
  data: Data = {},
  loading: Loading = false,
) => sharing<T>('GET', path, data, loading)
export const postRequestShared = <T = any>(
  path: string,
  data: Data = {},
  loading: Loading = false,
) => sharing<T>('POST', path, data, loading)

// Uploads

export interface UploadOptions {
  fileName?: string
  onProgress?: (share: number) => void
}

/** Uploads one chosen, drawn or downloaded file by its local address. */
export async function uploadFile<T = { src: string }>(
  path: string,
  filePath: string,
  options: UploadOptions = {},
): Promise<Reply<T>> {
  const key = tokenKey(path, false)
  const token = await tokenFor(key)
  if (!token.ok) return token
  const file = await fetch(filePath).then(
    (answer) => answer.blob(),
    () => undefined,
  )
  const answer =
    file &&
    (await sendFile({
      address: environment().apiUrl + path,
      headers: { appId: tenant(), authorityToken: token.data },
      file,
      fileName: options.fileName ?? nameOf(filePath, file.type),
      onProgress: options.onProgress,
    }))
  if (!answer) return endsInSilence(failure(NO_ANSWER))
  if (answer.status !== 200) {
    msg('文件上传失败')
    return failure(answer.status)
  }
  const reply = open<T>(answer)
  if (reply.ok) return reply
  if (isRejected(reply.code)) tokenRejected(key, token.data)
  else msg(reply.message)
  return reply
}

function nameOf(filePath: string, type: string): string {
  const name = filePath.split('/').at(-1) ?? 'file'
  return name.includes('.') ? name : `${name}.${type.split('/').at(-1) || 'bin'}`
}
