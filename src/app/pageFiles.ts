import type { ComponentCustomOptions } from 'vue'
import type { Page } from '@/kit/pages'
import type { PageRow } from '@/kit/pageRow'
import { readArrival } from './arrival'
import { isLogins, signInEnds } from '@/utils/request'

interface PageFile {
  default: Pick<ComponentCustomOptions, 'codePlaces'>
  /** Routes that the page leads to; told in builds only. */
  leadsTo?: string[]
}

const files = import.meta.glob<PageFile>([
  '../views/**/*.vue',
  '!../views/**/components/**',
  '!../views/pages/index/index.vue',
])
/** The home tab comes with the app itself: most people start there, and many small files take longer. */
const home = import.meta.glob<PageFile>('../views/pages/index/index.vue', { eager: true })
for (const [path, file] of Object.entries(home)) files[path] = async () => file

const fetched = new Set<string>()

/** The file of a page, once the page may begin; one that is still to be built says so. */
export async function loadPage({ route, row, query }: Page): Promise<PageFile> {
  const load = files[`../views/${route}.vue`]
  if (!load) return import('./not-open.vue')
  fetched.add(route)
  const [file] = await Promise.all([load(), settleRole(row.business)])
  await readArrival(query, file.default.codePlaces)
  void fetchAhead(file.leadsTo ?? [])
  return file
}

/** Who acts for a business is settled before its page asks for anything; nobody's visitor signs in first. */
async function settleRole(business: PageRow['business']): Promise<void> {
  if (!business || (!isLogins(business === 'only') && !(await signInEnds()))) return
  const { enterBusiness } = await import('@/utils/empowerment')
  if (!(await enterBusiness())) throw new Error('the business could not be asked')
}

/** Fetches the files of the next pages one by one, when the phone has nothing better to do. */
async function fetchAhead(routes: string[]): Promise<void> {
  if (!routes.length) return
  if ((navigator as { connection?: { saveData?: boolean } }).connection?.saveData) return
  await quiet()
  for (const route of routes) {
    if (fetched.has(route)) continue
    fetched.add(route)
    await idle()
    await files[`../views/${route}.vue`]?.().catch(() => fetched.delete(route))
  }
}

/** What the screen itself asks for goes first: waits until nothing has arrived for a second. */
async function quiet(): Promise<void> {
  const arrived = () => performance.getEntriesByType('resource').length
  for (let before = -1; before !== arrived();) {
    before = arrived()
    await new Promise((resolve) => setTimeout(resolve, 1000))
  }
}

const idle = () =>
  new Promise((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(resolve, { timeout: 10_000 })
    else setTimeout(resolve, 1000)
  })
