import { onScopeDispose } from 'vue'
import { showModal, showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import { copyOf } from '@/rules/copy'
import { alike, merged, pathText, type Clash, type ListRules } from '@/rules/merged'
import type { Reply } from '@/utils/request'

interface Options<Values, Name> extends ListRules {
  /** Those of the record that its user fills in; all of them unless told otherwise. */
  fields?: Name[]
  /** The fields as their user knows them: '价格'. Those of rows go by their own name: `price`. */
  names?: Partial<Record<keyof Values, string>> & Record<string, string>
  /** How a value reads in a question; a record by its name otherwise, a list by those of its rows. */
  textOf?: (value: unknown, field: string) => string | undefined
}

/**
 * What a user types and chooses on a page, field by field of `values`. It is there again after the phone has
 * loaded the app anew, and goes once it is sent, when the page is left, or when somebody else is here.
 * Passwords and codes don't belong into it.
 */
export function useForm<Values extends object, Name extends keyof Values = keyof Values>(
  values: Values,
  options: Options<Values, Name> = {},
) {
  const { fields = Object.keys(values) as Name[], textOf = () => undefined } = options
  const names: Record<string, string | undefined> = options.names ?? {}
  type Fields = Pick<Values, Name>
  const page = thisPage()
  const current = () =>
    copyOf(Object.fromEntries(fields.map((name) => [name, values[name]]))) as Fields
  /** What the form was filled with: what differs from it is the user's. */
  let base = current()

  const keeper = page.keep<{ base: Fields; own: Fields }>(`form ${fields.join()}`, () =>
    isTouched() ? { base, own: current() } : undefined,
  )
  if (keeper.former) {
    base = { ...base, ...keeper.former.base }
    Object.assign(values, copyOf(keeper.former.own))
  }
  onScopeDispose(keeper.end)

  const isTouched = () => !alike(base, current())

  /** Puts what the server has beneath what the user has changed. Fields that are not given stay. */
  function fill(known: Partial<Fields>): void {
    const now = copyOf(known)
    const own = current()
    for (const name of Object.keys(now) as Name[]) {
      const field = merged(base[name], own[name], now[name], options, [String(name)])
      values[name] = field.value as Values[Name]
      // What both have changed is still to be decided.
      if (!field.clashes.length) base[name] = now[name]!
    }
  }

  /** The form begins anew with these values: nothing of it is the user's yet. */
  function begin(known: Partial<Fields>): void {
    Object.assign(values, copyOf(known))
    base = current()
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
    const now = copyOf({ ...own, ...valuesOf(reply.data) })
    const givenWay = new Set<string>()
    for (const clash of merged(base, own, now, options).clashes)
      if (!(await keepsOwn(clash))) givenWay.add(pathText(clash.path))
    Object.assign(values, merged(base, own, now, { ...options, givenWay }).value)
    base = now
    return reply.data
  }

  async function keepsOwn({ path, own, now }: Clash): Promise<boolean> {
    const field = path.findLast((step) => names[step]) ?? path[0]!
    const read = (value: unknown) => textOf(value, field) ?? wordsOf(value) ?? '空'
    const { confirm } = await showModal({
      title: names[field] ?? '提示',
      content: `其他人已改为“${read(now)}”，您填写的是“${read(own)}”`,
      cancelText: '用对方的',
      confirmText: '用我的',
    })
    return confirm
  }

  return { fill, begin, isTouched, catchUp }
}

function wordsOf(value: unknown): string | undefined {
  if (Array.isArray(value)) return value.map(wordsOf).filter(Boolean).join('、') || undefined
  if (typeof value === 'boolean') return value ? '是' : '否'
  if (typeof value !== 'object') return value == null || value === '' ? undefined : String(value)
  const { name, title, label } = (value ?? {}) as Record<string, unknown>
  return wordsOf(name ?? title ?? label ?? '')
}
