import { viewStands } from '@/kit/firstView'
import { late, type Waiting } from '@/kit/late'
import { callsRest } from '@/kit/network'
import type { PageRow } from '@/kit/pageRow'
import type { Page } from '@/kit/pages'
import { isOn } from '@/rules/loose'
import { currentUser, getStorage, isLogins, signInEnds } from '@/utils/request'
import { isFinal } from '@/utils/request/reply'
import { readArrival } from './arrival'
import { askAhead } from './firstCalls'
import type * as PageList from './pageList'

/** The home tab comes with the app itself: most people start there. */
const HOME = 'pages/index/index'
const [home] = Object.values(
  import.meta.glob<PageList.PageFile>('../views/pages/index/index.vue', { eager: true }),
)
let pageList: typeof PageList | undefined
/** Once the list is here, a page's file is asked for in the very tap that opens it. */
async function fileOf(route: string, waiting: Waiting): Promise<PageList.PageFile> {
  pageList ??= await late(() => import('./pageList'), waiting)
  const { fetchPage } = pageList
  return late(() => fetchPage(route)!, waiting)
}

const fetched = new Set<string>()

/** The file of a page, once the page may begin; or why it is not for this user, who fills in no form in vain. */
export async function loadPage(
  { route, row, query }: Page,
  waiting: Waiting,
): Promise<PageList.PageFile | { bar: string }> {
  fetched.add(route)
  askAhead(route, query, getStorage('AUTH_TOKEN'))
  const fetching = route === HOME ? home! : fileOf(route, waiting)
  const [file, bar] = await Promise.all([fetching, settleRole(row, waiting)])
  if (bar) return { bar }
  await readArrival(query, file.default.codePlaces)
  void fetchAhead(file.leadsTo ?? [])
  return file
}

/**
 * Who acts for a business is settled before its page asks for anything; nobody's visitor signs in first.
 * Answers why the page is not for him.
 */
async function settleRole(
  { business, right }: PageRow,
  waiting: Waiting,
): Promise<string | undefined> {
  if (!business || (!isLogins(business === 'only') && !(await signInEnds()))) return undefined
  // To a customer it is a page like others, whatever he would be told of a business.
  if (business === 'also' && !isOn(currentUser()?.isStaff)) return undefined
  const { enterBusiness, hasAppAuthPermissions } = await late(
    () => import('@/utils/empowerment/rights'),
    waiting,
  )
  const bar = await enterBusiness()
  if (bar) return business === 'only' && isFinal(bar) ? bar.message : undefined
  return right && !hasAppAuthPermissions(right) ? '您没有权限' : undefined
}

/** Fetches the files of the next pages one by one, while nothing in view is still to come. */
async function fetchAhead(routes: string[]): Promise<void> {
  if (!routes.length) return
  if ((navigator as { connection?: { saveData?: boolean } }).connection?.saveData) return
  // Every tap needs the list: it comes before the pictures.
  await callsRest()
  pageList ??= await late(() => import('./pageList'))
  for (const route of routes) {
    if (fetched.has(route)) continue
    fetched.add(route)
    await viewStands()
    await idle()
    await pageList.fetchPage(route)?.catch(() => fetched.delete(route))
  }
}

const idle = () =>
  new Promise((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(resolve, { timeout: 300 })
    else setTimeout(resolve, 100)
  })
