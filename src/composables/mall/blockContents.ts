import { reactive } from 'vue'
import type { Block } from '@/records/block'
import type { Data } from '@/utils/request'
import { useRequest } from '../request'
import type { BlockKind, Loader } from './mallBlocks'

export const nameOf = ({ module, id, contentId }: Block): string => [module, id, contentId].join()

/** What the blocks of a mall page show. Each is loaded by itself: whatever fails costs its own block. */
export function useBlockContents(store: Loader['store']) {
  const { getRequest } = useRequest()
  /** By block: missing until it has come, null when there is nothing. */
  const loaded = reactive<Record<string, unknown>>({})
  /** Those of which something could not be had. */
  const lost = reactive<Record<string, boolean>>({})
  let reconnects = 0

  /** `isFresh`: what is known may be another store's. */
  async function load(
    kind: BlockKind,
    block: Block,
    isCurrent: () => boolean,
    isFresh: boolean,
  ): Promise<void> {
    const name = nameOf(block)
    const isKnown = name in loaded && !lost[name]
    if (isKnown && kind.isLasting && !isFresh) return
    const before = reconnects
    const { content, isLost } = await ask(kind, block)
    if (!isCurrent()) return
    lost[name] = isLost
    // Without an answer it keeps what it has, unless that may be another store's.
    if (content !== undefined || isFresh || !isKnown) loaded[name] = content ?? null
    // The network was back before the rest of the block had come.
    if (isLost && before !== reconnects) await load(kind, block, isCurrent, isFresh)
  }

  async function ask(kind: BlockKind, block: Block) {
    let isLost = false
    const loader: Loader = {
      async ask<T>(path: string, query: Data = {}) {
        const reply = await getRequest<T>(path, query)
        isLost ||= !reply.ok
        return reply.ok ? reply.data : undefined
      },
      async store() {
        const found = await store()
        isLost ||= !found
        return found
      },
    }
    try {
      return { content: await kind.load(block, loader), isLost }
    } catch (error) {
      console.error(`a block could not be read: ${nameOf(block)}`, error)
      return { content: undefined, isLost }
    }
  }

  return {
    load,
    of: (block: Block) => loaded[nameOf(block)],
    isLost: (block: Block) => !!lost[nameOf(block)],
    reconnected: () => void reconnects++,
  }
}
