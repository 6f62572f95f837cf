import { thisPage } from '@/kit/page'
import * as road from '@/utils/request/road'

/**
 * The request functions of a page: an answer that comes after the page is gone ends with it, and their
 * masks cover no other page.
 */
export function useRequest() {
  const page = thisPage()
  const whileOpen = <T>(answer: Promise<T>) =>
    new Promise<T>((resolve) => void answer.then((value) => page.isClosed || resolve(value)))
  return {
    getRequest: <T = unknown>(path: string, data?: road.Data, loading?: road.Loading) =>
      whileOpen(road.getRequest<T>(path, data, loading, page)),
    postRequest: <T = unknown>(path: string, data?: road.Data, loading?: road.Loading) =>
      whileOpen(road.postRequest<T>(path, data, loading, page)),
    putRequest: <T = unknown>(path: string, data?: road.Data, loading?: road.Loading) =>
      whileOpen(road.putRequest<T>(path, data, loading, page)),
    uploadFile: <T = { src: string }>(...args: Parameters<typeof road.uploadFile>) =>
      whileOpen(road.uploadFile<T>(...args)),
  }
}
