import { thisPage } from '@/kit/page'
import * as road from '@/utils/request'

type Rest<Call extends (...args: any[]) => unknown> = Parameters<Call>

/** The request functions of a page: an answer that comes after the page is gone ends with it. */
export function useRequest() {
  const page = thisPage()
  const whileOpen = <T>(answer: Promise<T>) =>
    new Promise<T>((resolve) => void answer.then((value) => page.isClosed || resolve(value)))
  return {
    getRequest: <T = any>(...args: Rest<typeof road.getRequest>) =>
      whileOpen(road.getRequest<T>(...args)),
    postRequest: <T = any>(...args: Rest<typeof road.postRequest>) =>
      whileOpen(road.postRequest<T>(...args)),
    putRequest: <T = any>(...args: Rest<typeof road.putRequest>) =>
      whileOpen(road.putRequest<T>(...args)),
    uploadFile: <T = { src: string }>(...args: Rest<typeof road.uploadFile>) =>
      whileOpen(road.uploadFile<T>(...args)),
  }
}
