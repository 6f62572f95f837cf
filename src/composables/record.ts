import { reactive, ref, toRaw, toValue, type Ref } from 'vue'
import { callsRest } from '@/kit/network'
import { onReconnect, onRenew, thisPage } from '@/kit/page'
import { passedTime } from '@/kit/passedTime'
import { lackOf, sayWords, type Data } from '@/utils/request'
import { isFinal, isRefusal, type Failure } from '@/utils/request/reply'
import { useAsking } from './asking'
import { useTurns } from './latest'
import { useRequest } from './request'
import { useReader } from './signedIn'

/** What a page or a part of it is about, as `PageState` shows it. */
export interface Loaded<T> {
  value?: T | null
  /** It could not be had, and no former one stands in for it. */
  hasFailed: boolean
  /** Why it can't be had, or be had anew. */
  failure?: Failure
  /** The server has answered that there is none yet, or with an empty list. */
  isMissing?: boolean
  /** Asks for it, at first and again. */
  load: () => unknown
}

/** Why a page that needs several records doesn't show them yet. */
export function reasonsOf(...records: Loaded<unknown>[]) {
  const failures = records.map(({ failure }) => failure)
  return {
    hasFailed: records.some(({ hasFailed }) => hasFailed),
    failure: failures.find(isFinal) ?? failures.find(Boolean),
  }
}

interface Options<T> {
  method?: 'get' | 'post'
  /**
   * What the page does with every record that arrives, also after "try again": it fills its form. What a
   * visitor has typed and chosen there stays when he signs in.
   */
  take?: (value: T) => void
  /** What the question is about, where it also says who asks, or from where. */
  about?: () => unknown
}

/**
 * The record that a page is about. When it is asked for again, the former one stays until the latest
 * answer; only without any has the page nothing to show. Another question, such as another period, begins
 * without: the answer to the former one says nothing about it.
 */
export function useRecord<T>(
  path: string | (() => string),
  query: () => Data = () => ({}),
  { method, take, about }: Options<T> = {},
) {
  const { read, getRequest, postRequest } = useRequest()
  const page = thisPage()
  const value = ref() as Ref<T | undefined>
  const hasFailed = ref(false)
  const failure = ref<Failure>()
  const isMissing = ref(false)
  const takeTurn = useTurns()
  const asking = useAsking(ask)
  const { load } = asking
  const reader = useReader(load, { source: () => [record, value.value] })
  let question: string | undefined
  let askedAt = Infinity

  /**
   * A toast says why it can't be had, unless the page reads so in its place. It doesn't where the former one
   * still stands there, or where the record only brings the choices of a form.
   */
  async function sayUnlessShown(failed: Failure): Promise<void> {
    // That the server has given up for the moment has been told already.
    if (failed.why === 'lost') return
    // What else the page asks for may be refused in the same words.
    await page.whileOpen(callsRest())
    // Meanwhile it was answered, or another question is.
    if (toRaw(failure.value) !== failed) return
    if (!page.scroller?.textContent.includes(failed.message)) sayWords(failed)
  }

  /** Answers the record, or nothing when there is none or it could not be had. */
  async function ask(): Promise<T | undefined> {
    const address = toValue(path)
    // A link without the id that the path ends with: there is nothing to ask for.
    if (address.endsWith('/')) {
      isMissing.value = true
      return undefined
    }
    const isMine = takeTurn()
    const isAnother = reader.begins()
    const isKnown = isAnother && !!value.value
    const asked = [address, query()] as const
    const former = question
    question = JSON.stringify(about ? [about()] : asked)
    if (!isAnother && former !== undefined && former !== question) {
      value.value = undefined
      isMissing.value = false
      failure.value = undefined
    }
    hasFailed.value = false
    askedAt = passedTime()
    const reply = await read<T | null>(...asked, method)
    if (!isMine()) return undefined
    reader.ends()
    if (reply.ok || reply.why !== 'lost') reader.tells()
    failure.value = reply.ok ? undefined : reply
    if (!reply.ok) {
      hasFailed.value = !value.value && !isMissing.value
      void sayUnlessShown(reply)
      return undefined
    }
    isMissing.value = Array.isArray(reply.data) ? !reply.data.length : !reply.data
    value.value = isMissing.value ? undefined : (reply.data as T)
    if (value.value && !isKnown) take?.(value.value)
    return value.value
  }

  /** For a step that goes by it, or by there being none. */
  const isKnown = (what: string): Promise<boolean> =>
    asking.isKnown(
      () => !!value.value || isMissing.value,
      () => lackOf(what, failure.value),
    )

  /** For a step that only leads on: a question that is refused leads the way of those who have none. */
  const isAnswered = (what: string): Promise<boolean> =>
    asking.isKnown(
      () => !!value.value || isMissing.value,
      () => lackOf(what, failure.value),
      () => isRefusal(failure.value),
    )

  /** Asks the same once more, for a form that is about to be sent; what is shown stays. */
  const readAgain = () =>
    (method === 'post' ? postRequest : getRequest)<T | null>(toValue(path), query())

  // Where a `PageState` shows it, the page has asked for it again by now, with all that follows.
  onReconnect(() => queueMicrotask(() => void (hasFailed.value && load())))
  // Where the page has made something of the record, a form or a choice, it stays with that one.
  onRenew((since) => void (askedAt < since && !isFinal(failure.value) && !take && load()))
  const record = reactive({
    value,
    hasFailed,
    failure,
    isMissing,
    load,
    isKnown,
    isAnswered,
    readAgain,
  })
  return record
}
