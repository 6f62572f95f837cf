import type { Loose } from '@/records/loose'
import { ACTIVITY, BROCHURE, type PosterTarget } from '@/rules/material/posterTargets'
import { orShortFirst, usePagedList } from '../pagedList'

interface Row extends PosterTarget {
  id: Loose
  code?: string
}

/** A brochure is known by its code, all else by its id. */
export const targetOf = (type: number, { id, code, title, pic, brief }: Row) => ({
  id: (type === BROCHURE && code) || id,
  title,
  pic,
  brief,
})

/** What the code on a poster can lead to, of one kind. */
export function usePosterTargets(type: () => number, query: () => object, limit = 10) {
  const path = () =>
    type() === ACTIVITY
      ? '/api/match/list'
      : type() === BROCHURE
        ? '/api/v3/material/library'
        : '/manage/v3/product/page'
  return usePagedList<Row>(
    path,
    () => ({ ...query(), rootCodes: type() === BROCHURE ? 'brochure' : undefined }),
    { limit, isFull: orShortFirst },
  )
}
