import { reactive, toValue } from 'vue'
import type { Data } from '@/utils/request'
import { useRequest } from './request'

interface Options<Row> {
  /** Rows asked for at a time. */
  limit?: number
  method?: 'get' | 'post'
  /** Shows the loading indicator over the page for the first rows. */
  loading?: boolean
  /** Whether an answer lets expect another page; a full one does unless told otherwise. */
  isFull?: (rows: Row[], limit: number, page: number) => boolean
  /** What becomes of the rows of a page before they are shown. */
  shape?: (rows: Row[], page: number) => Row[]
}

/** A list's answer is the list itself or a record that holds it. */
type ListAnswer<Row> = Row[] | { list?: Row[]; total?: number | string } | null

export interface PagedList<Row> {
  rows: Row[]
  total: number
  isLoading: boolean
  /** The loading indicator over the page says so already. */
  isCovered: boolean
  hasFailed: boolean
  /** The last page came back full. */
  hasMore: boolean
  /** The answers have come, and there is nothing to show. */
  isEmpty: boolean
  /** Asks anew from the first page; the rows stay until the answer comes. */
  reload: () => Promise<void>
  /** Another tab or search: the former rows mean nothing any more. */
  restart: () => Promise<void>
  /** The next page, unless one is under way or the last one was not full. */
  more: () => Promise<void>
  /** Asks again for the page that failed. */
  retry: () => Promise<void>
}

/**
 * A list that is fetched page by page: one request at a time, answers to an earlier question are
 * dropped, a failed page can be tried again.
 */
export function usePagedList<Row>(
  path: string | (() => string),
  query: () => Data = () => ({}),
  options: Options<Row> = {},
): PagedList<Row> {
  const { getRequest, postRequest } = useRequest()
  const { limit = 10, isFull = (rows) => rows.length >= limit, shape = (rows) => rows } = options
  let question = 0
  /** The page that was asked for last. */
  let asked = 1

  async function ask(page: number): Promise<void> {
    const mine = page === 1 ? ++question : question
    asked = page
    const isCovered = !!options.loading && page === 1
    Object.assign(list, { isLoading: true, isCovered, hasFailed: false })
    const send = options.method === 'post' ? postRequest : getRequest
    const data = { ...query(), page, limit }
    const reply = await send<ListAnswer<Row>>(toValue(path), data, isCovered)
    if (mine !== question) return
    Object.assign(list, { isLoading: false, hasFailed: !reply.ok })
    if (!reply.ok) return
    const answer = reply.data
    const rows = (Array.isArray(answer) ? answer : answer?.list) ?? []
    if (answer && !Array.isArray(answer)) list.total = Number(answer.total ?? 0)
    list.rows = page === 1 ? shape(rows, page) : [...list.rows, ...shape(rows, page)]
    list.hasMore = isFull(rows, limit, page)
    list.isEmpty = !list.rows.length && !list.hasMore
  }

  const list = reactive({
    rows: [],
    total: 0,
    isLoading: false,
    isCovered: false,
    hasFailed: false,
    hasMore: false,
    isEmpty: false,
    reload: () => ask(1),
    restart() {
      Object.assign(list, { rows: [], isEmpty: false, hasMore: false })
      return ask(1)
    },
    async more() {
      if (list.hasMore && !list.isLoading && !list.hasFailed) await ask(asked + 1)
    },
    async retry() {
      if (!list.isLoading) await ask(asked)
    },
  }) as PagedList<Row>
  return list
}
