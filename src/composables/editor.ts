import { onScopeDispose } from 'vue'
import { showToast } from '@/kit/dialogs'
import { thisPage } from '@/kit/page'
import type { Data, Reply } from '@/utils/request'
import { useForm, type FormOptions } from './form'
import { useRecord } from './record'

/** What still stands against sending a form, in its user's words. */
type Problem = () => string | undefined

export interface EditorOptions<Known, Values, Name = keyof Values> extends FormOptions<
  Values,
  Name
> {
  /** What of the record lies in the form; what doesn't goes out from the record that `ready` answers. */
  valuesOf: (known: Known) => Partial<Values>
}

interface OwnReading<Known> {
  readAgain: () => Promise<Reply<Known | null>>
}

/**
 * A form in which its user changes a record, or writes a new one: `take` fills it with a known record, and
 * it is sent once `ready` has answered. So nobody writes over a colleague's work.
 */
export function useEditor<Known, Values extends object, Name extends keyof Values = keyof Values>(
  values: Values,
  { valuesOf, readAgain, ...options }: EditorOptions<Known, Values, Name> & OwnReading<Known>,
) {
  const { fill, begin, isTouched, catchUp } = useForm(values, options)
  /** After a reload the record may be out of reach, and is none the less there. */
  let isKnown = false
  const kept = thisPage().keep(`known ${options.fields ?? Object.keys(values)}`, () => isKnown)
  onScopeDispose(kept.end)
  isKnown = !!kept.former

  function take(known: Known): void {
    isKnown = true
    fill(valuesOf(known))
  }

  /**
   * What the record is by now, and the form with it; an empty one where a new one is written. Nothing
   * where something stands against sending the form, which its user has read then.
   */
  async function ready(
    problem: Problem = () => undefined,
    agreed: () => Promise<boolean> = async () => true,
  ): Promise<Partial<Known> | undefined> {
    const isSound = () => {
      const missing = problem()
      if (missing) showToast(missing)
      return !missing
    }
    if (!isSound() || !(await agreed())) return undefined
    if (!isKnown) return {}
    const now = await catchUp(readAgain, valuesOf)
    // What a colleague has added or taken out counts, too.
    return now && isSound() ? now : undefined
  }

  return { take, ready, fill, begin, isTouched }
}

interface RecordOptions<Known> {
  path: string | (() => string)
  query?: () => Data
  method?: 'get' | 'post'
  /** What the page does with the record beside filling its form. */
  taken?: (known: Known) => void
}

/** The same for a record that the server has under one path: it comes by `record.load()`. */
export function useRecordEditor<
  Known,
  Values extends object,
  Name extends keyof Values = keyof Values,
>(
  values: Values,
  {
    path,
    query,
    method,
    taken,
    ...options
  }: EditorOptions<Known, Values, Name> & RecordOptions<Known>,
) {
  const editor = useEditor(values, { ...options, readAgain: () => record.readAgain() })
  const record = useRecord<Known>(path, query, {
    method,
    take(known) {
      editor.take(known)
      taken?.(known)
    },
  })
  return { record, ...editor }
}
