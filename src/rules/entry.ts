import type { Loose } from '@/records/loose'
import { same } from './loose'

/** A merchant's application to join as a brand: 0 under review, 1 approved, 2 refused. */
export interface EntryApplication {
  state: Loose
}

/** Where a brand that wants to join goes on: its form, the result, or the details once approved. */
export function brandEntryRoute(application: EntryApplication | undefined): string {
  if (!application) return '/merchant/occupation/form/index'
  const isOpen = same(application.state, 0) || same(application.state, 2)
  return isOpen ? '/merchant/occupation/state/index' : '/merchant/occupation/info/index'
}
