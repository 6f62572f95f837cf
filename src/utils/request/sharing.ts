/*
 * Sends GET and POST calls with a token fetched for the path under the settings' appId. Without a
 * token, a call ends before the exchange. One flag outlives the calls, so an earlier answer
 * decides whether a later rejection leads to sign-in.
 */
import { public as settings } from './environment'
import { cover, exchange, sayWhy, sayWords, type Loading } from './exchange'
import type { Reply } from './reply'
import { redirectIndex } from './session'
import { removeStorage } from './storage'
import { storedToken, tokenFor, tokenKey } from './tokens'
import type { Data, Method } from './wire'

/** Calls under the tenant that shares are made with. */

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
  if (!reply.ok && reply.why === 'signedOut') {
    // A newer token stored while this call was out stays; only the refused one goes.
    if (storedToken(key) === token.data) removeStorage(key)
    if (maySignIn) {
      // Cleared before the page opens, so calls rejected together lead there once.
      maySignIn = false
      redirectIndex()
    }
    return reply
  }
  // A refusal such as 'gone' sets it too; a lost answer says nothing about the token.
  if (reply.ok || reply.why !== 'lost') maySignIn = true
  if (!reply.ok) (loading ? sayWhy : sayWords)(reply)
  return reply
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
