import { navigateTo, topPage } from '@/kit/pages'
import type { User } from '@/records/user'
import { getStorage, removeStorage, setStorage } from './storage'

export const SIGN_IN_ROUTE = 'login/applogin/index'

export const currentUser = (): User | undefined => getStorage<User | ''>('userInfos') || undefined

/** What speaks of the former person's business rights; the next one must not inherit it. */
const BUSINESS_KEYS = [
  'B_AUTH_TOKEN',
  'B_tokenExpires',
  'inMerchantId',
  'userInfoB',
  'app_permission',
  'app_authPermission',
  'merchant',
  'merchantList',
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
  const former = currentUser()
  if (former && former.id !== user.id) forgetBusinessRole()
  setStorage('userInfos', user)
  if (user.token) setStorage('AUTH_TOKEN', user.token)
}

/** Opens the sign-in page and remembers where the user stood. */
export function redirectIndex(suffix = ''): false | undefined {
  removeStorage('userInfos')
  const route = topPage()?.route
  if (route) setStorage('REDIRECT_URL', `/${route}`)
  if (route === SIGN_IN_ROUTE) return undefined
  navigateTo(`/${SIGN_IN_ROUTE}${suffix}`)
  return false
}
