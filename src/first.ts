import { askAhead } from '@/app/firstCalls'
import { sendAhead } from '@/kit/network'
import { readAddress } from '@/kit/pageAddress'
import { open } from '@/utils/request/reply'
import { getStorage } from '@/utils/request/storage'
import { tenant, visitorTokenRequest } from '@/utils/request/wire'

/**
 * Runs while the rest of the app is still on its way, and asks for what the first page needs. It is small:
 * nothing here may import Vue.
 */
const { route, query } = readAddress(location.hash)
if (route) {
  import('@/app/pageList')
    .then(({ fetchPage }) => fetchPage(route))
    // The page asks again.
    .catch(() => {})
}
void askForPage()

async function askForPage() {
  const token = getStorage<string>('AUTH_TOKEN') || (await visitorToken())
  askAhead(route || 'pages/index/index', query, token)
}

async function visitorToken(): Promise<string> {
  const answer = await sendAhead(visitorTokenRequest(tenant()))
  const reply = answer && open<string>(answer)
  return reply?.ok ? reply.data : ''
}
