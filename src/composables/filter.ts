import { reactive } from 'vue'
import type { Loose } from '@/records/loose'
import { useKept } from './kept'
import { copyOf } from '@/rules/copy'
import { getStorage, removeStorage, setStorage, type Data } from '@/utils/request'

/** The quick dates that most lists offer, with the server's codes. */
export const quickDates = [
  { value: 1, label: '今日' },
  { value: 2, label: '昨日' },
  { value: 4, label: '最近1周' },
  { value: 5, label: '最近1个月' },
  { value: 6, label: '最近3个月' },
  { value: 7, label: '今年' },
]

export interface Period {
  /** The chosen one of the page's quick dates; -1 for none. */
  dateIndex: number
  /** Two days in place of a quick date, or none. */
  startTime: string
  endTime: string
  /** The next visit begins with these choices. */
  isDefault: boolean
}

interface Options<Own extends object> {
  /** The page's quick dates. */
  dates?: { value: Loose; label: string }[]
  /** The period that it begins with. */
  period?: Partial<Period>
  /** What the page chooses beside the period, as it begins. */
  own?: Own
  /** What "重置" leaves, where it is not the beginning without a period. */
  reset?: Partial<Period & Own>
  /** The stored key of choices that are kept for the next visit. */
  preset?: string
  /** Whether they are kept: when somebody ticks "设为默认", or without a word, for some until "重置". */
  keeps?: 'asked' | 'always' | 'untilReset'
}

export interface Filter<Own extends object = object> {
  dates: { value: Loose; label: string }[]
  /** Whether "设为默认" is offered. */
  asks: boolean
  /** What is in force. */
  chosen: Period & Own
  /** Its user has confirmed a choice, also where that is what the page began with. */
  isSettled: boolean
  /** What the open sheet shows until it is confirmed. */
  draft: (Period & Own) | undefined
  open(): void
  close(): void
  reset(): void
  confirm(): void
  /** What the page would begin with, once it knows; the user's own choice stays. */
  suggest(period: Partial<Period>): void
  /** What the period in force is called. */
  readonly periodText: string
  /** The period in force as most paths ask for it. */
  readonly period: { timeType?: Loose; startTime?: string; endTime?: string }
}

/**
 * What a list or a report is narrowed down to, chosen in a `FilterSheet`. Kept choices are in
 * force from the start.
 */
export function useFilter<Own extends object = object>(options: Options<Own> = {}): Filter<Own> {
  const { dates = quickDates, preset, keeps = 'asked' } = options
  const none = { dateIndex: -1, startTime: '', endTime: '' }
  const first = () =>
    copyOf({
      ...none,
      isDefault: keeps !== 'asked',
      ...options.own,
      ...options.period,
    }) as Period & Own

  const filter = reactive({
    dates,
    asks: !!preset && keeps === 'asked',
    chosen: first(),
    isSettled: false,
    draft: undefined,
    open: () => void (filter.draft = copyOf(filter.chosen)),
    close: () => void (filter.draft = undefined),
    reset() {
      const isDefault = keeps === 'always'
      filter.draft = copyOf({ ...first(), ...none, isDefault, ...options.reset })
    },
    confirm() {
      if (!filter.draft) return
      filter.chosen = filter.draft
      filter.isSettled = true
      if (preset && filter.chosen.isDefault) setStorage(preset, filter.chosen)
      else if (preset && keeps === 'asked') removeStorage(preset)
      filter.close()
    },
    suggest: (period) => void (filter.isSettled || suggest({ chosen: { ...first(), ...period } })),
    get periodText() {
      const { dateIndex, startTime, endTime } = filter.chosen
      return (
        dates[dateIndex]?.label.trim() ?? ((startTime || endTime) && `${startTime}至${endTime}`)
      )
    },
    get period() {
      const { dateIndex, startTime, endTime } = filter.chosen
      const date = dates[dateIndex]
      if (date) return { timeType: date.value }
      return startTime && endTime ? { startTime, endTime } : {}
    },
  }) as Filter<Own>
  const former = (preset && getStorage<Data | ''>(preset)) || {}
  for (const key of Object.keys(first()))
    if (former[key] != null) Object.assign(filter.chosen, { [key]: former[key] })
  const { suggest } = useKept(filter, ['chosen', 'isSettled'], { whole: ['chosen'] })
  return filter
}
