import { watch } from 'vue'
import {
  navigateTo,
  pageBelow,
  reLaunch,
  stackVersion,
  topPage,
  type Page,
  type Query,
} from '@/kit/pages'
import type { User } from '@/records/user'
import { environment } from './environment'
import { getStorage, removeStorage, setStorage } from './storage'

export const SIGN_IN_ROUTE = 'login/applogin/index'

/** The server does not take the token: the sign-in has lapsed, or there was none. */
export const isRejected = (code: unknown): boolean => code === 10020 || code === 10021

export const currentTenant = (): string => getStorage('appId') || environment().appId || ''

export const currentUser = (): User | undefined => getStorage<User | ''>('userInfos') || undefined

/** What speaks of the former person's business rights and of his customer; the next one must not inherit it. */
const BUSINESS_KEYS = [
  'B_AUTH_TOKEN',
  'B_tokenExpires',
  'inMerchantId',
  'userInfoB',
  'app_permission',
  'app_authPermission',
  'merchant',
  'merchantList',
  'vipParams',
]

export function forgetBusinessRole(): void {
  BUSINESS_KEYS.forEach(removeStorage)
}

/** Nobody is signed in any more. */
export function signOut(): void {
  removeStorage('AUTH_TOKEN')
  removeStorage('userInfos')
  forgetBusinessRole()
}

/** Keeps who has signed in; another person than before starts without the former one's rights. */
export function keepUser(user: User): void {
  if (currentUser()?.id !== user.id) forgetBusinessRole()
  asked = undefined
  setStorage('userInfos', user)
  if (user.token) setStorage('AUTH_TOKEN', user.token)
}

/** The sign-in page that was opened last, and the page whose user was asked to sign in. */
let asked: { signIn: Page; on?: Page } | undefined

/**
 * Whoever has left the sign-in page is not sent there again before his next tap: a page that asks for
 * its user whenever it is shown would never let him go.
 */
const hasDeclined = () => !!asked?.signIn.isClosed && asked.on === topPage()
function tapped(): void {
  if (asked?.signIn.isClosed) asked = undefined
}
addEventListener('click', tapped, true)

/** Opens the sign-in page and remembers where the user stood. */
export function redirectIndex(suffix = ''): false | undefined {
  removeStorage('userInfos')
  const page = topPage()
  if (page) setStorage('REDIRECT_URL', `/${page.route}`)
  if (page?.route === SIGN_IN_ROUTE) return undefined
  if (hasDeclined()) return false
  setStorage('signInFrom', page && { route: page.route, query: page.query })
  if (navigateTo(`/${SIGN_IN_ROUTE}${suffix}`)) asked = { signIn: topPage()!, on: page }
  return false
}

/** Waits until the sign-in page is left; answers whether somebody is signed in then. */
export async function signInEnds(): Promise<boolean> {
  const page = topPage()?.route === SIGN_IN_ROUTE ? topPage() : asked?.signIn
  if (page && !page.isClosed) {
    await new Promise<void>((resolve) => {
      const stop = watch(stackVersion, () => {
        if (!page.isClosed) return
        stop()
        resolve()
      })
    })
  }
  return !!currentUser()?.id
}

/** Back to where the user was asked to sign in, also when the app was reloaded since. */
export function returnFromSignIn(page: Page): void {
  const from = getStorage<{ route: string; query: Query } | ''>('signInFrom')
  removeStorage('signInFrom')
  if (from && page.isTop && !pageBelow(page)) reLaunch(`/${from.route}`, from.query)
  else page.back()
}
