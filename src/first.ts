import { homeLists } from '@/app/homeLists'
import { sendAhead } from '@/kit/network'
import { readAddress } from '@/kit/pageAddress'
import { open } from '@/utils/request/reply'
import { getStorage } from '@/utils/request/storage'
import { requestOf, tenant, visitorTokenRequest } from '@/utils/request/wire'

/**
 * Runs while the rest of the app is still on its way, and asks for what the first page needs. It is small:
 * nothing here may import Vue.
 */
const { route } = readAddress(location.hash)
if (route) void import('@/app/pageList').then(({ fetchPage }) => fetchPage(route))
else void askForHome()

async function askForHome() {
  const token = getStorage<string>('AUTH_TOKEN') || (await visitorToken())
  if (!token) return
  for (const [path, data] of Object.values(homeLists))
    void sendAhead(requestOf({ method: 'GET', path, data }, token))
}

async function visitorToken(): Promise<string | undefined> {
  const answer = await sendAhead(visitorTokenRequest(tenant()))
  const reply = answer && open<string>(answer)
  return reply?.ok ? reply.data : undefined
}
