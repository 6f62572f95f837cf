import { redirectTo, type Page } from '@/kit/pages'
import type { User } from '@/records/user'
import { isOn } from '@/rules/loose'
import { keepUser, returnFromSignIn } from './request'

/** After a sign-in: back to where it was asked for, or on to binding a phone while that is missing. */
export function loginToNext(user: User, page: Page): void {
  if (isOn(user.isTmpAccount) || !user.mobile) return void redirectTo('/topic/bind/index')
  keepUser(user)
  returnFromSignIn(page)
}
