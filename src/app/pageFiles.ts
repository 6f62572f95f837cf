interface PageFile {
  /** Routes that the page leads to; told in builds only. */
  leadsTo?: string[]
}

const files = import.meta.glob<PageFile>('../views/**/*.vue')
const fetched = new Set<string>()

/** The file of a page; one that is still to be built says so. */
export async function loadPage(route: string): Promise<unknown> {
  const load = files[`../views/${route}.vue`]
  if (!load) return import('./not-open.vue')
  fetched.add(route)
  const file = await load()
  void fetchAhead(file.leadsTo ?? [])
  return file
}

/** Fetches the files of the next pages one by one, when the phone has nothing better to do. */
async function fetchAhead(routes: string[]): Promise<void> {
  if ((navigator as { connection?: { saveData?: boolean } }).connection?.saveData) return
  for (const route of routes) {
    if (fetched.has(route)) continue
    fetched.add(route)
    await idle()
    await files[`../views/${route}.vue`]?.().catch(() => fetched.delete(route))
  }
}

const idle = () =>
  new Promise((resolve) => {
    if ('requestIdleCallback' in window) requestIdleCallback(resolve, { timeout: 10_000 })
    else setTimeout(resolve, 1000)
  })
