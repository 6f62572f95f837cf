import { showLoading, showToast } from '@/kit/dialogs'
import { late } from '@/kit/late'
import { nextChance, send as sendRequest, sendFile, type NetworkAnswer } from '@/kit/network'
import { topPage, type Page } from '@/kit/pages'
import { environment, public as settings } from './environment'
import { callIdOf, changesSomething } from './lostCalls'
import { failure, NO_ANSWER, open, type Reply } from './reply'
import {
  currentUser,
  hasChangedHands,
  isRejected,
  redirectIndex,
  signInEnds,
  signOut,
} from './session'
import { getStorage, removeStorage, setStorage } from './storage'
import { requestOf, tenant, visitorTokenRequest, type Asked, type Data, type Method } from './wire'

export type { Data, Reply }
/** Covers the page with "加载中", or with a text of its own, until the call has ended. */
export type Loading = boolean | string

const cover = (loading: Loading = false, page?: Page) =>
  loading ? showLoading(loading === true ? '加载中' : loading, true, page) : undefined

const isUserSide = (path: string) =>
  path.startsWith('/api') ||
  path === '/manage/company/industry' ||
  path === '/area/list' ||
  path.includes('/baiduAI')

// Tokens

/** A business path without a business token goes out as a visitor; this token is kept by nobody else. */
let businessVisitorToken = ''

type TokenKey = 'AUTH_TOKEN' | 'S_AUTH_TOKEN' | 'B_AUTH_TOKEN'

const tokenKey = (path: string, isShared: boolean): TokenKey =>
  isUserSide(path) ? (isShared ? 'S_AUTH_TOKEN' : 'AUTH_TOKEN') : 'B_AUTH_TOKEN'

const storedToken = (key: TokenKey): string =>
  getStorage<string>(key) || (key === 'B_AUTH_TOKEN' ? businessVisitorToken : '')

/** The window begins anew: what it has asked for is no more of interest. */
const NOBODY_ASKS = failure(NO_ANSWER, '页面已重新打开')

/** Waiting calls of one kind share one fetch. */
const fetches = new Map<string, Promise<Reply<string>>>()

/** The stored token, else a visitor's: of the given tenant, or of whichever is the current one. */
async function tokenFor(key: TokenKey, given?: string): Promise<Reply<string>> {
  if (hasChangedHands()) return NOBODY_ASKS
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
  const answer = await sendRequest(visitorTokenRequest(tenantId))
  if (!answer) {
    showToast('access_token 获取失败')
    return failure(NO_ANSWER)
  }
  const reply = open<string>(answer)
  if (!reply.ok) {
    showToast(reply.message)
    return reply
  }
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

// Acting for a business

const WEEK = 604_800_000
/** A token that ends sooner is renewed at once, or it could end under the user's hands. */
const SOON = 300_000

/** Customers' pages ask these business paths too: who acts for no business is a visitor there. */
const FOR_CUSTOMERS = ['/manage/program', '/manage/v3/im/em/userId']

const who = () => `${tenant()} ${currentUser()?.id}`
const switches = new Map<string, Promise<Reply<string>>>()

const keptBusinessToken = (): string => {
  const left = Number(getStorage('B_tokenExpires')) - Date.now()
  return left >= SOON ? getStorage('B_AUTH_TOKEN') : ''
}

/** The token by which the signed-in user acts for his business: the one he has, or a new one. */
export async function businessToken(): Promise<Reply<{ token: string; isNew: boolean }>> {
  if (hasChangedHands()) return NOBODY_ASKS
  const token = keptBusinessToken()
  if (token) return { ok: true, data: { token, isNew: false } }
  const name = who()
  const underWay = switches.get(name) ?? switchAccount().finally(() => switches.delete(name))
  switches.set(name, underWay)
  const reply = await underWay
  return reply.ok ? { ok: true, data: { token: reply.data, isNew: true } } : reply
}

async function switchAccount(): Promise<Reply<string>> {
  const asker = who()
  const path = '/api/v3/switch/account'
  const reply = await send<{ authToken?: string } | null>({ method: 'POST', path, tell: () => {} })
  if (!reply.ok && isRejected(reply.code)) return reply
  if (!reply.ok)
    return { ...failure(reply.code), bar: reply.status === 200 ? reply.message : undefined }
  const token = reply.data?.authToken
  // Somebody else may have signed in meanwhile.
  if (!token || asker !== who()) return failure(NO_ANSWER)
  setStorage('B_AUTH_TOKEN', token)
  setStorage('B_tokenExpires', Date.now() + WEEK)
  return { ok: true, data: token }
}

/** The token that a path goes out with. Who is signed in goes to business paths by his business's alone. */
function tokenOf(path: string): Promise<Reply<string>> {
  const key = tokenKey(path, false)
  const isVisitor = !currentUser()?.id || FOR_CUSTOMERS.includes(path)
  if (key !== 'B_AUTH_TOKEN' || isVisitor) return tokenFor(key)
  return businessToken().then((reply) => (reply.ok ? { ok: true, data: reply.data.token } : reply))
}

// Requests

/** Why a call has ended this very moment, where nobody has told the user. */
let untold = ''
export const justFailed = (): string => untold

/** Whoever waits for the call goes on before the next timer. */
function endsInSilence<T>(reply: Reply<T>): Reply<T> {
  if (reply.ok || (!reply.bar && (reply.message || isRejected(reply.code)))) return reply
  untold = reply.bar || '网络不给力，请稍后重试'
  setTimeout(() => (untold = ''))
  return reply
}

interface Call extends Asked {
  loading?: Loading
  /** Who asks: the mask is his. */
  page?: Page
  /** Tells the user why it was refused; a toast unless told otherwise. */
  tell?: (why: string) => void
}

async function exchange<T>(call: Call, token: string): Promise<Reply<T>> {
  const request = requestOf(call, token)
  if (!changesSomething(call)) return opened(await sendRequest(request))
  const { callId, wasLost, wasDone } = callIdOf(who(), call)
  const mark = `${request.address.includes('?') ? '&' : '?'}callId=${callId}`
  const reply = opened<T>(await sendRequest({ ...request, address: request.address + mark }))
  if (reply.ok) wasDone()
  else if (reply.code === NO_ANSWER) wasLost()
  return reply
}

const opened = <T>(answer?: NetworkAnswer): Reply<T> =>
  answer ? open<T>(answer) : failure(NO_ANSWER)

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

/**
 * A visitor's token and the one for the business end by themselves. Then it alone is dropped, and the
 * call goes out once more; a refusal of the new one means the person, not the token.
 */
function mayHaveEnded(key: TokenKey, token: string, person?: number): boolean {
  if (person !== currentUser()?.id || (person && key !== 'B_AUTH_TOKEN')) return false
  if (storedToken(key) === token) dropToken(key)
  return true
}

function dropToken(key: TokenKey): void {
  removeStorage(key)
  if (key === 'B_AUTH_TOKEN') businessVisitorToken = ''
}

async function send<T>(call: Call, isSecondTry = false): Promise<Reply<T>> {
  const { method, path, loading, page, tell = showToast } = call
  const key = tokenKey(path, false)
  const person = currentUser()?.id
  const token = await tokenOf(path)
  if (!token.ok) {
    const isAskedAgain = method === 'GET' && isRejected(token.code) && (await signInEnds())
    return isAskedAgain ? send(call) : endsInSilence(token)
  }
  const hide = cover(loading, page)
  const reply = await exchange<T>(call, token.data)
  hide?.()
  // Somebody has signed in meanwhile: this answer was a visitor's.
  if (method === 'GET' && !person && currentUser()?.id) return send(call)
  if (reply.ok) return reply
  if (!isRejected(reply.code)) {
    tell(reply.message)
    return endsInSilence(reply)
  }
  if (!isSecondTry && mayHaveEnded(key, token.data, person)) return send(call, true)
  if (person && key === 'B_AUTH_TOKEN') return endsInSilence({ ...reply, bar: reply.message })
  tokenRejected(key, token.data)
  // What is only read is asked for again, as a visitor or once somebody has signed in: the page
  // that he comes back to is not empty.
  const isAskedAgain = method === 'GET' && (!!person || (await signInEnds()))
  return isAskedAgain ? send(call) : reply
}

/**
 * The last call of a sign-in, which signs out or closes the account: nobody is sent to sign in by it. A
 * token that is refused has ended before.
 */
export async function endSignIn(path: string): Promise<'done' | 'hadEnded' | 'failed'> {
  const token = await tokenFor('AUTH_TOKEN')
  if (!token.ok) return 'failed'
  const hide = cover(true, topPage())
  const reply = await exchange({ method: 'POST', path }, token.data)
  hide?.()
  if (reply.ok) return 'done'
  if (isRejected(reply.code)) return 'hadEnded'
  showToast(reply.message)
  endsInSilence(reply)
  return 'failed'
}

/** A page that lacks an answer hears when the network has it. */
async function watchFor(call: Call, page: Page): Promise<void> {
  if (page.isLacking) return
  page.isLacking = true
  const ask = async () => {
    const reply = await send({ ...call, loading: false, tell: () => {} })
    if (!reply.ok && reply.code === NO_ANSWER) throw new Error(call.path)
  }
  await nextChance()
  if (page.isClosed) return
  await late(ask, { isOver: () => page.isClosed })
  if (!page.isClosed) page.reconnect()
}

const by =
  (method: Method) =>
  async <T = unknown>(
    path: string,
    data: Data = {},
    loading: Loading = false,
    page = topPage(),
    tell?: Call['tell'],
  ): Promise<Reply<T>> => {
    const call: Call = { method, path, data, loading, page, tell }
    const reply = await send<T>(call)
    const isLost = !reply.ok && reply.code === NO_ANSWER
    // The start asks before there is a page. Who has words of his own for a refusal only reads, also by POST.
    const lacking = page ?? topPage()
    if (lacking && isLost && (tell || !changesSomething(call))) void watchFor(call, lacking)
    return reply
  }
export const getRequest = by('GET')
export const postRequest = by('POST')
export const putRequest = by('PUT')
/** A like, a mark: the same call sets it and takes it back. `isSet` is what its user sees. */
export const toggle = (
  path: string,
  data: Data,
  isSet: boolean,
  loading: Loading = false,
  page = topPage(),
) => send({ method: 'POST', path, data, takesBack: isSet, loading, page })
export const putRequestJson = putRequest
export const postRequestJson = postRequest
export const postRequestLoding = <T = unknown>(path: string, data: Data = {}) =>
  postRequest<T>(path, data)
export const g = <T = unknown>(path: string, loading: Loading = false) =>
  getRequest<T>(path, {}, loading)
export const p = <T = unknown>(path: string, loading: Loading = false) =>
  postRequest<T>(path, {}, loading)

// Calls under the sharing tenant

/** Set by every accepted answer; a rejected token opens the sign-in page only when it is set. */
let maySignIn = false
export const forgetSharing = (): void => void (maySignIn = false)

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
  if (!reply.ok) showToast(reply.message)
  return endsInSilence(reply)
}

export const getRequestShared = <T = unknown>(
  path: string,
  data: Data = {},
  loading: Loading = false,
) => sharing<T>('GET', path, data, loading)
export const postRequestShared = <T = unknown>(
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
  isSecondTry = false,
): Promise<Reply<T>> {
  const key = tokenKey(path, false)
  const person = currentUser()?.id
  const token = await tokenOf(path)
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
    showToast('文件上传失败')
    return failure(answer.status)
  }
  const reply = open<T>(answer)
  if (reply.ok) return reply
  if (!isRejected(reply.code)) showToast(reply.message)
  else if (!isSecondTry && mayHaveEnded(key, token.data, person))
    return uploadFile(path, filePath, options, true)
  else if (!person || key !== 'B_AUTH_TOKEN') tokenRejected(key, token.data)
  return reply
}

function nameOf(filePath: string, type: string): string {
  const name = filePath.split('/').at(-1) ?? 'file'
  return name.includes('.') ? name : `${name}.${type.split('/').at(-1) || 'bin'}`
}
