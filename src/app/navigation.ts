import * as pages from '@/kit/pages'

/** Helpers that take a route without its leading slash; the query part stays as it is. */
const rooted = (route: string) => (route.startsWith('/') ? route : `/${route}`)

export const openPage = (route: string, query?: Record<string, unknown>) =>
  pages.navigateTo(rooted(route), query)
export const navigateTo = openPage
/** Despite its name it switches no tab: the current page gives way. */
export const redirectTab = (route: string) => pages.redirectTo(rooted(route))
export const switchTab = (route: string) => pages.switchTab(rooted(route))
export const openHome = () => switchTab('pages/index/index')
export const reLaunchTo = (route: string) => pages.reLaunch(rooted(route))
