import type { EntryApplication } from '@/records/entry'
import { same } from '../loose'

/** Where a brand that wants to join goes on: its form, the result, or the details once approved. */
export function brandEntryRoute(application: EntryApplication | undefined): string {
  if (!application) return '/merchant/occupation/form/index'
  const isOpen = same(application.state, 0) || same(application.state, 2)
  return isOpen ? '/merchant/occupation/state/index' : '/merchant/occupation/info/index'
}
