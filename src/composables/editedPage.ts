import { onLoad, thisPage } from '@/kit/page'
import { pageBelow } from '@/kit/pages'

/**
 * What the page below holds, for a page that edits a part of it. After a reload of the browser there is
 * none below any more: the page gives way.
 */
export function useEditedPage<Data extends object>(...routes: string[]): Data | undefined {
  const page = thisPage()
  const below = pageBelow(page)
  if (below && routes.includes(below.route)) return below.data as Data
  onLoad(page.back)
  return undefined
}

// What is edited on a copy leaves the page below as it was until it is saved.
export { copyOf } from '@/rules/copy'
