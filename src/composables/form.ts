import { onScopeDispose, watch } from 'vue'
import { showModal, showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import type { Loose } from '@/records/loose'
import { copyOf } from '@/rules/copy'
import { same } from '@/rules/loose'
import { alike, merged, pathText, type Clash, type ListRules } from '@/rules/merged'
import type { Reply } from '@/utils/request'

export interface FormOptions<Values, Name = keyof Values> extends ListRules {
  /** Those of the record that its user fills in; all of them unless told otherwise. */
  fields?: Name[]
  /** The fields as their user knows them: '价格'. Those of rows go by their own name: `price`. */
  names?: Partial<Record<keyof Values, string>> & Record<string, string>
  /** How a value, or a row that holds one, reads in a question, where it isn't by its name or title. */
  textOf?: (value: unknown, field: string) => string | undefined
}

/**
 * What a user types and chooses on a page, field by field of `values`. It is there again after the phone has
 * loaded the app anew, and goes once it is sent, when the page is left, or when somebody else is here.
 * Passwords and codes don't belong into it.
 */
export function useForm<Values extends object, Name extends keyof Values = keyof Values>(
  values: Values,
  options: FormOptions<Values, Name> = {},
) {
  const { fields = Object.keys(values) as Name[], textOf = () => undefined } = options
  const names: Record<string, string | undefined> = options.names ?? {}
  type Fields = Pick<Values, Name>
  const page = thisPage()
  const each = (record: Fields) =>
    Object.fromEntries(fields.map((name) => [name, record[name]])) as Fields
  const current = () => eachPlain(each(values))
  /** What the form was filled with: what differs from it is the user's. */
  let base = current()
  /** What went out last, which may have arrived though no answer has come. */
  let sent: Fields | undefined
  /** It holds a record: from then on only its user changes it, here or on a page that edits a part of it. */
  let isFilled = false
  /** Pages that edit a part of it begin with what stands in it, also before a record is here again. */
  let isBegun = false

  /** What stands here as long as nobody has touched the page. */
  let settled = current()
  let isLaying = false
  /** What lies in the form and what it was filled with are never the same records. */
  function lay(known: Partial<Fields>): void {
    isLaying = true
    Object.assign(values, eachPlain(known))
    isLaying = false
    settled = current()
  }

  const keeper = page.keep<{ base: Fields; own?: Fields; sent?: Fields; isFilled: boolean }>(
    `form ${fields.join()}`,
    () =>
      isBegun || isTouched()
        ? { base, sent, isFilled, ...(isTouched() && { own: current() }) }
        : undefined,
  )
  if (keeper.former) {
    const { former } = keeper
    base = { ...base, ...former.base }
    lay(former.own ?? former.base)
    sent = former.sent
    isFilled = former.isFilled
    isBegun = true
  }
  onScopeDispose(keeper.end)

  // Until somebody touches the page, what it writes is its own: defaults, and what its address says.
  const stop = watch(
    () => fields.map((name) => values[name]),
    () => {
      if (isLaying) return
      if (page.isTouched || isFilled) return stop()
      // What it hasn't written now may be the user's, from before a reload.
      const { value } = merged(settled, base, current(), options)
      lay(settled)
      put(each(value))
    },
    { deep: true, flush: 'sync' },
  )

  const isTouched = (name?: Name) =>
    name ? !alike(base[name], values[name]) : !alike(base, current())

  /** Puts what the server has beneath what the user has changed. Fields that are not given stay. */
  function fill(known: Partial<Fields>): void {
    isFilled = true
    put(known)
  }
  function put(known: Partial<Fields>): void {
    isBegun = true
    const now = eachPlain(known)
    const own = current()
    for (const name of Object.keys(known) as Name[]) {
      const merging = { ...options, sent: sent?.[name] }
      const { value, clashes, gone } = merged(base[name], own[name], now[name], merging, [
        String(name),
      ])
      // What both have changed is still to be decided.
      if (gone.length) continue
      lay({ [name]: value } as Partial<Fields>)
      if (!clashes.length) base[name] = now[name]!
    }
  }

  /** The form begins anew, with these values or as it stands: nothing of it is the user's any more. */
  function begin(known: Partial<Fields> = {}): void {
    lay(known)
    base = current()
    sent = undefined
  }

  /**
   * Before it is sent: what its user hasn't touched becomes what it is by now. Where a colleague has changed
   * the same field, the user decides. Answers the record as it stands there, for what the form doesn't hold;
   * nothing where it can't be read, or is gone, and then nothing may be sent.
   */
  async function catchUp<Known>(
    read: () => Promise<Reply<Known | null>>,
    valuesOf: (known: Known) => Partial<Fields>,
  ): Promise<Known | undefined> {
    const reply = await read()
    if (!reply.ok) return undefined
    if (!reply.data) {
      showToast('内容已不存在，不能保存')
      return undefined
    }
    const own = current()
    const known = valuesOf(reply.data)
    const now = { ...own, ...eachPlain(known) } as Fields
    const { clashes, gone } = merged(base, own, now, { ...options, sent })
    if (gone.length && !(await tellGone(gone))) return undefined
    const givenWay = await settle(clashes)
    if (!givenWay) return undefined
    const { value } = merged(base, own, now, { ...options, sent, givenWay })
    lay(each(value))
    // Fields that the record doesn't answer for stay the user's.
    for (const name of Object.keys(known) as Name[]) base[name] = now[name]
    // All that he had changed may have been taken out.
    if (gone.length && !isTouched()) return undefined
    sent = current()
    return reply.data
  }

  /** Answers whether the user has read that others have taken out what he has changed. */
  async function tellGone(rows: unknown[]): Promise<boolean> {
    const { confirm } = await showModal({
      title: rows.flatMap((row) => nameOf(row) ?? []).join('、') || '提示',
      content: '期间已被删除，您对它的修改不会保存',
      showCancel: false,
      confirmText: '知道了',
    })
    return confirm
  }

  /** The clashes in which the user gives way; nothing where he has left a question unanswered. */
  async function settle(clashes: Clash[]): Promise<Set<string> | undefined> {
    const givenWay = new Set<string>()
    // Fields of one name, as a district and its code, are one question.
    const choices = new Map<string, 'own' | 'theirs'>()
    for (const clash of clashes) {
      const { path } = clash
      const field = path.findLast((step) => names[step]) ?? path[0]!
      const question = pathText([...path.slice(0, -1), names[field] ?? field])
      const choice = choices.get(question) ?? (await ask(clash, field))
      if (!choice) return undefined
      choices.set(question, choice)
      if (choice === 'theirs') givenWay.add(pathText(path))
    }
    return givenWay
  }

  const nameOf = (value: unknown, field = '') => textOf(value, field) ?? wordsOf(value)

  async function ask({ own, now, rows }: Clash, field: string) {
    const [mine, theirs] = [own, now].map((value) => nameOf(value, field) ?? '空')
    const { confirm, cancel } = await showModal({
      title:
        [...rows.map((row) => nameOf(row, field)), names[field]].filter(Boolean).join(' ') ||
        '提示',
      content:
        mine === theirs ? '期间也有人修改了这一项' : `期间已变为“${theirs}”，您填写的是“${mine}”`,
      cancelText: '用新的',
      confirmText: '用我的',
    })
    return confirm ? 'own' : cancel ? 'theirs' : undefined
  }

  return { fill, begin, isTouched, catchUp }
}

/** Reads a list again for the form of one of its rows. */
export const rowAgain =
  <Row extends { id: Loose }>(list: { readAgain: () => Promise<Reply<Row[] | null>> }, id: Loose) =>
  async (): Promise<Reply<Row | null>> => {
    const reply = await list.readAgain()
    return reply.ok
      ? { ok: true, data: reply.data?.find((row) => same(row.id, id)) ?? null }
      : reply
  }

/** The fields as they can be kept, and no longer the form's own; one that is missing stays named. */
const eachPlain = <T extends object>(values: T): T =>
  Object.fromEntries(
    Object.entries(values).map(([name, value]) => [
      name,
      value === undefined ? value : copyOf(value),
    ]),
  ) as T

const LONGEST = 40

function wordsOf(value: unknown): string | undefined {
  if (Array.isArray(value)) return value.map(wordsOf).filter(Boolean).join('、') || undefined
  if (typeof value === 'boolean') return value ? '是' : '否'
  if (value == null) return undefined
  if (typeof value !== 'object') {
    const text = String(value)
    if (/^https?:/.test(text)) return '图片'
    const words = text.replace(/<[^>]*>|&nbsp;/g, ' ').trim()
    return (words.length > LONGEST ? `${words.slice(0, LONGEST)}…` : words) || undefined
  }
  const { name, title, label } = value as Record<string, unknown>
  return wordsOf(name ?? title ?? label)
}
