import { navigateTo } from '@/kit/pages'
import { isLogins } from '@/utils/request'

/** Opens a route; one that needs somebody signed in leads a visitor to the sign-in page first. */
export function jumpUrl(route: string, needsSignIn = false): void {
  if (!needsSignIn || isLogins(true)) navigateTo(route)
}
