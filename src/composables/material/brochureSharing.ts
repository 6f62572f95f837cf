/*
 * Gives the timeline card and the share sheet's code the same keys, the brochure's code and the
 * tenant, and adds to each what it alone carries.
 */
import { useBehaviour } from '@/action_sdk/pageHooks'
import { onShareTimeline, thisPage } from '@/kit/page'
import type { MaterialDetail } from '@/records/material'
import { currentTenant, isAuth } from '@/utils/request'
import { convertUrlObj } from '@/utils/util'
import { useShareSheet } from './shareSheet'
import type { useVisitRecord } from './visitRecord'

/** A brochure goes on: to the timeline, and by the code of its share sheet. */
export function useBrochureSharing(
  key: 'ccode' | 'code',
  brochure: () => MaterialDetail | undefined,
  visit: ReturnType<typeof useVisitRecord>,
) {
  const behaviour = useBehaviour()
  const { query } = thisPage()
  // Worked out anew at each share; until the brochure has come, the code in the page's own query
  // stands in.
  const keys = () => ({ [key]: brochure()?.code ?? query[key], appId: currentTenant() })

  onShareTimeline(() => {
    const { title, pic: imageUrl, libraryId } = brochure() ?? {}
    visit.share(libraryId)
    const values = { ...keys(), userId: isAuth() || undefined, saveBehaviorId: visit.id }
    return { title, imageUrl, query: convertUrlObj(values) }
  })

  // `JSON.stringify` drops undefined values, so an empty `CURRENT_CODE` leaves no `parentCode` in
  // the text.
  return useShareSheet(() =>
    JSON.stringify({ ...keys(), parentCode: behaviour.CURRENT_CODE || undefined }),
  )
}
