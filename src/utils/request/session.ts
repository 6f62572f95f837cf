import { shallowRef, watch } from 'vue'
import { startAnew } from '@/kit/leaving'
import { forgetOpenPages } from '@/kit/keptPages'
import {
  closeOthers,
  navigateTo,
  pageBelow,
  reLaunch,
  redirectTo,
  stackVersion,
  topPage,
  type Page,
  type Query,
} from '@/kit/pages'
import type { User } from '@/records/user'
import { isOn, same } from '@/rules/loose'
import { forgetPerson, forgetRole } from './belongings'
import { environment } from './environment'
import { getStorage, removeStorage, setStorage } from './storage'

export const SIGN_IN_ROUTE = 'login/applogin/index'
const SIGN_IN_PAGES = [SIGN_IN_ROUTE, 'login/authorize/authorize', 'topic/bind/index']

export const currentTenant = (): string => getStorage('appId') || environment().appId || ''

export const currentUser = (): User | undefined => getStorage<User | ''>('userInfos') || undefined

/** Nobody is signed in any more; he may come back to his pages. */
export function signOut(): void {
  dropUser()
  removeStorage('AUTH_TOKEN')
  forgetRole()
}

function dropUser(): void {
  const user = currentUser()
  if (user) setStorage('formerUser', user.id)
  removeStorage('userInfos')
}

const atTenant = (person: unknown) => `${currentTenant()} ${person}`
/** Who is here and at which tenant, as the windows of the app share it; also when his sign-in has lapsed. */
const ownerNow = () => atTenant(currentUser()?.id ?? getStorage('formerUser'))

/**
 * Whose the open pages are: what a visitor has typed stays with him when he signs in, and when his account
 * becomes part of an older one of his.
 */
const owner = shallowRef(ownerNow())
export const pagesOwner = {
  name: () => owner.value,
  isStill: (former: string) =>
    [ownerNow(), atTenant(''), atTenant(getStorage('joinedUser'))].includes(former),
}

/** The open pages are his who is here now. */
export const ownPages = (): void => void (owner.value = ownerNow())

/**
 * Whether another window of the app has let somebody else in meanwhile, or gone to another tenant. Then
 * nothing of this one is his: it begins anew.
 */
export function hasChangedHands(): boolean {
  const isStill = pagesOwner.isStill(owner.value)
  if (isStill) ownPages()
  else startAnew()
  return !isStill
}

/** Counts how often somebody has come: what was read before may be another's, or nobody's. */
export const signIns = shallowRef(0)

/** Keeps who has signed in. */
export function keepUser(user: User): void {
  const before = currentUser()
  const token = user.token || getStorage('AUTH_TOKEN')
  // An account without a phone may turn out to be another one of the same person.
  const former = before ? !isOn(before.isTmpAccount) && before.id : getStorage('formerUser')
  const isAnother = !!former && !same(former, user.id)
  if (isAnother) clearAway()
  else if (before?.id !== user.id) {
    forgetRole()
    setStorage('joinedUser', before?.id)
  }
  asked = undefined
  removeStorage('formerUser')
  setStorage('userInfos', user)
  if (token) setStorage('AUTH_TOKEN', token)
  ownPages()
  if (before?.id !== user.id) signIns.value++
  const page = topPage()
  // He may have signed in on a page that still speaks of the former one.
  if (isAnother && page && !SIGN_IN_PAGES.includes(page.route))
    redirectTo(`/${page.route}`, page.query)
}

/** The user leaves his account for good. The page that he does it on has nothing below it any more. */
export function leaveAccount(): void {
  clearAway()
  signOut()
  removeStorage('formerUser')
  ownPages()
}

/** Nothing stays of who was here, neither on a page nor stored; pages that close may store something. */
function clearAway(): void {
  closeOthers()
  forgetOpenPages()
  forgetPerson()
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
  dropUser()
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
