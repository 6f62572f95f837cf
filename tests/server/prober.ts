/*
 * Calls the platform's paths with guessed values to learn what each one needs and where it falls
 * over. Spies on serve and rows note, during a call, the fields that its handler reads and the
 * tables that it opens, and send returns both with the answer. learn passes them to tries, keeps a
 * value when it leads further, and ends with undo. The notes are shared and cleared at each send,
 * so calls must not overlap.
 */
import { vi } from 'vitest'
import { createPlatform } from '@server/index'
import { people, tokens } from '@server/people'
import { Call, Platform } from '@server/platform'
import type { Table } from '@server/table'

type Values = Record<string, unknown>
interface Row {
  id?: unknown
  code?: unknown
  [field: string]: unknown
}

/** What most fields take, tried in this order. */
const USUAL = ['1', '13800000001', 'x', '2030-01-01 10:00', [{}], '[{"title":"a"},{"title":"b"}]']
/**
 * Refusals over a missing record, a right or a limit. A new message of this kind does not count as
 * progress in learn.
 */
const LEADS_NOWHERE = /不存在|没有|权限|最多|已删除|失效/

/**
 * Finds out by itself what a path wants to be sent: it sees which fields the path reads and which
 * tables it looks into, and tries their rows until the path does its work or gets no further.
 */
export function prober() {
  // Keeps the output quiet and records the calls, from which send takes the error behind a status
  // of 500.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const fields = new Set<string>()
  const tables = new Map<string, Row[]>()
  const kept = new Map<Row[], string>()

  const { serve } = Platform.prototype
  vi.spyOn(Platform.prototype, 'serve').mockImplementation(function (this: Platform, ...served) {
    const [method, path, handle, ...rest] = served
    const watched: typeof handle = (call) => {
      // What time brings about has looked into tables of its own.
      tables.clear()
      // Notes a field at the moment the handler reads it, even if nothing was sent for it; that is
      // how fields come to light.
      const data = new Proxy(call.data, {
        get: (sent, name: string) => (fields.add(name), sent[name]),
      })
      return handle(new Call(this, call.request, data))
    }
    serve.call(this, method, path, watched, ...rest)
  })
  // Has to follow the spy, or the paths registered here would be served unwatched.
  const platform = createPlatform()
  for (const uid of [1001, 1002, 1005])
    platform.rows(tokens).push({ token: `${uid}`, uid, business: true })
  platform.rows(people)
  const { rows } = platform
  platform.rows = <T>(of: Table<T>): T[] => {
    const found = rows(of) as Row[]
    if (of.name !== 'people' && of.name !== 'tokens') {
      tables.set(of.name, found)
      // The snapshot is taken when a table is first seen, before the caller gets its rows, and is
      // not renewed later.
      if (!kept.has(found)) kept.set(found, JSON.stringify(found))
    }
    return found as T[]
  }

  /** Calls that a path fell over, by what it fell over. */
  const falls = new Map<string, string>()

  async function send(name: string, person: number, values: Values) {
    const [method, path] = name.split(' ')
    fields.clear()
    tables.clear()
    const query = new URLSearchParams(method === 'GET' ? (values as Record<string, string>) : {})
    const body = method === 'GET' ? undefined : JSON.stringify(values)
    const headers = {
      authorityToken: `${person}`,
      'content-type': 'application/json',
      'content-length': `${body?.length ?? 0}`,
    }
    const response = await platform.fetch(
      new Request(`http://127.0.0.1${path}?${query}`, { method, headers, body }),
    )
    // An answer that is not JSON counts as done, like code 0.
    const { code, msg } = await response.json().catch(() => ({ code: 0 }))
    if (response.status === 500) {
      const [, error] = log.mock.calls.at(-1) ?? []
      const sent = JSON.stringify(values).slice(0, 200)
      // Keyed by the top of the stack, so falls at the same spot share one entry, which holds the
      // latest call.
      falls.set(`${(error as Error).stack?.split('\n').slice(0, 3).join()}`, `${name} ${sent}`)
    }
    return { isDone: code === 0, msg, fields: [...fields], tables: [...tables.values()] }
  }
  type Answer = Awaited<ReturnType<typeof send>>

  /** Undoes what a call has done, so that the next one finds everything as it was. */
  function undo({ tables }: Pick<Answer, 'tables'>) {
    for (const rows of tables) {
      const former = kept.get(rows)!
      // Refilled in place, because kept finds its snapshot by this very array; a new one would be
      // unknown to it.
      if (JSON.stringify(rows) !== former) rows.splice(0, Infinity, ...JSON.parse(former))
    }
  }

  function* tries(field: string, answer: Answer, person: number) {
    yield* USUAL
    const seen = new Set<unknown>()
    for (const rows of answer.tables) {
      const own = rows.filter(({ uid }) => uid === person)
      // At most twelve rows of a table: the person's last six, then three from either end. seen
      // drops the values that repeat.
      for (const row of [...own.slice(-6), ...rows.slice(0, 3), ...rows.slice(-3)])
        for (const value of [row[field], row.id, row.code])
          if (value != null && !seen.has(value)) yield (seen.add(value), value)
    }
  }

  async function learn(name: string, person: number) {
    const values: Values = {}
    const known = new Set<string>()
    const said = new Set<string>()
    let answer = await send(name, person, values)
    let place = 0
    for (const field of answer.fields) known.add(field)
    while (!answer.isDone && place < known.size) {
      // A Set keeps the order of insertion, so fields discovered on the way join the end and get
      // their turn later.
      const field = [...known][place++]!
      for (const value of tries(field, answer, person)) {
        const next = await send(name, person, { ...values, [field]: value })
        const isNews = !said.has(next.msg) && !LEADS_NOWHERE.test(next.msg)
        const isFurther = next.fields.some((each) => !known.has(each)) || isNews
        said.add(next.msg)
        if (!next.isDone && !isFurther) continue
        for (const each of next.fields) known.add(each)
        // A later value of the same field can still replace this one if it leads further.
        values[field] = value
        answer = next
        if (next.isDone) break
      }
    }
    undo(answer)
    return { name, person, values, fields: [...known], isDone: answer.isDone, msg: answer.msg }
  }
  return { platform, send, undo, learn, falls }
}
