import { showLoading, showToast } from '@/kit/dialogs'
import { send, type NetworkAnswer } from '@/kit/network'
import type { Page } from '@/kit/pages'
import { callIdOf, changesSomething } from './lostCalls'
import { failure, open, type Failure, type Reply } from './reply'
import { currentUser } from './session'
import { requestOf, tenant, type Asked } from './wire'

/** One call and its answer, for the road and the sharing tenant's. */

/** Whose a call is, and at which tenant. */
export const who = () => `${tenant()} ${currentUser()?.id}`

/** Covers the page with "加载中", or with a text of its own, until the call has ended. */
export type Loading = boolean | string

export const cover = (loading: Loading = false, page?: Page) =>
  loading ? showLoading(loading === true ? '加载中' : loading, true, page) : undefined

/** What changes something goes out under an id of its own, so that it is done once. */
export async function exchange<T>(call: Asked, token: string): Promise<Reply<T>> {
  const request = requestOf(call, token)
  if (!changesSomething(call)) return opened(await send(request))
  const { callId, wasLost, wasDone } = callIdOf(who(), call)
  const mark = `${request.address.includes('?') ? '&' : '?'}callId=${callId}`
  const reply = opened<T>(await send({ ...request, address: request.address + mark }))
  if (reply.ok) wasDone()
  else if (reply.why === 'lost') wasLost()
  return reply
}

const opened = <T>(answer?: NetworkAnswer): Reply<T> => (answer ? open<T>(answer) : failure('lost'))

/** Tells what the server has said, if anything. */
export const sayWords = ({ why, message }: Failure): false =>
  why !== 'signedOut' && showToast(message)

/** Why nothing comes of a call, also where the server has no words for it. */
export const wordsOf = ({ why, message }: Failure): string =>
  message || (why === 'lost' ? '网络不给力，请稍后重试' : '操作没有成功，请稍后重试')

/** Tells whoever waits. */
export const sayWhy = (failed?: Failure): false =>
  !!failed && sayWords({ ...failed, message: wordsOf(failed) })

/** Why a step can't be taken yet, by what it lacks. Only what was lost is the network's fault. */
export function lackOf(what: string, failed?: Failure): string {
  if (failed?.why === 'lost') return `网络不给力，${what}没有加载出来，请重试`
  return failed?.message || `${what}没有加载出来，请重试`
}
