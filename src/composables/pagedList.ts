import { nextTick, reactive, toValue } from 'vue'
import { onReconnect, onRenew, thisPage } from '@/kit/page'
import { passedTime } from '@/kit/passedTime'
import type { Data } from '@/utils/request'
import type { Failure } from '@/utils/request/reply'
import { useTurns } from './latest'
import { useRequest } from './request'
import { useReader } from './signedIn'

interface Options<Row> {
  /** Rows asked for at a time. */
  limit?: number
  method?: 'get' | 'post'
  /** Whether an answer lets expect another page; a full one does unless told otherwise. */
  isFull?: (rows: Row[], limit: number, page: number) => boolean
  /** What becomes of the rows of a page before they are shown. */
  shape?: (rows: Row[], page: number) => Row[]
}

/** Pages that are read anew at a time, of a list that was read far down. */
const SIDE_BY_SIDE = 5

/** For lists whose first page can be short without being the last. */
export const orShortFirst = (rows: unknown[], limit: number, page: number): boolean =>
  page === 1 ? rows.length > 0 : rows.length >= limit

/** A list's answer is the list itself or a record that holds it. */
type ListAnswer<Row> = Row[] | { list?: Row[]; total?: number | string } | null

export interface PagedList<Row> {
  rows: Row[]
  /** How many there are on the server, "-" until it is known. */
  total: number | '-'
  isLoading: boolean
  hasFailed: boolean
  failure?: Failure
  /** The last page came back full. */
  hasMore: boolean
  /** The answers have come, and there is nothing to show. */
  isEmpty: boolean
  /**
   * Asks anew for as many rows as are here, which stay until all of them have come. Another question
   * begins without any, from the first page.
   */
  reload: () => Promise<void>
  /** Another tab, search or filter: the former rows mean nothing any more, and the list begins at its top. */
  restart: () => Promise<void>
  /** The next page, unless one is under way or the last one was not full. `ListEnd` asks for it. */
  more: () => Promise<void>
  /** Asks again for the page that failed. */
  retry: () => Promise<void>
  /** The server has this row no longer. */
  takeOut(row: Row): void
  /** The server has this row now, at this place of the list. */
  putIn(row: Row, place?: number): void
}

/**
 * A list that is fetched page by page: one at a time but for those that are here already, answers to an earlier question are
 * dropped, a failed page can be tried again. Later pages repeat the question of the first.
 */
export function usePagedList<Row>(
  path: string | (() => string),
  query: () => Data = () => ({}),
  options: Options<Row> = {},
): PagedList<Row> {
  const host = thisPage()
  const { read } = useRequest()
  const { limit = 10, isFull = (rows) => rows.length >= limit, shape = (rows) => rows } = options
  const takeTurn = useTurns()
  let question = { path: '', data: {} as Data }
  /** How many of the server's rows are here: the next one to ask for. */
  let next = 0
  let askedAt = Infinity
  /** The former rows stay until as many fresh ones are gathered: whoever reads on keeps his place. */
  let reach = 0
  let gathered: Row[] | undefined
  const reader = useReader(() => begin(), { source: () => list.rows })

  async function ask(): Promise<void> {
    const isMine = takeTurn()
    askedAt = passedTime()
    const first = Math.floor(next / limit) + 1
    const count = Math.min(SIDE_BY_SIDE, Math.ceil((reach - next) / limit))
    const pages = Array.from({ length: Math.max(1, count) }, (_, index) => first + index)
    Object.assign(list, { isLoading: true, hasFailed: false, failure: undefined })
    const replies = await Promise.all(
      pages.map((page) =>
        read<ListAnswer<Row>>(question.path, { ...question.data, page, limit }, options.method),
      ),
    )
    if (!isMine()) return
    reader.ends()
    if (replies.every((reply) => reply.ok || reply.why !== 'lost')) reader.tells()
    list.isLoading = false
    for (const [index, reply] of replies.entries()) {
      list.hasFailed = !reply.ok
      list.failure = reply.ok ? undefined : reply
      if (!reply.ok) return
      gather(reply.data, pages[index]!)
      if (!list.hasMore) break
    }
    if (list.hasMore && next < reach) return ask()
    list.rows = gathered ?? []
    gathered = undefined
    list.isEmpty = !list.rows.length && !list.hasMore
    // A page of which nothing is shown leaves nothing to scroll to.
    if (!list.rows.length) await list.more()
  }

  function gather(answer: ListAnswer<Row>, page: number): void {
    const rows = (Array.isArray(answer) ? answer : answer?.list) ?? []
    if (!Array.isArray(answer)) list.total = Number(answer?.total ?? 0)
    // Rows that came or went since have moved the pages: what is known of this one is passed over.
    const fresh = shape(rows.slice(next % limit), page)
    gathered = next ? [...(gathered ?? list.rows), ...fresh] : fresh
    next = page * limit
    list.hasMore = isFull(rows, limit, page)
  }

  function clear(): void {
    const hadRows = list.rows.length > 0
    Object.assign(list, { rows: [], total: '-', isEmpty: false, hasMore: false })
    if (hadRows) void nextTick(stayAtTop)
    next = reach = 0
  }

  /** As rows come, browsers lead back to where the former ones stood, unless something scrolls meanwhile. */
  function stayAtTop(): void {
    if (host.scroller) host.scroller.scrollTop--
  }

  function begin(asked = { path: toValue(path), data: query() }): Promise<void> {
    const isAnother = reader.begins()
    const former = JSON.stringify(question)
    question = asked
    if (!isAnother && JSON.stringify(question) !== former) clear()
    reach = Math.max(next, reach)
    gatherAnew()
    return ask()
  }

  function gatherAnew(): void {
    next = 0
    gathered = undefined
  }

  /** The server's rows have moved by one: an answer that is under way may not know it. */
  function moved(by: 1 | -1) {
    if (list.total !== '-') list.total = Math.max(0, list.total + by)
    list.isEmpty = !list.rows.length && !list.hasMore
    next = Math.max(0, next && next + by)
    if (gathered) gatherAnew()
    if (list.isLoading) void ask()
  }

  const list = reactive({
    rows: [],
    total: '-',
    isLoading: false,
    hasFailed: false,
    failure: undefined,
    hasMore: false,
    isEmpty: false,
    reload: () => begin(),
    restart() {
      clear()
      return begin()
    },
    async more() {
      if (list.hasMore && !list.isLoading && !list.hasFailed) await ask()
    },
    async retry() {
      if (!list.isLoading) await ask()
    },
    takeOut(row: Row) {
      const place = list.rows.indexOf(row)
      if (place < 0) return
      list.rows.splice(place, 1)
      moved(-1)
    },
    putIn(row: Row, place = 0) {
      list.rows.splice(place, 0, row)
      moved(1)
    },
  }) as PagedList<Row>
  onReconnect(() => void (list.hasFailed && list.retry()))
  // What is typed by now may not have been searched for.
  onRenew((since) => void (askedAt < since && begin(question)))
  return list
}
