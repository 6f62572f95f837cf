import type { Call, Handler } from './platform'

/** So long the app may send a call again whose answer it has lost. */
const TEN_MINUTES = 600_000

/**
 * Serves what creates, books or toggles something: a call that comes again, since its answer was lost,
 * gets the first one's answer, waits while that one is at work, and is done where there is none.
 */
export function answersOnce(): (handle: Handler) => Handler {
  const answers = new Map<string, { since: number; answer: Promise<string | undefined> }>()

  function forgetOld(now: number) {
    for (const [name, { since }] of answers) {
      if (now - since < TEN_MINUTES) return
      answers.delete(name)
    }
  }

  return (handle) => async (call) => {
    if (!call.callId) return handle(call)
    forgetOld(call.now)
    const name = nameOf(call)
    for (let first = answers.get(name); first; first = answers.get(name)) {
      const text = await first.answer
      if (text) return JSON.parse(text)
    }
    const work = Promise.resolve(call).then(handle)
    const answer = work.then(
      // As it was then: the record may change before it is asked for again.
      (given) => JSON.stringify(given ?? null),
      () => void answers.delete(name),
    )
    answers.set(name, { since: call.now, answer })
    return work
  }
}

const nameOf = ({ sender, path, callId }: Call) => JSON.stringify([sender, path, callId])
