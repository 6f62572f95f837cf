import type { Call } from './call'
import type { Handler } from './paths'
import { table } from './table'

/** So long the app may send a call again whose answer it has lost. */
const TEN_MINUTES = 600_000

/** Saved with what the calls have changed: a server that was ended in between does nothing twice. */
const answers = table<{ name: string; since: number; text: string }>('answers')

/**
 * Serves what creates, books or toggles something: a call that comes again, since its answer was lost,
 * gets the first one's answer, waits while that one is at work, and is done where there is none.
 */
export function answersOnce(): (handle: Handler) => Handler {
  const atWork = new Map<string, Promise<unknown>>()

  return (handle) => async (call) => {
    if (!call.callId) return handle(call)
    const name = nameOf(call)
    while (atWork.has(name)) await atWork.get(name)!.catch(() => {})
    forgetOld(call)
    const first = call.rows(answers).find((answer) => answer.name === name)
    if (first) return JSON.parse(first.text)

    const work = (async () => {
      const given = await handle(call)
      // As it is now: the record may change before it is asked for again.
      call.rows(answers).push({ name, since: call.now, text: JSON.stringify(given ?? null) })
      return given
    })()
    atWork.set(name, work)
    try {
      return await work
    } finally {
      atWork.delete(name)
    }
  }
}

function forgetOld({ rows, now }: Call) {
  const known = rows(answers)
  const old = known.findIndex(({ since }) => now - since < TEN_MINUTES)
  known.splice(0, old < 0 ? known.length : old)
}

const nameOf = ({ sender, path, callId }: Call) => JSON.stringify([sender, path, callId])
