import { askAhead } from '@/app/firstCalls'
import { sendAhead } from '@/kit/network'
import { readAddress } from '@/kit/pageAddress'
import type { Banner } from '@/records/banner'
import { open } from '@/utils/request/reply'
import { getStorage } from '@/utils/request/storage'
import { tenant, visitorTokenRequest } from '@/utils/request/wire'

/**
 * Runs while the rest of the app is still on its way, and asks for what the first page needs. It is small:
 * nothing here may import Vue.
 */
const HOME = 'pages/index/index'
const { route, query } = readAddress(location.hash)
if (route) {
  import('@/app/pageList')
    .then(({ fetchPage }) => fetchPage(route))
    // The page asks again.
    .catch(() => {})
}

/** The address of the home tab's first banner, once it is known. */
export let firstBanner: string | undefined
void askForPage()

async function askForPage() {
  const token = getStorage<string>('AUTH_TOKEN') || (await visitorToken())
  const [answering] = askAhead(route || HOME, query, token)
  if (route && route !== HOME) return
  const answer = await answering
  const reply = answer && open<Banner[] | null>(answer)
  if (reply?.ok) firstBanner = reply.data?.[0]?.pic
}

async function visitorToken(): Promise<string> {
  const answer = await sendAhead(visitorTokenRequest(tenant()))
  const reply = answer && open<string>(answer)
  return reply?.ok ? reply.data : ''
}
