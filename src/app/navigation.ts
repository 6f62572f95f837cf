import { openProgram } from '@/kit/messaging'
import * as pages from '@/kit/pages'
import { env } from '@/utils/request/environment'

/** Helpers that take a route without its leading slash; the query part stays as it is. */
const rooted = (route: string) => (route.startsWith('/') ? route : `/${route}`)

/** The messaging platform's own pages, its live player for one, open there. */
export function openPage(route: string, query?: Record<string, unknown>): boolean {
  if (!route.includes('plugin-private:')) return pages.navigateTo(rooted(route), query)
  void openProgram({ appId: '', path: route })
  return true
}
/** Despite its name it switches no tab: the current page gives way. */
export const redirectTab = (route: string) => pages.redirectTo(rooted(route))
export const switchTab = (route: string) => pages.switchTab(rooted(route))
const HOME = 'pages/index/index'
export const openHome = () => switchTab(HOME)
export const reLaunchTo = (route: string) => pages.reLaunch(rooted(route))

/** Opens another mini-program: its id and path joined by a comma, or the home of the default one. */
export function navigateToMiniProgram(target: string): void {
  const [appId = '', path] = target.split(',')
  const version = env.NODE_ENV === 'prd' ? 'release' : 'trial'
  void openProgram(path ? { appId, path, version } : { appId: '', path: HOME, version })
}
