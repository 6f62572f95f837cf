import { showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import type { Failure } from '@/utils/request/reply'
import * as road from '@/utils/request/road'

/**
 * The request functions of a page: an answer that comes after the page is gone ends with it, and their
 * masks cover no other page.
 */
export function useRequest() {
  const page = thisPage()
  const { whileOpen } = page
  /** The page may say it itself as soon as it has the answer, or that to another of its questions. */
  const tell = (failed: Failure, wait = 0): void =>
    void page.after(wait, () => {
      const excuses = [...page.excuses].map((excuse) => excuse())
      if (excuses.includes(failed.message)) return
      if (excuses.includes('')) tell(failed, 100)
      else showToast(failed.message)
    })
  return {
    /** Asks for what stands on the page. */
    read: <T = unknown>(path: string, data?: road.Data, method: 'get' | 'post' = 'get') => {
      const ask = method === 'get' ? road.getRequest : road.postRequest
      return whileOpen(ask<T>(path, data, false, page, tell))
    },
    getRequest: <T = unknown>(path: string, data?: road.Data, loading?: road.Loading) =>
      whileOpen(road.getRequest<T>(path, data, loading, page)),
    postRequest: <T = unknown>(path: string, data?: road.Data, loading?: road.Loading) =>
      whileOpen(road.postRequest<T>(path, data, loading, page)),
    toggle: (path: string, data: road.Data, isSet: boolean, loading?: road.Loading) =>
      whileOpen(road.toggle(path, data, isSet, loading, page)),
    putRequest: <T = unknown>(path: string, data?: road.Data, loading?: road.Loading) =>
      whileOpen(road.putRequest<T>(path, data, loading, page)),
  }
}
