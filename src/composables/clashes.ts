import { showModal } from '@/kit/dialogs'
import { pathText, type Clash } from '@/rules/merged'

/** How a form's user knows what stands in it. */
export interface FieldWords<Values> {
  /** The fields as their user knows them: '价格'. Those of rows go by their own name: `price`. */
  names?: Partial<Record<keyof Values, string>> & Record<string, string>
  /** How a value, or a row that holds one, reads in a question, where it isn't by its name or title. */
  textOf?: (value: unknown, field: string) => string | undefined
}

/** What a user is asked and told where others have changed meanwhile what he has changed too. */
export function useClashes<Values>({
  names: given = {},
  textOf = () => undefined,
}: FieldWords<Values>) {
  const names: Record<string, string | undefined> = given
  const nameOf = (value: unknown, field = '') => textOf(value, field) ?? wordsOf(value)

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

  return { tellGone, settle }
}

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
