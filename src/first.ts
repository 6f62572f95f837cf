import { homeLists } from '@/app/homeLists'
import { readAddress } from '@/kit/pageAddress'
import { askAhead } from '@/utils/request/road'

/** Runs while the rest of the app is still on its way, and asks for what the first page needs. */
const { route } = readAddress(location.hash)
if (route) void import('@/app/pageList').then(({ fetchPage }) => fetchPage(route))
else for (const [path, query] of Object.values(homeLists)) askAhead(path, query)
