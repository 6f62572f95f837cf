import type { EntryApplication } from '@/records/entry'
import { brandEntryRoute } from '@/rules/store/entry'
import { useRequest } from '../request'

/**
 * Where a brand that wants to join goes on. As long as no application of its is known, the tap asks for it;
 * nothing is answered where it can't be had.
 */
export function useBrandEntry() {
  const { getRequest } = useRequest()
  return async (known?: EntryApplication | null): Promise<string | undefined> => {
    if (known) return brandEntryRoute(known)
    const path = '/api/v3/morvane/merchant/occupation'
    const reply = await getRequest<EntryApplication | null>(path, {}, true)
    return reply.ok ? brandEntryRoute(reply.data ?? undefined) : undefined
  }
}
