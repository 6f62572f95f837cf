import { keepSharer, switchTenant } from '@/app/tenant'
import type { Query } from '@/kit/pages'
import { readJson } from '@/rules/loose'
import { silenceLogin } from '@/utils/request'

/** What a link says of those who made it: the tenant, and the user who shared it. */

/** The sharer whom a link names: by itself, or in what a live room adds to it. */
export function sharerOf({ userId, custom_params }: Query): string {
  return userId || String(readJson<{ userId?: unknown }>(decoded(custom_params), {}).userId ?? '')
}

/** A shared link has opened a page: keeps whose it is, and binds a signed-in user to the sharer. */
export function landFromLink(query: Query): void {
  switchTenant(query.appId)
  keepSharer(sharerOf(query))
  void silenceLogin(query.userId)
}

/** Live rooms encode their text; the address bar has decoded it already. */
function decoded(text = ''): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
