import { computed, reactive } from 'vue'
import { onReconnect } from '@/kit/page'
import { sayWords } from '@/utils/request'
import { useRequest } from '../request'

/**
 * Questions for what a buyer may use, each by its name. What the network has lost is asked for again once it
 * is back, and before an order is made.
 */
export function useAskedMeans() {
  const { read } = useRequest()
  const lost = reactive(new Map<string, () => Promise<void>>())
  const underWay = new Map<string, Promise<void>>()

  function ask<T>(
    name: string,
    [path, query, method]: Parameters<typeof read>,
    take: (answer: T) => void,
    isMine = () => true,
  ): Promise<void> {
    const asked = read<T>(path, query, method).then((reply) => {
      if (!isMine()) return
      if (!reply.ok && reply.why === 'lost')
        lost.set(name, () => ask(name, [path, query, method], take, isMine))
      else lost.delete(name)
      if (reply.ok) take(reply.data)
      else if (reply.why !== 'lost') sayWords(reply)
    })
    underWay.set(name, asked)
    return asked
  }
  const askAgain = () => Promise.all([...lost.values()].map((again) => again()))
  onReconnect(() => void askAgain())

  /** Waits for the answers; answers the names of what can't be had. */
  async function missing(): Promise<string[]> {
    await Promise.all(underWay.values())
    await askAgain()
    return [...lost.keys()]
  }

  return {
    ask,
    missing,
    lost: computed(() => [...lost.keys()].join('、')),
    /** It is wanted no longer. */
    drop: (name: string) => void lost.delete(name),
  }
}
