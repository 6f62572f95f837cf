/*
 * Loads the material that a link names and lets its viewer like it or take the like back. The
 * link's keys are merged once, at setup, and then serve the tenant switch, the loading and the
 * like.
 */
import { switchTenant } from '@/app/tenant'
import { onLoad, thisPage } from '@/kit/page'
import { decoded } from '@/kit/webAddress'
import type { MaterialDetail } from '@/records/material'
import { readJson } from '@/rules/loose'
import { useAction } from '../action'
import { useRecord } from '../record'
import { useRequest } from '../request'
import { useStillSays } from '../signedIn'

/**
 * A material that a link names in its `detail`, or the code that was scanned. Whoever opens it belongs
 * to nobody.
 */
export function useSharedMaterial({ titled = true } = {}) {
  const page = thisPage()
  const { toggle } = useRequest()
  const stillSays = useStillSays()
  // Later spreads win: a key in the page's own query beats the same key inside `detail`.
  const named: Record<string, string> = {
    ...readJson(decoded(page.query.detail ?? ''), {}),
    ...page.query,
  }
  const { code, shareCode } = named
  const material = useRecord<MaterialDetail>(
    '/api/v3/material/library/detail',
    () => ({ code, shareCode }),
    { take: ({ title }) => titled && (page.window.title = title) },
  )
  onLoad(() => {
    switchTenant(named.appId)
    void material.load()
  })

  const { run: like } = useAction(async () => {
    if (!(await stillSays(() => material.value, 'isThumbs'))) return
    // Read only after the wait, as the record may have changed during it.
    const liked = material.value
    if (!liked) return
    const sent = { code, shareCode }
    if (!(await toggle('/api/v3/material/thumbs', sent, !!liked.isThumbs)).ok) return
    // Must run before the flag flips: 5 becomes 6 if not yet liked, else 4; a missing count starts
    // from 0.
    liked.thumbsCount = Number(liked.thumbsCount ?? 0) + (liked.isThumbs ? -1 : 1)
    liked.isThumbs = !liked.isThumbs
  })
  return { material, like }
}
