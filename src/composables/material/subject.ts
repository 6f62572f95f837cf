import { thisPage } from '@/kit/page'
import type { Loose } from '@/records/loose'
import type { MaterialDetail } from '@/records/material'
import { kindOf, MATERIAL } from '@/rules/material/subjects'
import { useRecord } from '../record'

/** Whatever was shared, as far as reports show it. */
export interface SubjectRecord extends Partial<Omit<MaterialDetail, 'user'>> {
  user?: { nickName?: string } | null
  time?: string
  startTime?: string
  state?: Loose
  stock?: Loose
  money?: Loose
  marketMoney?: Loose
  salePrice?: Loose
  marketPrice?: Loose
  mode?: Loose
  count?: Loose
  catalogTotal?: Loose
  virtualSales?: Loose
}

/** What a report's page is about: a thing that was shared, or one forward of it. */
export function useSubject() {
  const { query } = thisPage()
  const type = Number(query.type) || MATERIAL
  const code = query.code ?? ''
  const shareCode = query.shareCode || undefined
  const header = useRecord<SubjectRecord>(
    () => kindOf(type)?.path ?? '',
    () => (type === MATERIAL ? { code } : { id: code }),
  )
  return {
    type,
    code,
    shareCode,
    header,
    /** For the pages about the same thing. */
    keys: { code, type, shareCode },
    /** For requests of its figures. */
    asked: { type, bindId: code, shareCode },
    /** Some things have nothing to show above their figures. */
    async loadHeader(): Promise<void> {
      if (kindOf(type)) await header.load()
    },
  }
}
