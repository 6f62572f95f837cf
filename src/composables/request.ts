import { thisPage } from '@/kit/page'
import { sayWords } from '@/utils/request'
import type { Failure } from '@/utils/request/reply'
import * as road from '@/utils/request/road'

/** Why a record can't be had stands in its place; that the server has given up for the moment doesn't. */
const tellLoss = (failed: Failure) => void (failed.why === 'lost' && sayWords(failed))

/**
 * The request functions of a page: an answer that comes after the page is gone ends with it, and their
 * masks cover no other page.
 */
export function useRequest() {
  const page = thisPage()
  const { whileOpen } = page
  return {
    /** Asks for what stands on the page: whoever shows it says in its place why it can't be had. */
    read: <T = unknown>(path: string, data?: road.Data, method: 'get' | 'post' = 'get') => {
      const ask = method === 'get' ? road.getRequest : road.postRequest
      return whileOpen(ask<T>(path, data, false, page, tellLoss))
    },
    getRequest: <T = unknown>(path: string, data?: road.Data, loading?: road.Loading) =>
      whileOpen(road.getRequest<T>(path, data, loading, page)),
    postRequest: <T = unknown>(path: string, data?: road.Data, loading?: road.Loading) =>
      whileOpen(road.postRequest<T>(path, data, loading, page)),
    report: road.report,
    toggle: (path: string, data: road.Data, isSet: boolean, loading?: road.Loading) =>
      whileOpen(road.toggle(path, data, isSet, loading, page)),
    putRequest: <T = unknown>(path: string, data?: road.Data, loading?: road.Loading) =>
      whileOpen(road.putRequest<T>(path, data, loading, page)),
  }
}
