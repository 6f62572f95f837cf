import { onScopeDispose, watch } from 'vue'
import { showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import type { Loose } from '@/records/loose'
import { copyOf } from '@/rules/copy'
import { same } from '@/rules/loose'
import { alike, merged, type ListRules } from '@/rules/merged'
import { sayWhy, type Reply } from '@/utils/request'
import { useClashes, type FieldWords } from './clashes'

export interface FormOptions<Values, Name = keyof Values> extends ListRules, FieldWords<Values> {
  /** Those of the record that its user fills in; all of them unless told otherwise. */
  fields?: Name[]
}

/** How a form stands, beside what stands in it. */
interface Standing<Fields> {
  /**
   * - `new`: it is as its page has set it up.
   * - `begun`: the page has written into it, or it is here again; pages that edit a part of it go on from that.
   * - `filled`: it holds a record, and from then on only its user changes it, here or on such a page.
   */
  step: 'new' | 'begun' | 'filled'
  /** What it was filled with: what differs from it is the user's. */
  base: Fields
  /** What went out last, which may have arrived though no answer has come. */
  sent?: Fields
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
  const { fields = Object.keys(values) as Name[] } = options
  type Fields = Pick<Values, Name>
  const page = thisPage()
  const { tellGone, settle } = useClashes(options)

  const fieldsOf = (record: Fields) =>
    Object.fromEntries(fields.map((name) => [name, record[name]])) as Fields
  const current = () => eachPlain(fieldsOf(values))
  const form: Standing<Fields> = { step: 'new', base: current() }
  const isTouched = (name?: Name) =>
    name ? !alike(form.base[name], values[name]) : !alike(form.base, current())

  let isLaying = false
  /** What lies in the form and what it was filled with are never the same records. */
  function lay(known: Partial<Fields>): void {
    isLaying = true
    Object.assign(values, eachPlain(known))
    isLaying = false
  }

  // After the app was loaded anew

  const keeper = page.keep<Standing<Fields> & { own?: Fields }>(`form ${fields.join()}`, () => {
    if (isTouched()) return { ...form, own: current() }
    return form.step === 'new' ? undefined : { ...form }
  })
  onScopeDispose(keeper.end)
  const { former } = keeper
  if (former) {
    form.step = former.step === 'filled' ? 'filled' : 'begun'
    form.base = { ...form.base, ...former.base }
    form.sent = former.sent
    lay(former.own ?? form.base)
  }

  // What the page itself writes while it loads: what its address says, and what it knows by then

  const stop = watch(
    current,
    (now, before) => {
      if (isLaying) return
      if (form.step === 'filled') return stop()
      form.step = 'begun'
      // Nothing is the user's: what the page goes on to write is left in its place.
      if (alike(before, form.base)) return void (form.base = now)
      // What it hasn't written now may be the user's, from before a reload.
      const { value } = merged(before, form.base, now, options)
      lay(before)
      put(fieldsOf(value))
    },
    { flush: 'sync' },
  )
  page.on('show', stop)
  onScopeDispose(() => page.off('show', stop))
  void page.opened.then(stop)

  /**
   * Puts in what the page proposes, such as what an answer brings: it lies beneath what the user has changed,
   * however late it comes. What it writes by other ways from its first showing on counts as the user's.
   */
  function suggest(known: Partial<Fields>): void {
    if (form.step === 'new') form.step = 'begun'
    put(known, true)
  }

  /** Puts what the server has beneath what the user has changed. Fields that are not given stay. */
  function fill(known: Partial<Fields>): void {
    form.step = 'filled'
    put(known)
  }
  function put(known: Partial<Fields>, isDecided = false): void {
    const { base, sent } = form
    const now = eachPlain(known)
    const own = current()
    for (const name of Object.keys(known) as Name[]) {
      const merging = { ...options, sent: sent?.[name] }
      const { value, clashes, gone } = merged(base[name], own[name], now[name], merging, [
        String(name),
      ])
      // What both have changed is still to be decided.
      if (gone.length && !isDecided) continue
      lay({ [name]: value } as Partial<Fields>)
      if (!clashes.length || isDecided) base[name] = now[name]!
    }
  }

  /** The form begins anew, with these values or as it stands: nothing of it is the user's any more. */
  function begin(known: Partial<Fields> = {}): void {
    lay(known)
    form.base = current()
    form.sent = undefined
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
    if (!reply.ok) {
      sayWhy(reply)
      return undefined
    }
    if (!reply.data) {
      showToast('内容已不存在，不能保存')
      return undefined
    }
    const own = current()
    const known = valuesOf(reply.data)
    const now = { ...own, ...eachPlain(known) } as Fields
    const { clashes, gone } = merged(form.base, own, now, { ...options, sent: form.sent })
    if (gone.length && !(await tellGone(gone))) return undefined
    const givenWay = await settle(clashes)
    if (!givenWay) return undefined
    const { value } = merged(form.base, own, now, { ...options, sent: form.sent, givenWay })
    lay(fieldsOf(value))
    // Fields that the record doesn't answer for stay the user's.
    for (const name of Object.keys(known) as Name[]) form.base[name] = now[name]
    // All that he had changed may have been taken out.
    if (gone.length && !isTouched()) return undefined
    form.sent = current()
    return reply.data
  }

  return { fill, suggest, begin, isTouched, catchUp }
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
