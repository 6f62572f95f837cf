import { showToast } from '@/kit/dialogs'
import { send } from '@/kit/network'
import { failure, open, type Failure, type Reply, type Why } from './reply'
import { currentUser, hasChangedHands, redirectIndex, signOut } from './session'
import { getStorage, removeStorage, setStorage } from './storage'
import { tenant, visitorTokenRequest } from './wire'

/** By which token a call goes out: its user's, his business's, or that of a visitor. */

const isUserSide = (path: string) =>
  path.startsWith('/api') ||
  path === '/manage/company/industry' ||
  path === '/area/list' ||
  path.includes('/baiduAI')

/** A business path without a business token goes out as a visitor; this token is kept by nobody else. */
let businessVisitorToken = ''

export type TokenKey = 'AUTH_TOKEN' | 'S_AUTH_TOKEN' | 'B_AUTH_TOKEN'

export const tokenKey = (path: string, isShared: boolean): TokenKey =>
  isUserSide(path) ? (isShared ? 'S_AUTH_TOKEN' : 'AUTH_TOKEN') : 'B_AUTH_TOKEN'

export const storedToken = (key: TokenKey): string =>
  getStorage<string>(key) || (key === 'B_AUTH_TOKEN' ? businessVisitorToken : '')

/** The window begins anew: what it has asked for is no more of interest. */
export const NOBODY_ASKS = failure('lost', '页面已重新打开')

/** Waiting calls of one kind share one fetch. */
const fetches = new Map<string, Promise<Reply<string>>>()

/** The stored token, else a visitor's: of the given tenant, or of whichever is the current one. */
export async function tokenFor(key: TokenKey, given?: string): Promise<Reply<string>> {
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
  const answer = await send(visitorTokenRequest(tenantId))
  if (!answer) {
    const notice = 'access_token 获取失败'
    showToast(notice)
    return failure('lost', notice)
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

/** By which token a call has gone out, and who was signed in then. */
export interface Sender {
  key: TokenKey
  token: string
  person?: number
}

/**
 * The sign-in has lapsed. Only the token that was sent is dropped: a late answer to an old one
 * signs out nobody who has signed in since, and calls refused together open one sign-in page. A visitor
 * who has gone on from where an account was needed goes on without.
 */
export function dropSignIn({ key, token, person }: Sender, hasGoneOn = false): void {
  if (storedToken(key) !== token) return
  businessVisitorToken = ''
  signOut()
  if (person || !hasGoneOn) redirectIndex()
}

/**
 * Why a call has failed, told by who has sent it. A visitor's token and the one for the business end by
 * themselves: the call goes out with another one. Where that is refused as well it isn't the token: its
 * user may not act for the business.
 */
export function meaningOf(
  { why }: Failure,
  { key, person }: Sender,
  isSecondTry: boolean,
): Why | 'tokenEnded' {
  if (why !== 'signedOut') return why
  const isForBusiness = key === 'B_AUTH_TOKEN'
  const isStillHere = person === currentUser()?.id
  if (!isSecondTry && isStillHere && (!person || isForBusiness)) return 'tokenEnded'
  return person && isForBusiness ? 'barred' : 'signedOut'
}

/** The next call fetches another one, unless that has happened already. */
export function dropToken({ key, token }: Sender): void {
  if (storedToken(key) !== token) return
  removeStorage(key)
  if (key === 'B_AUTH_TOKEN') businessVisitorToken = ''
}
