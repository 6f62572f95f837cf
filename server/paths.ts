import type { Call } from './call'
import { answersOnce } from './once'
import type { Platform } from './platform'

export type Method = 'GET' | 'POST' | 'PUT'
export type Handler = (call: Call) => unknown
type Serve = (path: string, handle: Handler) => void

export interface Paths {
  get: Serve
  post: Serve
  put: Serve
  /** A POST that creates, books or toggles something: it is done once, however often it comes. */
  once: Serve
  /** The same of a GET, which `utils/request/lostCalls` names. */
  getOnce: Serve
  /** The same of a PUT. */
  putOnce: Serve
  /** The same of a POST that also changes the record that `id` or `code` names: values that are set count as they come. */
  createOnce: Serve
  platform: Platform
}

/** A file of `areas/`: the paths of one area of the platform. */
export type Area = (paths: Paths) => void
export const area = (build: Area): Area => build

export function pathsOf(platform: Platform): Paths {
  const isDoneOnce = answersOnce()
  const get: Serve = (path, handle) => platform.serve('GET', path, handle)
  const post: Serve = (path, handle) => platform.serve('POST', path, handle)
  const put: Serve = (path, handle) => platform.serve('PUT', path, handle)
  return {
    get,
    post,
    put,
    once: (path, handle) => post(path, isDoneOnce(handle)),
    getOnce: (path, handle) => get(path, isDoneOnce(handle)),
    putOnce: (path, handle) => put(path, isDoneOnce(handle)),
    createOnce: (path, handle) => {
      const create = isDoneOnce(handle)
      post(path, (call) => (call.data.id || call.data.code ? handle(call) : create(call)))
    },
    platform,
  }
}
