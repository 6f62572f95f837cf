import type { Store } from '@/records/store'
import type { User } from '@/records/user'
import { same } from '../loose'

/** Whether the user has a picture of his own: `lentAvatars` is where those lie that everybody gets. */
export const hasOwnAvatar = ({ avatar }: Partial<User>, lentAvatars: string): boolean =>
  !!avatar && !avatar.includes(lentAvatars)

/**
 * What a user's account still lacks: a phone first, then a picture and a name of his own.
 * `lentAvatars` is where the messaging platform keeps the pictures that it gives everybody.
 */
export function missingOf(
  user: User | undefined,
  lentAvatars: string,
): 'mobile' | 'profile' | undefined {
  if (!user?.mobile) return 'mobile'
  const hasName = !!user.nickName && !user.nickName.includes('用户')
  return hasOwnAvatar(user, lentAvatars) && hasName ? undefined : 'profile'
}

/** A user's own small shop, when it sells from this store. */
export function ownShopAt(user: User | undefined, store: Store | undefined) {
  const shop = user?.listShopBase?.[0]
  const isParent = !same(store?.type, 5) && same(shop?.merchant_id, store?.id)
  return isParent ? shop : undefined
}
