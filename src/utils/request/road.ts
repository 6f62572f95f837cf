import { late } from '@/kit/late'
import { nextChance } from '@/kit/network'
import { topPage, type Page } from '@/kit/pages'
import { cover, exchange, sayWhy, sayWords, who, type Loading } from './exchange'
import { changesSomething } from './lostCalls'
import { failure, type Failure, type Reply } from './reply'
import { currentUser, hasChangedHands, signInEnds } from './session'
import { getStorage, setStorage } from './storage'
import {
  dropToken,
  NOBODY_ASKS,
  meaningOf,
  dropSignIn,
  tokenFor,
  tokenKey,
  type Sender,
} from './tokens'
import type { Asked, Data, Method } from './wire'

export type { Data, Loading, Reply }

// Acting for a business

const WEEK = 604_800_000
/** A token that ends sooner is renewed at once, or it could end under the user's hands. */
const SOON = 300_000

/** Customers' pages ask these business paths too: who acts for no business is a visitor there. */
const FOR_CUSTOMERS = ['/manage/program', '/manage/v3/im/em/userId']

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
  const silently = () => {}
  const reply = await postRequest<{ authToken?: string } | null>(
    path,
    {},
    false,
    topPage(),
    silently,
  )
  if (!reply.ok && (reply.message || reply.why !== 'refused')) return reply
  // Somebody else may have signed in meanwhile.
  if (asker !== who()) return failure('lost')
  const token = reply.ok && reply.data?.authToken
  if (!token) return failure('barred', '您没有权限')
  setStorage('B_AUTH_TOKEN', token)
  setStorage('B_tokenExpires', Date.now() + WEEK)
  return { ok: true, data: token }
}

/** The token that a path goes out with. Who is signed in goes to business paths by his business's alone. */
export function tokenOf(path: string): Promise<Reply<string>> {
  const key = tokenKey(path, false)
  const isVisitor = !currentUser()?.id || FOR_CUSTOMERS.includes(path)
  if (key !== 'B_AUTH_TOKEN' || isVisitor) return tokenFor(key)
  return businessToken().then((reply) => (reply.ok ? { ok: true, data: reply.data.token } : reply))
}

// Requests

interface Call extends Asked {
  loading?: Loading
  /** Who asks: the mask is his. */
  page?: Page
  /**
   * Tells the user why nothing comes of it; a toast unless told otherwise. Whoever waits under a mask, or
   * for what he changes, is told in any case, others what the server says.
   */
  tell?: (why: Failure) => void
}

async function send<T>(call: Call, isSecondTry = false): Promise<Reply<T>> {
  const { path, loading, page } = call
  const isAwaited = !!loading || changesSomething(call)
  const { tell = isAwaited ? sayWhy : sayWords } = call
  const isRead = call.method === 'GET'
  const person = currentUser()?.id
  const token = await tokenOf(path)
  if (!token.ok) {
    const isAskedAgain = isRead && token.why === 'signedOut' && (await signInEnds())
    if (isAskedAgain) return send(call)
    if (isAwaited) tell(token)
    return token
  }
  const sender: Sender = { key: tokenKey(path, false), token: token.data, person }
  const hide = cover(loading, page)
  const reply = await exchange<T>(call, token.data)
  hide?.()
  // Somebody has signed in meanwhile: this answer was a visitor's.
  if (isRead && !person && currentUser()?.id) return send(call)
  if (reply.ok) return reply
  const why = meaningOf(reply, sender, isSecondTry)
  if (why === 'tokenEnded') {
    dropToken(sender)
    return send(call, true)
  }
  if (why === 'signedOut') {
    // Whoever has done something there is still asked who he is.
    dropSignIn(sender, !!page && !page.isTop && !changesSomething(call))
    // What is only read is asked for again, as a visitor or once somebody has signed in: the page
    // that he comes back to is not empty.
    const isAskedAgain = isRead && (!!person || (await signInEnds()))
    return isAskedAgain ? send(call) : reply
  }
  const failed = { ...reply, why }
  // Where it is his token that was refused, the place of what is only read says so.
  if (isAwaited || reply.why !== 'signedOut') tell(failed)
  return failed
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
  if (reply.why === 'signedOut') return 'hadEnded'
  sayWhy(reply)
  return 'failed'
}

/** A page that lacks an answer hears when the network has it. */
async function watchFor(call: Call, page: Page): Promise<void> {
  if (page.isLacking) return
  page.isLacking = true
  const ask = async () => {
    const reply = await send({ ...call, loading: false, tell: () => {} })
    if (!reply.ok && reply.why === 'lost') throw new Error(call.path)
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
    const isLost = !reply.ok && reply.why === 'lost'
    // The start asks before there is a page.
    const lacking = page ?? topPage()
    if (lacking && isLost && !changesSomething(call)) void watchFor(call, lacking)
    return reply
  }
export const getRequest = by('GET')
export const postRequest = by('POST')
export const putRequest = by('PUT')
/** For a question that only decides which way to lead: refused once, it may still be answered. */
export async function askTwice<T>(ask: () => Promise<Reply<T>>): Promise<Reply<T>> {
  const reply = await ask()
  return !reply.ok && reply.why === 'refused' ? ask() : reply
}
/** Tells the server something that nobody waits for. */
export const report = <T = unknown>(path: string, data: Data = {}) =>
  postRequest<T>(path, data, false, topPage(), sayWords)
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
