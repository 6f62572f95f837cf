import { computed, reactive } from 'vue'
import { onReconnect } from '@/kit/page'
import { sayWords } from '@/utils/request'
import { useRequest } from '../request'
import { onSignIn } from '../signedIn'

/**
 * Questions for what a buyer may use, each by its name. What the network has lost is asked for again once it
 * is back, and before an order is made.
 */
export function useAskedMeans() {
  const { read } = useRequest()
  const questions = new Map<string, () => Promise<void>>()
  const underWay = new Map<string, Promise<void>>()
  const lost = reactive(new Set<string>())

  function ask<T>(
    name: string,
    [path, query, method]: Parameters<typeof read>,
    take: (answer: T) => void,
  ): Promise<void> {
    questions.set(name, () => ask(name, [path, query, method], take))
    const asked: Promise<void> = read<T>(path, query, method).then((reply) => {
      // It is asked anew meanwhile, and counts once that has an answer, or it is wanted no longer.
      if (underWay.get(name) !== asked) return underWay.get(name)
      if (!reply.ok && reply.why === 'lost') lost.add(name)
      else lost.delete(name)
      if (reply.ok) take(reply.data)
      else if (reply.why !== 'lost') sayWords(reply)
    })
    underWay.set(name, asked)
    return asked
  }
  const askAgain = (names: Iterable<string>) =>
    Promise.all([...names].map((name) => questions.get(name)!()))
  onReconnect(() => void askAgain(lost))
  // Who signs in at the checkout has means of his own.
  onSignIn(() => void askAgain(questions.keys()))

  /** Waits for the answers; answers the names of what can't be had. */
  async function missing(): Promise<string[]> {
    await Promise.all(underWay.values())
    await askAgain(lost)
    return [...lost]
  }

  return {
    ask,
    missing,
    lost: computed(() => [...lost].join('、')),
    /** It is wanted no longer. */
    drop: (name: string) => [questions, underWay, lost].forEach((all) => all.delete(name)),
  }
}
