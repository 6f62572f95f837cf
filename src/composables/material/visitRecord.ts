import { onUnload, thisPage } from '@/kit/page'
import type { Loose } from '@/records/loose'
import { getBehaviorUpdate, getStorage, saveBehavior } from '@/utils/request'

const LOOK = 4
const SHARE = 6
const MATERIAL = 7

/** The record of a visit to a brochure: it ends with the page, and what is shared from here names it. */
export function useVisitRecord() {
  const page = thisPage()
  /** This visit; before it is on record, the one that led here. */
  let parentId: Loose | undefined = page.query.saveBehaviorId
  let own: Loose | undefined

  const save = (behavior: number, bindId: Loose = '') =>
    saveBehavior({
      behavior,
      type: MATERIAL,
      bindId,
      pid: getStorage('pidCode') || undefined,
      parentId: parentId || undefined,
    })

  onUnload(() => own && void getBehaviorUpdate(own))

  return {
    async begin(libraryId?: Loose) {
      const reply = await save(LOOK, libraryId)
      if (!reply.ok) return
      parentId = own = reply.data
      if (page.isClosed) void getBehaviorUpdate(own)
    },
    share: (libraryId?: Loose) => void save(SHARE, libraryId),
    get id() {
      return parentId
    },
  }
}
