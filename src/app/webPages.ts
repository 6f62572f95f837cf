import { routerSteps } from '@/kit/pages'
import { isOnSite, withValues } from '@/kit/webAddress'
import { currentTenant, environment, getStorage } from '@/utils/request'

/** The platform's own web sites: they alone learn who the user is and may steer the app. */
const ownSites = () => {
  const { H5_module_url, h5Url } = environment()
  return [H5_module_url, h5Url].filter((site) => site !== undefined)
}

export const isOwnSite = (address: string): boolean =>
  ownSites().some((site) => isOnSite(address, site))

export const isOwnOrigin = (origin: string): boolean =>
  ownSites().some((site) => new URL(site).origin === origin)

/** An address with the tenant and the user's token, when it is one of the platform's own sites. */
export function introduced(address: string): string {
  if (!isOwnSite(address)) return address
  return withValues(address, { appId: currentTenant(), token: getStorage('AUTH_TOKEN') })
}

/** The router steps that a web page may ask for. */
const STEPS = ['navigateTo', 'redirectTo', 'reLaunch', 'switchTab'] as const
type Step = (typeof STEPS)[number]

/** Opens a page by the step that is named; another name opens nothing. */
export function openBy(step: unknown, route: unknown, query?: Record<string, unknown>): void {
  const name = STEPS.find((known) => known === (step || 'navigateTo'))
  if (name && typeof route === 'string') routerSteps[name](route, query)
}

/** Opens a page of the platform's web modules inside the app. */
export function jumpUrlH5(path: string, step: Step = 'navigateTo'): void {
  const url = encodeURIComponent(environment().H5_module_url + path)
  openBy(step, '/pages/webView/webView', { url })
}
