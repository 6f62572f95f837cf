import type { EntryApplication } from '@/records/entry'
import { brandEntryRoute } from '@/rules/store/entry'
import { askTwice } from '@/utils/request'
import { isRefusal } from '@/utils/request/reply'
import { useRequest } from '../request'

/**
 * Where a brand that wants to join goes on. As long as no application of its is known, the tap asks for it;
 * nothing is answered where it got lost.
 */
export function useBrandEntry() {
  const { getRequest } = useRequest()
  return async (known?: EntryApplication | null): Promise<string | undefined> => {
    if (known) return brandEntryRoute(known)
    const path = '/api/v3/morvane/merchant/occupation'
    const reply = await askTwice(() => getRequest<EntryApplication | null>(path, {}, true))
    if (!reply.ok && !isRefusal(reply)) return undefined
    return brandEntryRoute((reply.ok && reply.data) || undefined)
  }
}
